#include "framework/AppService.h"

#include "framework/Logger.h"

COMPONENT(AppServiceBehaviour);
COMPONENT(DeferredAppServiceBehaviour);

Task<> AppServiceBehaviour::InitializeAsync(CancellationToken) { co_return; }
Task<> AppServiceBehaviour::ShutdownAsync(CancellationToken) { co_return; }

Task<> DeferredAppServiceBehaviour::InitializeAsync(CancellationToken token) {
    token.ThrowIfCancelled();
    if (queue) co_return;
    queue = std::make_shared<DeferredServiceQueue>();
    queue->WorkFailed.push_back([](const std::string& key, const std::exception_ptr& error) {
        Logger::Error("[Bootstrap] 지연 초기화 작업 실패: " + key);
        try {
            std::rethrow_exception(error);
        } catch (...) {
            LogException(key);
        }
    });
    workerCancellation = std::make_unique<CancellationSource>(std::initializer_list{token});
}

bool DeferredAppServiceBehaviour::EnqueueOnce(const std::string& key, DeferredServiceQueue::Operation operation) {
    return queue && queue->EnqueueOnce(key, std::move(operation));
}

bool DeferredAppServiceBehaviour::StartDeferredWork() {
    if (!queue || workerCancellation->IsCancelled()) return false;
    if (workerTask) return true;
    workerTask = queue->StartAsync(workerCancellation->Token());
    ObserveWorker(workerTask).Forget();
    return true;
}

Task<> DeferredAppServiceBehaviour::ObserveWorker(Task<> worker) {
    try {
        co_await worker;
    } catch (const CancelledError&) {  // that is how it ends
    } catch (...) {
        LogException("deferred work");
    }
}

// The routine ends with the token, inside the call that cancels it: what it uses may be gone right afterwards.
Task<> DeferredAppServiceBehaviour::RunRoutineAsync(Routine routine, CancellationToken token) {
    token.ThrowIfCancelled();
    TaskSource<> completion("RunRoutineAsync");
    Task<> ended = completion.task;  // cancelled when the routine is dropped, which alone holds the other end
    RoutineHandle running = Start(RunRoutineToCompletion(std::move(routine), std::move(completion)));
    CancellationCallback stop(token, [&] { running.Stop(); });
    co_await ended;
}

Routine DeferredAppServiceBehaviour::RunRoutineToCompletion(Routine routine, TaskSource<> completion) {
    try {
        co_await std::move(routine);
        completion.Complete();
    } catch (...) {
        completion.Fail(std::current_exception());
    }
}

Task<> DeferredAppServiceBehaviour::ShutdownAsync(CancellationToken) {
    if (!queue) co_return;
    queue->StopAccepting();
    workerCancellation->Cancel();
    try {
        if (workerTask) co_await workerTask;
    } catch (const CancelledError&) {
    }
    queue = nullptr;
    workerTask = {};
    workerCancellation = nullptr;
}
