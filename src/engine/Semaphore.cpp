#include "engine/Semaphore.h"

Task<> Semaphore::Wait(const CancellationToken& token) {
    waiters.remove_if([](const Waiter& waiter) { return waiter.entry.task.IsCompleted(); });  // those that gave up
    Task<> task = waiters.emplace_back(token).entry.task;
    if (TryWait()) Release();  // to this one, unless its token is cancelled already
    return task;
}

void Semaphore::Release() {
    while (!waiters.empty()) {
        TaskSource<> next = waiters.front().entry;
        waiters.pop_front();
        if (next.Complete()) return;
    }
    ++free;
}
