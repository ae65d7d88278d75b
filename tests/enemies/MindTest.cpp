#include "Monsters.h"
#include "data/EnemyData.h"
#include "enemies/EnemyMove.h"
#include "engine/Content.h"

// What a monster's mind lets its kind add.
namespace {

// After each second of a hunt it sings for one more.
class Singer : public Enemy_Melee {
public:
    bool Thinks() const override { return isAwake; }
    bool GivesUp() const override { return false; }
    void Rest() override { heard = 0, ++rests; }
    bool Chase() override {
        heard += Clock::delta;
        if (heard < 1 || !thisEnemyMove->Moveable) return false;
        heard = 0;
        UseSkill(Sing());
        return true;
    }
    Routine Sing() {
        ++begun;
        co_await Seconds(1);
        ++sung;
    }
    bool isAwake = false;
    int rests = 0, begun = 0, sung = 0;
    double heard = 0;
};
COMPONENT(Singer);

TEST_F(MonsterTest, StandsStillForASkillAndHuntsOn) {
    const Tuned<EnemyData> numbers("Ghoul", {.attackWaitTime = 0.3f});  // its blow ends before the next song
    PutContent("templates/Enemies/Singer.xml", "<use template='Enemies/Monster'> <Singer enemyType='Ghoul'/> </use>");
    const AssetHandle body = Assets::Load("Enemies/Singer");
    Singer& singer = *body.Template()->Copy({0, 0}, 0, &room.ThisObject()).Find<Singer>();
    singer.MoveSpeed = 5, singer.MoveDelay = 0.1f;
    hero.ShieldRate = 0;
    arena.Pass(2);
    EXPECT_EQ(singer.ThisNode, arena.At(0, 0)) << "it only stands there";

    singer.isAwake = true;
    auto until = [&](auto isSo) { for (int i = 0; i < 500 && !isSo(); ++i) arena.Pass(0.02); };
    until([&] { return singer.begun == 1; });
    const NodeRef place = singer.ThisNode;
    EXPECT_NE(place, arena.At(0, 0));
    arena.Pass(0.9);
    EXPECT_EQ(singer.ThisNode, place);
    const int health = hero.HP();
    until([&] { return hero.HP() < health; });
    EXPECT_LT(hero.HP(), health) << "then it goes on and strikes";

    // Frozen in the middle of it, it sings on, but then it waits.
    until([&] { return singer.begun > singer.sung; });
    const int rests = singer.rests, sung = singer.sung;
    singer.Stun = true;
    arena.Pass(1.5);
    EXPECT_EQ(singer.sung, sung + 1);
    EXPECT_EQ(singer.begun, singer.sung);
    EXPECT_EQ(singer.rests, rests + 1);
    singer.Stun = false;
    until([&] { return singer.begun > singer.sung; });
    EXPECT_GT(singer.begun, singer.sung) << "and begins anew";
}

}  // namespace
