#pragma once

#include "engine/Component.h"
#include "framework/DeferredServiceQueue.h"

ENUM(ServiceLifetime, App, Scene, GameSession);

// A service that lives as long as the process: begun one after another at the start, ended in reverse order.
class IAppService {
public:
    virtual ServiceLifetime Lifetime() const = 0;
    virtual Task<> InitializeAsync(CancellationToken token) = 0;
    virtual Task<> ShutdownAsync(CancellationToken token) = 0;
protected:
    ~IAppService() = default;
};

// The base of services that a scene lists.
class AppServiceBehaviour : public Component, public IAppService {
public:
    FIELD(ServiceLifetime, _lifetime, ServiceLifetime::App);
    ServiceLifetime Lifetime() const override { return _lifetime; }
    Task<> InitializeAsync(CancellationToken token) override;
    Task<> ShutdownAsync(CancellationToken token) override;
};

// Runs slow start-up work behind the game, see DeferredServiceQueue. Its routines survive scene changes.
class DeferredAppServiceBehaviour : public Component, public IAppService {
public:
    ServiceLifetime Lifetime() const override { return ServiceLifetime::App; }
    Task<> InitializeAsync(CancellationToken token) override;
    Task<> ShutdownAsync(CancellationToken token) override;

    bool EnqueueOnce(const std::string& key, DeferredServiceQueue::Operation operation);
    bool StartDeferredWork();
    Task<> RunRoutineAsync(Routine routine, CancellationToken token = {});  // ends with it, also when it fails
    bool IsStarted() const { return queue && queue->IsStarted(); }
    int PendingCount() const { return queue ? queue->PendingCount() : 0; }

private:
    Routine RunRoutineToCompletion(Routine routine, TaskSource<> completion);
    Task<> ObserveWorker(Task<> worker);
    std::shared_ptr<DeferredServiceQueue> queue;
    std::unique_ptr<CancellationSource> workerCancellation;
    Task<> workerTask;
};
