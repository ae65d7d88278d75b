#include "framework/PelkorBootstrap.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/Scene.h"

COMPONENT(PelkorBootstrap);

// The object's component of this class, or a new one.
template <class T>
static Ref<T> Ensure(Component& owner) {
    if (auto found = owner.Beside<T>()) return found;
    return &owner.ThisObject().Add<T>();
}

// ---- Start ----

void PelkorBootstrap::OnCreated() {
    if (current && current != Ref(this)) {
        isDuplicate = true;
        ThisObject().Destroy();
        return;
    }
    current = this;
    if (_persistBetweenScenes) ThisObject().KeepOverScenes();
}

void PelkorBootstrap::OnFirstFrame() {
    if (!isDuplicate && _initializeOnStart) Start(InitializeOnStart());
}

Routine PelkorBootstrap::InitializeOnStart() { co_await InitializeAsync(); }

Task<> PelkorBootstrap::InitializeAsync() {
    if (!initializationTask) initializationTask = InitializeInternalAsync();
    return initializationTask;
}

Task<> PelkorBootstrap::InitializeInternalAsync() {
    if (isShutdownRequested) co_return;
    lifetimeCancellation = std::make_unique<CancellationSource>();
    CancellationToken token = lifetimeCancellation->Token();
    std::exception_ptr error;
    bool isStopped = false;
    try {
        SetState(BootstrapState::BuildingScope);
        BuildSessionContext();
        CollectAppServices();
        SetState(BootstrapState::InitializingServices);
        for (std::size_t i = 0; i < services.size(); ++i) {
            token.ThrowIfCancelled();
            co_await dynamic_cast<IAppService&>(*services[i]).InitializeAsync(token);
            ++initializedServiceCount;
        }
        token.ThrowIfCancelled();
        SetState(BootstrapState::Ready);
        bool hasEntry = _entrySceneName.find_first_not_of(' ') != std::string::npos;
        if (_loadEntryScene && hasEntry && Scenes::Current().name != _entrySceneName) {
            SetState(BootstrapState::LoadingEntryScene);
            co_await session->Scenes->LoadAsync(SceneRoute(_entrySceneName), token);
            token.ThrowIfCancelled();
            SetState(BootstrapState::Ready);
        }
    } catch (const CancelledError&) {
        error = std::current_exception();
        isStopped = isShutdownRequested;
    } catch (...) {
        error = std::current_exception();
    }
    if (!error) co_return;

    if (!isStopped) failure = error;
    co_await CleanupSessionAsync();
    if (isStopped) co_return;  // the shutdown sets the states
    if (!isShutdownRequested) SetState(BootstrapState::Failed);
    lifetimeCancellation = nullptr;
    std::rethrow_exception(error);
}

void PelkorBootstrap::BuildSessionContext() {
    if (session) throw InvalidOperationError("기존 게임 세션을 종료하기 전에 새 세션을 만들 수 없습니다.");
    if (!tickScheduler) tickScheduler = Ensure<TickScheduler>(*this);
    if (!poolService) poolService = Ensure<PoolService>(*this);
    if (!appClock) appClock = std::make_shared<EngineGameClock>();
    if (!assetProvider) {
        if (_useCatalogAssetProvider) assetProvider = std::make_shared<CatalogAssetProvider>();
        else assetProvider = std::make_shared<ResourcesAssetProvider>();
    }
    if (!sceneFlow) sceneFlow = std::make_shared<EngineSceneFlow>();
    if (!poolSettings && !_poolSettings.empty()) poolSettings = std::make_shared<PoolRuntimeSettings>(_poolSettings.front());
    tickScheduler->Initialize(appClock);
    poolService->Initialize(poolSettings);

    auto events = std::make_shared<EventBus>();
    session = std::make_shared<GameSessionContext>(events, appClock, tickScheduler, poolService, assetProvider, sceneFlow, poolSettings);
    combatRuntime = session->Lifetime->Own(std::make_shared<CombatRuntimeTracker>(events.get()));
    ++sessionGeneration;
}

void PelkorBootstrap::CollectAppServices() {
    services.clear();
    initializedServiceCount = 0;
    if (!deferredServices) deferredServices = Ensure<DeferredAppServiceBehaviour>(*this);
    AddAppService(*deferredServices);
    for (const Ref<Component>& listed : _serviceBehaviours) {
        if (!listed) continue;
        if (!dynamic_cast<IAppService*>(&*listed))
            throw InvalidOperationError("Bootstrap service '" + listed->ThisObject().name + "' must implement IAppService.");
        AddAppService(*listed);
    }
}

void PelkorBootstrap::AddAppService(Component& service) {
    if (dynamic_cast<IAppService&>(service).Lifetime() != ServiceLifetime::App)
        throw InvalidOperationError(std::string("Bootstrap service '") + service.Class().name + "' must use App lifetime.");
    if (std::ranges::find(services, &service) == services.end()) services.push_back(&service);
}

void PelkorBootstrap::SetState(BootstrapState newState) {
    state = newState;
    StateChanged.RaiseGuarded(newState);
}

// ---- Sessions ----

void PelkorBootstrap::ThrowIfSessionChangeUnavailable() const {
    if (!isShutdownRequested && state == BootstrapState::Ready) return;
    throw InvalidOperationError("부트스트랩이 준비 상태가 아니어서 게임 세션을 교체할 수 없습니다. 현재 상태: " + std::string(Name(state)));
}

Task<> PelkorBootstrap::RestartGameSessionAsync(CancellationToken token) {
    token.ThrowIfCancelled();
    co_await sessionTransitionGate.Wait(token);
    Semaphore::Slot slot(sessionTransitionGate);
    ThrowIfSessionChangeUnavailable();
    co_await DisposeCurrentSessionAsync(false, token);
    token.ThrowIfCancelled();
    ThrowIfSessionChangeUnavailable();
    BuildSessionContext();
}

Task<> PelkorBootstrap::EndGameSessionAsync(CancellationToken token) {
    token.ThrowIfCancelled();
    co_await sessionTransitionGate.Wait(token);
    Semaphore::Slot slot(sessionTransitionGate);
    if (isShutdownRequested || state == BootstrapState::Stopped) co_return;
    ThrowIfSessionChangeUnavailable();
    co_await DisposeCurrentSessionAsync(false, token);
}

Task<> PelkorBootstrap::DisposeCurrentSessionAsync(bool releaseUnusedAssets, CancellationToken token) {
    auto ended = session;
    if (!ended) co_return;
    SessionDisposing.RaiseGuarded();
    session = nullptr;
    combatRuntime = nullptr;

    // One step that fails must not keep the others from ending.
    auto guarded = [](auto step) {
        try {
            step();
        } catch (...) {
            LogException("end of the game session");
        }
    };
    guarded([&] { ended->Ticks->Clear(); });
    guarded([&] { ended->Pools->Trim(!ended->PoolSettings || ended->PoolSettings->DestroyActiveOnSessionTrim); });
    if (releaseUnusedAssets) {
        try {
            co_await ended->Lifetime->DisposeAsync(ended->Assets, token);
        } catch (...) {
            LogException("end of the game session");
        }
    } else {
        guarded([&] { ended->Lifetime->Dispose(); });
    }
    guarded([&] { ended->Events->Clear(); });
}

// ---- End ----

Task<> PelkorBootstrap::ShutdownAsync(CancellationToken token) {
    if (token.IsCancelled()) {
        TaskSource<> cancelled;
        cancelled.Cancel();
        return cancelled.task;
    }
    if (shutdownTask) return shutdownTask;
    isShutdownRequested = true;
    if (lifetimeCancellation) lifetimeCancellation->Cancel();
    return shutdownTask = ShutdownInternalAsync();
}

Task<> PelkorBootstrap::ShutdownInternalAsync() {
    SetState(BootstrapState::ShuttingDown);
    try {
        if (initializationTask && !initializationTask.IsCompleted()) co_await initializationTask;
    } catch (...) {  // it has been told to whoever started it
    }
    try {
        co_await CleanupSessionAsync();
    } catch (...) {
        LogException("shutdown");
    }
    SetState(BootstrapState::Stopped);
    lifetimeCancellation = nullptr;
}

Task<> PelkorBootstrap::CleanupSessionAsync() {
    if (!cleanupTask) cleanupTask = CleanupSessionInternalAsync();
    return cleanupTask;
}

Task<> PelkorBootstrap::CleanupSessionInternalAsync() {
    if (lifetimeCancellation) lifetimeCancellation->Cancel();
    try {
        if (session) session->Ticks->Clear();
    } catch (...) {  // the services must be shut down all the same
        LogException("end of the game session");
    }
    co_await ShutdownInitializedServicesAsync();
    co_await sessionTransitionGate.Wait();
    Semaphore::Slot slot(sessionTransitionGate);
    co_await DisposeCurrentSessionAsync(true, {});
}

Task<> PelkorBootstrap::ShutdownInitializedServicesAsync() {
    for (int i = initializedServiceCount - 1; i >= 0; --i) {
        try {
            co_await dynamic_cast<IAppService&>(*services[static_cast<std::size_t>(i)]).ShutdownAsync({});
        } catch (...) {
            LogException("shutdown of an app service");
        }
    }
    initializedServiceCount = 0;
    services.clear();
}

void PelkorBootstrap::OnDestroyed() {
    if (isDuplicate) return;
    if (session) SessionDisposing.RaiseGuarded();
    if (current == Ref(this)) current = nullptr;
    StateChanged.Clear();
    SessionDisposing.Clear();
    if (state != BootstrapState::Stopped && state != BootstrapState::NotStarted) {
        Engine::EndAfter(ObserveShutdown(ShutdownAsync()));
    } else if (lifetimeCancellation) {
        lifetimeCancellation->Cancel();
        lifetimeCancellation = nullptr;
    }
}

Task<> PelkorBootstrap::ObserveShutdown(Task<> task) {
    try {
        co_await task;
    } catch (...) {
        LogException("shutdown");
    }
}

static const AtStart reset(AtStart::ResetStatics, [] {
    if (auto bootstrap = PelkorBootstrap::CompatibilityCurrent()) bootstrap->ThisObject().Destroy();
});
