#pragma once

#include <string>

#include "engine/Object.h"
#include "engine/Task.h"

// Templates by key: "Enemies/Slime" is content/templates/Enemies/Slime.xml, "Map/Hall_2" a Tiled map in content/rooms/.
// A handle keeps its template in memory until it is released, once; further releases do nothing.
class AssetHandle {
public:
    Ref<Object> Template() const;
    void Release();
    bool IsReleased() const;
    explicit operator bool() const { return state != nullptr; }

    struct State;
    std::shared_ptr<State> state;
};

class Assets {
public:
    static AssetHandle Load(std::string_view key);             // throws KeyNotFoundError, or FormatError with file and line
    static Task<AssetHandle> LoadAsync(std::string key);
    static bool Exists(std::string_view key);
    static Object& Template(std::string_view key);             // kept for the whole session
};
