#pragma once

#include "composition/Managers.h"

// The boards at the games service.
// STAND-IN: has no more than others call so far.
enum class LeaderBoardElements { HighScore, AbyssLevel };

// The board in the camp.
class LeaderBoardObject : public Component {
public:
    void ShowOverlay(LeaderBoardElements) {}
};
