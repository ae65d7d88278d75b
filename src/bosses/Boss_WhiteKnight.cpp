#include <ranges>

#include "bosses/Boss.h"
#include "characters/Hits.h"
#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/Tile.h"
#include "flow/GameManager.h"

// The white knight generals. They come in numbers and have one health: what one loses, all lose who have as much.
class Boss_WhiteKnight : public Boss {
public:
    Boss_WhiteKnight() { blowShape = BlowShape::BlockAndSides; }
    void OnEnabled() override;
    void FrameTick(float deltaTime) override;
    void HPDecrease() override;
    void HPWillBe(int value, DamageTarget number) override;
    void ItemDrop() override { if (isBoss) Boss::ItemDrop(); }  // the last to fall leaves it for them all
    bool SharesHarm() const override { return false; }
    bool SplitsHarm() const override { return false; }
    bool IsBossHere() const override;
    bool Chase() override;
    std::vector<NodeRef> WeakCells() const override;
    float SwingTime() const override { return swordTime; }
    Routine Blow() override { return SwingSword(); }

private:
    bool Strikes() const { return thisAnimator->GetBool("Ready") || thisAnimator->GetBool("AttackReady") || thisAnimator->GetBool("Attack"); }
    float light = 1;
    bool isBehind = false;                             // another one strikes
};
COMPONENT(Boss_WhiteKnight);

// In the palace they only guard somebody.
bool Boss_WhiteKnight::IsBossHere() const {
    const auto hall = services.Grid->curMap->Beside<MapBossStage>();
    return Boss::IsBossHere() && hall && hall->boss && hall->boss->enemyType == enemyType;
}

static std::vector<Ref<Enemy>> OthersOf(const Boss_WhiteKnight& general) {
    std::vector<Ref<Enemy>> others = services.Grid->curMap->enemyList;
    std::erase_if(others, [&](const Ref<Enemy>& other) { return !other || &*other == &general || other->enemyType != general.enemyType; });
    return others;
}

// Each wears a colour of his own.
void Boss_WhiteKnight::OnEnabled() {
    constexpr std::array cloths{"", "_Gold", "_Violet"};
    Boss::OnEnabled();
    thisRenderer->sprite = std::string("Monster_WhiteKnightGeneral") + cloths[static_cast<std::size_t>(initPosition.x / 2) % cloths.size()];
}

// Who strikes is seen before the others, and they are darker.
void Boss_WhiteKnight::FrameTick(float deltaTime) {
    constexpr float dark = 0.68f, change = 4;          // of his light; a second
    constexpr float back = 2;                          // rows
    Boss::FrameTick(deltaTime);
    if (Stone || !ThisNode) return;
    const std::vector<Ref<Enemy>> others = OthersOf(*this);
    const bool isNext = !Strikes() && std::ranges::any_of(others, [](const Ref<Enemy>& other) { return static_cast<const Boss_WhiteKnight&>(*other).Strikes(); });
    light += std::clamp((isNext ? dark : 1) - light, -change * deltaTime, change * deltaTime);
    thisRenderer->colour = Color{light, light, light, thisRenderer->colour.a};
    if (isNext || isBehind) SortAt(ThisNode->position.y + (isNext ? back : 0));
    isBehind = isNext;
}

// Two close in on him while the third waits for its turn, and the last free cell beside him is nobody's.
bool Boss_WhiteKnight::Chase() {
    const NodeRef& hero = services.Game->CurPlayer()->ThisNode;
    const Area beside = RowAndColumn(hero, 1), near = Around(hero, 1);
    if (beside(*ThisNode)) return false;
    if (std::ranges::count_if(CellsIn(beside), [](const NodeRef& cell) { return cell->tile->IsMovableTileEnemy(); }) < 2) return true;
    return !near(*ThisNode) && std::ranges::count_if(OthersOf(*this), [&](const Ref<Enemy>& other) { return near(*other->ThisNode); }) >= 2;
}

std::vector<NodeRef> Boss_WhiteKnight::WeakCells() const {
    std::vector<NodeRef> cells = Boss::WeakCells();
    for (auto& other : OthersOf(*this)) cells.push_back(other->ThisNode);
    return cells;
}

// Their deaths may strike others, him too.
void Boss_WhiteKnight::HPWillBe(int value, DamageTarget number) {
    const int loss = HP() - value;
    std::vector<Ref<Enemy>> equals = OthersOf(*this);
    std::erase_if(equals, [this](const Ref<Enemy>& other) { return other->HP() != HP(); });
    for (auto& other : std::views::reverse(equals)) {
        if (!other || !other->ExistHP()) continue;
        other->SetHP(other->HP() - loss);
        if (loss <= 0) continue;
        other->HPReduce();
        ShowNumber(*other, loss, number);
    }
}

// The last to fall is the boss: one victory, and one fire. Until then the bar is for who still stands.
void Boss_WhiteKnight::HPDecrease() {
    const std::vector<Ref<Enemy>> others = OthersOf(*this);
    const auto next = std::ranges::find_if(others, [](const Ref<Enemy>& other) { return other->ExistHP(); });
    if (!ExistHP() && next != others.end() && std::exchange(isBoss, false)) static_cast<Boss_WhiteKnight&>(**next).ShowBossBar();
    Boss::HPDecrease();
}
