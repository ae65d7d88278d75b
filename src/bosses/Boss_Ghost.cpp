#include "bosses/Boss_Ghost.h"

#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/EnemyMove.h"
#include "enemies/SummonEnemy.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "world/ObjectPoolManager.h"

COMPONENT(Boss_Ghost);
COMPONENT(Boss_Ghost_Core);

// ---- The core ----

void Boss_Ghost_Core::OnEnabled() { Enemy::ShowInDark(ThisObject(), Ghost && Ghost->isRedEye); }

void Boss_Ghost_Core::Reserve(const NodeRef& cell) {
    ThisNode = cell;
    ThisObject().Position(cell->position);
    cell->tile->SetTrigger(TileTrigger::Obstacle, &Ghost->ThisObject());
}

void Boss_Ghost_Core::Appear() {
    ThisNode->tile->SetTrigger(TileTrigger::Obstacle, &ThisObject());
    renderer->sortingOrder = Character::DepthAt(ThisNode->position.y);
    ThisObject().SetActive(true);
}

// A cell that has become somebody else's stays theirs.
void Boss_Ghost_Core::Leave() {
    const NodeRef cell = std::exchange(ThisNode, nullptr);
    if (cell && (cell->tile->triggerObj == Ref(&ThisObject()) || cell->tile->triggerObj == Ref(&Ghost->ThisObject()))) cell->tile->SetTrigger(TileTrigger::Empty, nullptr);
}

void Boss_Ghost_Core::Hide() {
    Leave();
    animator->SetBool("Die", false);
    ThisObject().SetActive(false);
}

// ---- The king. While he lives his core stands beside him in the room, so that it stays when he goes. ----

std::vector<NodeRef> Boss_Ghost::WeakCells() const { return core->IsShown() && !IsImmotal ? std::vector{core->ThisNode} : std::vector<NodeRef>{}; }

void Boss_Ghost::SetRedEye(bool on) {
    Boss::SetRedEye(on);
    ShowInDark(core->ThisObject(), isRedEye);
}

void Boss_Ghost::OnCreated() {
    core->Ghost = this;
    Boss::OnCreated();
}

void Boss_Ghost::OnEnabled() {
    keepsCore = keepsCore && IsResumingFromMapSuspension();
    Boss::OnEnabled();
    services.Grid->curMap->ghostCore = core;
}

void Boss_Ghost::OnDisabled() {
    keepsCore = IsMapHierarchySuspending() && core->ThisNode && core->ThisNode->tile->triggerObj == Ref(&core->ThisObject());
    if (!keepsCore) core->Leave();
    if (auto& room = services.Grid->curMap; room && room->ghostCore == core) room->ghostCore = nullptr;
    Boss::OnDisabled();
}

void Boss_Ghost::ResetScene(bool isOn) {
    if (keepsCore) return;
    core->Hide();
    core->ThisObject().SetParent(isOn ? ThisObject().Parent() : &ThisObject());
    if (isOn) reposition = Attack(CoreReposition());
}

void Boss_Ghost::HPDecrease() {
    Boss::HPDecrease();
    if (!ExistHP()) return void(Start(CoreDie()));
    thisEnemyMove->StopMoveDie();             // in the middle of a step
    thisEnemyMove->EndWalk();
    UseSkill(Teleport());
    if (!reposition.IsRunning()) reposition = Attack(CoreReposition());
}

Routine Boss_Ghost::Teleport() {
    thisAnimator->SetBool("Attack", false);
    warning.Stop();                           // his blow is called off
    thisAnimator->SetBool("Teleport", true);
    const NodeRef beside = FreeCellBeside(services.Game->CurPlayer()->ThisNode, 1, Pick::ByChance, &Tile::IsMovableTileEnemy);
    if (!beside) co_return;
    PlaceOn(beside);
    co_await Seconds(0.517);
}

// In the open, if it can be: beside a wall it would shut the hero in.
static std::vector<NodeRef> CoreCells() {
    std::vector<NodeRef> cells = services.Grid->curMap->nodes;
    std::erase_if(cells, [](const NodeRef& cell) { return !cell->tile->IsSpawnTile(); });
    auto isOpen = [](const NodeRef& cell) {
        return std::ranges::none_of(CellsIn(RowAndColumn(cell, 1)), [](const NodeRef& next) { return next->tile->IsBlockedTile(); });
    };
    std::vector<NodeRef> open;
    std::ranges::copy_if(cells, std::back_inserter(open), isOpen);
    return open.empty() ? cells : open;
}

Routine Boss_Ghost::CoreReposition() {
    struct Change {                            // however it ends
        Boss_Ghost& king;
        ~Change() {
            king.IsImmotal = false;
            if (!king.core->ThisObject().ActiveSelf()) king.core->Leave();
        }
    };
    IsImmotal = true;
    const Change change{*this};
    core->Leave();
    if (core->ThisObject().IsActive()) {
        core->animator->SetBool("Die", true);
        co_await Yielders::WaitForAnimation(core->animator, "Die");
        core->Hide();
    }
    std::vector<NodeRef> cells = CoreCells();
    for (; cells.empty(); cells = CoreCells()) co_await Seconds(1);
    core->Reserve(Random::Of(cells));
    services.ObjectPools->PopFromPool(Particles::Summon, core->ThisNode->position);
    co_await Seconds(1);
    core->Appear();
}

Routine Boss_Ghost::CoreDie() {
    core->Leave();
    core->animator->SetBool("Die", true);
    co_await Yielders::WaitForAnimation(core->animator, "Die");
    core->ThisObject().SetActive(false);
}
