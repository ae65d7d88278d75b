#include "Duel.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "data/EnemyData.h"
#include "data/ItemTypes.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "meta/InventoryManager.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/Item.h"

namespace {

class LastBoss : public testing::Test {
protected:
    void Reach(int phase) {
        master = Camp::Room().Beside<MapBossStage>()->boss;
        duel->play->Until([&] {
            const json boss = duel->play->State()["boss"];
            if (boss["phase"] == phase && boss["hp"] > 0) return true;
            for (auto& foe : std::vector(Camp::Room().enemyList)) foe->FinishOff();
            return false;
        }, 30);
    }
    bool IsWayOpen() { return duel->play->State()["exits"][0]["open"]; }

    std::optional<Duel> duel{"Prince"};
    Ref<Enemy> master;
};

TEST_F(LastBoss, SparesWhoLeavesTheRedCellsInHisSecondLifeToo) {
    Reach(2);
    EXPECT_LE(duel->Play(Duel::Dodges, 60, 1000).hits["Prince"], 3);
    EXPECT_EQ(duel->Play(Duel::Stands, 60).lost, 14);
}

TEST_F(LastBoss, ShowsHisFaceBelowHisBar) {
    Screen::Open(540, 960, true);
    Reach(0);
    for (bool isFolded : {false, true}) {
        if (isFolded) duel->play->Press("Fold");
        duel->play->Wait(2);
        const RectTransform& bar = *services.Ui->Hud().bossHPGaugeObject->Find<RectTransform>();
        const float under = Canvas::Of(bar.ThisObject())->ToScreen(bar.WorldRect().min).y;
        const SpriteRenderer& figure = *master->thisRenderer;
        const Vec2 face = figure.Place() * Vec2{0, figure.sprite->size.y * 0.7f};
        EXPECT_LT(services.Game->mainCamera->ToScreen(face).y, under) << isFolded;
    }
}

TEST_F(LastBoss, ComesAfterHisGuardsAndFallsTwice) {
    Reach(0);
    Camp::Hero().IsImmotal = true;
    EXPECT_FALSE(master->IsAttackAble());
    while (!Camp::Room().enemyList.empty()) Camp::Room().enemyList[0]->FinishOff();
    duel->play->Wait(2);
    EXPECT_FALSE(IsWayOpen());
    Reach(1);
    EXPECT_TRUE(master->IsAttackAble());
    master->IsDead = true;  // by the sword of black light
    master->FinishOff();
    duel->play->Wait(2);
    EXPECT_FALSE(services.Game->bossClear);
    EXPECT_FALSE(IsWayOpen());
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::RoyalKey), 0);
    Reach(2);
    EXPECT_EQ(master->HP(), master->Data().hp + 200);
    EXPECT_FALSE(master->IsDead) << "it can end him again";
    master->FinishOff();
    duel->play->Until([&] { return IsWayOpen(); });
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::RoyalKey), 1);
    EXPECT_EQ(services.Arcade->arcadeUnlock[ArcadeMode::ShacklesAlterPalace], 1);
}

// Without it nobody would see how the story ends.
TEST_F(LastBoss, LeavesHisPieceWhateverTheHeroHolds) {
    Reach(0);
    services.Buffs->AlterOn(AlterType::FruitBasket);
    constexpr int times = 200;
    for (int i = 0; i < times; ++i) master->ItemDrop();
    EXPECT_EQ(std::ranges::count(Camp::Room().itemList, ItemType::Artifact4_Piece, [](auto& item) { return item->itemType; }), times);
}

TEST_F(LastBoss, LeavesNothingBehindForWhoRunsToTheDoor) {
    Reach(2);
    Camp::Hero().IsImmotal = true;
    master->FinishOff();
    duel->play->Until([&] { return IsWayOpen(); });
    const NodeRef door = Camp::Grid().GetNode(Camp::Room().stageClearDoorList[0]->Position());
    Camp::Stand(door->x, door->y - 1);
    duel->play->Key("Up").Until([] { return services.Transitions->isPopup; }, 1);
    EXPECT_GE(services.Game->stageGetGold, 1800);
    duel->play->Until([&] { return duel->play->State().value("ending", json::object()).value("scene", "") == "StoryEnd"; }, 5);
    Camp::Return(*duel->play);
}

TEST_F(LastBoss, CanBeStruckAsSoonAsHeHasRisen) {
    Reach(1);
    Camp::Hero().IsImmotal = true;
    duel->play->Wait(1);
    const NodeRef lying = master->ThisNode;
    master->FinishOff();
    duel->play->Wait(1);
    Camp::Stand(lying->x, lying->y);
    duel->play->Until([&] { return master->ExistHP(); });
    EXPECT_NE(master->ThisNode, lying);
    EXPECT_EQ(master->ThisNode->tile->ActiveCharacter(), Ref<Character>(master));
}

// Behind whoever waits in exile, the abyss goes on.
TEST_F(LastBoss, WinsAnArcadeInThePalaceOnly) {
    for (auto [hall, mode] : {std::pair{"Prince_Exiled", ArcadeMode::RageModeAbyss}, {"Prince", ArcadeMode::RageModePalace}}) {
        duel.emplace(hall);
        services.Arcade->played = mode;
        Reach(2);
        master->FinishOff();
        duel->play->Until([&] { return IsWayOpen(); });
        const bool isWon = mode == ArcadeMode::RageModePalace;
        EXPECT_EQ(services.Transitions->isPopup, isWon);
        EXPECT_EQ(ArcadeManager::arcadeClear[mode], isWon);
    }
    Camp::Return(*duel->play);
}

// Who plays there has won less for good.
TEST_F(LastBoss, IsWeakerInTheArcade) {
    const int usual = Camp::Room().Beside<MapBossStage>()->boss->MaxHP;
    services.Arcade->played = ArcadeMode::RandomAlterPalace;
    ASSERT_EQ(Script::Do("enter BossMap_Princess"), "ok");
    duel->play->Until([&] { return Camp::IsPlaying() && duel->play->State().contains("boss"); }, 30);
    EXPECT_LT(Camp::Room().Beside<MapBossStage>()->boss->MaxHP, usual);
}

// Left in the middle of anything, he sits on his throne again, and has a life to lose.
TEST_F(LastBoss, BeginsAnewWhenHisHallIsEnteredAgain) {
    for (double moment : {0.2, 2.0, 7.0, 12.0}) {
        SCOPED_TRACE(moment);
        Reach(1);
        Camp::Hero().IsImmotal = true;
        master->FinishOff();
        duel->play->Wait(moment);
        Camp::Room().ThisObject().SetActive(false);
        duel->play->Wait(0.2);
        Camp::Room().ThisObject().SetActive(true);
        duel->play->Wait(0.2);
        const json boss = duel->play->State()["boss"];
        EXPECT_EQ(boss["phase"], 0);
        EXPECT_GT(boss["hp"], 0);
        EXPECT_EQ(master->ThisNode->position, (Vec2{4, 9}));
    }
}

}  // namespace
