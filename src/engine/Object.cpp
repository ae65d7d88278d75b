#include "engine/Object.h"

#include <algorithm>
#include <deque>

#include "engine/Component.h"
#include "engine/Hooks.h"
#include "engine/Scene.h"

namespace {

std::deque<std::uint32_t> freePlaces;  // the longest free one is used first, so that ids last for years
std::uint32_t usedPlaces = 1;
int objectCount = 0;

}  // namespace

Mortal::Mortal() {
    if (freePlaces.size() > 1000) place = freePlaces.front(), freePlaces.pop_front();
    else if (usedPlaces < Lives::most) place = usedPlaces++;
    else throw Error("too many objects");
    birth = Lives::stage[place];
}

Mortal::~Mortal() {
    Lives::stage[place] = birth + 2;
    freePlaces.push_back(place);
}

void ThrowMissingReference(const char* type) { throw MissingReferenceError(std::string("unset or freed: ") + type); }

Object::Object(std::string name) : name(std::move(name)) { ++objectCount; }

Object::~Object() {
    --objectCount;
    while (!children.empty()) children.back()->LeaveParent();  // one that is held for longer keeps its place in the world
    if (parent) std::erase(parent->children, this);
}

Object& Object::Make(std::string name, Object* parent) {
    Object& object = *new Object(std::move(name));
    if (parent) {
        object.parent = parent;
        parent->children.push_back(&object);
        object.scene = parent->scene;
    } else {
        object.scene = Scenes::Current().handle;
        Hooks::AddRoot(object);
    }
    object.isActive = object.scene && (!parent || parent->isActive);
    return object;
}

// ---- The tree ----

Object& Object::Child(int index) const {
    if (index < 0 || index >= ChildCount()) throw OutOfRangeError("index");
    return *children[static_cast<std::size_t>(index)];
}

Ref<Object> Object::Child(std::string_view path) const {
    auto slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    for (Object* child : children) {
        if (child->name != first || !child->IsPresent()) continue;
        if (slash == path.npos) return child;
        if (auto found = child->Child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

int Object::SiblingIndex() const {
    if (!parent) return 0;
    return static_cast<int>(std::ranges::find(parent->children, this) - parent->children.begin());
}

void Object::SetSiblingIndex(int index) {
    if (!parent) return;
    auto& siblings = parent->children;
    auto from = std::ranges::find(siblings, this);
    auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (from < to) std::rotate(from, from + 1, to + 1);
    else std::rotate(to, from, from + 1);
}

void Object::SetAsLastSibling() { if (parent) SetSiblingIndex(parent->ChildCount() - 1); }

bool Object::IsBelow(const Object& other) const {
    for (const Object* object = this; object; object = object->parent)
        if (object == &other) return true;
    return false;
}

void Object::SetParent(Object* newParent, Keep keep) {
    if (parent == newParent) return;
    if (newParent && !newParent->IsPresent()) throw MissingReferenceError("destroyed, so it can't be a parent: " + newParent->name);
    if ((newParent ? newParent->scene == 0 : false) != (scene == 0)) throw InvalidOperationError("a template stays as it is: " + name);
    if (newParent && newParent->IsBelow(*this)) throw ArgumentError("parent", "an object can't be its own parent's parent");
    Affine world = ToWorld();
    float rotation = Rotation();
    Vec2 scale = Scale();

    if (parent) std::erase(parent->children, this);
    else if (scene) Hooks::RemoveRoot(*this);
    parent = newParent;
    if (parent) parent->children.push_back(this);
    if (parent && parent->scene != scene) Hooks::MoveToScene(*this, parent->scene);
    if (!parent) Hooks::AddRoot(*this);
    MarkMoved();
    if (keep == Keep::World) {
        Position(world.origin);
        Rotation(rotation);
        Vec2 outer = parent ? parent->Scale() : Vec2{1, 1};
        LocalScale(Vec2{outer.x != 0 ? scale.x / outer.x : 0, outer.y != 0 ? scale.y / outer.y : 0});
    }
    Hooks::Refresh(*this);
}

void Object::LeaveParent() {
    Affine world = ToWorld();
    float rotation = Rotation();
    Vec2 scale = Scale();
    std::erase(parent->children, this);
    parent = nullptr;
    localPosition = world.origin, localRotation = rotation, localScale = scale;
    MarkMoved();
}

// ---- The place ----

void Object::MarkMoved() {
    ++moves;
    isPlaceKnown = false;
    for (Object* child : children) child->MarkMoved();
}

const Affine& Object::ToWorld() const {
    if (!isPlaceKnown) {
        toWorld = Affine::Of(localPosition, localRotation, localScale);
        if (parent) toWorld = parent->ToWorld() * toWorld;
        isPlaceKnown = true;
    }
    return toWorld;
}

Vec2 Object::Position() const { return ToWorld().origin; }
void Object::Position(Vec2 world) { LocalPosition(parent ? parent->ToLocal(world) : world); }

void Object::LocalPosition(Vec2 position) {
    if (localPosition == position) return;
    localPosition = position;
    MarkMoved();
}

float Object::Rotation() const { return parent ? parent->Rotation() + localRotation : localRotation; }
void Object::Rotation(float world) { LocalRotation(parent ? world - parent->Rotation() : world); }

void Object::LocalRotation(float rotation) {
    if (localRotation == rotation) return;
    localRotation = rotation;
    MarkMoved();
}

void Object::LocalScale(Vec2 scale) {
    if (localScale == scale) return;
    localScale = scale;
    MarkMoved();
}

Vec2 Object::Scale() const { return parent ? Times(parent->Scale(), localScale) : localScale; }
std::uint32_t Object::Moves() const { return moves; }

// ---- Components ----

Component& Object::Add(const ComponentClass* type) {
    if (!type) throw KeyNotFoundError("a component's source file lacks its COMPONENT line");
    Component& component = *components.emplace_back(type->make());
    component.object = this;
    component.type = type;
    if (isActive) Hooks::Refresh(component);
    return component;
}

void Object::Send(std::string_view operation) { Bind(operation, {})(); }

void Object::TrySend(std::string_view operation) {
    for (std::size_t i = 0; i < components.size(); ++i)
        if (components[i]->IsPresent() && components[i]->type->describe().Find(operation)) return Send(operation);
}

Call Object::Bind(std::string_view operation, const Value& argument) {
    Loading loading;
    loading.at = this;
    std::vector<Call> calls;
    for (auto& component : components)
        if (component->IsPresent())
            if (auto known = component->type->describe().Find(operation)) calls.push_back(known->bind(*component, loading, argument));
    if (calls.empty()) throw KeyNotFoundError(name + " has no operation " + std::string(operation));
    if (!loading.problems.empty()) throw ArgumentError(std::string(operation), loading.problems.front());
    return [calls = std::move(calls)] { for (const Call& call : calls) call(); };
}

// ---- Copies ----

static void CopyTree(const Object& from, Object& to, Copies& copies) {
    copies[from.Id()] = &to;
    to.tag = from.tag;
    to.layer = from.layer;
    to.LocalPosition(from.LocalPosition());
    to.LocalRotation(from.LocalRotation());
    to.LocalScale(from.LocalScale());
    for (auto& component : from.Components()) {
        if (!component->IsPresent()) continue;
        Component& copy = to.Add(&component->Class());
        copy.Enabled(component->Enabled());
        copies[component->Id()] = &copy;
    }
    for (Object* child : std::vector(from.Children().begin(), from.Children().end())) {
        if (child == copies.at(0)) continue;  // the copy itself, when it is made below what is copied
        Object& copy = Object::Make(child->name, &to);
        CopyTree(*child, copy, copies);
        copy.SetActive(child->ActiveSelf());
    }
}

static void CopyValues(const Object& from, const Copies& copies) {
    for (auto& component : from.Components())
        if (auto copy = copies.find(component->Id()); copy != copies.end())
            CopyFields(copies, component->Class().describe(), component.get(), static_cast<Component*>(copy->second));
    for (Object* child : from.Children())
        if (copies.contains(child->Id())) CopyValues(*child, copies);
}

Object& Object::CopyInactive(Object* newParent) const {
    Object& copy = Make(name, newParent);
    copy.isSwitchedOn = copy.isActive = false;  // before any component is there to notice
    Copies copies{{0, &copy}};
    CopyTree(*this, copy, copies);
    CopyValues(*this, copies);
    return copy;
}

Object& Object::Copy(Object* newParent) const {
    Object& copy = CopyInactive(newParent);
    copy.SetActive(isSwitchedOn);
    return copy;
}

Object& Object::Copy(Vec2 position, float rotation, Object* newParent) const {
    Object& copy = CopyInactive(newParent);
    copy.Position(position);
    copy.Rotation(rotation);
    copy.SetActive(isSwitchedOn);
    return copy;
}

// ---- Life ----

void Object::SetActive(bool active) {
    if (isSwitchedOn == active || !IsPresent()) return;
    isSwitchedOn = active;
    Hooks::Refresh(*this);
}

void Object::Destroy() { Hooks::Destroy(*this); }

void Object::KeepOverScenes() {
    if (!scene) throw InvalidOperationError("a template belongs to no scene: " + name);
    SetParent(nullptr);
    Hooks::MoveToScene(*this, Scenes::persistent);
}

void Component::Enabled(bool enabled) {
    if (isSwitchedOn == enabled || isDestroying) return;
    isSwitchedOn = enabled;
    if (wasCreated) Hooks::Refresh(*this);  // else its object's first activation sees to it
}

void Component::Destroy() { Hooks::Destroy(*this); }

// ---- All objects ----

int Objects::Count() { return objectCount; }

bool Objects::ForEach(const std::function<bool(Object&)>& visit) {
    auto visitTree = [&](auto& self, Object& object) -> bool {
        if (!visit(object)) return false;
        for (Object* child : object.Children())
            if (!self(self, *child)) return false;
        return true;
    };
    for (Object* root : Hooks::Roots())
        if (!visitTree(visitTree, *root)) return false;
    return true;
}

Ref<Object> Objects::Named(std::string_view name) {
    Ref<Object> found;
    ForEach([&](Object& object) {
        if (object.IsActive() && object.name == name) found = &object;
        return !found;
    });
    return found;
}

bool ComponentClass::IsOperation(std::string_view name) {
    for (const ComponentClass* type = first; type; type = type->next)
        if (type->describe().Find(name)) return true;
    return false;
}

const ComponentClass* ComponentClass::Find(std::string_view name) {
    static std::unordered_map<std::string_view, const ComponentClass*> known;
    static const ComponentClass* newest = nullptr;
    for (const ComponentClass* type = first; type != newest; type = type->next) known.emplace(type->name, type);
    newest = first;
    auto found = known.find(name);
    return found == known.end() ? nullptr : found->second;
}
