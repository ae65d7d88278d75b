#pragma once

#include "composition/Managers.h"
#include "data/ArcadeTypes.h"

// The boards at the games service.
// STAND-IN: has no more than others call so far.
enum class LeaderBoardElements { HighScore, AbyssLevel, ArcadeWave, ArcadeGlassCannonPalace, ArcadeGlassCannonAbyss, ArcadeRainbowBlessPalace, ArcadeShacklesPalace };
inline LeaderBoardElements BoardOf(ArcadeMode mode) { return LeaderBoardElements{static_cast<int>(LeaderBoardElements::ArcadeWave) + Int(mode)}; }

// The board in the camp.
class LeaderBoardObject : public Component {
public:
    void ShowOverlay(LeaderBoardElements) {}
    static void Report(LeaderBoardElements, std::int64_t) {}  // a score, for who is signed in
};
