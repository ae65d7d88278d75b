#pragma once

#include "engine/Saved.h"

enum class ArcadeMode : int;
enum class ArcadeWaveBossType : int;
class Map;

// How the camp can look: its floor, its torches, its fire. Each is a row that says what wins it, which one he has chosen, and
// how a room puts it on. The usual look is everybody's.
struct CampLook {
    struct Win {                           // of a mode, or over a boss of the waves
        Win(ArcadeMode mode);
        Win(ArcadeWaveBossType boss);
        const Saved<int>& isDone;          // 1
        std::string what, how;             // text ids: the name of mode or boss, and the sentence that it stands in
    };
    std::string_view name;
    Saved<int>& worn;
    std::vector<Win> wins;                 // for the first look after the usual one, the second, ...
    std::string (*picture)(int skin);
    void (*putOn)(Map& room);

    int Count() const { return static_cast<int>(wins.size()) + 1; }
    bool Has(int skin) const;
    void Wear(int skin) const;             // at once, wherever he is. The usual one, if that isn't his

    static const std::vector<CampLook>& All();
};
