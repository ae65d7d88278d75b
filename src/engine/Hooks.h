#pragma once

#include <cstdint>
#include <vector>

#include "engine/Ref.h"

class Component;
class Object;
struct ComponentClass;

// Runs the hooks of objects and components: flags change first for a whole subtree, then the hooks run, and each hook
// may switch, disable or destroy any object of that tree. An error in one hook is logged and ends only that call.
class Hooks {
public:
    static void Refresh(Object& object);         // after its own switch, parent or scene changed
    static void Refresh(Component& component);   // after its own switch changed, or it was added
    static void Destroy(Object& object);
    static void Destroy(Component& component);
    static void DestroyTogether(const std::vector<Object*>& roots);  // they see each other until all their hooks have run

    static void Discard(Object& object);         // without a scene, such as a template: no hooks run

    static void AddRoot(Object& object);
    static void RemoveRoot(Object& object);
    static const std::vector<Object*>& Roots();
    static void MoveToScene(Object& object, std::int64_t scene);

    // While held, nothing is created or enabled: a scene is being made. Release runs all created hooks in order, then
    // all enabled hooks.
    static void Hold();
    static void Release();
    static bool AreHeld();

    // Steps of the frame
    static void FirstFrames();
    static void Tick(int kind);                  // ComponentClass::Fixed, Frame or Late
    static void FreeDestroyed();                 // the memory that nobody holds
    static void ForAll(void (*visit)(Component&, bool), bool value);  // notices: focus, pause

private:
    static void SetFlags(Object& object, bool isActive);
    static void Create(Component& component);
    static void Switch(Component& component);
    static void RunHooks(const std::vector<Ref<Object>>& tree);
};
