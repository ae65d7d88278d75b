#include "../enemies/Monsters.h"
#include "bosses/Boss.h"
#include "data/MonsterTypes.h"
#include "engine/Content.h"
#include "meta/BalanceAlterManager.h"
#include "meta/MonsterBookManager.h"
#include "ui/ScreenShot.h"
#include "world/Danger.h"

namespace {

// Strikes a cell again and again, and takes a breath now and then.
class Drummer : public Boss {
public:
    Routine Strike() {
        ++strikes;
        co_await StrikeArea(Around(ThisNode, 1), ThisNode, {.seconds = 0.8f});
    }
    Routine Breathe() {
        ++breaths;
        co_await Seconds(0.5);
    }
    void StartAttacks() override {
        Attack(Repeat({.pause = [] { return 1.0f; }, .attack = [this] { return Strike(); }}));
        Attack(Repeat({.pause = [] { return 2.0f; }, .attack = [this] { return Breathe(); }, .holdsStill = true}));
    }
    void ResetScene(bool isOn) override { resets += isOn ? "on " : "off "; }
    void Fallen() override { ++falls; }
    int strikes = 0, breaths = 0, falls = 0;
    std::string resets;
};
COMPONENT(Drummer);

class BossTest : public MonsterTest {
protected:
    void SetUp() override {
        MonsterTest::SetUp();
        PutContent("templates/Bosses/Drummer.xml", "<use template='Enemies/Jelly'><Drummer enemyType='SlimeKing'/></use>");
        handle = Assets::Load("Bosses/Drummer");
        grid.isBossMap = true;
        hero.isHide = hero.IsImmotal = true;
        boss = handle.Template()->Copy({3, 5}, 0, &room.ThisObject()).Find<Drummer>();
    }
    AssetHandle handle;
    Ref<Drummer> boss;
    Object& later = arena.Make<ScreenShot>().ThisObject();
    BalanceAlterManager& balance = arena.Make<BalanceAlterManager>();
};

TEST_F(BossTest, AttacksOnItsOwnClocksAndNeverWhileNobodyPlays) {
    EXPECT_TRUE(boss->isBoss);
    arena.Pass(1.9);  // 1 s of rest, then the blow
    EXPECT_EQ(boss->strikes, 1);
    boss->Freeze(1.5f);
    arena.Pass(1.6);
    EXPECT_EQ(boss->strikes, 1);  // its turns came and went
    EXPECT_EQ(boss->breaths, 0);
    arena.Pass(4);
    EXPECT_GE(boss->strikes, 2);
    EXPECT_GE(boss->breaths, 1);
    arena.game.FloorStart(false);
    arena.Pass(2);
    const int before = boss->strikes;
    arena.Pass(5);
    EXPECT_EQ(boss->strikes, before);
    arena.game.FloorStart(true);
    arena.Pass(2);
    EXPECT_GT(boss->strikes, before);  // a change of rooms that was called off doesn't tame it
}

TEST_F(BossTest, HasOneBarHoweverWellTheBookKnowsHim) {
    MonsterBookManager::monsterExperience[MonsterType::SlimeKing] = MonsterBookManager::needCount[0];
    const Drummer& known = *handle.Template()->Copy({3, 3}, 0, &room.ThisObject()).Find<Drummer>();
    EXPECT_FALSE(known.hpBarObject->IsActive()) << "before anybody has struck him";
}

TEST_F(BossTest, TakesAllThatIsRedWithItAndWinsTheHall) {
    while (Danger::All().empty()) arena.Pass(0.1);
    boss->FinishOff();
    EXPECT_TRUE(Danger::All().empty());
    EXPECT_TRUE(arena.game.bossClear);
    EXPECT_EQ(boss->falls, 1);
    const int strikes = boss->strikes;
    arena.Pass(3);
    EXPECT_EQ(boss->strikes, strikes);
    EXPECT_EQ(boss->resets, "on off ");

    boss->ThisObject().SetActive(true);  // another life, that ends at once
    boss->ThisObject().SetActive(false);
    arena.Pass(0.1);
    EXPECT_EQ(boss->resets, "on off off ");
}

}  // namespace
