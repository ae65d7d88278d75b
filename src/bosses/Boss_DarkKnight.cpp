#include "bosses/Boss.h"
#include "dungeon/GridManager.h"
#include "flow/ArcadeManager.h"
#include "world/Danger.h"

// The dark knight general. He strikes a broad piece of the floor before him, which lights up while he lifts his sword, and
// then needs a moment: that is the time to be behind him.
class Boss_DarkKnight : public Boss {
public:
    Boss_DarkKnight() { blowShape = BlowShape::BlockAndSides; }
    using Boss::Direction;
    void Direction(::Direction value) override;
    void FrameTick(float deltaTime) override;
    bool IsBossHere() const override { return Boss::IsBossHere() && !services.Arcade->PlaysWaves() && !services.Grid->IsInAbyss(); }
    Routine Blow() override;

    FIELD(Ref<SpriteRenderer>, guard, nullptr);  // stands where blows don't reach him
};
COMPONENT(Boss_DarkKnight);

void Boss_DarkKnight::Direction(::Direction value) {
    Boss::Direction(value);
    constexpr Vec2 places[] = {{0, 1.1f}, {0, -0.05f}, {-0.75f, 0.3f}, {0.75f, 0.3f}};
    if (!guard || Int(value) >= static_cast<int>(std::size(places))) return;
    guard->ThisObject().LocalPosition(places[Int(value)]);
}

void Boss_DarkKnight::FrameTick(float deltaTime) {
    Boss::FrameTick(deltaTime);
    if (!guard) return;
    guard->ThisObject().SetActive(ExistHP());
    guard->sortingOrder = thisRenderer->sortingOrder + (Direction() == ::Direction::Up ? -1 : 1);  // he turns before he steps
}

Routine Boss_DarkKnight::Blow() {
    const Danger red(AttackNode, swordTime);
    co_await SwingSword();
}
