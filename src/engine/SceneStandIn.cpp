// STAND-IN: until scenes load from content. Delete this file when Scene.cpp does it.
#include "engine/Scene.h"
struct SceneLoad::State {};
bool SceneLoad::HasFailed() const { return false; }
bool SceneLoad::IsDone() const { return true; }
std::string SceneLoad::Problem() const { return ""; }
std::vector<Scene> Scenes::All() { return {}; }
SceneLoad Scenes::LoadAsync(std::string_view, SceneMode) { return {std::make_shared<SceneLoad::State>()}; }
void Scenes::Unload(std::string_view) {}
