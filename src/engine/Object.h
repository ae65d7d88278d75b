#pragma once

#include <memory>
#include <span>

#include "engine/Error.h"
#include "engine/Fields.h"
#include "engine/Math.h"
#include "engine/Ref.h"

class Component;
struct ComponentClass;
struct Scene;

// The name of an operation or routine of this class, or of another: NAME_OF(Plant, Drop). A misspelled one does not
// compile.
struct CheckedName { const char *text, *type = ""; };
#define NAME(function) CheckedName((sizeof([this](auto... any) { this->function(any...); }), #function))
#define NAME_OF(Type, function) CheckedName((sizeof([](Type& it, auto... any) { it.function(any...); }), #function), #Type)

// A thing in a scene: a name, a place, children and components. An object without a scene is a template: it gets no
// hooks and no look-up finds it.
//
// "Active" is asked in two ways: ActiveSelf, its own switch; IsActive, also all parents on and in a scene. A component
// has its own switch besides.
class Object : public Mortal {
public:
    // Making. A copy keeps names and values, and references inside it point into the copy. Hooks run inside the call
    // that first makes it active.
    static Object& Make(std::string name, Object* parent = nullptr);  // active, in the current scene
    Object& Copy(Object* parent = nullptr) const;                     // with its own local place
    Object& Copy(Vec2 position, float rotation = 0, Object* parent = nullptr) const;  // at a world place
    Object& CopyInactive(Object* parent = nullptr) const;             // to be configured, then switched on
    void Destroy();                                                   // disabled and destroyed hooks run inside
    void KeepOverScenes();                                            // persistent: a scene change leaves it alone

    void SetActive(bool active);
    bool ActiveSelf() const { return isSwitchedOn; }
    bool IsActive() const { return isActive; }

    // The tree
    Object* Parent() const { return parent; }
    enum class Keep { World, Local };
    void SetParent(Object* parent, Keep keep = Keep::World);
    int ChildCount() const { return static_cast<int>(children.size()); }
    Object& Child(int index) const;                       // out of range throws
    Ref<Object> Child(std::string_view path) const;       // "Body/Weapon", inactive ones too; none when missing
    std::span<Object* const> Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();
    bool IsBelow(const Object& other) const;              // or is it

    // The place. Rotations are degrees, counter-clockwise, and may pass a full turn.
    Vec2 Position() const;
    void Position(Vec2 world);
    Vec2 LocalPosition() const { return localPosition; }
    void LocalPosition(Vec2 position);
    float Rotation() const;
    void Rotation(float world);
    float LocalRotation() const { return localRotation; }
    void LocalRotation(float rotation);
    Vec2 LocalScale() const { return localScale; }
    void LocalScale(Vec2 scale);
    void LocalScale(float scale) { LocalScale({scale, scale}); }
    Vec2 Scale() const;                                   // in the world
    const Affine& ToWorld() const;
    Vec2 ToLocal(Vec2 world) const { return ToWorld().Inverse() * world; }
    std::uint32_t Moves() const;                          // another number after each change of the world place

    // Components, by class or interface. A null Ref when there is none.
    Component& Add(const ComponentClass* type);
    template <class T> T& Add();
    template <class T> Ref<T> Find() const;               // on this object
    template <class T> Ref<T> FindBelow() const;          // here, or on the first active object below
    template <class T> std::vector<Ref<T>> AllBelow() const;  // here and below, depth first, inactive ones included
    template <class T> Ref<T> FindAbove() const;          // here, or on the nearest parent
    std::span<const std::unique_ptr<Component>> Components() const { return components; }

    // Calls an operation by name on every component that has it (the most derived override); none is an error.
    void Send(CheckedName operation) { Send(operation.text); }
    void Send(std::string_view operation);
    void TrySend(std::string_view operation);             // none is fine
    Call Bind(std::string_view operation, const Value& argument);

    std::int64_t SceneHandle() const { return scene; }    // 0: a template
    bool IsTemplate() const { return scene == 0; }

    std::string name, tag;
    int layer = 0;  // 0 to 31, see Layers.h

private:
    friend class Component;
    friend class Scenes;
    friend class Hooks;
    friend class ObjectReader;
    explicit Object(std::string name);
    ~Object() override;
    void MarkMoved();
    void LeaveParent();  // keeps the place in the world

    Object* parent = nullptr;
    std::vector<Object*> children;
    std::vector<std::unique_ptr<Component>> components;
    std::int64_t scene = 0;
    Vec2 localPosition, localScale{1, 1};
    float localRotation = 0;
    mutable Affine toWorld;
    mutable bool isPlaceKnown = false;
    std::uint32_t moves = 0;
    bool isSwitchedOn = true, isActive = false, isDestroying = false, isPersistent = false;
};

// Looks through all loaded scenes, inactive and persistent objects included; never through templates.
class Objects {
public:
    template <class T> static Ref<T> First();
    template <class T> static std::vector<Ref<T>> All();
    static Ref<Object> Named(std::string_view name);      // active ones only
    static int Count();                                   // in memory, for tests that look for leaks

private:
    static bool ForEach(const std::function<bool(Object&)>& visit);  // in tree order, until it returns false
};
