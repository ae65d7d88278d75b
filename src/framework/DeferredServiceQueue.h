#pragma once

#include <deque>
#include <set>
#include <string>

#include "engine/Semaphore.h"

// Slow start-up work, one after another behind the game. A key is accepted once and for all.
class DeferredServiceQueue : public std::enable_shared_from_this<DeferredServiceQueue> {
public:
    using Operation = std::function<Task<>(CancellationToken)>;
    using FailureListener = std::function<void(const std::string& key, const std::exception_ptr& error)>;

    bool EnqueueOnce(const std::string& key, Operation operation);  // false when it takes no more work
    Task<> StartAsync(CancellationToken token = {});                // the worker's task, the same each time
    void StopAccepting() { isAccepting = false; }
    int PendingCount() const { return static_cast<int>(pending.size()); }
    bool IsStarted() const { return bool(worker); }

    std::vector<FailureListener> WorkFailed;

private:
    struct WorkItem { std::string key; Operation operation; };
    Task<> RunAsync(CancellationToken token);
    void NotifyWorkFailed(const std::string& key, const std::exception_ptr& error);

    std::deque<WorkItem> pending;
    std::set<std::string> scheduledKeys;
    Semaphore workSignal{0};
    Task<> worker;
    bool isAccepting = true;
};
