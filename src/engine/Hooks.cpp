#include "engine/Hooks.h"

#include <algorithm>

#include "engine/Component.h"

namespace {

std::vector<Object*> roots;                  // of all scenes
std::vector<Object*> destroyed;              // until their memory is free
std::vector<Ref<Component>> newcomers;       // that had no first frame yet
std::vector<Ref<Component>> ticking[5];      // by the kind of tick
int held = 0;

void Guarded(Component& component, void (Component::*hook)()) {
    try {
        (component.*hook)();
    } catch (...) {
        LogException(component.ThisObject().name + ", " + component.Class().name);
    }
}

// The objects below in tree order. Copied first, since hooks change the tree.
void Collect(Object& object, std::vector<Ref<Object>>& found) {
    found.push_back(&object);
    for (Object* child : object.Children()) Collect(*child, found);
}

}  // namespace

const std::vector<Object*>& Hooks::Roots() { return roots; }
void Hooks::AddRoot(Object& object) { if (object.scene) roots.push_back(&object); }
void Hooks::RemoveRoot(Object& object) { std::erase(roots, &object); }
bool Hooks::AreHeld() { return held > 0; }
void Hooks::Hold() { ++held; }

void Hooks::Release() {
    if (--held > 0) return;
    std::vector<Object*> fresh = roots;
    std::vector<Ref<Object>> all;
    for (Object* root : fresh) Collect(*root, all);
    RunHooks(all);
}

void Hooks::MoveToScene(Object& object, std::int64_t scene) {
    object.scene = scene;
    for (Object* child : object.children) MoveToScene(*child, scene);
}

void Hooks::SetFlags(Object& object, bool isActive) {
    object.isActive = isActive;
    for (Object* child : object.children) SetFlags(*child, isActive && child->isSwitchedOn);
}

void Hooks::Refresh(Object& object) {
    bool isActive = object.isSwitchedOn && object.scene && (!object.parent || object.parent->isActive);
    if (object.isActive == isActive) return;
    std::vector<Ref<Object>> tree;
    Collect(object, tree);
    SetFlags(object, isActive);
    if (!held) RunHooks(tree);
}

void Hooks::Refresh(Component& component) {
    if (held) return;
    Create(component);
    Switch(component);
}

void Hooks::Create(Component& component) {
    if (component.wasCreated || !component.object->isActive || !component.IsPresent()) return;
    component.wasCreated = true;
    newcomers.push_back(&component);
    for (int kind : {ComponentClass::Fixed, ComponentClass::Frame, ComponentClass::Late})
        if (component.type->ticks & kind) ticking[kind].push_back(&component);
    Guarded(component, &Component::OnCreated);
}

// Calls the enabled or disabled hook if the component's state has changed since the last one.
void Hooks::Switch(Component& component) {
    bool isEnabled = component.IsActiveAndEnabled() && component.IsPresent();
    if (component.isEnabled != isEnabled && component.wasCreated) {
        component.isEnabled = isEnabled;
        Guarded(component, isEnabled ? &Component::OnEnabled : &Component::OnDisabled);
    }
    if (!component.object->isActive) component.StopRoutines();
}

void Hooks::RunHooks(const std::vector<Ref<Object>>& tree) {
    for (auto& object : tree)
        for (std::size_t i = 0; object && i < object->components.size(); ++i) Create(*object->components[i]);
    for (auto& object : tree)
        for (std::size_t i = 0; object && i < object->components.size(); ++i) Switch(*object->components[i]);
}

void Hooks::Destroy(Object& object) { DestroyTogether({&object}); }

void Hooks::DestroyTogether(const std::vector<Object*>& group) {
    std::vector<Ref<Object>> tree;
    for (Object* root : group)
        if (root->IsPresent() && !root->isDestroying) Collect(*root, tree);
    std::erase_if(tree, [](auto& object) { return std::exchange(object->isDestroying, true); });
    if (tree.empty()) return;

    for (auto& object : tree) object->isActive = false;
    for (auto& object : tree)
        for (std::size_t i = 0; i < object->components.size(); ++i) Switch(*object->components[i]);
    for (auto& object : tree)
        for (std::size_t i = 0; i < object->components.size(); ++i)
            if (object->components[i]->IsPresent()) Guarded(*object->components[i], &Component::OnDestroyed);

    for (std::size_t i = 0; i < tree.size(); ++i)  // what the hooks hung below it goes, too
        for (Object* child : tree[i]->children)
            if (!child->isDestroying) Destroy(*child);
    for (auto& object : tree) {
        for (auto& component : object->components)
            if (component->IsPresent()) component->EndPresence();
        object->EndPresence();
        destroyed.push_back(&*object);
    }
    for (Object* root : group) {
        if (root->parent) std::erase(root->parent->children, root), root->LeaveParent();
        else RemoveRoot(*root);
    }
}

void Hooks::Discard(Object& object) {
    std::vector<Ref<Object>> tree;
    Collect(object, tree);
    for (auto& part : tree) {
        for (auto& component : part->components) component->EndPresence();
        part->EndPresence();
        destroyed.push_back(&*part);
    }
}

void Hooks::Destroy(Component& component) {
    if (!component.IsPresent()) return;
    component.isSwitchedOn = false;
    Switch(component);
    component.StopRoutines();
    Guarded(component, &Component::OnDestroyed);
    component.EndPresence();
}

void Hooks::FirstFrames() {
    for (std::size_t i = 0; i < newcomers.size(); ++i) {  // grows by what the hooks make
        Ref<Component> component = newcomers[i];
        if (!component || !component->IsActiveAndEnabled()) continue;
        component->hadFirstFrame = true;
        Guarded(*component, &Component::OnFirstFrame);
    }
    std::erase_if(newcomers, [](auto& component) { return !component || component->hadFirstFrame; });
}

void Hooks::Tick(int kind) {
    auto hook = kind == ComponentClass::Fixed ? &Component::OnFixedTick
                : kind == ComponentClass::Frame ? &Component::OnTick : &Component::OnLateTick;
    auto& list = ticking[kind];
    for (std::size_t i = 0, count = list.size(); i < count; ++i)
        if (list[i] && list[i]->hadFirstFrame && list[i]->IsActiveAndEnabled()) Guarded(*list[i], hook);
    std::erase_if(list, [](auto& component) { return !component; });
}

void Hooks::ForAll(void (*visit)(Component&, bool), bool value) {
    std::vector<Ref<Object>> all;
    for (Object* root : std::vector(roots)) Collect(*root, all);
    for (auto& object : all)
        for (std::size_t i = 0; object && i < object->components.size(); ++i)
            if (object->components[i]->IsPresent() && object->components[i]->wasCreated) visit(*object->components[i], value);
}

void Hooks::FreeDestroyed() {
    std::erase_if(destroyed, [](Object* object) {
        if (object->IsHeld()) return false;
        delete object;
        return true;
    });
}

void Objects::ForEachRoot(const std::function<bool(Object&)>& visit) {
    for (Object* root : std::vector(roots))
        if (!visit(*root)) return;
}
