#include "bosses/HandedBoss.h"

#include "characters/Player.h"
#include "characters/PlayerMove.h"
#include "data/EnemyData.h"
#include "dungeon/GridManager.h"
#include "flow/GameManager.h"
#include "world/SoundManager.h"

COMPONENT(HandedBoss);

void HandedBoss::OnCreated() {
    for (auto& hand : hands) places.push_back(hand->ThisObject().Position() - ThisObject().Position());
    Boss::OnCreated();
    guardedSize = BoxCollider2D->size;
}

void HandedBoss::OnEnabled() {
    isDefence = true;
    Boss::OnEnabled();
}

void HandedBoss::OnDisabled() {
    Guard(false);
    if (!ThisObject().ActiveSelf())                    // else only its room is left
        for (auto& hand : hands)
            if (hand) hand->ThisObject().SetActive(false);  // it may have gone with the room
    Boss::OnDisabled();
}

void HandedBoss::ResetScene(bool isOn) {
    for (auto& hand : hands) hand->ThisObject().SetParent(isOn ? ThisObject().Parent() : &ThisObject());
    if (!isOn) return;
    PlaceHands();
    Guard(true);
}

void HandedBoss::PlaceHands() {
    for (std::size_t i = 0; i < hands.size(); ++i) hands[i]->Return(ThisObject().Position() + places[i]);
}

void HandedBoss::Fallen() {                            // whatever killed it behind them takes them along
    for (auto& hand : hands)
        if (hand && hand->ThisObject().IsActive() && hand->ExistHP()) hand->FinishOff();
}

// ---- Its guard ----

void HandedBoss::FrameTick(float deltaTime) {
    Boss::FrameTick(deltaTime);
    if (isDefence && EnsureAiTickStarted() && DefendingHands().empty()) Guard(false);
}

std::vector<Ref<Enemy>> HandedBoss::DefendingHands() const {
    std::vector<Ref<Enemy>> all(hands.begin(), hands.end());
    std::erase_if(all, [](const Ref<Enemy>& hand) { return !hand || !hand->ThisObject().IsActive(); });
    return all;
}

std::vector<NodeRef> HandedBoss::SideCells() const {
    std::vector<NodeRef> cells;
    for (int side : {-1, 1})
        if (NodeRef cell = ThisNode ? ThisNode->GetNode(side, 0) : nullptr) cells.push_back(cell);
    return cells;
}

void HandedBoss::Guard(bool isOn) {
    isDefence = isOn;
    thisAnimator->SetBool("Defence", isOn);
    if (guard) guard->SetActive(isOn);
    BoxCollider2D->Size(isOn ? guardedSize : Vec2{0.5f, 0.5f});
    for (const NodeRef& cell : SideCells()) {
        if (isOn) cell->tile->TryOccupy(*this);
        else cell->tile->Release(*this);
    }
}

void HandedBoss::ReviveHands() {
    MakeRoom();
    Guard(true);
    PlaceHands();
    for (auto& hand : hands) hand->Revive();
}

// Pushes the hero off the cells that it is about to fill.
void HandedBoss::MakeRoom() {
    Player& hero = *services.Game->CurPlayer();
    for (const NodeRef& cell : SideCells()) {
        if (cell != hero.ThisNode) continue;
        for (auto [x, y] : {std::pair{cell->x - ThisNode->x, 0}, {0, -1}, {0, 1}}) {
            const NodeRef next = cell->GetNode(x, y);
            if (next && next->tile->IsFloorTileEnemy()) return hero.Beside<PlayerMove>()->ForceMove(next);
        }
    }
}

// ---- Its strikes ----

std::vector<NodeRef> HandedBoss::Targets() { return Notices(false) ? std::vector{services.Game->CurPlayer()->ThisNode} : std::vector<NodeRef>{}; }
float HandedBoss::StrikePause() { return GetAttackDelay() * (isDefence ? 1 : 0.5f); }

Routine HandedBoss::Targetting() {
    std::vector<NodeRef> targets;
    const WaitFor target = Until([this, &targets] { return IsPlayRunning() && services.Game->CurPlayer()->ThisNode && !(targets = Targets()).empty(); });
    while (true) {
        co_await target;
        if (CanAct()) Attack(Strike(targets));
        co_await Seconds(StrikePause());
    }
}

Routine HandedBoss::Strike(std::vector<NodeRef> cells) {
    constexpr float swing = 0.2f;                      // s, from the start of the animation to the blow
    Warned blow{Data().attackWaitTime, Particles::Total, StrikeEffect(), &SoundManager::enemyAbyssPlantAttackSFX};
    for (const NodeRef& cell : cells) {
        Attack(StrikeArea(Around(cell, 0), cell, blow));
        blow.sound = nullptr;                          // one tells of all
    }
    thisAnimator->SetBool("AttackReady", true);
    services.Sound->PlayOneShotSFX(services.Sound->enemyWindUpSFX);
    co_await Seconds(blow.seconds - swing);
    thisAnimator->SetBool("AttackReady", false);
    thisAnimator->SetBool("Attack", true);
}
