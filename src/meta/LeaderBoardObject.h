#pragma once

#include "framework/Managers.h"

enum class ArcadeMode : int;

// The boards at the games service. Those of the arcade stand in the order of its modes.
ENUM(LeaderBoardElements, leaderPalaceLap, leaderHighScore, arcadeWave, arcadeGlassCannonPalace, arcadeGlassCannonAbyss,
     arcadeRainbowBlessPalace, arcadeShacklesPalace, abyssLevel);
constexpr LeaderBoardElements BoardOf(ArcadeMode mode) { return LeaderBoardElements{Int(LeaderBoardElements::arcadeWave) + Int(mode)}; }

// The board in the camp. Both do nothing for who isn't signed in.
class LeaderBoardObject : public Component {
public:
    static void ShowOverlay(LeaderBoardElements board);
    static void SubmitScore(LeaderBoardElements board, std::int64_t score);
};
