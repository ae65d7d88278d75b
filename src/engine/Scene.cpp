#include "engine/Scene.h"

#include <algorithm>

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"
#include "engine/Log.h"
#include "engine/ObjectReader.h"

struct SceneLoad::State {
    enum Stage { Waiting, Read, Done, Failed } stage = Waiting;
    std::string name;
    SceneMode mode = SceneMode::Replace;
    bool isAllowed = true;
    std::vector<Object*> roots;  // without a scene until it is activated
    std::string problem;
};

namespace {

using Load = SceneLoad::State;

// What was asked for, in order: a load, or the name of a scene to unload.
struct Request {
    std::shared_ptr<Load> load;
    std::string unload;
};
std::vector<Request> requests;
std::int64_t lastHandle = Scenes::persistent;
std::vector<Scene> scenes{{++lastHandle, ""}};
std::int64_t current = lastHandle;

void Fail(Load& load, std::string problem) {
    load.stage = Load::Failed;
    load.problem = std::move(problem);
    for (Object* root : std::exchange(load.roots, {})) Hooks::Discard(*root);
}

void Read(Load& load) {
    Loading loading;
    try {
        load.roots = ObjectReader::ReadScene(loading, load.name);
        for (const std::string& problem : loading.problems) Log::Error(problem);
        load.stage = Load::Read;
        if (load.roots.empty() && !loading.problems.empty()) {
            Log::NoteException(loading.problems.front());
            Fail(load, loading.problems.front());
        }
    } catch (const std::exception& error) {
        LogException("scene " + load.name);
        Fail(load, error.what());
    }
}

void DestroyObjectsOf(const std::vector<Scene>& gone) {
    for (int round = 0; round < 100; ++round) {  // hooks can make new objects
        std::vector<Object*> roots;
        for (Object* root : Hooks::Roots())
            if (std::ranges::find(gone, root->SceneHandle(), &Scene::handle) != gone.end()) roots.push_back(root);
        if (roots.empty()) return;
        Hooks::DestroyTogether(roots);
    }
    Log::Error("objects that are destroyed with their scene make new ones for ever");
}

void Activate(Load& load) {
    const Scene scene{++lastHandle, load.name};
    std::vector<Scene> old;
    if (load.mode == SceneMode::Replace) {
        old = scenes;
        DestroyObjectsOf(old);
        scenes.clear();
        current = scene.handle;
    }
    scenes.push_back(scene);
    for (const Scene& gone : old) Scenes::Unloaded.RaiseGuarded(gone);
    Hooks::Enter(std::exchange(load.roots, {}), scene.handle);
    load.stage = Load::Done;
    Scenes::Loaded.RaiseGuarded(scene, load.mode);
}

void Unload(const std::string& name) {
    auto found = std::ranges::find(scenes, name, &Scene::name);
    if (found == scenes.end()) return;
    const Scene gone = *found;
    DestroyObjectsOf({gone});
    std::erase_if(scenes, [&](auto& scene) { return scene.handle == gone.handle; });
    if (scenes.empty()) scenes.push_back({++lastHandle, ""});
    if (current == gone.handle) current = scenes.back().handle;
    Scenes::Unloaded.RaiseGuarded(gone);
}

const AtStart reset(AtStart::ResetStatics, [] {
    Scenes::Close();
    Scenes::Loaded.Clear(), Scenes::Unloaded.Clear();
});

}  // namespace

float SceneLoad::Progress() const { return state->stage == State::Done ? 1 : state->stage == State::Read ? 0.9f : 0; }
bool SceneLoad::IsDone() const { return state->stage == State::Done; }
bool SceneLoad::HasFailed() const { return state->stage == State::Failed; }
std::string SceneLoad::Problem() const { return state->problem; }
void SceneLoad::AllowActivation(bool allow) { state->isAllowed = allow; }

bool Scenes::Exists(std::string_view name) { return ContentExists("scenes/" + std::string(name) + ".xml"); }

void Scenes::Load(std::string_view name, SceneMode mode) {
    if (SceneLoad load = LoadAsync(name, mode); load.HasFailed()) throw KeyNotFoundError(load.Problem());
}

SceneLoad Scenes::LoadAsync(std::string_view name, SceneMode mode) {
    auto load = std::make_shared<::Load>();
    load->name = name;
    load->mode = mode;
    if (Exists(name)) requests.push_back({load, ""});
    else Fail(*load, "no scene " + load->name);
    return {load};
}

void Scenes::Unload(std::string_view name) {
    if (std::ranges::find(scenes, name, &Scene::name) == scenes.end()) throw KeyNotFoundError("no loaded scene " + std::string(name));
    requests.push_back({nullptr, std::string(name)});
}

Scene Scenes::Current() { return *std::ranges::find(scenes, current, &Scene::handle); }
std::vector<Scene> Scenes::All() { return scenes; }

void Scenes::SetCurrent(const Scene& scene) {
    if (std::ranges::find(scenes, scene.handle, &Scene::handle) == scenes.end()) throw ArgumentError("scene", "not loaded: " + scene.name);
    current = scene.handle;
}

void Scenes::Swap() {
    if (requests.empty()) return;
    std::vector<Request> due = std::exchange(requests, {}), held;
    for (Request& request : due)
        if (request.load && request.load->stage == ::Load::Waiting) Read(*request.load);

    for (std::size_t i = 0; i < due.size(); ++i) {
        auto& [load, unload] = due[i];
        if (!load) {
            ::Unload(unload);
            continue;
        }
        auto replacing = std::find_if(due.begin() + static_cast<std::ptrdiff_t>(i) + 1, due.end(), [&](Request& later) {
            return later.load && later.load->mode == SceneMode::Replace && later.load->stage == ::Load::Read &&
                   (later.load->isAllowed || !load->isAllowed);
        });
        if (load->stage != ::Load::Read) continue;
        if (replacing != due.end()) Fail(*load, replacing->load->name + " was loaded instead");
        else if (load->isAllowed) Activate(*load);
        else held.push_back(due[i]);
    }
    requests.insert(requests.begin(), held.begin(), held.end());  // before those that the hooks asked for
}

void Scenes::Close() {
    for (auto& [load, unload] : std::exchange(requests, {}))
        if (load) Fail(*load, "the game has ended");
    std::vector<Scene> all = scenes;
    all.push_back({persistent, ""});
    DestroyObjectsOf(all);
    scenes = {{++lastHandle, ""}};
    current = lastHandle;
}
