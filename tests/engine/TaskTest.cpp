#include "engine/Task.h"

#include <gtest/gtest.h>

#include <thread>

#include "Logged.h"
#include "engine/Component.h"
#include "engine/Engine.h"
#include "engine/Semaphore.h"
#include "engine/Within.h"

namespace {

std::string said;

Task<std::string> Answer(Task<int> question) { co_return "got " + std::to_string(co_await question); }

Task<> Count(int turns) {
    for (int i = 0; i < turns; ++i) {
        said += std::to_string(i) + " ";
        co_await NextTurn;
    }
}

Task<> Say(std::string word, Task<> after) {
    co_await after;
    said += word + " ";
}

Task<> Enter(std::shared_ptr<Semaphore> gate, std::string word, Task<> work, CancellationToken token) {
    co_await gate->Wait(token);
    Semaphore::Slot slot(*gate);
    said += word + "+ ";
    co_await work;
    said += word + "- ";
}

struct Asker : Component {
    Routine Ask(Task<int> question) {
        said += "ask ";
        said += std::to_string(co_await question) + " ";
    }
    Task<> Remember(Task<> signal) {
        co_await signal;
        said += ThisObject().name;
    }
};
COMPONENT(Asker);

class TaskTest : public testing::Test {
protected:
    TaskTest() { said.clear(); }
};

TEST_F(TaskTest, EndsCompletedFailedOrCancelled) {
    struct Case {
        const char* name;
        std::function<void(const TaskSource<int>&)> end;
        bool isFaulted, isCancelled;
        const char* result;
    };
    const Case cases[] = {
        {"value", [](auto& source) { source.Complete(3); }, false, false, "got 3"},
        {"only the first end counts", [](auto& source) { source.Complete(3), source.Cancel(); }, false, false, "got 3"},
        {"error", [](auto& source) { source.Fail(FormatError("bad")); }, true, false, "bad"},
        {"cancelled", [](auto& source) { source.Cancel(); }, false, true, "cancelled: question"},
        {"failed with a cancellation", [](auto& source) { source.Fail(CancelledError("late")); }, false, true, "late"},
    };
    for (const Case& test : cases) {
        TaskSource<int> source("question");
        Task<std::string> answer = Answer(source.task);
        Tasks::RunContinuations();
        EXPECT_FALSE(answer.IsCompleted());
        EXPECT_THROW(answer.Result(), InvalidOperationError);
        test.end(source);
        EXPECT_FALSE(answer.IsCompleted()) << "nothing goes on inside the call that ends a task: " << test.name;
        Tasks::RunContinuations();
        EXPECT_EQ(answer.IsFaulted(), test.isFaulted) << test.name;
        EXPECT_EQ(answer.IsCancelled(), test.isCancelled) << test.name;
        try {
            EXPECT_EQ(answer.Result(), test.result) << test.name;
        } catch (const Error& error) {
            EXPECT_STREQ(error.what(), test.result) << test.name;
        }
    }
}

TEST_F(TaskTest, ManyWaitAndGoOnInOrder) {
    TaskSource<> source;
    Task<> first = Say("a", source.task), second = Say("b", first);
    Say("c", source.task).Forget();
    source.Complete();
    Tasks::RunContinuations();
    EXPECT_EQ(said, "a c b ");
    Say("d", second).Forget();
    EXPECT_EQ(said, "a c b d ") << "nobody waits for what has ended";
}

TEST_F(TaskTest, YieldsToTheNextFrame) {
    Task<> count = Count(3);
    EXPECT_EQ(said, "0 ");
    Tasks::RunContinuations();
    EXPECT_EQ(said, "0 1 ");
    Tasks::Finish(count);
    EXPECT_EQ(said, "0 1 2 ");
}

TEST_F(TaskTest, EndsCancelledWhenNobodyCanEndIt) {
    Task<std::string> answer = Answer(TaskSource<int>().task);
    Tasks::RunContinuations();
    EXPECT_TRUE(answer.IsCancelled());
}

TEST_F(TaskTest, LogsOnlyErrorsThatNobodyLookedAt) {
    for (bool isLookedAt : {true, false}) {
        TaskSource<int> source;
        Task<std::string> answer = Answer(source.task);
        source.Fail(Error(isLookedAt ? "seen" : "unseen"));
        Tasks::RunContinuations();
        if (isLookedAt) EXPECT_EQ(answer.FailureText(), "seen");
    }
    std::string log = Logged();
    EXPECT_EQ(log.find(" seen"), log.npos) << log;
    EXPECT_NE(log.find("Answer: unseen"), log.npos) << log;
}

TEST_F(TaskTest, RoutineWaitsAtLeastAFrame) {
    Object& object = Object::Make("asker");
    Ref<Asker> asker = &object.Add<Asker>();
    object.SetActive(true);
    TaskSource<int> source;
    source.Complete(3);
    asker->Start(asker->Ask(source.task));
    EXPECT_EQ(said, "ask ");
    Engine::Frame(0.1);
    EXPECT_EQ(said, "ask 3 ");

    TaskSource<> late;
    asker->Remember(late.task).Forget();
    object.Destroy();
    Engine::Frame(0.1);
    late.Complete();
    Tasks::RunContinuations();
    EXPECT_EQ(said, "ask 3 asker") << "a task keeps its component's memory";
    Engine::Frame(0.1);
    EXPECT_THROW(asker->ThisObject(), MissingReferenceError);
}

TEST_F(TaskTest, RunsWorkOnAnotherThread) {
    for (bool threads : {true, false}) {
        Tasks::useThreads = threads;
        auto work = std::make_unique<int>(20);
        Task<std::unique_ptr<int>> task = Tasks::Run([work = std::move(work)]() mutable {
            *work += 1;
            return std::move(work);
        });
        auto thread = Tasks::Run([] { return std::this_thread::get_id(); });
        auto failure = Tasks::Run([] { throw FormatError("bad"); });
        EXPECT_FALSE(task.IsCompleted());
        for (const AnyTask& each : {AnyTask(task), AnyTask(thread), AnyTask(failure)}) Tasks::Finish(each);
        EXPECT_EQ(*task.Result(), 21);
        EXPECT_NE(thread.Result() == std::this_thread::get_id(), threads);
        EXPECT_THROW(failure.Result(), FormatError);
    }
    Tasks::useThreads = true;
}

TEST_F(TaskTest, SemaphoreLetsInOneByOne) {
    auto gate = std::make_shared<Semaphore>(1);
    TaskSource<> work;
    CancellationSource impatient;
    Task<> a = Enter(gate, "a", work.task, {});
    Task<> b = Enter(gate, "b", work.task, impatient.Token());
    Task<> c = Enter(gate, "c", work.task, {});
    EXPECT_FALSE(gate->TryWait());
    impatient.Cancel();
    work.Complete();
    Tasks::RunContinuations();
    EXPECT_EQ(said, "a+ a- c+ c- ");
    EXPECT_TRUE(b.IsCancelled());
    EXPECT_TRUE(gate->Wait(impatient.Token()).IsCancelled());
    EXPECT_TRUE(gate->TryWait());
    Task<> d = gate->Wait();
    gate = nullptr;
    EXPECT_TRUE(d.IsCancelled());
}

TEST_F(TaskTest, CancellationReachesLinkedSourcesAndCallbacks) {
    CancellationSource app;
    CancellationSource session({app.Token(), CancellationToken()});
    CancellationCallback heard(session.Token(), [] { said += "heard "; });
    { CancellationCallback left(session.Token(), [] { said += "never "; }); }
    session.Token().ThrowIfCancelled();
    app.Cancel();
    app.Cancel();
    EXPECT_THROW(session.Token().ThrowIfCancelled(), CancelledError);
    CancellationCallback late(session.Token(), [] { said += "late "; });
    EXPECT_EQ(said, "heard late ");
}

TEST_F(TaskTest, WaitsNoLongerThanTheAnswerMatters) {
    TaskSource<int> quick, late, foreign;
    CancellationSource account;
    auto inTime = Within(5, quick.task), tooLate = Within(5, late.task), ofAnother = Within(5, foreign.task, account.Token());
    Clock::unscaledTime += 4.9;
    Tasks::RunContinuations();
    quick.Complete(7);
    foreign.Complete(8);
    account.Cancel();
    Tasks::RunContinuations();
    EXPECT_EQ(inTime.Result(), 7);
    EXPECT_TRUE(ofAnother.IsCancelled());
    EXPECT_FALSE(tooLate.IsCompleted());
    Clock::unscaledTime += 0.2;
    Tasks::RunContinuations();
    EXPECT_THROW(tooLate.Result(), TimeoutError);
    late.Fail(Error("nobody cares"));
    late = {};
    Tasks::RunContinuations();
    EXPECT_EQ(Logged(), "");
}

}  // namespace
