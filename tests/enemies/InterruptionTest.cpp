#include <fmt/format.h>

#include "Monsters.h"
#include "data/MonsterTypes.h"
#include "world/Danger.h"

// Whatever happens to a monster, in the middle of whatever it does: nothing of its blow stays behind, and it goes on.
namespace {

class InterruptionTest : public MonsterTest {
protected:
    // What nobody has any more, but is still there.
    std::string Leftovers() {
        std::string left;
        if (const auto cells = Danger::All(); !cells.empty()) left += fmt::format(" {} cells in danger", cells.size());
        if (Objects::First<DangerMark>()) left += " a red cell";
        for (const NodeRef& cell : room.nodes)
            if (cell != hero.ThisNode && !cell->tile->IsEmptyTile()) left += fmt::format(" a blocked cell {} {}", cell->x, cell->y);
        return left;
    }
    void KillAll() {
        for (int i = 0; i < 4; ++i, arena.Pass(1.2))  // some leave others
            for (auto* list : {&room.enemyList, &room.ghostList})
                for (auto& monster : std::vector(*list)) monster->FinishOff();
    }
    Object& home = Object::Make("Enemy", &room.ThisObject());
};

TEST_F(InterruptionTest, NothingStaysBehind) {
    hero.IsImmotal = true;
    constexpr int lives = 2;  // a hundred of them find no more
    const std::set<SpawnEnemyType> harmless{SpawnEnemyType::GoldenGhoul, SpawnEnemyType::ChildTreant};
    const std::function<void(Monster&)> events[] = {
        [](Monster& it) { it.Freeze(0.5f); }, [](Monster& it) { it.Daze(0.5f); }, [](Monster& it) { it.Petrify(0.5f); },
        [&](Monster& it) { it.ForceMove(it.ThisNode->GetNode(Random::Range(-1, 2), 0)); },
        [&](Monster&) {
            room.ThisObject().SetActive(false);
            arena.pools.PushAll();
            arena.Pass(0.3);
            EXPECT_EQ(Leftovers(), "");
            room.ThisObject().SetActive(true);
        }};
    for (SpawnEnemyType type : All<SpawnEnemyType>()) {
        if (type == SpawnEnemyType::Total) continue;
        for (int life = 0; life < lives; ++life) {
            SCOPED_TRACE(Name(type));
            Monster& monster = Put(type, {3, 5});
            WakeIfMimic(monster);
            for (auto& happens : events) {
                arena.Pass(Random::Range(0.1f, 3.0f));
                if (monster.ExistHP()) happens(monster);
            }
            const bool strikes = !harmless.contains(type) && std::string(Name(type)).find("Box") == std::string::npos;
            for (int i = 0; strikes && monster.ExistHP() && Danger::All().empty(); ++i, arena.Pass(0.1)) ASSERT_LT(i, 100) << "it doesn't go on";
            arena.Pass(Random::Range(0.0f, 1.0f));
            EXPECT_TRUE(!monster.IsImmotal || type == SpawnEnemyType::DeathCage);
            KillAll();
            EXPECT_EQ(Leftovers(), "");
            arena.pools.PushAllMapObjects();  // its loot
        }
    }
}

}  // namespace
