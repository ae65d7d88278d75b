#include "characters/PlayerMove.h"

// STAND-IN: the hero does not walk yet.
COMPONENT(PlayerMove);

PlayerMove::PlayerMove() = default;
void PlayerMove::OnCreated() {}
void PlayerMove::OnEnabled() {}
void PlayerMove::OnTick() {}
void PlayerMove::OnDisabled() {}
void PlayerMove::LowFrequencyTick(float) {}
void PlayerMove::SkillChargeStart(Direction) { skillStart = true; }
void PlayerMove::SkillChargeEnd() { skillStart = false; }
