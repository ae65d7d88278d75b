#include <filesystem>

#include "Camp.h"
#include "characters/HeroTokens.h"
#include "data/MonsterTypes.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "meta/Infomation.h"
#include "world/ObjectPoolManager.h"

// For the eyes: each hero in the running game, in both skins: he stands there with all that he can gather, strikes,
// charges, and casts.
//     build/tests --gtest_also_run_disabled_tests --gtest_filter='*HeroPictures*'
// writes pictures/Monk_0_Blow.png and so on. ONLY=Monk in the environment takes that one.
TEST(HeroPictures, DISABLED_Take) {
    Camp camp;
    Screen::Open(540, 960, true);
    Play& play = camp.play;
    const nlohmann::json exit = play.State()["exits"].back();  // the gate
    Camp::Stand(exit["x"], exit["y"].get<int>() - 1);
    play.Key("Up").Until([] { return Camp::Room().mapType == MapType::MapStage && Camp::IsPlaying(); }, 30);

    GridManager& grid = *services.Grid;
    Map& room = *grid.curMap;
    ObjectPoolManager& pools = *services.ObjectPools;
    auto inTheMiddle = [&](int x, int y) { return grid.GetNode(room.numOfX / 2 + x, room.numOfY / 2 + y); };
    auto begin = [&](Player& hero) {
        pools.PushAllMapObjects();
        for (const Ref<Enemy>& foe : std::vector(room.enemyList)) foe->ThisObject().SetActive(false);
        const NodeRef middle = inTheMiddle(0, 0);
        Camp::Stand(middle->x, middle->y);
        hero.SetHP(hero.GetMaxHP());
        hero.Reveal();
        constexpr std::pair<int, int> places[] = {{1, 0}, {2, 0}, {1, 1}, {0, 2}, {-2, 0}};
        for (int i = 0; auto [x, y] : places) {
            constexpr SpawnEnemyType kinds[] = {SpawnEnemyType::Ghoul, SpawnEnemyType::Slime, SpawnEnemyType::Bat};
            if (!inTheMiddle(x, y)->tile->IsSpawnTile()) continue;
            const Ref<Enemy> foe = PartOf<Enemy>(pools.PopFromPool(kinds[i++ % 3], inTheMiddle(x, y)->position, &room.ThisObject()));
            foe->MaxHP = 1000;
            foe->SetHP(1000);
            foe->ShieldRate = 0;
            foe->Stun = true;                        // it stands still, as it looks
        }
        if (hero.tokens) hero.tokens->Count(4);
        play.Wait(1);
    };
    std::filesystem::create_directory("pictures");
    const char* only = std::getenv("ONLY");
    for (PlayerType type : Kinds<PlayerType>()) {
        const std::string name(Name(type));
        if (only && only != name) continue;
        for (int skin : {0, 1}) {
            services.Game->SwitchPlayer(type);
            Player& hero = *services.Game->CurPlayer();
            services.Progression->ShowSkin(hero, skin);
            auto shot = [&](const char* what) { play.Shot("pictures/" + name + "_" + std::to_string(skin) + "_" + what + ".png"); };
            begin(hero);
            shot("0Stand");
            EXPECT_EQ(Script::Do("press Right"), "ok");
            play.Wait(0.05);
            EXPECT_EQ(Script::Do("release Right"), "ok");
            play.Wait(0.1), shot("1Blow");
            play.Wait(0.1), shot("2Blow");
            play.Wait(1);
            begin(hero);
            EXPECT_EQ(Script::Do("press Right"), "ok");
            play.Wait(hero.GetSkillTime() + 0.1), shot("3Charge");
            EXPECT_EQ(Script::Do("release Right"), "ok");
            for (const char* moment : {"4Skill", "5Skill", "6Skill"}) play.Wait(0.13), shot(moment);
            play.Wait(1.5);
        }
    }
}
