#include <algorithm>

#include "engine/Hooks.h"
#include "engine/ui/Controls.h"

COMPONENT(PointerEvents);

void PointerEvents::Listen(Kind kind, const Mortal* owner, Listener listener) {
    List list = listeners ? *listeners : List();
    list.push_back({kind, owner, owner != nullptr, std::move(listener)});
    listeners = std::make_shared<const List>(std::move(list));
}

void PointerEvents::Replace(Kind kind, const Mortal* owner, Listener listener) {
    Clear(kind);
    Listen(kind, owner, std::move(listener));
}

void PointerEvents::Clear(Kind kind) {
    if (!Hears(kind)) return;
    List list = *listeners;
    std::erase_if(list, [&](auto& entry) { return entry.kind == kind; });
    listeners = std::make_shared<const List>(std::move(list));
}

void PointerEvents::Clear() {
    for (int kind = 0; kind < KindCount; ++kind) Clear(Kind(kind));
}

bool PointerEvents::Hears(Kind kind) const { return listeners && std::ranges::any_of(*listeners, [&](auto& entry) { return entry.kind == kind; }); }
bool PointerEvents::TakesDrag(Vec2) const { return Hears(BeginDrag) || Hears(Drag); }

void PointerEvents::Raise(Kind kind, const Pointer& pointer) {
    auto current = listeners;
    for (std::size_t i = 0; current && i < current->size(); ++i) {
        const Entry& entry = (*current)[i];
        if (entry.kind != kind || (entry.hasOwner && !entry.owner)) continue;
        try {
            entry.call(pointer);
        } catch (...) {
            LogException("a touch of " + ThisObject().name);
        }
    }
}

// ---- Operations that touches call ----

namespace {

struct Parts {
    std::string_view type, operation, argument;
    explicit Parts(std::string_view text) {
        auto blank = text.find(' ');
        if (blank != text.npos) argument = text.substr(blank + 1);
        text = text.substr(0, blank);
        auto dot = text.find('.');
        if (dot != text.npos) type = text.substr(0, dot);
        operation = text.substr(dot == text.npos ? 0 : dot + 1);
    }
};

const Operation* OperationOf(const ComponentClass& type, std::string_view name) {
    auto& all = type.describe().operations;
    auto found = std::ranges::find(all, name, &Operation::name);
    return found == all.end() ? nullptr : &*found;
}

// The nearest component above that has the operation, and is of the class if one is named.
std::pair<Component*, const Operation*> Above(const Object* object, const Parts& parts) {
    for (; object; object = object->Parent())
        for (auto& component : object->Components()) {
            if (!component->IsPresent() || (!parts.type.empty() && parts.type != component->Class().name)) continue;
            if (auto operation = OperationOf(component->Class(), parts.operation)) return {component.get(), operation};
        }
    return {};
}

Component* Below(const Object& object, const ComponentClass& type) {
    for (auto& component : object.Components())
        if (&component->Class() == &type && component->IsPresent()) return component.get();
    for (Object* child : object.Children())
        if (Component* found = Below(*child, type)) return found;
    return nullptr;
}

}  // namespace

void TouchAction::Call(const Object& from, const std::string& argument) const {
    if (empty()) return;
    const Parts parts(*this);
    auto [component, operation] = Above(&from, parts);
    if (auto type = component ? nullptr : ComponentClass::Find(parts.type)) {
        for (Object* root : Hooks::Roots())
            if (!component) component = Below(*root, *type);
        operation = OperationOf(*type, parts.operation);
    }
    if (!component || !operation) throw KeyNotFoundError("nobody does " + *this + " for " + from.name);
    Loading loading;
    Value value;
    value.text = argument.empty() ? std::string(parts.argument) : argument;
    auto call = operation->bind(*component, loading, value);
    if (!loading.problems.empty()) throw ArgumentError(*this, loading.problems.front());
    call();
}

void Read(Loading& loading, const Value& value, TouchAction& field) {
    static_cast<std::string&>(field) = value.text;
    if (field.empty()) return;
    const Parts parts(field);
    auto [component, operation] = Above(loading.at, parts);
    std::unique_ptr<Component> sample;
    if (auto type = component ? nullptr : ComponentClass::Find(parts.type)) {
        operation = OperationOf(*type, parts.operation);
        sample.reset(type->make());
        component = sample.get();
    }
    if (!operation) return loading.Problem(value, "no operation " + field + (parts.type.empty() ? " in the classes above" : ""));
    if (value.name == "change") return;  // gets its argument from the control
    Value argument = value;
    argument.text = parts.argument;
    operation->bind(*component, loading, argument);
}
