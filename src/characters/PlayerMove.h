#pragma once

#include "characters/Foes.h"
#include "characters/Player.h"

class Door;
class NPC;
class PlayerMapChange;
class SwingingGate;
class Trap_Alter;

// Turns a swipe into what it means on the next cell: a step, a blow, or the use of what stands there. What lies behind a
// door is the business of PlayerMapChange.
class PlayerMove : public Component, public ILowFrequencyTickable {
public:
    PlayerMove();
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override { ConnectCheck(); }
    void OnTick() override;
    void OnDisabled() override;
    void LowFrequencyTick(float elapsedTime) override;

    // ---- Steps (PlayerMove.cpp) ----
    void MoveUp() { Swipe(Direction::Up); }
    void MoveDown() { Swipe(Direction::Down); }
    void MoveLeft() { Swipe(Direction::Left); }
    void MoveRight() { Swipe(Direction::Right); }
    void SkillChargeStart(Direction dir);
    void SkillChargeEnd() { skillStart = false; }
    void SetMoveReady(Direction direction);   // the next swipe, kept for a moment
    bool HasNextStep() const;                 // one is kept, and comes as soon as this step has ended
    void Move(const NodeRef& nextNode);
    void ForceMove(const NodeRef& nextNode);  // by a boss
    void Halt();                              // a step or a push ends where he is: something else moves him on
    void RestartActionLockRoutines();
    void StopActionLockRoutines();
    bool TryStartRunFromLobby(bool abyss);    // without a swipe
    void ConnectCheck();                      // what stands beside him may have changed
    void TryActivateFireSword();              // with each blow, and each shot from afar

private:
    // ---- Steps ----
    void Swipe(Direction direction);
    bool IsFree() const;                      // may act: neither dead, held, falling nor talking
    bool IsReady() const;
    bool IsWorthKeeping(const NodeRef& target) const;
    bool MustDrainSwamp() const;
    void HandleSwampMoveAttempt(Direction direction);
    void DrainSwamp(Tile& tile);
    void MoveToNextNodeAndConsumeHideTurn();
    void ConsumeHideTurnAfterMove();
    void PlayStationaryMoveFeedback();
    void SetOut(const NodeRef& node);         // what all ways of getting to a cell begin with
    void EndStep();                           // what a step has done to the hero for its time only
    Routine CheckAttackable();
    Routine CheckMoveable();

    // ---- Blows and uses (PlayerMove_Bump.cpp) ----
    void SwingWeapon();
    void Bump(const Foe& foe);
    bool OpenWay(Direction direction);        // doors and gates; false when there is none
    void InteractWithLockedDoor(Door& door);
    void TryGate(SwingingGate& gate, Direction direction);
    Routine PassOnceOpen(Ref<SwingingGate> gate, NodeRef from);
    void PassGate(SwingingGate& gate);
    bool Use(Direction direction);            // what else stands there; false when it can't be used
    void WakeMimic(Tile& tile);

    // ---- Arrival (PlayerMove_Arrival.cpp) ----
    void Arrive(const NodeRef& node);
    bool Slides(const NodeRef& node) const;
    void StartSliding(const NodeRef& node);   // if it is slippery
    bool SlideOrFall(const NodeRef& node, Direction direction);
    void TileCheck(Tile& tile);
    Routine PassOnceLight(Ref<Door> door, NodeRef from);
    void LeaveTutorial();
    void Slide(Direction direction);

    // ---- What stands beside the hero (PlayerMove_Neighbours.cpp) ----
    void CacheAdjacentNodes();
    void ConnectEnemyCheck();
    void TellOffers();

    Ref<Player> player;
    Ref<PlayerMapChange> mapChange;
    NodeRef nextNode;                         // that the swipe, slide or hop aims at
    Direction moveReady = Direction::Common;  // the kept swipe
    float moveReadyTimer = 0;                 // s, since when
    bool skillStart = false;                  // a charge is held
    bool isDoorStep = false;                  // on the way through a door the hero is invulnerable
    RoutineHandle checkAttackable, checkMoveable;
    Handle connectionTick;

    std::array<NodeRef, 4> adjacentNodes;     // upper, under, left, right
    std::vector<Foe> connectFoes, prevConnectFoes;
    std::vector<Ref<Trap_Alter>> connectAlters, prevConnectAlters;
    Ref<Object> statueBeside;
    std::vector<Ref<NPC>> connectNPCs, prevConnectNPCs;
};
