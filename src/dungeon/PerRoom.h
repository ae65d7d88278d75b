#pragma once

#include <unordered_map>

#include "engine/Ref.h"

class Map;

// Something for each room that was asked for, for as long as the room exists:
//     PerRoom<int> visits;
//     ++visits[grid.curMap];
template <class T>
class PerRoom {
public:
    T& operator[](const Ref<Map>& room) {
        std::erase_if(kept, [&](const auto& entry) { return !entry.first && entry.first != room; });
        return kept[room];
    }
    std::size_t Count() const { return kept.size(); }
    auto begin() { return kept.begin(); }
    auto end() { return kept.end(); }

private:
    std::unordered_map<Ref<Map>, T> kept;
};
