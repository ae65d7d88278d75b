/*
 * Declares the component that holds the process-wide state: a lifecycle state, the app services,
 * and the current game session with its combat tracker. Callers start it, shut it down or change
 * the session through tasks, and can follow it through two events. Scene preparation reaches it
 * through the static accessor and waits for a session task before it reports the scene as ready.
 */
#pragma once

#include "engine/Event.h"
#include "framework/AppService.h"
#include "framework/CombatEvents.h"
#include "framework/GameSession.h"

ENUM(BootstrapState, NotStarted, BuildingScope, InitializingServices, Ready, LoadingEntryScene, ShuttingDown, Stopped, Failed);

// The root of the process, on an object that survives all scenes: it starts the app services, loads the first scene, and
// owns the one game session there is at a time.
class PelkorBootstrap : public Component {
public:
    FIELD(bool, _persistBetweenScenes, true);
    FIELD(bool, _initializeOnStart, true);
    FIELD(bool, _loadEntryScene, true);
    FIELD(std::string, _entrySceneName, "0.Splash");
    FIELD(bool, _useCatalogAssetProvider, true);
    FIELD(std::vector<PoolRuntimeSettings>, _poolSettings, {});  // one, or none
    FIELD(std::vector<Ref<Component>>, _serviceBehaviours, {});

    // Empty when no bootstrap is registered, so test it before use; PrepareForScene then goes on
    // without any session work.
    static Ref<PelkorBootstrap> CompatibilityCurrent() { return current; }
    BootstrapState State() const { return state; }
    std::exception_ptr Failure() const { return failure; }
    // A reference to the member itself, which shows another session once the member is reassigned.
    // Copy the shared_ptr to hold on to one session across a wait.
    const std::shared_ptr<GameSessionContext>& SessionContext() const { return session; }
    const std::shared_ptr<CombatRuntimeTracker>& CombatRuntime() const { return combatRuntime; }
    Ref<DeferredAppServiceBehaviour> DeferredServices() const { return deferredServices; }
    int SessionGeneration() const { return sessionGeneration; }  // one more for each session built

    Event<BootstrapState> StateChanged;
    Event<> SessionDisposing;

    Task<> InitializeAsync();
    Task<> ShutdownAsync(CancellationToken token = {});
    // Be ready for a throw at the call as well as for a task that ends cancelled or faulted;
    // PrepareForScene handles all three.
    Task<> RestartGameSessionAsync(CancellationToken token = {});
    Task<> EndGameSessionAsync(CancellationToken token = {});

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnDestroyed() override;

private:
    Routine InitializeOnStart();
    Task<> InitializeInternalAsync();
    Task<> ShutdownInternalAsync();
    Task<> CleanupSessionAsync();
    Task<> CleanupSessionInternalAsync();
    Task<> ShutdownInitializedServicesAsync();
    Task<> DisposeCurrentSessionAsync(bool releaseUnusedAssets, CancellationToken token);
    Task<> ObserveShutdown(Task<> task);
    void BuildSessionContext();
    void CollectAppServices();
    void AddAppService(Component& service);
    void SetState(BootstrapState newState);
    void ThrowIfSessionChangeUnavailable() const;

    static inline Ref<PelkorBootstrap> current;
    BootstrapState state = BootstrapState::NotStarted;
    // Null while no exception is stored. std::rethrow_exception needs one that is not null, so
    // test it first.
    std::exception_ptr failure;
    std::shared_ptr<GameSessionContext> session;
    std::shared_ptr<CombatRuntimeTracker> combatRuntime;
    int sessionGeneration = 0;

    // Plain pointers: they own nothing and do not turn empty when a component is destroyed.
    std::vector<Component*> services;
    int initializedServiceCount = 0;
    std::unique_ptr<CancellationSource> lifetimeCancellation;
    // A single permit, so whoever waits for it goes on only after the holder has given it back.
    Semaphore sessionTransitionGate{1};
    Task<> initializationTask, shutdownTask, cleanupTask;
    std::shared_ptr<IGameClock> appClock;
    std::shared_ptr<IAssetProvider> assetProvider;
    std::shared_ptr<ISceneFlow> sceneFlow;
    std::shared_ptr<PoolRuntimeSettings> poolSettings;
    Ref<TickScheduler> tickScheduler;
    Ref<PoolService> poolService;
    Ref<DeferredAppServiceBehaviour> deferredServices;
    bool isDuplicate = false, isShutdownRequested = false;
};
