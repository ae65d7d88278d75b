#include "bosses/HandedBoss.h"

#include "dungeon/Tile.h"
#include "engine/Animator.h"

void HandedBoss::OnCreated() {
    if (boxCollider) guardedSize = boxCollider->size;
    Boss::OnCreated();
}

void HandedBoss::OnEnabled() {
    isDefence = true;
    Boss::OnEnabled();
    SwitchHands(true);
    Guard(true);
}

void HandedBoss::OnDisabled() {
    Guard(false);
    if (!ThisObject().ActiveSelf()) SwitchHands(false);  // not when only its room is left
    Boss::OnDisabled();
}

void HandedBoss::FrameTick(float deltaTime) {
    Boss::FrameTick(deltaTime);
    if (isDefence && EnsureAiTickStarted() && DefendingHands().empty()) Guard(false);
}

std::vector<Ref<Enemy>> HandedBoss::DefendingHands() const {
    std::vector<Ref<Enemy>> all = hands;
    std::erase_if(all, [](const Ref<Enemy>& hand) { return !hand || !hand->ThisObject().IsActive(); });
    return all;
}

void HandedBoss::SwitchHands(bool isOn) {
    for (auto& hand : hands)
        if (hand && hand->ThisObject().ActiveSelf() != isOn) hand->ThisObject().SetActive(isOn);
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
    if (boxCollider) boxCollider->Size(isOn ? guardedSize : Vec2{0.5f, 0.5f});
    for (const NodeRef& cell : SideCells()) {
        if (isOn) cell->tile->TryOccupy(*this);
        else cell->tile->Release(*this);
    }
}
