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

// A scene on its way. Held back with AllowActivation(false), it stops at 0.9 and none of its hooks has run; a later
// replacing load drops it, and then none ever will.
class SceneLoad {
public:
    float Progress() const;
    bool IsDone() const;
    bool HasFailed() const;                // no such file, a file that can't be read, or dropped; the old scene stays
    std::string Problem() const;
    void AllowActivation(bool allow);
    explicit operator bool() const { return state != nullptr; }

    struct State;
    std::shared_ptr<State> state;
};

// Scenes come from content/scenes/NAME.xml, see ObjectReader.h. A swap happens at the end of a frame: the old objects are destroyed first,
// then all new ones exist and can be found; then all created hooks run in the order of the file, then all enabled
// hooks, then Loaded, then first frames. Persistent objects belong to a scene that never goes.
class Scenes {
public:
    static constexpr std::int64_t persistent = 1;

    // Code after it still runs in the old scene. Throws when there is no such scene.
    static void Load(std::string_view name, SceneMode mode = SceneMode::Replace);
    static SceneLoad LoadAsync(std::string_view name, SceneMode mode = SceneMode::Replace);
    static void Unload(std::string_view name);   // at the end of the frame; throws when it isn't loaded
    static bool Exists(std::string_view name);   // a file of this name
    static Scene Current();
    static std::vector<Scene> All();             // without that of the persistent objects
    static void SetCurrent(const Scene& scene);  // where new objects go

    static inline Event<const Scene&, SceneMode> Loaded;
    static inline Event<const Scene&> Unloaded;

    static void Swap();                          // a step of the frame
    static void Close();                         // drops all loads and destroys all objects, persistent ones too
};
