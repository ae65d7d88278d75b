/*
 * Runs queued operations one at a time in a single worker task. EnqueueOnce releases the semaphore
 * once per item and RunAsync waits once per item, so there is an item at the front when it takes
 * one. A failed operation is reported to the WorkFailed listeners and the loop goes on until its
 * token is cancelled.
 */
#include "framework/DeferredServiceQueue.h"

bool DeferredServiceQueue::EnqueueOnce(const std::string& key, Operation operation) {
    if (key.find_first_not_of(" \t\r\n") == key.npos) throw ArgumentError("key", "지연 작업 키는 비어 있을 수 없습니다.");
    if (!operation) throw ArgumentNullError("operation");
    if (!isAccepting) return false;
    // A known key is reported as accepted but not queued again, even after its work has failed.
    if (!scheduledKeys.insert(key).second) return true;
    pending.push_back({key, std::move(operation)});
    workSignal.Release();
    return true;
}

Task<> DeferredServiceQueue::StartAsync(CancellationToken token) {
    // Later callers get the first worker's task; their token is not used.
    if (worker) return worker;
    if (!isAccepting) throw InvalidOperationError("종료 준비가 시작된 지연 작업 큐는 실행할 수 없습니다.");
    return worker = RunAsync(token);
}

Task<> DeferredServiceQueue::RunAsync(CancellationToken token) {
    co_await NextTurn;
    for (;;) {
        co_await workSignal.Wait(token);
        token.ThrowIfCancelled();
        WorkItem item = std::move(pending.front());
        pending.pop_front();
        std::exception_ptr error;
        try {
            if (Task<> work = item.operation(token)) co_await work;
        } catch (const CancelledError&) {
            // Cancelling the worker ends the loop; an operation that is cancelled on its own is
            // only a failure.
            if (token.IsCancelled()) throw;
            error = std::current_exception();
        } catch (...) {
            error = std::current_exception();
        }
        if (error) NotifyWorkFailed(item.key, error);
    }
}

void DeferredServiceQueue::NotifyWorkFailed(const std::string& key, const std::exception_ptr& error) {
    for (const FailureListener& listener : std::vector(WorkFailed)) {
        try {
            listener(key, error);
        } catch (...) {  // a report that fails must not stop the work behind it
        }
    }
}
