#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <variant>
#include <vector>

#include "engine/Error.h"
#include "engine/Ref.h"
#include "engine/Routine.h"

// Work whose result comes later. It starts at once, and ends completed, failed or cancelled, whoever looks on.
//
//     Task<std::string> Diary::LoadPayload(std::string account, CancellationToken token) {
//         co_await gate.Wait(token);
//         CloudRecord record = co_await database.Read("saves/" + account);
//         co_return record.payload;
//     }
//
// A routine polls a task, or awaits it as it awaits anything else. A task awaits other tasks, and goes on at the point
// of the frame that belongs to them, never inside the call that ended what it waited for. An error reaches whoever
// awaits the task or asks for its result; one that nobody asks for is logged.
//
// A task keeps the object alive whose member it is. That one is a component, or it is owned by a shared pointer and
// inherits std::enable_shared_from_this. Tasks belong to the main thread, but for the functions given to Tasks::Run.
template <class T = void>
class Task;

struct TaskState {
    enum class Stage { Running, Completed, Failed, Cancelled };

    TaskState() = default;
    TaskState(const TaskState&) = delete;
    ~TaskState();
    bool End(Stage how, std::exception_ptr why = nullptr);  // false when it has ended before
    bool EndWith(std::exception_ptr error);                 // failed or cancelled, by the error's class
    void ThrowUnlessCompleted();

    Stage stage = Stage::Running;
    std::exception_ptr error;
    bool isErrorSeen = false;
    const char* name = "a task";
    std::vector<std::coroutine_handle<>> waiting;
};

template <class T>
struct TaskResult : TaskState {
    std::optional<std::conditional_t<std::is_void_v<T>, std::monostate, T>> value;
};

// What can be asked of a task of any type. One that was never set tests false.
class AnyTask {
public:
    explicit operator bool() const { return state != nullptr; }
    bool operator==(const AnyTask&) const = default;  // the same task

    bool IsCompleted() const { return State().stage != TaskState::Stage::Running; }  // in whatever way
    bool IsCancelled() const { return State().stage == TaskState::Stage::Cancelled; }
    bool IsFaulted() const { return Failure() != nullptr; }
    std::exception_ptr Failure() const;
    std::string FailureText() const;  // empty when it has not failed

    void Forget() const {}  // for a task that nobody waits for

protected:
    TaskState& State() const {
        if (!state) throw InvalidOperationError("there is no task");
        return *state;
    }
    std::shared_ptr<TaskState> state;
};

template <class T>
class [[nodiscard]] Task : public AnyTask {
public:
    struct promise_type;
    struct Awaiter;

    Task() = default;
    // Throws what it failed with, also when it is cancelled or still running. A value that cannot be copied goes to the
    // first who asks.
    T Result() const {
        State().ThrowUnlessCompleted();
        if constexpr (std::is_copy_constructible_v<T>) return *static_cast<TaskResult<T>&>(*state).value;
        else if constexpr (!std::is_void_v<T>) return std::move(*static_cast<TaskResult<T>&>(*state).value);
    }
    Awaiter operator co_await() const { return Awaiter(*this); }

private:
    template <class>
    friend class TaskSource;
};

// The other end of a task that is completed by hand: `return answer.task;` and later `answer.Complete(true);`. Only the
// first end counts. When the last copy is gone without one, the task is cancelled, so that nobody waits for ever.
template <class T = void>
class TaskSource {
public:
    TaskSource() : TaskSource("a task") {}
    explicit TaskSource(const char* name) {
        auto state = std::make_shared<TaskResult<T>>();
        state->name = name;
        task.state = state;
        end = std::shared_ptr<TaskState>(state.get(), [state](auto) { state->End(TaskState::Stage::Cancelled); });
    }

    template <class... Value>
        requires(sizeof...(Value) == !std::is_void_v<T>)
    bool Complete(Value&&... value) const {
        if (task.IsCompleted()) return false;
        static_cast<TaskResult<T>&>(*end).value.emplace(std::forward<Value>(value)...);
        return end->End(TaskState::Stage::Completed);
    }
    bool Fail(std::exception_ptr error) const { return end->EndWith(std::move(error)); }
    template <class E>
        requires std::is_base_of_v<std::exception, E>
    bool Fail(const E& error) const { return Fail(std::make_exception_ptr(error)); }
    bool Cancel() const { return end->End(TaskState::Stage::Cancelled); }

    Task<T> task;

private:
    std::shared_ptr<TaskState> end;
};

class Tasks {
public:
    // Once a frame, also in a paused game. What is ended meanwhile goes on in the same call.
    static void RunContinuations();

    // Calls the function on another thread. It must own all that it uses; it is destroyed on the main thread.
    template <class Function>
    static auto Run(Function function) -> Task<std::invoke_result_t<Function&>>;

    static void Finish(const AnyTask& task);  // runs continuations until it has ended: for quitting and for tests

    // Without threads, Run calls its function at once and only the result comes later, so that a run can be repeated.
    static inline bool useThreads = true;

    struct Job {
        virtual ~Job() = default;
        virtual void Work() {}     // on another thread
        virtual void Finish() = 0;  // on the main thread
    };

    static bool IsQuitting();  // from any thread: long work must end early

private:
    friend struct NextTurnWait;
    static void Start(std::unique_ptr<Job> job);
    static void ResumeNextTurn(std::coroutine_handle<> task);
};

// For a task that looks at something again and again: `while (!IsLoaded()) co_await NextTurn;`
struct NextTurnWait : std::suspend_always {
    void await_suspend(std::coroutine_handle<> task) const { Tasks::ResumeNextTurn(task); }
};
inline constexpr NextTurnWait NextTurn;

template <class T>
struct Task<T>::Awaiter {
    explicit Awaiter(Task awaited) : task(std::move(awaited)) {}
    bool await_ready() const { return false; }
    bool await_suspend(std::coroutine_handle<> waiting) {  // a task goes on without a wait if this one has ended
        if (task.IsCompleted()) return false;
        task.state->waiting.push_back(waiting);
        return true;
    }
    void await_suspend(Routine::Frame waiting) {
        wait.condition = [state = &task.State()] { return state->stage != TaskState::Stage::Running; };
        wait.await_suspend(waiting);
    }
    T await_resume() const { return task.Result(); }

    Task task;
    WaitFor wait;
};

// Whether a task can keep the object whose member it is.
template <class Maker>
concept Keepable = requires(Maker& maker) { sizeof(Maker); requires std::is_convertible_v<Maker*, const Mortal*>; } ||
                   requires(Maker& maker) { sizeof(Maker); maker.shared_from_this(); };

template <class T>
struct TaskPromiseBase {
    TaskPromiseBase() = default;
    template <class Maker, class... Arguments>
    explicit TaskPromiseBase(Maker& maker, Arguments&...) {
        if constexpr (std::is_convertible_v<Maker*, const Mortal*>) hold = Hold(&maker);
        else if constexpr (Keepable<Maker>) keep = maker.shared_from_this();
    }
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void unhandled_exception() { source->Fail(std::current_exception()); }

    std::optional<TaskSource<T>> source;
    Hold hold;
    std::shared_ptr<const void> keep;
};

template <class T>
struct TaskPromise : TaskPromiseBase<T> {
    using TaskPromiseBase<T>::TaskPromiseBase;
    template <class Value = T>
    void return_value(Value&& value) { this->source->Complete(std::forward<Value>(value)); }
};

template <>
struct TaskPromise<void> : TaskPromiseBase<void> {
    using TaskPromiseBase<void>::TaskPromiseBase;
    void return_void() { source->Complete(); }
};

template <class T>
struct Task<T>::promise_type : TaskPromise<T> {
    using TaskPromise<T>::TaskPromise;
    Task get_return_object(const char* function = __builtin_FUNCTION()) { return this->source.emplace(function).task; }
};

// A task outlives the call that made it, and with it what that call's references and lambdas hold.
template <class T, class Maker, class... Arguments>
struct std::coroutine_traits<Task<T>, Maker, Arguments...> {
    static_assert((!std::is_reference_v<Arguments> && ...), "pass values and Refs into a task, never references");
    static_assert(!std::is_reference_v<Maker> || Keepable<std::remove_reference_t<Maker>>,
                  "a task is a function of values, or a member of a component or of a shared object; no lambda is one");
    using promise_type = Task<T>::promise_type;
};

template <class Function>
auto Tasks::Run(Function function) -> Task<std::invoke_result_t<Function&>> {
    using T = std::invoke_result_t<Function&>;
    struct Call : Job {
        explicit Call(Function called) : function(std::move(called)) {}
        void Work() override {
            try {
                if constexpr (std::is_void_v<T>) function();
                else value.emplace(function());
            } catch (...) {
                error = std::current_exception();
            }
        }
        void Finish() override {
            if (error) source.Fail(error);
            else if constexpr (std::is_void_v<T>) source.Complete();
            else source.Complete(std::move(*value));
        }
        Function function;
        std::optional<std::conditional_t<std::is_void_v<T>, std::monostate, T>> value;
        std::exception_ptr error;
        TaskSource<T> source;
    };
    auto call = std::make_unique<Call>(std::move(function));
    Task<T> task = call->source.task;
    Start(std::move(call));
    return task;
}
