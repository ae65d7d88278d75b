/*
 * Checks the life of the application from its bootstrap down to single pieces of deferred work.
 * The bootstrap begins its services in order and ends them backwards, and it holds a game session
 * that is replaced or ended while the application's own services stay. A session's resources are
 * owned by a scope, and slow work goes through a queue or a routine tied to a cancellation token.
 * Steps append to one shared string, so order and repetition can be compared as text.
 */
#include <gtest/gtest.h>

#include "Logged.h"
#include "engine/Engine.h"
#include "framework/PelkorBootstrap.h"

namespace {

std::string said;

struct Resource : IDisposable {
    explicit Resource(std::string name) : name(std::move(name)) {}
    void Dispose() override {
        // The name is written before the error, so the log shows that the stuck one was reached
        // too.
        said += name;
        if (name == "!") throw Error("stuck");
    }
    std::string name;
};

struct Worker : AppServiceBehaviour {
    Task<> InitializeAsync(CancellationToken) override {
        said += "+" + ThisObject().name;
        // The failure comes a turn after the start, so a failing worker still appears among those
        // begun.
        co_await NextTurn;
        if (fails) throw Error("no worker");
    }
    Task<> ShutdownAsync(CancellationToken) override {
        said += "-" + ThisObject().name;
        if (fails) throw Error("no end");
        co_return;
    }
    bool fails = false;
};
COMPONENT(Worker);

class Session : public testing::Test {
protected:
    Session() {
        said.clear();
        // The bootstrap must not begin by itself or load a scene; the tests decide when it is
        // initialized, and one asks the gate before that.
        bootstrap._initializeOnStart = bootstrap._loadEntryScene = false;
    }
    template <class T> static void Finish(const Task<T>& task) { Tasks::Finish(task); }
    // The comma matters: the task is run to its end first, and only then is its text read. A task
    // without a failure gives an empty text.
    static std::string Why(const Task<>& task) { return Finish(task), task.FailureText(); }

    // What the gate answers before a change to this scene.
    bool Gate(const char* scene) {
        // Stays empty until the callback answers, within five frames at most. Without an answer,
        // value throws and the test fails instead of taking silence for a no.
        std::optional<bool> isReady;
        auto& traveller = Object::Make("Traveller").Add<AppServiceBehaviour>();
        traveller.Start(GameSessionBinding::PrepareForScene(scene, [&](bool ready) { isReady = ready; }));
        for (int i = 0; i < 5 && !isReady; ++i) Engine::Frame(0.1);
        return isReady.value();
    }

    PelkorBootstrap& bootstrap = Object::Make("Bootstrap").Add<PelkorBootstrap>();
};

TEST_F(Session, ServicesBeginInOrderAndEndBackwards) {
    struct Case { const char* failing; ServiceLifetime lifetime; BootstrapState state; const char *begun, *ended; };
    // When b fails, a is ended within the initialization itself and c is never begun, so the later
    // shutdown has nothing to do. A service with a scene's lifetime is refused before any service
    // begins, which leaves both texts empty.
    for (auto& [failing, lifetime, state, begun, ended] : {
             Case{"", ServiceLifetime::App, BootstrapState::Ready, "+a+b+c", "-c-b-a"},
             {"b", ServiceLifetime::App, BootstrapState::Failed, "+a+b-a", ""},
             {"", ServiceLifetime::Scene, BootstrapState::Failed, "", ""}}) {
        said.clear();
        // The bootstrap left by the fixture or by the previous case has to go first, because a
        // second one does not survive beside it.
        PelkorBootstrap::CompatibilityCurrent()->ThisObject().Destroy();
        auto& fresh = Object::Make("Bootstrap").Add<PelkorBootstrap>();
        fresh._initializeOnStart = fresh._loadEntryScene = false;
        EXPECT_FALSE(Ref(&Object::Make("Second").Add<PelkorBootstrap>())) << "there is one already";
        for (const char* name : {"a", "b", "c"}) {
            auto& worker = Object::Make(name).Add<Worker>();
            worker.fails = name == std::string(failing);
            if (*name == 'c') worker._lifetime = lifetime;
            // The workers are listed twice on purpose; the expected texts name them once, so
            // duplicates are dropped.
            for (int twice = 0; twice < 2; ++twice) fresh._serviceBehaviours.push_back(&worker);
        }
        Task<> task = fresh.InitializeAsync();
        EXPECT_EQ(fresh.InitializeAsync(), task);
        Finish(task);
        EXPECT_EQ(fresh.State(), state);
        EXPECT_EQ(bool(fresh.Failure()), task.IsFaulted());
        EXPECT_EQ(bool(fresh.SessionContext()), state == BootstrapState::Ready);
        EXPECT_EQ(said, begun);
        said.clear();
        Finish(fresh.ShutdownAsync());
        EXPECT_EQ(fresh.State(), BootstrapState::Stopped);
        EXPECT_EQ(said, ended);
        EXPECT_FALSE(fresh.SessionContext());
    }
}

TEST_F(Session, OneFollowsTheOther) {
    Finish(bootstrap.InitializeAsync());
    // Kept past the end of its session, so that its parts can be compared with those of the last
    // one.
    const auto first = bootstrap.SessionContext();
    first->Lifetime->Own(std::make_shared<Resource>("a"));
    // The second restart is asked for before the first has finished. Both take place, one after
    // the other: generation 1 becomes 3, while the first session's resource is disposed once.
    Task<> one = bootstrap.RestartGameSessionAsync(), two = bootstrap.RestartGameSessionAsync();
    Finish(one), Finish(two);
    EXPECT_EQ(bootstrap.SessionGeneration(), 3);
    EXPECT_EQ(said, "a");
    const auto& last = bootstrap.SessionContext();
    // Events, maps and owned resources belong to one session and must be new. Ticks, pools, assets
    // and the clock belong to the application and are carried over.
    EXPECT_TRUE(last->Events != first->Events && last->Maps != first->Maps && last->Lifetime != first->Lifetime);
    EXPECT_TRUE(last->Ticks == first->Ticks && last->Pools == first->Pools && last->Assets == first->Assets &&
                last->Clock == first->Clock);

    // The shutdown is deliberately not awaited yet. A restart is refused from here on, but ending
    // the session still succeeds.
    Task<> end = bootstrap.ShutdownAsync();
    const std::string notReady = "부트스트랩이 준비 상태가 아니어서 게임 세션을 교체할 수 없습니다. 현재 상태: ";
    // Only the beginning is compared, as the state named at the end may still change during the
    // shutdown. Once it is over, the text must end in "Stopped".
    EXPECT_TRUE(Why(bootstrap.RestartGameSessionAsync()).starts_with(notReady));
    EXPECT_EQ(Why(bootstrap.EndGameSessionAsync()), "");
    Finish(end);
    EXPECT_EQ(Why(bootstrap.RestartGameSessionAsync()), notReady + "Stopped");
}

TEST_F(Session, EveryGameplaySceneHasItsOwn) {
    // The bootstrap exists but is not initialized, so the gate refuses the scene and logs why.
    EXPECT_FALSE(Gate("Game"));
    EXPECT_NE(Logged().find("[LegacyGameSessionBinding] 'Game' 씬의 게임 세션 준비에 실패했습니다: "), std::string::npos);
    Finish(bootstrap.InitializeAsync());
    struct Case { const char* scene; int generation; bool hasSession; };
    // Entering a gameplay scene replaces the session even if the scene is the same, so "Game"
    // twice gives 2 and then 3. Other scenes end the session and leave the number alone. The
    // comparison is case-sensitive: "game" gets no session.
    for (auto [scene, generation, hasSession] : {Case{"Game", 2, true},
                                                 {"Game", 3, true},
                                                 {"0.Splash", 3, false},
                                                 {"0.Splash", 3, false},
                                                 {"1.Tutorial", 4, true},
                                                 {"game", 4, false},
                                                 {"2.Tutorial", 5, true}}) {
        EXPECT_TRUE(Gate(scene));
        EXPECT_EQ(bootstrap.SessionGeneration(), generation) << scene;
        EXPECT_EQ(bool(bootstrap.SessionContext()), hasSession) << scene;
    }
    bootstrap.ThisObject().Destroy();
    EXPECT_TRUE(Gate("Game")) << "a scene that is played alone";
}

TEST_F(Session, DisposesWhatItOwnsNewestFirst) {
    auto scope = std::make_shared<SessionResourceScope>();
    auto twice = scope->Own(std::make_shared<Resource>("a"));
    for (const char* name : {"b", "!", "c"}) scope->Own(std::make_shared<Resource>(name));
    // The same resource is now owned twice, as the oldest and the newest entry. Release disposes
    // it and removes the newest, which leaves a, b, ! and c. These end backwards, so the text
    // grows from "a" to "ac!ba", and the error of "!" does not keep b and a from their turn.
    scope->Own(twice);
    EXPECT_TRUE(scope->Release(twice));
    EXPECT_EQ(said, "a");
    EXPECT_EQ(scope->OwnedResourceCount(), 4);
    scope->Dispose(), scope->Dispose();
    EXPECT_EQ(said, "ac!ba");
    EXPECT_FALSE(scope->Release(twice));
    EXPECT_THROW(scope->Own(std::make_shared<Resource>("d")), DisposedError);
    EXPECT_EQ(said, "ac!bad") << "who comes too late is disposed all the same";
}

Task<> Fail() {
    co_await NextTurn;
    // Looks like a cancellation although no token was cancelled. The queue has to report it as a
    // failure and go on.
    throw CancelledError();
}

static Routine Knock(int frames) {
    for (int i = 0; i < frames; ++i) {
        said += "k";
        co_await NextFrame;
    }
    throw Error("nobody in");
}

TEST_F(Session, ARoutineOfDeferredWorkEndsWithItsToken) {
    auto& services = Object::Make("Services").Add<DeferredAppServiceBehaviour>();
    CancellationSource source;
    // This call and one frame make two knocks. The token is checked before the routine goes on, so
    // the frame after the cancellation adds none.
    Task<> cancelled = services.RunRoutineAsync(Knock(9), source.Token());
    Engine::Frame(0.1);
    EXPECT_EQ(said, "kk");
    source.Cancel();
    Engine::Frame(0.1);
    EXPECT_TRUE(cancelled.IsCancelled());
    // The token is already cancelled, so the routine ends without a single knock.
    EXPECT_TRUE(services.RunRoutineAsync(Knock(9), source.Token()).IsCancelled());
    EXPECT_EQ(said, "kk") << "it went on without its owner";
    EXPECT_EQ(Why(services.RunRoutineAsync(Knock(0))), "nobody in");
}

TEST_F(Session, DeferredWorkRunsOnceAndOneAfterAnother) {
    auto queue = std::make_shared<DeferredServiceQueue>();
    // A listener that throws must neither keep the next listener from hearing of the failure nor
    // stop the queue.
    queue->WorkFailed.push_back([](const std::string&, const std::exception_ptr&) { throw Error("nobody listens"); });
    queue->WorkFailed.push_back([](const std::string& key, const std::exception_ptr&) { said += key + " failed "; });
    TaskSource<> held;
    EXPECT_TRUE(queue->EnqueueOnce("A", [&](CancellationToken) { return said += "A ", held.task; }));
    // A known key is accepted but its work is not queued: "again" never appears, and the count
    // below is 4. Keys are case-sensitive, so "a" is a piece of its own.
    EXPECT_TRUE(queue->EnqueueOnce("A", [](CancellationToken) { return said += "again ", Task<>(); }));
    EXPECT_TRUE(queue->EnqueueOnce("a", [](CancellationToken) { return said += "a ", Fail(); }));
    // This one throws before it returns any task, which has to be reported just like an error from
    // a running one.
    EXPECT_TRUE(queue->EnqueueOnce("b", [](CancellationToken) -> Task<> { throw Error("b"); }));
    EXPECT_TRUE(queue->EnqueueOnce("c", [](CancellationToken) { return said += "c ", Task<>(); }));
    EXPECT_EQ(queue->PendingCount(), 4);
    EXPECT_THROW(queue->EnqueueOnce(" ", {}), ArgumentError);

    CancellationSource source;
    Task<> worker = queue->StartAsync(source.Token());
    EXPECT_EQ(said, "") << "it yields first";
    EXPECT_EQ(queue->StartAsync(), worker);
    // The first piece is still held, so however often continuations run, nothing behind it may
    // start.
    for (int i = 0; i < 5; ++i) Tasks::RunContinuations();
    EXPECT_EQ(said, "A ");
    held.Complete();
    for (int i = 0; i < 5; ++i) Tasks::RunContinuations();
    EXPECT_EQ(said, "A a a failed b failed c ");

    queue->StopAccepting();
    EXPECT_FALSE(queue->EnqueueOnce("d", [](CancellationToken) { return Task<>(); }));
    // The worker has run out of work but is still waiting, so it ends as cancelled and not as
    // completed.
    source.Cancel();
    Finish(worker);
    EXPECT_TRUE(worker.IsCancelled());
}

}  // namespace
