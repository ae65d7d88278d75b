#pragma once

#include <unordered_set>

#include "engine/Component.h"
#include "engine/Device.h"

// Calls that do nothing when what they are for is missing, has gone, or is inactive.

struct ComponentExtensions {
    // The component in the slot, looked up on the object when there is none.
    template <class T>
    static Ref<T> GetComponentSafe(const Ref<Object>& obj, Ref<T>& cachedComponent) {
        if (!cachedComponent && obj) cachedComponent = obj->Find<T>();
        return cachedComponent;
    }
    static void SetActiveSafe(const Ref<Object>& obj, bool active) {
        if (obj && obj->IsActive() != active) obj->SetActive(active);
    }
    static void SetActiveSafe(const std::vector<Ref<Object>>& objects, bool active) {
        for (auto& obj : objects) SetActiveSafe(obj, active);
    }
};

struct RoutineExtensions {
    // Starts it anew, so that one of that name runs at most: StartRoutineSafe(door, NAME_OF(Door, Close), &Door::Close).
    template <class T>
    static void StartRoutineSafe(const Ref<T>& mb, CheckedName name, Routine (T::*method)()) {
        if (!mb || !mb->ThisObject().IsActive()) return;
        mb->Stop(name);
        mb->Start(((*mb).*method)());
    }
    static void StopRoutineSafe(const Ref<Component>& mb, CheckedName name) {
        if (mb) mb->Stop(name);
    }
};

struct ClipboardExtension {
    static void CopyToClipboard(const std::string& str) { Device::Clipboard(str); }
};

// A set that can be stored as a list. What was once stored stays in the list, also when it has left the set.
template <class T>
class SerializableHashSet : public std::unordered_set<T> {
public:
    void BeforeStoring() {
        for (const T& value : *this)
            if (std::ranges::find(values, value) == values.end()) values.push_back(value);
    }
    void AfterLoading() {
        this->clear();
        this->insert(values.begin(), values.end());
    }
    std::vector<T> values;
};
