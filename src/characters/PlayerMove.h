#pragma once

#include "characters/Player.h"
#include "framework/MapAssetRepository.h"

class AbyssGate;
class Boss_Ghost_Core;
class Door;
class Gate;
class Map;
class MapAssetPreparation;
class NPC;
class PreparedMapAssetReservation;
class ShortCutDoor;
class Trap_Alter;
class Trap_Door;

struct PlayerMoveRuntimeServices {
    MANAGER(Infomation, Information);
    MANAGER(BuffDebuffManager, BuffDebuffs);
    MANAGER(MonsterBookManager, MonsterBook);
    MANAGER(GridManager, Grid);
    MANAGER(GameManager, Game);
    MANAGER(UIManager, Ui);
    MANAGER(ObjectPoolManager, ObjectPools);
    MANAGER(SoundManager, Sound);
    MANAGER(TransitionManager, Transitions);
    MANAGER(InventoryManager, Inventory);
    MANAGER(StringManager, Strings);
    MANAGER(ArcadeManager, Arcade);
    MANAGER(Tutorial2Manager, Tutorial2);
    MANAGER(Tutorial3Manager, Tutorial3);
    MANAGER(Tutorial4Manager, Tutorial4);
    MANAGER(AbyssManager, Abyss);
    MANAGER(WorldMapManager, WorldMap);
    MANAGER(AchieveManager, Achievements);
    MANAGER(MonsterShopManager, MonsterShop);
    MANAGER(ArtifactManager, Artifacts);
    MANAGER(::FollowCamera, FollowCamera);
    MANAGER(MysticManager, Mystic);
    MANAGER(PriestManager, Priest);
    MANAGER(TreasureManager, Treasures);
    MANAGER(::Analytics, Analytics);
    MANAGER(BalanceAlterManager, BalanceAlter);
};

// Turns a swipe into what it means on the next cell: a step, a blow, or the use of what stands there; and carries the
// hero from room to room.
class PlayerMove : public Component, public ILowFrequencyTickable {
public:
    PlayerMove();
    void OnCreated() override;
    void OnEnabled() override;
    void OnTick() override;
    void OnDisabled() override;
    void LowFrequencyTick(float elapsedTime) override;

    // ---- Steps (PlayerMove.cpp) ----
    void MoveUp();
    void MoveDown();
    void MoveLeft();
    void MoveRight();
    void SkillChargeStart(Direction dir);
    void SkillChargeEnd();
    void SetMoveReady(Direction direction);   // the next swipe, kept for a moment
    void Move(const NodeRef& nextNode);
    void ForceMove(const NodeRef& nextNode);  // by a boss
    void RestartActionLockRoutines();
    void StopActionLockRoutines();

    // ---- Rooms (PlayerMove_MapChange.cpp, PlayerMove_Route.cpp) ----
    bool TryStartRunFromLobby(bool abyss);
    bool IsMapChangeInFlight() const { return mapChangeInFlight; }

    PlayerMoveRuntimeServices services;

private:
    // ---- Steps ----
    void Swipe(Direction direction);
    void MoveToNextNodeAndConsumeHideTurn();
    void ConsumeHideTurnAfterMove();
    void PlayStationaryMoveFeedback();
    void HandleSwampMoveAttempt(Direction direction);

    // ---- Blows and uses (PlayerMove_Bump.cpp) ----
    void TryActivateFireSword(float angle);
    void TryTriggerSecondShadowAttack();
    void InteractWithLockedDoor(Door& door);
    void InteractWithShortcutDoor(ShortCutDoor& door);
    Routine GoldenFoxRevive(Ref<Trap_Alter> alter);

    // ---- Arrival (PlayerMove_Arrival.cpp) ----
    void TileCheck(const std::shared_ptr<Tile>& tile, bool isFloor);
    void Slide(Direction direction);
    void ConnectCheck();
    void ConnectEnemyCheck();

    // ---- Room changes, a transaction: begin, prepare, reserve, install, commit; or abort ----
    Routine MapChange(Ref<Door> door);
    Routine MapChange(Ref<ShortCutDoor> door);
    Routine MapChange(Ref<Gate> gate);
    Routine MapChange(Ref<AbyssGate> abyssGate);
    bool TryBeginMapChange();
    void CancelMapChangeOnDisable();

    Ref<Player> player;
    NodeRef nextNode;
    Direction moveReady = Direction::Common;
    float moveReadyTimer = 0;
    bool skillStart = false;
    RoutineHandle checkAttackable, checkMoveable;
    Handle connectionTick;
    std::array<NodeRef, 4> adjacentNodes;
    std::vector<Ref<Enemy>> connectEnemies;
    Ref<Boss_Ghost_Core> connectGhostCore;
    std::vector<Ref<Trap_Alter>> connectAlters, prevConnectAlters;
    Ref<Object> connectedGoldenGhoulStatue;
    std::vector<Ref<NPC>> connectNPCs, prevConnectNPCs;
    bool alterInfoShow = false;

    bool mapChangeInFlight = false, floorStartBeforeMapChange = false, ownsFloorTransitionReservation = false;
    std::shared_ptr<MapAssetPreparation> mapAssetPreparation;
    std::shared_ptr<PreparedMapAssetReservation> preparedMapAssetReservation;
    struct PendingMapRouteMutation;
    std::shared_ptr<PendingMapRouteMutation> pendingMapRouteMutation;
    Ref<Map> mapChangeSourceMap, pendingMapAssetInstance;
};
