#include <fmt/format.h>

#include "../enemies/Monsters.h"
#include "Duel.h"
#include "data/ArcadeTypes.h"
#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "engine/Content.h"
#include "engine/Store.h"
#include "flow/ArcadeManager.h"
#include "meta/ArtifactManager.h"
#include "meta/InventoryManager.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/Danger.h"
#include "world/Item.h"

namespace {

// As strong as who gets to them, and not confused for long by a bolt.
class KnightDuel : public Duel {
public:
    KnightDuel(const std::string& boss, int moreDamage) : Duel(boss) { Camp::Hero().AttackDamagePlus = moreDamage; }

private:
    const char* Answer(const nlohmann::json& state, Player player, double& safe) override {
        const char* key = Duel::Answer(state, player, safe);
        return key && Camp::Hero().isReverse ? ways[(std::ranges::find(ways, std::string_view(key), &Way::key) - ways) ^ 1].key : key;
    }
};

TEST(Knights, AreFairAndCanBeBeaten) {
    struct Case { const char* boss; int moreDamage; };
    for (auto [boss, moreDamage] : {Case{"VoidKnight", 26}, {"MightyVoidKnight", 60}, {"WhiteKnightGeneral", 10}, {"DarkKnightGeneral_Crypt", 6}, {"DarkKnightGeneral_Sunken", 6},
                                    {"DarkKnightGeneral_Silent", 6}}) {
        SCOPED_TRACE(boss);
        {
            KnightDuel duel(boss, 0);
            for (auto& guard : std::vector(Camp::Room().enemyList))
                if (!guard->isBoss) guard->FinishOff();
            int hits = 0;
            for (auto& [by, count] : duel.Play(Duel::Dodges, 40, 1000).hits) hits += count;
            EXPECT_LE(hits, 2);
            EXPECT_EQ(duel.Play(Duel::Stands, 60).lost, 14);
        }
        const Duel::Outcome end = KnightDuel(boss, moreDamage).Play(Duel::Fights, 150);
        EXPECT_TRUE(end.isWon) << end.seconds << " s, lost " << end.lost;
    }
}

// Ground that still bursts, bolts on their way, rays: all of it ends with him, and when the hall is left.
TEST(Knights, TakeAllThatIsRedWithThem) {
    for (const char* boss : {"VoidKnight", "MightyVoidKnight", "WhiteKnightGeneral", "DarkKnightGeneral_Crypt"})
        for (int seed = 0; seed < 4; ++seed) {
            SCOPED_TRACE(fmt::format("{} {}", boss, seed));
            Duel duel(boss, static_cast<std::uint64_t>(seed));
            duel.Play(Duel::Dodges, 8 + 2.5 * seed, 1000);
            const auto untilRed = [&] { duel.play->Until([] { return !Danger::All().empty(); }, 15); };
            untilRed();
            Camp::Room().ThisObject().SetActive(false);
            EXPECT_TRUE(Danger::All().empty());
            duel.play->Wait(0.1);
            Camp::Room().ThisObject().SetActive(true);
            untilRed();
            for (auto& knight : std::vector(Camp::Room().enemyList)) knight->FinishOff();
            EXPECT_TRUE(Danger::All().empty());
            const int before = Camp::Hero().HP();
            duel.play->Wait(3);
            EXPECT_TRUE(Danger::All().empty());
            EXPECT_EQ(Camp::Hero().HP(), before);
        }
}

TEST(GeneralComeback, IsKnownByNameAndStrikesWithBothSwordsAtOnce) {
    Duel duel("DarkKnightGeneral_Crypt");
    EXPECT_EQ(services.Ui->Hud().bossHPGaugeText->Get(), "General Comeback");
    for (auto& guard : std::vector(Camp::Room().enemyList))
        if (!guard->isBoss) guard->FinishOff();
    Player& hero = Camp::Hero();
    const int full = hero.HP();
    duel.play->Until([] { return !Danger::All().empty(); }, 20);
    hero.IsImmotal = true;
    duel.play->Wait(1.5);
    hero.IsImmotal = false;
    EXPECT_TRUE(Danger::All().empty());
    duel.play->Wait(0.8);
    EXPECT_EQ(hero.HP(), full);
    hero.SetHP(1);
    duel.play->Until([&] { return duel.play->Shows("Decline"); }, 20).Wait(1).Press("Decline").Until([&] { return Camp::IsPaperOpen(*duel.play); }, 30);
    EXPECT_EQ(duel.play->State()["ending"]["lines"]["Cause"], "General Comeback") << "the paper knows who it was";
}

TEST(GeneralComeback, IsNamedAfterHisGuardsHaveFallenToo) {
    Duel duel("DarkKnightGeneral_Crypt");
    auto foes = Camp::Room().enemyList;
    std::ranges::stable_partition(foes, [](auto& foe) { return foe->isBoss; });
    for (auto& foe : foes) foe->FinishOff();
    EXPECT_TRUE(services.Ui->Hud().bossNameText->Get().ends_with("General Comeback"));
}

// ---- The white generals ----

TEST(WhiteKnights, ShareOneHealthAndOneDeath) {
    for (bool isSplit : {false, true}) {
        Duel duel("WhiteKnightGeneral");
        const std::vector<Ref<Enemy>> knights = Camp::Room().enemyList;
        const auto health = [&] { return std::vector{knights[0]->HP(), knights[1]->HP(), knights[2]->HP()}; };
        const int full = knights[0]->MaxHP, before = services.Progression->bossClear;
        knights[1]->HP(full - 10);
        EXPECT_EQ(health(), (std::vector{full - 10, full - 10, full - 10}));
        if (isSplit) knights[0]->SetHP(full);       // somebody healed one
        knights[2]->HP(full - 20);
        EXPECT_EQ(health(), (std::vector{isSplit ? full : full - 20, full - 20, full - 20}));
        knights[2]->HP(0);
        EXPECT_EQ(health(), (std::vector{isSplit ? full : 0, 0, 0}));
        EXPECT_EQ(services.Game->bossClear, !isSplit);
        Camp::Hero().IsImmotal = true;
        duel.play->Wait(2);
        EXPECT_EQ(services.Ui->Hud().bossHPGaugeObject->IsActive(), isSplit);
        knights[0]->FinishOff();
        duel.play->Until([&] { return services.Progression->bossClear == before + 1; });
        duel.play->Wait(2);
        EXPECT_EQ(services.Progression->bossClear, before + 1);
        EXPECT_EQ(std::ranges::count(Camp::Room().itemList, ItemType::Gold, [](auto& item) { return item->itemType; }), 1) << "for all three";
    }
}

TEST(WhiteKnights, AreToldApartAndTheOneWhoStrikesStandsBeforeTheOthers) {
    Duel duel("WhiteKnightGeneral");
    const std::vector<Ref<Enemy>> knights = Camp::Room().enemyList;
    std::set<std::string> cloths;
    for (auto& knight : knights) cloths.insert(knight->thisRenderer->sprite.Name());
    EXPECT_EQ(cloths.size(), 3);
    Camp::Hero().IsImmotal = true;
    duel.play->Until([] { return !Danger::All().empty(); }, 20).Wait(0.4);
    const auto order = [](const Ref<Enemy>& knight) { return knight->thisRenderer->sortingOrder; };
    const auto isDark = [](const Ref<Enemy>& knight) { return knight->thisRenderer->colour.r < 0.8f; };
    EXPECT_GE(std::ranges::count_if(knights, isDark), 1);
    EXPECT_GE(std::ranges::count_if(knights, std::not_fn(isDark)), 1);
    EXPECT_FALSE(isDark(*std::ranges::max_element(knights, {}, order)));
}

// ---- The void knights, in an arena, with a hero whom they don't notice ----

class VoidKnights : public MonsterTest {
protected:
    Monster& Enter(const char* kind, const char* fields) {
        const std::string name = "Patient" + std::to_string(++count);
        PutContent("templates/Bosses/" + name + ".xml", fmt::format("<use template='Bosses/{0}'><Boss_{0} {1}/></use>", kind, fields));
        handle = Assets::Load("Bosses/" + name);
        hero.MaxHP = 1000;
        hero.SetHP(1000);
        return *handle.Template()->Copy({3, 4}, 0, &room.ThisObject()).Find<Monster>();
    }
    // The cells that were red until none is any more.
    std::set<NodeRef> Storm() {
        std::set<NodeRef> cells;
        for (int i = 0; Danger::All().empty() && i < 200; ++i) arena.Pass(0.1);
        for (; !Danger::All().empty(); arena.Pass(0.1))
            for (auto& danger : Danger::All()) cells.insert(danger.cell);
        return cells;
    }
    static inline int count = 0;
    AssetHandle handle;
};

TEST_F(VoidKnights, BoltsFallWhereHeStandsThenAnywhereElse) {
    hero.isHide = true;
    Enter("VoidKnight", "thunderTime='1' skillTime='1000'");
    for (bool isContract : {false, true}) {
        buffs.ContractOn = isContract;              // a bolt costs nothing, and still confuses
        hero.isReverse = false;
        const int before = hero.HP();
        EXPECT_EQ(Storm(), std::set{hero.ThisNode});
        EXPECT_TRUE(hero.isReverse);
        EXPECT_EQ(hero.HP() == before, isContract);

        hero.isReverse = false;
        const std::set<NodeRef> anywhere = Storm();
        EXPECT_GE(anywhere.size(), 8u);
        EXPECT_FALSE(anywhere.contains(hero.ThisNode));
        EXPECT_FALSE(hero.isReverse);
    }
}

TEST_F(VoidKnights, RaysMeetWhoStandsOnALineOnce) {
    hero.isHide = true;
    Monster& knight = Enter("VoidKnight", "thunderTime='1000' skillTime='1'");
    for (int i = 0; i < 12; ++i) {
        for (int wait = 0; Danger::All().empty() && wait < 200; ++wait) arena.Pass(0.1);
        const int dx = std::abs(hero.ThisNode->x - knight.ThisNode->x), dy = std::abs(hero.ThisNode->y - knight.ThisNode->y), before = hero.HP();
        const bool hasGlass = i % 2 == 1;           // it takes a ray whole
        hero.glassBarriorObject->SetActive(hasGlass);
        const bool isCross = Danger::IsAt(knight.ThisNode->GetNode(knight.ThisNode->x > 0 ? -1 : 1, 0)->position);
        Storm();
        const bool isMet = isCross ? dx == 0 || dy == 0 : dx == dy;
        EXPECT_EQ(before - hero.HP(), isMet && !hasGlass ? knight.GetDamage() : 0) << dx << " " << dy << " " << isCross;
        EXPECT_EQ(hero.glassBarriorObject->ActiveSelf(), hasGlass && !isMet);
    }
}

TEST_F(VoidKnights, WhatTheMightyOneStruckBurstsFiveTimes) {
    Monster& knight = Enter("MightyVoidKnight", "thunderTime='1000' skillTime='1000'");
    for (int i = 0; hero.HP() == 1000 && i < 100; ++i) arena.Pass(0.1);
    hero.isHide = true;                             // no second blow
    const int before = hero.HP();
    EXPECT_EQ(before, 1000 - knight.GetDamage());
    arena.Pass(7);
    const int bursts = (before - hero.HP()) / knight.GetDamage();
    EXPECT_GE(bursts, 3);                           // while he flashes, they do nothing
    EXPECT_LE(bursts, 5);
    EXPECT_TRUE(Danger::All().empty());
}

// A first victory brings the better prize for certain, once the artifact is at its best. In the waves it stays to be won.
TEST(MightyVoidKnight, LeavesAPrizeAndCountsInTheWaves) {
    for (bool isWave : {true, false}) {
        Duel duel("MightyVoidKnight");
        ArcadeManager& arcade = *services.Arcade;
        arcade.arcadeWaveBossClear[ArcadeWaveBossType::MightyVoidKnight] = 0;
        arcade.newProduct = false;
        services.Artifacts->AddArtifact(6, ArtifactManager::Data().maxArtifactLevel);
        services.Progression->npcEscape[NPCType::BlackSmith] = 0;
        arcade.played = isWave ? ArcadeMode::EnemyWave : ArcadeMode::Total;
        Camp::Room().enemyList[0]->FinishOff();
        EXPECT_EQ(arcade.waveShardCount, isWave ? 150 : 0);
        EXPECT_EQ(arcade.arcadeWaveBossClear[ArcadeWaveBossType::MightyVoidKnight], isWave ? 1 : 0);
        EXPECT_EQ(arcade.newProduct, isWave);
        EXPECT_EQ(services.Progression->npcEscape[NPCType::BlackSmith], 1);
        const auto items = Objects::All<Item>();
        EXPECT_EQ(std::ranges::count(items, ItemType::PhotonCore, [](auto& item) { return item->itemType; }), isWave ? 0 : 1);
        EXPECT_FALSE(Store::GetBool("MightyVoidKnight_AbyssFirstKill")) << "he hasn't got it yet";
        if (isWave) continue;
        services.Game->KeepRun();
        for (auto& item : items) item->Magnet();
        duel.play->Wait(3);
        EXPECT_TRUE(Store::GetBool("MightyVoidKnight_AbyssFirstKill"));
        services.Game->RestoreRun();
        EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::PhotonCore), 1) << "his for good";
    }
}

}  // namespace
