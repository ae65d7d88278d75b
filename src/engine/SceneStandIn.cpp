// STAND-IN: until scenes and assets load from content. Delete this file when Scene.cpp and Asset.cpp do it.
#include "engine/Asset.h"
#include "engine/Scene.h"
struct AssetHandle::State { Ref<Object> t; bool released=false; };
Ref<Object> AssetHandle::Template() const { return state && !state->released ? state->t : nullptr; }
void AssetHandle::Release() { if (state) state->released = true; }
bool AssetHandle::IsReleased() const { return !state || state->released; }
AssetHandle Assets::Load(std::string_view k) { Object& o = Object::Make(std::string(k)); AssetHandle h; h.state = std::make_shared<AssetHandle::State>(); h.state->t = &o; return h; }
Task<AssetHandle> Assets::LoadAsync(std::string k) { co_await NextTurn; co_return Load(k); }
struct SceneLoad::State {};
bool SceneLoad::HasFailed() const { return false; }
bool SceneLoad::IsDone() const { return true; }
std::string SceneLoad::Problem() const { return ""; }
std::vector<Scene> Scenes::All() { return {}; }
SceneLoad Scenes::LoadAsync(std::string_view, SceneMode) { return {std::make_shared<SceneLoad::State>()}; }
void Scenes::Unload(std::string_view) {}
