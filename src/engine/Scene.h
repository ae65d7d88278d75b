#pragma once

#include <cstdint>
#include <string>

#include "engine/Event.h"
#include "engine/Object.h"

struct Scene {
    std::int64_t handle = 0;  // never used twice
    std::string name;
    explicit operator bool() const { return handle != 0; }
};

enum class SceneMode { Replace, Add };

// A scene on its way. Held back (`allowActivation = false`), it stops at 0.9 and none of its hooks has run; a later
// replacing load drops it, and then none ever will.
class SceneLoad {
public:
    float Progress() const;
    bool IsDone() const;
    bool HasFailed() const;                // a file with errors; the old scene stays
    std::string Problem() const;
    void AllowActivation(bool allow);
    bool IsActivationAllowed() const;
    explicit operator bool() const { return state != nullptr; }

    struct State;
    std::shared_ptr<State> state;
};

// Scenes come from content/scenes/NAME.xml. A swap happens at the end of a frame: the old objects are destroyed first,
// then all new ones exist and can be found; then all created hooks run in the order of the file, then all enabled
// hooks, then Loaded, then first frames.
class Scenes {
public:
    static void Load(std::string_view name, SceneMode mode = SceneMode::Replace);  // code after it still runs in the old scene
    static SceneLoad LoadAsync(std::string_view name, SceneMode mode = SceneMode::Replace);
    static void Unload(std::string_view name);
    static bool Exists(std::string_view name);   // a file of this name
    static Scene Current();
    static std::vector<Scene> All();
    static void SetCurrent(const Scene& scene);  // where new objects go

    static Event<const Scene&, SceneMode> Loaded;
    static Event<const Scene&> Unloaded;

    static void Swap();                          // a step of the frame
};
