#include "enemies/Enemy.h"

// STAND-IN: a monster that can be struck, and has no rules of its own yet.
COMPONENT(Enemy);

Enemy::Enemy() = default;
void Enemy::OnCreated() {
    Character::OnCreated();
    Init();
}
void Enemy::OnEnabled() { Character::OnEnabled(); }
void Enemy::OnFirstFrame() {}
void Enemy::OnDisabled() { Character::OnDisabled(); }
void Enemy::Init() { thisEnemy = this; }
void Enemy::FrameTick(float deltaTime) { Character::FrameTick(deltaTime); }
void Enemy::LowFrequencyTick(float) {}

float Enemy::GetShieldRate() { return ShieldRate; }
int Enemy::GetDamage() { return AttackDamage; }
float Enemy::GetAttackDelay() { return AttackDelayTime; }
int Enemy::GetTargettingDistance() { return 3; }
float Enemy::GetMoveSpeed() { return MoveSpeed; }
float Enemy::GetMoveDelay() { return MoveDelay; }
int Enemy::GetAttackDistance() { return AttackDistance; }
bool Enemy::IsAttackAble() const { return true; }
bool Enemy::IsAttackAbleVision() const { return true; }
void Enemy::Direction(::Direction value) { Character::Direction(value); }

void Enemy::HP(int value) { Character::HP(value); }
void Enemy::SetHP(int value) { Character::SetHP(value); }
void Enemy::Shield(int value) { Character::Shield(value); }
void Enemy::SetShield(int value) { Character::SetShield(value); }
void Enemy::HPCheck() {}
void Enemy::HPDecrease() { Character::HPDecrease(); }
void Enemy::ItemDrop() {}
