#include "Camp.h"
#include "data/Infomation.h"
#include "data/StringManager.h"
#include "dungeon/Door.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Asset.h"
#include "world/Cage.h"

// Who waits in the dungeon, and whom the hero can talk to.

TEST(Cage, OpensOnceTheBossHasFallen) {
    using enum NPCType;
    struct Case {
        std::vector<NPCType> freed;  // before
        int bossClear;
        const char* waits;
    };
    for (auto& [freed, bossClear, waits] : {Case{{}, 0, "DungeonMaster"}, {{DungeonMaster}, 1, "MonsterScholar"}, {{DungeonMaster}, 0, "pet"}}) {
        SCOPED_TRACE(waits);
        Camp camp;
        Infomation& profile = *services.Progression;
        for (NPCType npc : Kinds<NPCType>()) profile.npcEscape[npc] = std::ranges::count(freed, npc) > 0;
        profile.bossClear = bossClear;
        profile.petEscape = profile.tutorialPet = 0;
        const bool isPet = std::string(waits) == "pet";
        auto isFree = [&] { return isPet ? profile.petEscape == 1 : profile.npcEscape[*Parse<NPCType>(waits)] == 1; };

        const AssetHandle file = Assets::Load("Map/BossMap/BossMap_DarkKnightGeneral");
        Map& hall = *camp.Grid().InstantiateInactiveMap(*file.Template())->Find<Map>();
        camp.Grid().Initialize(hall);
        auto cells = [&] {
            std::string triggers;
            for (int x : {6, 7})
                for (int y : {7, 8}) triggers += std::string(Name(camp.At(x, y).TileTrigger)) + " ";
            return triggers;
        };
        const std::string cage = isPet ? "PetBox PetBox PetBox PetBox " : "Cage Cage Cage Cage ";
        auto bump = [&] { camp.Stand(5, 7), camp.play.Key("Right").Wait(1.5); };
        for (auto& guard : std::vector(hall.enemyList)) guard->Stun = guard->Frozen = true;
        EXPECT_EQ(cells(), cage);
        bump();
        EXPECT_FALSE(isFree()) << "the boss still stands";

        while (!hall.enemyList.empty()) hall.enemyList.back()->FinishOff();
        camp.play.Wait(3);
        Door& exit = *hall.DoorList.back();
        EXPECT_FALSE(exit.isUnLock) << "somebody waits";
        camp.Stand(4, 8), camp.play.Key("Up").Wait(0.1);
        EXPECT_EQ(camp.Hero().words->text, services.Strings->GetString("DoorOfCage"));
        bump();
        EXPECT_TRUE(isFree());
        EXPECT_EQ(cells(), "Obstacle Obstacle Obstacle Obstacle ");
        camp.play.Until([&] { return exit.isUnLock; }, 2);
        if (isPet) EXPECT_EQ(profile.tutorialPet, 1);

        hall.ThisObject().SetActive(false);
        EXPECT_EQ(cells(), "Empty Empty Empty Empty ");
        hall.ThisObject().SetActive(true);
        EXPECT_EQ(cells(), "Obstacle Obstacle Obstacle Obstacle ");
    }
}
