#include "dungeon/GridManager.h"
#include "engine/Animator.h"
#include "enemies/Monster.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "world/SoundManager.h"
#include "world/Warning.h"

// The dark knight general. He strikes a broad piece of the floor before him, which lights up while he lifts his sword, and
// then needs a moment: that is the time to be behind him.
class Boss_DarkKnight : public Enemy_Melee {
public:
    void OnEnabled() override;
    void HPDecrease() override;
    std::vector<NodeRef> BlowCells(const NodeRef& target) override;
    Routine Blow() override;

    FIELD(std::vector<Ref<Object>>, dangerMarks, {});  // for the cells that he will strike
};
COMPONENT(Boss_DarkKnight);

// Where he is no boss, he is a knight with a bar over his head.
void Boss_DarkKnight::OnEnabled() {
    isBoss = services.Grid->isBossMap && !services.Arcade->IsWaveMode && services.Grid->selectedStage < 9;
    Enemy_Melee::OnEnabled();
    for (auto& mark : dangerMarks) mark->SetActive(false);
}

void Boss_DarkKnight::HPDecrease() {
    if (!ExistHP() && isBoss && services.Grid->isBossMap) services.Game->bossClear = true;
    Enemy_Melee::HPDecrease();
}

// Those beside him and three by two before him. Walls are no shelter.
std::vector<NodeRef> Boss_DarkKnight::BlowCells(const NodeRef& target) {
    std::vector<NodeRef> cells;
    if (target == ThisNode) return cells;
    using enum ::Direction;
    const ::Direction way = Direction();
    const bool isUpright = way == Up || way == Down;
    const int ahead = way == Up || way == Right ? 1 : -1;
    auto add = [&](int forwards, int aside) {
        if (NodeRef node = isUpright ? ThisNode->GetNode(aside, ahead * forwards) : ThisNode->GetNode(ahead * forwards, aside)) cells.push_back(node);
    };
    for (int forwards : {0, 1, 2}) {
        if (forwards > 0) add(forwards, 0);
        add(forwards, 1);
        add(forwards, -1);
    }
    return cells;
}

Routine Boss_DarkKnight::Blow() {
    Warning warning(AttackNode, 1.3f);
    thisAnimator->SetBool("AttackReady", true);
    services.Sound->PlayOneShotSFX(services.Sound->bossDarkKnightChargeSFX);
    co_await Seconds(1);
    thisAnimator->SetBool("Attack", true);
    thisAnimator->SetBool("AttackReady", false);
    services.Sound->PlayOneShotSFX(services.Sound->bossDarkKnightAttackSFX);
    co_await Yielders::WaitForAnimation(thisAnimator, "Attack");
}
