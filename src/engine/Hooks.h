#pragma once

#include <cstdint>
#include <vector>

#include "engine/Ref.h"

class Component;
class Object;

// Runs the hooks of objects and components: flags change first for a whole subtree, then the hooks run, and each hook
// may switch, disable or destroy any object of that tree. Enabled and disabled hooks take turns: what is switched on and
// off again before its turn gets neither, and what is switched on while its disabled hook is still due gets both. An
// error in one hook is logged and ends only that call.
class Hooks {
public:
    static void Refresh(Object& object);         // after its own switch or parent changed
    static void Refresh(Component& component);   // after its own switch changed, or it was added
    static void Destroy(Object& object) { DestroyTogether({&object}); }
    static void Destroy(Component& component);
    static void DestroyTogether(const std::vector<Object*>& roots);  // they see each other until all their hooks have run
    static void Discard(Object& object);         // without a scene, such as a template: no hooks run

    // Roots without a scene join one. All of them can be found before the first created hook runs, and all created hooks
    // run before the first enabled hook.
    static void Enter(const std::vector<Object*>& roots, std::int64_t scene);

    static void AddRoot(Object& object);
    static void RemoveRoot(Object& object);
    static const std::vector<Object*>& Roots();  // of all scenes
    static void MoveToScene(Object& object, std::int64_t scene);

    // Steps of the frame
    static void FirstFrames();
    static void FixedTicks();
    static void Ticks();
    static void LateTicks();
    static void FreeDestroyed();                 // the memory that nobody holds
    static void ForAll(void (*visit)(Component&, bool), bool value);  // notices to all active objects: focus, pause

private:
    class Walk;
    static bool ShouldBeActive(const Object& object);
    static void SetFlags(Object& object, bool isActive);
    static void Create(Component& component);
    static void Switch(Component& component);
    template <auto hook>
    static void Tick(const std::vector<Component*>& list);
};
