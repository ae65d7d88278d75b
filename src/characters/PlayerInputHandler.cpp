#include "characters/PlayerInputHandler.h"

#include "characters/PlayerMove.h"
#include "characters/SwipeDetector.h"

COMPONENT(PlayerInputHandler);

void PlayerInputHandler::OnCreated() { playerMove = Beside<PlayerMove>(); }

// The skill itself is heard by the hero's attack.
void PlayerInputHandler::OnEnabled() {
    if (!playerMove) return;
    PlayerMove* move = &*playerMove;
    SwipeDetector::OnSwipeUp.Add(move, &PlayerMove::MoveUp);
    SwipeDetector::OnSwipeDown.Add(move, &PlayerMove::MoveDown);
    SwipeDetector::OnSwipeRight.Add(move, &PlayerMove::MoveRight);
    SwipeDetector::OnSwipeLeft.Add(move, &PlayerMove::MoveLeft);
    SwipeDetector::OnSkillChargeStart.Add(move, &PlayerMove::SkillChargeStart);
    SwipeDetector::OnSkillChargeEnd.Add(move, &PlayerMove::SkillChargeEnd);
}

void PlayerInputHandler::OnDisabled() {
    if (!playerMove) return;
    PlayerMove* move = &*playerMove;
    SwipeDetector::OnSwipeUp.Remove(move, &PlayerMove::MoveUp);
    SwipeDetector::OnSwipeDown.Remove(move, &PlayerMove::MoveDown);
    SwipeDetector::OnSwipeRight.Remove(move, &PlayerMove::MoveRight);
    SwipeDetector::OnSwipeLeft.Remove(move, &PlayerMove::MoveLeft);
    SwipeDetector::OnSkillChargeStart.Remove(move, &PlayerMove::SkillChargeStart);
    SwipeDetector::OnSkillChargeEnd.Remove(move, &PlayerMove::SkillChargeEnd);
}
