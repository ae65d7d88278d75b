#pragma once

#include <string>

#include "engine/Object.h"
#include "engine/Task.h"

// Templates by key: "Flowers/Tulip" is content/templates/Flowers/Tulip.xml, "Map/Hall_2" a Tiled map in content/rooms/.
// A handle keeps its template in memory until it is released, once; further releases do nothing. When its last copy
// goes, it is released, too.
class AssetHandle {
public:
    Ref<Object> Template() const;  // none when released
    void Release();
    bool IsReleased() const;
    explicit operator bool() const { return state != nullptr; }

    struct State;
    std::shared_ptr<State> state;
};

class Assets {
public:
    // Throws KeyNotFoundError, or FormatError when the file can't be read at all. What is wrong in places is logged with
    // file and line, and the rest is there.
    static AssetHandle Load(std::string_view key);
    static Task<AssetHandle> LoadAsync(std::string key);
    static bool Exists(std::string_view key);
    static Object& Template(std::string_view key);             // kept for the whole session
};
