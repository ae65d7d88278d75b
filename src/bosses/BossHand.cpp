#include "bosses/BossHand.h"

#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "combat/Effects.h"
#include "dungeon/GridManager.h"
#include "enemies/SummonEnemy.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "world/Rented.h"
#include "world/SoundManager.h"

static Player& Hero() { return *services.Game->CurPlayer(); }
static bool IsIn(const std::vector<NodeRef>& cells, const NodeRef& cell) { return std::ranges::find(cells, cell) != cells.end(); }

// ---- What both do ----

bool AimingHand::IsAtHim() const { return RowAndColumn(ThisNode, 1)(*Hero().ThisNode); }

// Two hunt him, others wait. None takes his last way out, and if he has none they go.
bool AimingHand::SparesHero() const {
    const auto away = [](const AimingHand& hand) { return Distance(hand.ThisNode->position, Hero().ThisNode->position); };
    const auto isNearer = [&](const Ref<Enemy>& other) {
        const auto hand = other.As<AimingHand>();
        return hand && hand->ThisNode && away(*hand) < away(*this);
    };
    if (std::ranges::count_if(services.Grid->curMap->enemyList, isNearer) >= 2) return true;
    int waysOut = 0;
    for (auto way : {Direction::Up, Direction::Down, Direction::Left, Direction::Right}) {
        const NodeRef cell = Hero().ThisNode->GetNode(way);
        if (cell && cell->tile->IsFloorTile()) ++waysOut;
    }
    return waysOut < (IsAtHim() ? 1 : 2);
}

bool AimingHand::Chase() { return !IsAtHim() && SparesHero(); }

void AimingHand::Return(Vec2 place) {
    const NodeRef cell = services.Grid->GetNode(place);
    if (ThisObject().IsActive()) return PlaceOn(cell);
    const NodeRef beside = cell->tile->IsMovableTileEnemy() ? nullptr : FreeCellBeside(cell, 1, Pick::ByChance, &Tile::IsMovableTileEnemy);
    ThisObject().Position((beside ? beside : cell)->position);  // the hero may stand there
    ThisObject().SetActive(true);
}

void AimingHand::StartAttacks() {
    Attack(Repeat({.pause = [this] { return skillTime; }, .attack = [this] { return Aim(); }, .holdsStill = true}));
}

Routine AimingHand::Aim() {
    const NodeRef hero = Hero().ThisNode;
    if (!hero || (hero->x == ThisNode->x) == (hero->y == ThisNode->y)) co_return;
    const auto isAtIt = [](const Ref<Enemy>& other) { return other.As<AimingHand>() && other.As<AimingHand>()->isAiming; };
    if (std::ranges::any_of(services.Grid->curMap->enemyList, isAtIt)) co_return;  // two lines at once leave no way out
    struct Turn {
        bool& isMine;
        ~Turn() { isMine = false; }
    };
    const Turn turn{isAiming = true};
    Monster::Face(hero);
    const std::vector<NodeRef> line = LineOfFire(ThisNode, Direction());
    if (!line.empty()) co_await Strike(line);
}

Routine AimingHand::Charge() {
    thisAnimator->SetBool("Charge", true);
    services.Sound->PlayOneShotSFX(windUp);
    co_await Seconds(chargeTime);
    thisAnimator->SetBool("Charge", false);
}

void AimingHand::Revive() { rise = Start(Rise()); }

Routine AimingHand::Rise() {
    IsImmotal = true;
    thisAnimator->Play("Revive");
    co_await Yielders::WaitForAnimation(thisAnimator, "Revive");
    IsImmotal = false;
}

// ---- Left ----

void LeftHand::OnEnabled() {
    AimingHand::OnEnabled();
    Direction(Direction::Left);
}

Routine LeftHand::Strike(std::vector<NodeRef> line) {
    constexpr float flight = 0.5f;                     // s
    const auto endsIt = [](const NodeRef& cell) {      // a door, or others
        return cell->tile->IsDoor() || (cell->tile->ActiveCharacter() && !cell->tile->ActiveCharacter()->thisPlayer);
    };
    line.erase(std::ranges::find_if(line, endsIt), line.end());
    if (line.empty()) co_return;
    const NodeRef end = line.back();
    std::vector<NodeRef> landing = CellsIn(Around(end, 1));
    std::erase_if(landing, [&](const NodeRef& cell) { return IsIn(line, cell); });
    const Danger way(line, chargeTime, flight), around(landing, chargeTime + flight);
    co_await Charge();

    thisAnimator->SetBool("Dash", true);
    IsImmotal = true;
    ReleaseNode(ThisNode);
    Tween::Move(ThisObject(), end->position, flight).SetEase(Ease::Linear);
    const auto meetsHim = [&] { return IsIn(line, Hero().ThisNode) && Contacts::AreTouching(*BoxCollider2D, *Hero().BoxCollider2D); };
    co_await Until([&] { return !IsMoving() || meetsHim(); });

    const bool isStopped = IsMoving();
    const Vec2 back = WayOf(Direction()) * -1;
    NodeRef cell = isStopped ? services.Grid->GetNode(ThisObject().Position()) : end;
    while (cell != ThisNode && cell->tile->ActiveCharacter()) cell = cell->GetNode(static_cast<int>(back.x), static_cast<int>(back.y));
    const Vec2 met = ThisObject().Position();
    PlaceOn(cell);
    ThisObject().Position(met);
    const Tween recoil = Tween::Move(ThisObject(), ThisNode->position, 0.1f);
    thisAnimator->SetBool("Dash", false);
    IsImmotal = false;
    services.FollowCamera->Shake(Int(ShakeType::Attack));
    services.ObjectPools->PopFromPool(Particles::ShockWave, ThisNode->position);
    services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
    if (isStopped || Around(end, 1)(*Hero().ThisNode)) Harm(Hero(), {.by = this});  // what was red, also when somebody had taken that cell
    co_await recoil.Finished();
}

// ---- Right ----

void RightHand::OnEnabled() {
    AimingHand::OnEnabled();
    Direction(Direction::Right);
}

Routine RightHand::Strike(std::vector<NodeRef> line) {
    constexpr int checks = 10;
    constexpr float pause = 0.1f;                      // s, between two
    const Danger red(line, chargeTime, checks * pause);
    co_await Charge();

    thisAnimator->SetBool("Laser", true);
    const Rented beam(services.ObjectPools->PopFromPool(Particles::GuardianLay, (ThisNode->position + line[0]->position) / 2));
    beam->Rotation(TurnTo(Direction()));
    beam->LocalScale({static_cast<float>(line.size()), 1});
    services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
    for (int i = 0; i < checks; ++i) {
        if (IsIn(line, Hero().ThisNode)) Harm(Hero(), {.by = this});
        co_await Seconds(pause);
    }
    thisAnimator->SetBool("Laser", false);
}
