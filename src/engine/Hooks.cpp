#include "engine/Hooks.h"

#include <algorithm>

#include "engine/Component.h"
#include "engine/Scene.h"

namespace {

// Never destroyed, since objects can live until the process ends.
struct World {
    std::vector<Object*> roots;                              // of all scenes
    std::vector<Object*> destroyed;                          // until their memory is free
    std::vector<Component*> removed;                         // from objects that go on
    std::vector<Component*> newcomers;                       // that had no first frame yet
    std::vector<Component*> fixedTicks, frameTicks, lateTicks;  // in the order in which they were created
    std::vector<Object*> noted;                              // by all walks that are under way
    int walks = 0;
};
World& world = *new World;

template <auto hook>
void Guarded(Component& component) {
    try {
        (component.*hook)();
    } catch (...) {
        LogException(component.ThisObject().name + ", " + component.Class().name);
    }
}

}  // namespace

// The objects of trees in their order, noted before hooks change it. Destroyed ones are passed over. Walks nest.
class Hooks::Walk {
public:
    Walk() : first(world.noted.size()), end(first) { ++world.walks; }
    Walk(const Walk&) = delete;
    ~Walk() {
        world.noted.resize(first);
        --world.walks;
    }
    void Add(Object& object) {
        world.noted.push_back(&object);
        end = world.noted.size();
        for (Object* child : object.children) Add(*child);
    }
    Object& operator[](std::size_t index) const { return *world.noted[first + index]; }
    std::size_t Count() const { return end - first; }

    template <class Visit>
    void ForEachObject(Visit visit) const {
        for (std::size_t i = first; i < end; ++i)
            if (world.noted[i]->IsPresent()) visit(*world.noted[i]);
    }
    template <class Visit>
    void ForEach(Visit visit) const {  // component, also those that are added meanwhile
        for (std::size_t i = first; i < end; ++i)
            for (std::size_t j = 0; j < world.noted[i]->components.size(); ++j)
                if (Component& component = *world.noted[i]->components[j]; component.IsPresent()) visit(component);
    }
    void RunHooks() const {
        ForEach(&Create);
        ForEach(&Switch);
    }

private:
    std::size_t first, end;
};

const std::vector<Object*>& Hooks::Roots() { return world.roots; }
void Hooks::AddRoot(Object& object) { if (object.scene) world.roots.push_back(&object); }
void Hooks::RemoveRoot(Object& object) { std::erase(world.roots, &object); }

void Hooks::MoveToScene(Object& object, std::int64_t scene) {
    object.scene = scene;
    for (Object* child : object.children) MoveToScene(*child, scene);
}

// ---- Switching ----

bool Hooks::ShouldBeActive(const Object& object) {
    return object.isSwitchedOn && object.scene && !object.isDestroying && (!object.parent || object.parent->isActive);
}

void Hooks::SetFlags(Object& object, bool isActive) {
    object.isActive = isActive;
    for (Object* child : object.children) SetFlags(*child, isActive && child->isSwitchedOn && !child->isDestroying);
}

void Hooks::Refresh(Object& object) {
    if (object.isActive == ShouldBeActive(object)) return;
    if (!object.isActive && world.walks > 0) {
        // Some of it may have been switched off just now, and not know it yet.
        Walk due;
        due.Add(object);
        due.ForEach(&Switch);
        if (object.isActive == ShouldBeActive(object)) return;
    }
    Walk tree;
    tree.Add(object);
    SetFlags(object, !object.isActive);
    tree.RunHooks();
}

void Hooks::Refresh(Component& component) {
    Create(component);
    Switch(component);
}

void Hooks::Create(Component& component) {
    if (component.wasCreated || !component.object->isActive) return;
    component.wasCreated = true;
    if (component.type->ticks & ComponentClass::Fixed) world.fixedTicks.push_back(&component);
    if (component.type->ticks & ComponentClass::Frame) world.frameTicks.push_back(&component);
    if (component.type->ticks & ComponentClass::Late) world.lateTicks.push_back(&component);
    Guarded<&Component::OnCreated>(component);
}

// Calls the enabled or disabled hook if the component's state has changed since the last one.
void Hooks::Switch(Component& component) {
    if (!component.object->isActive) component.StopRoutines();  // first: the hook may switch the object on again
    if (component.isEnabled == component.IsActiveAndEnabled() || !component.wasCreated) return;
    component.isEnabled = !component.isEnabled;
    if (!component.isEnabled) return Guarded<&Component::OnDisabled>(component);
    if (!component.hadFirstFrame && !std::exchange(component.isNewcomer, true)) world.newcomers.push_back(&component);
    Guarded<&Component::OnEnabled>(component);
}

void Hooks::Enter(const std::vector<Object*>& roots, std::int64_t scene) {
    Walk tree;
    for (Object* root : roots) {
        MoveToScene(*root, root->isPersistent ? Scenes::persistent : scene);
        world.roots.push_back(root);
        tree.Add(*root);
    }
    for (Object* root : roots) SetFlags(*root, root->isSwitchedOn);
    tree.RunHooks();
}

// ---- The end ----

void Hooks::DestroyTogether(const std::vector<Object*>& roots) {
    Walk tree;
    for (Object* root : roots) {
        if (!root->IsPresent() || root->isDestroying) continue;
        if (root->scene) tree.Add(*root);
        else Discard(*root);
    }
    tree.ForEachObject([](Object& object) { object.isDestroying = true, object.isActive = false; });
    tree.ForEach(&Switch);
    tree.ForEach([](Component& component) {  // once, though its hook may destroy what it is a part of
        if (!std::exchange(component.isDestroying, true)) Guarded<&Component::OnDestroyed>(component);
    });

    tree.ForEachObject([](Object& object) {  // what the hooks hung below it goes, too
        for (std::size_t i = 0; i < object.children.size();) {
            Object* child = object.children[i];
            Destroy(*child);  // does nothing when it is one of this tree
            if (i < object.children.size() && object.children[i] == child) ++i;
        }
    });
    tree.ForEachObject([](Object& object) {
        for (auto& component : object.components)
            if (component->IsPresent()) component->EndPresence();
        object.EndPresence();
        world.destroyed.push_back(&object);
    });
    bool hasRoots = false;
    for (std::size_t i = 0; i < tree.Count(); ++i) {
        Object& object = tree[i];
        if (!object.parent) hasRoots = true;
        else if (object.parent->IsPresent()) object.LeaveParent();
    }
    if (hasRoots) std::erase_if(world.roots, [](Object* root) { return !root->IsPresent(); });
}

void Hooks::Discard(Object& object) {
    Walk tree;
    tree.Add(object);
    tree.ForEachObject([](Object& part) {
        for (auto& component : part.components) component->EndPresence();
        part.EndPresence();
        world.destroyed.push_back(&part);
    });
    if (object.parent) object.LeaveParent();
}

void Hooks::Destroy(Component& component) {
    if (!component.IsPresent() || std::exchange(component.isDestroying, true)) return;
    if (component.object->scene) {
        component.isSwitchedOn = false;
        component.StopRoutines();
        Switch(component);
        Guarded<&Component::OnDestroyed>(component);
        component.StopRoutines();
    }
    if (!component.IsPresent()) return;  // gone with its object meanwhile
    component.EndPresence();
    world.removed.push_back(&component);
}

void Hooks::FreeDestroyed() {
    if (world.destroyed.empty() && world.removed.empty()) return;
    auto isGone = [](Component* component) { return !component->IsPresent(); };
    for (auto* list : {&world.newcomers, &world.fixedTicks, &world.frameTicks, &world.lateTicks}) std::erase_if(*list, isGone);

    std::erase_if(world.removed, [](Component* component) {
        Object& object = *component->object;
        if (!object.IsPresent()) return true;  // goes with it
        if (component->IsHeld()) return false;
        std::erase_if(object.components, [&](auto& other) { return other.get() == component; });
        return true;
    });
    std::erase_if(world.destroyed, [](Object* object) {
        if (object->IsHeld() || std::ranges::any_of(object->components, [](auto& component) { return component->IsHeld(); })) return false;
        delete object;
        return true;
    });
}

// ---- Frames ----

void Hooks::FirstFrames() {
    for (std::size_t i = 0; i < world.newcomers.size(); ++i) {  // grows by what the hooks make
        Component& component = *world.newcomers[i];
        component.isNewcomer = false;
        if (!component.isEnabled) continue;  // comes again when it is switched on
        component.hadFirstFrame = true;
        Guarded<&Component::OnFirstFrame>(component);
    }
    world.newcomers.clear();
}

template <auto hook>
void Hooks::Tick(const std::vector<Component*>& list) {
    for (std::size_t i = 0, count = list.size(); i < count; ++i)
        if (list[i]->isEnabled && list[i]->hadFirstFrame) Guarded<hook>(*list[i]);
}
void Hooks::FixedTicks() { Tick<&Component::OnFixedTick>(world.fixedTicks); }
void Hooks::Ticks() { Tick<&Component::OnTick>(world.frameTicks); }
void Hooks::LateTicks() { Tick<&Component::OnLateTick>(world.lateTicks); }

void Hooks::ForAll(void (*visit)(Component&, bool), bool value) {
    Walk all;
    for (std::size_t i = 0; i < world.roots.size(); ++i) all.Add(*world.roots[i]);
    all.ForEach([&](Component& component) {
        if (!component.wasCreated || !component.object->isActive) return;
        try {
            visit(component, value);
        } catch (...) {
            LogException(component.object->name + ", " + component.type->name);
        }
    });
}
