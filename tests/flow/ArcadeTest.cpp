#include "Camp.h"
#include "SmallRoom.h"
#include "TemporaryFolder.h"
#include "characters/FollowCamera.h"
#include "characters/PlayerMapChange.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "dungeon/Door.h"
#include "enemies/Enemy.h"
#include "engine/draw/Camera.h"
#include "engine/platform/Platform.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "meta/ArcadeCoinRuntimeService.h"
#include "meta/ArtifactManager.h"
#include "meta/InventoryManager.h"
#include "ui/Alram.h"
#include "ui/ArcadePanel.h"
#include "ui/GainText.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "ui/WavePanel.h"

namespace {

class TrustedTime {  // coins follow it
protected:
    TrustedTime() { Platform::UseEmbedded(folder.path, ""); }
    ~TrustedTime() { Platform::Close(); }
    TemporaryFolder folder;
};

class Machine : TrustedTime, public Camp {
public:
    Machine() { ArcadeCoinRuntimeService().SynchronizeArcadeCoinRecharge(); }
    static ArcadeManager& Arcade() { return *services.Arcade; }
    static int Coins() { return services.Inventory->ArcadeCoin(); }
    void Enter(ArcadeMode mode) {
        Arcade().EnterMode(mode);
        Arcade().EnterMode(mode);  // by a finger that was too quick
        play.Wait(1).Until(&IsPlaying);
    }
};

}  // namespace

TEST(Arcade, AHitOfRageLeavesNothing) {
    Machine machine;
    machine.Enter(ArcadeMode::RageModePalace);
    EXPECT_EQ(GainText({.heal = 2, .shield = 2}), services.Strings->GetString("NoGain")) << "so health is worth nothing";
    for (int shield : {3, 0}) {
        machine.Hero().SetHP(5);
        machine.Hero().SetShield(shield);
        shield > 0 ? machine.Hero().Shield(shield - 1) : machine.Hero().HP(4);
        EXPECT_TRUE(services.Ui->Hud().heartText->Get().starts_with("0/")) << services.Ui->Hud().heartText->Get();
        EXPECT_FALSE(machine.Hero().ExistHP());
    }
}

TEST(Arcade, LeadsIntoEachModeAndBack) {
    using enum ArcadeMode;
    const struct { ArcadeMode mode; int room; std::vector<std::string> blessings; } cases[] = {
        {EnemyWave, 10, {}}, {RageModePalace, 1, {"GoldenKey"}}, {RageModeAbyss, 2, {"GoldenKey"}}, {RandomAlterPalace, 1, {"GoldenKey"}},
        {ShacklesAlterPalace, 1, {"GoldenKey", "Shackles", "Reverse", "EyePatch", "Contract"}}};
    Machine machine;
    int coins = 5;
    for (auto& [mode, room, blessings] : cases) {
        SCOPED_TRACE(Name(mode));
        services.DungeonMaster->DungeonLevelChange(7);
        machine.Enter(mode);
        EXPECT_EQ(machine.Room().mapIndex, room);
        EXPECT_TRUE(machine.Arcade().Plays(mode));
        EXPECT_EQ(machine.Coins(), --coins);
        EXPECT_EQ(services.DungeonMaster->DungeonLevel(), 1);
        EXPECT_EQ(services.Abyss->AbyssEnter, 0);
        EXPECT_EQ(machine.play.State()["blessings"], blessings);
        const int damage = machine.Hero().GetDamage();
        services.Artifacts->artifactAttack += 50;
        EXPECT_EQ(machine.Hero().GetDamage(), damage) << "artifacts count nothing here";

        machine.Hero().FinishOff();
        Camp::Return(machine.play);
        EXPECT_FALSE(machine.Arcade().PlaysArcade());
        EXPECT_EQ(services.DungeonMaster->DungeonLevel(), 7);
    }
    machine.Enter(EnemyWave);
    EXPECT_EQ(machine.Room().mapIndex, 0) << "no coin is left";
}

// What each chain needs to break, and that he can see again without the eye patch.
TEST(Arcade, ItsChainsCanBeBroken) {
    using enum AlterType;
    Machine machine;
    machine.Enter(ArcadeMode::ShacklesAlterPalace);
    machine.play.Until([] { return services.Buffs->Has(Contract); });
    const float& night = services.FollowCamera->night->background.a;
    const float dark = night;
    for (auto [key, chain] : {std::pair{ThumbsUp, Reverse}, {BronzeKeyRing, Shackles}, {Whip, EyePatch}, {InclinedScale, Contract}}) {
        EXPECT_TRUE(services.Buffs->AlterCheck(key)) << "altars can't offer " << Name(key);
        services.Buffs->AlterOn(key);
        machine.play.Wait(0.1);
        EXPECT_FALSE(services.Buffs->Has(chain)) << Name(chain);
    }
    EXPECT_LT(night, dark);
}

TEST(Arcade, TellsWhoHasNoNetwork) {
    Camp camp;                                 // with no clock to trust
    services.Inventory->SetItem(InventoryItemType::ArcadeCoin, 1);
    ArcadeManager::Unlock(ArcadeMode::EnemyWave);
    services.Ui->Get<ArcadePanel>().Open();
    camp.play.Wait(0.5).Press("Play").Wait(0.5);
    EXPECT_EQ(services.Alert->text->Get(), services.Strings->GetString("NoInternet"));
    EXPECT_TRUE(services.Alert->IsOpend() && camp.Room().mapIndex == 0);
}

TEST(Arcade, TakesNoCoinWhenTheWayFails) {
    const AssetHandle walls = Assets::Load(PutRoom("Walls", {"###", "###"}));
    Machine machine;
    for (Map* arena : {static_cast<Map*>(nullptr), &*walls.Template()->Find<Map>()}) {  // unreadable; no place to stand, which shows late
        machine.Grid().enemyWaveMap = arena;
        machine.Grid().MapIndexSetting();
        machine.Enter(ArcadeMode::EnemyWave);
        EXPECT_EQ(machine.Room().mapIndex, 0);
        EXPECT_EQ(machine.Coins(), 5);
        EXPECT_FALSE(machine.Arcade().PlaysArcade());
        const int y = machine.Hero().ThisNode->y;
        machine.play.Key("Down").Wait(0.5);
        EXPECT_EQ(machine.Hero().ThisNode->y, y - 1);
    }
    EXPECT_EQ(std::exchange(Log::exceptions, {}).size(), 1u);
}

TEST(Arcade, ItsArenaLeadsToABossAndBack) {
    Machine machine;
    machine.Enter(ArcadeMode::EnemyWave);
    Map& arena = machine.Room();
    machine.Arcade().selectedArcadeWaveBuffList = {{ArcadeWaveBuffType::AttackUp, 0}};
    auto leave = [&](const std::function<bool()>& isThere = &Camp::IsPlaying) {
        Door& door = *machine.Room().DoorList.at(0);
        machine.play.Until([&] { return door.isUnLock; });
        machine.Hero().Beside<PlayerMapChange>()->StartMapChange(door);
        machine.play.Wait(0.5).Until(isThere);
    };
    auto isArcNamed = [] { return services.Ui->Hud().bossNameText->Get().starts_with("Arc"); };
    auto showsTaken = [] { return IsShown(services.Ui->Get<WavePanel>().taken); };
    Ref<Map> before;
    int group = 0;
    for (const char* hall : {"BossMap_MightyGorgon", "BossMap_MightyVoidKnight", "BossMap_MightyGaurdian", "BossMap_Arc"}) {
        machine.Arcade().isBossClear = false;
        machine.Arcade().OpenBossDoor(++group);
        group == 4 ? leave(isArcNamed) : leave();
        EXPECT_EQ(machine.Room().ThisObject().name, hall);
        EXPECT_EQ(machine.Room().mapIndex, 10) << "it belongs to the arena";
        EXPECT_FALSE(before) << "nobody comes back to that one";
        if (group == 4) break;
        EXPECT_TRUE(showsTaken());
        before = &machine.Room();
        machine.play.Until([&] { return !machine.Room().enemyList.empty(); });
        for (auto& foe : std::vector(machine.Room().enemyList)) foe->FinishOff();
        leave();
        EXPECT_EQ(&machine.Room(), &arena);
    }
    machine.play.Wait(0.1);
    EXPECT_FALSE(showsTaken()) << "its button would hide the advice against him";
}
