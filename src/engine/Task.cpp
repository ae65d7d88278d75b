#include "engine/Task.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace {

std::atomic<bool> isQuitting;

// Threads are started as work needs them. They end with the process.
class Workers {
public:
    ~Workers() {
        {
            std::lock_guard lock(mutex);
            isQuitting = true;
        }
        changed.notify_all();
        for (std::thread& thread : threads) thread.join();
    }

    void Add(std::unique_ptr<Tasks::Job> job) {
        std::lock_guard lock(mutex);
        jobs.push_back(std::move(job));
        if (jobs.size() > idle && threads.size() < most) threads.emplace_back([this] { Work(); });
        changed.notify_one();
    }

private:
    void Work();

    static constexpr std::size_t most = 8;
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::unique_ptr<Tasks::Job>> jobs;
    std::vector<std::thread> threads;
    std::size_t idle = 0;
};

std::mutex mutex;  // of what has been done
std::condition_variable changed;
std::vector<std::unique_ptr<Tasks::Job>> done;

// Never destroyed, like the tasks that still wait when the process ends.
auto& ready = *new std::deque<std::coroutine_handle<>>;
auto& nextTurn = *new std::deque<std::coroutine_handle<>>;

void HandIn(std::unique_ptr<Tasks::Job> job) {
    {
        std::lock_guard lock(mutex);
        done.push_back(std::move(job));
    }
    changed.notify_one();
}

void Workers::Work() {
    std::unique_lock lock(mutex);
    for (;;) {
        ++idle;
        changed.wait(lock, [this] { return isQuitting || !jobs.empty(); });
        --idle;
        if (isQuitting) return;
        std::unique_ptr<Tasks::Job> job = std::move(jobs.front());
        jobs.pop_front();
        lock.unlock();
        job->Work();
        HandIn(std::move(job));
        lock.lock();
    }
}

}  // namespace

TaskState::~TaskState() {
    if (error && !isErrorSeen) LogException(name, error);
}

bool TaskState::End(Stage how, std::exception_ptr why) {
    if (stage != Stage::Running) return false;
    stage = how;
    error = std::move(why);
    for (std::coroutine_handle<> task : std::exchange(waiting, {})) ready.push_back(task);
    return true;
}

bool TaskState::EndWith(std::exception_ptr why) {
    try {
        std::rethrow_exception(why);
    } catch (const CancelledError&) {
        isErrorSeen = true;
        return End(Stage::Cancelled, why);
    } catch (...) {
        return End(Stage::Failed, why);
    }
}

void TaskState::ThrowUnlessCompleted() {
    isErrorSeen = true;
    if (error) std::rethrow_exception(error);
    if (stage == Stage::Cancelled) throw CancelledError(std::string("cancelled: ") + name);
    if (stage == Stage::Running) throw InvalidOperationError(std::string("still running: ") + name);
}

std::exception_ptr AnyTask::Failure() const {
    if (State().stage != TaskState::Stage::Failed) return nullptr;
    state->isErrorSeen = true;
    return state->error;
}

std::string AnyTask::FailureText() const {
    std::exception_ptr error = Failure();
    return error ? MessageOf(error) : std::string();
}

void Tasks::RunContinuations() {
    std::vector<std::unique_ptr<Job>> answers;
    {
        std::lock_guard lock(mutex);
        answers.swap(done);
    }
    for (auto& answer : answers) {
        try {
            answer->Finish();
        } catch (...) {
            LogException("an answer");
        }
        answer.reset();
    }
    ready.insert(ready.end(), nextTurn.begin(), nextTurn.end());
    nextTurn.clear();
    while (!ready.empty()) {
        std::coroutine_handle<> task = ready.front();
        ready.pop_front();
        task.resume();
    }
}

void Tasks::Start(std::unique_ptr<Job> job) {
    static Workers workers;
    if (useThreads) return workers.Add(std::move(job));
    job->Work();
    HandIn(std::move(job));
}

void Tasks::Finish(const AnyTask& task) {
    for (;;) {
        RunContinuations();
        if (task.IsCompleted()) return;
        std::unique_lock lock(mutex);
        if (nextTurn.empty()) changed.wait_for(lock, std::chrono::milliseconds(10), [] { return !done.empty(); });
    }
}

void Tasks::ResumeNextTurn(std::coroutine_handle<> task) { nextTurn.push_back(task); }
bool Tasks::IsQuitting() { return isQuitting; }
