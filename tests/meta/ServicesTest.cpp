#include <map>
#include <set>

#include "../Camp.h"
#include "combat/Bless.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "dungeon/MapSpecial.h"
#include "flow/AbyssManager.h"
#include "meta/ArtifactManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/MonsterShopManager.h"
#include "meta/MysticManager.h"
#include "ui/MonsterShopPanel.h"
#include "ui/UIManager.h"

using nlohmann::json;
using enum MonsterShopItemType;

namespace {

MonsterShopShelf& Stock(MonsterShopItemType first, MonsterShopItemType second, MonsterShopItemType gift) {
    MonsterShopShelf& shelf = services.MonsterShop->shelves[services.Grid->curMap];
    return shelf = {.itemList = {{{first}, {second}, {gift}}}, .isFilled = true, .isSpecial = true};
}

}  // namespace

TEST(MonsterShop, SellsOnceAndIsFilledAnewOnceInEachRoom) {
    Camp camp;
    services.Progression->Gold(100);
    Stock(MonsterEssence1, SilverKey, MonsterEssence2_10Bundle);
    auto owned = [](InventoryItemType item) { return services.Inventory->GetItemCount(item); };
    const int keys = owned(InventoryItemType::SilverKey);
    services.Dialogs->Play(NPCType::MonsterScholar);
    camp.play.Wait(0.5).Press("Good_0").Wait(0.1).Press("Buy").Wait(0.1);
    services.MonsterShop->PurchaseItem(0);
    EXPECT_EQ(owned(InventoryItemType::MonsterEssence1), 5);
    EXPECT_EQ(services.Progression->Gold(), 60);
    camp.play.Press("Good_1").Wait(0.1).Press("Buy").Wait(0.5).Press("Leave").Wait(0.3);
    EXPECT_EQ(owned(InventoryItemType::SilverKey), keys) << "too dear";
    camp.play.Press("Good_2").Wait(0.1).Press("Buy").Wait(0.1);
    EXPECT_EQ(owned(InventoryItemType::MonsterEssence2), 10);
    EXPECT_EQ(services.Progression->Gold(), 60) << "a gift";
    EXPECT_EQ(camp.play.State()["shop"], json::parse(R"([{"good": "MonsterEssence1", "price": 40, "sold": true}, {"good": "SilverKey", "price": 70, "sold": false},
                                                         {"good": "MonsterEssence2_10Bundle", "price": 0, "sold": true}])"));
    camp.play.Press("Restock").Wait(0.1).Press("Confirm").Wait(0.1);
    const json fresh = camp.play.State()["shop"];
    for (auto& offer : fresh) EXPECT_FALSE(offer["sold"]) << fresh;
    services.MonsterShop->ResetMonsterShop();
    EXPECT_EQ(camp.play.State()["shop"], fresh);
}

TEST(MonsterShop, SellsNoStoneThatCannotGrow) {
    Camp camp;
    Stock(StoneA, StoneB, Total);
    services.Artifacts->AddStone(0, ArtifactManager::HighestStoneLevel());
    services.Artifacts->AddStone(1, ArtifactManager::HighestStoneLevel() - 1);
    EXPECT_TRUE(services.MonsterShop->IsSoldOut(0));
    EXPECT_FALSE(services.MonsterShop->IsSoldOut(1));
}

// Who gets up at his fire has his gold again, and neither what it bought nor what it would buy twice.
TEST(MonsterShop, GoesBackToTheFire) {
    Camp camp;
    MonsterShopManager& shop = *services.MonsterShop;
    services.Progression->Gold(300);
    Stock(MaxHP1, AbyssEssence, Shield2);
    services.Game->KeepRun();
    for (int slot : {0, 1, 2}) shop.PurchaseItem(slot);
    EXPECT_EQ(std::pair(shop.purchaseHP, shop.purchaseShield), std::pair(1, 2));
    EXPECT_EQ(services.Progression->Gold(), 30);
    services.Game->RestoreRun();
    EXPECT_EQ(std::pair(shop.purchaseHP, shop.purchaseShield), std::pair(0, 0));
    EXPECT_EQ(services.Progression->Gold(), 180) << "the essence is his for good";
    EXPECT_EQ(services.Progression->playerAbyssExperience[services.Game->selectedPlayerType], 30);
    EXPECT_FALSE(shop.IsSoldOut(0));
    EXPECT_TRUE(shop.IsSoldOut(1));
}

TEST(MonsterShop, SaysThatAPotionIsWastedOnWhoIsWhole) {
    Camp camp;
    Stock(HP3, Shield2, SilverKey);
    services.Dialogs->Play(NPCType::MonsterScholar);
    camp.play.Wait(0.5);
    auto told = [&](const char* good) {
        camp.play.Press(good).Wait(0.1);
        std::string all;
        for (auto& text : services.Ui->Get<MonsterShopPanel>().reading->AllBelow<Text>()) all += text->Get() + "\n";
        return all;
    };
    EXPECT_NE(told("Good_0").find(services.Strings->GetString("NoGain")), std::string::npos);
    EXPECT_NE(told("Good_1").find(services.Strings->GetString("BuffShieldInfo", 2)), std::string::npos);
    camp.Hero().SetHP(1);
    EXPECT_NE(told("Good_0").find(services.Strings->GetString("BuffHealInfo", 3)), std::string::npos);
}

// Another room with her, each time.
struct MysticRooms {
    const std::vector<MysticCard>& Deal() {
        if (room) room->Destroy();
        room = &Object::Make("Room");
        Camp::Grid().curMap = &room->Add<MapSpecial>();
        return services.Mystic->CardType();
    }
    Ref<Map> camp = Camp::Grid().curMap;
    Ref<Object> room;
    ~MysticRooms() { Camp::Grid().curMap = camp, room->Destroy(); }
};

TEST(Mystic, DealsMoreHealthToWhoHoldsMoreBlessings) {
    using enum MysticCardType;
    for (auto [type, held, never] : {std::tuple{PlayerType::SwordMan, 0, std::set{HPRecovery, Shield}}, {PlayerType::SwordMan, 30, {FixedAlter, RandomAlter}},
                                     {PlayerType::DarkSwordMan, 12, {HPRecovery}}, {PlayerType::Berserker, 12, {Shield}}}) {
        Camp camp;
        services.Game->SwitchPlayer(type);
        for (int i = 0; i < held; ++i) services.Buffs->run.slots.push_back({AlterType::Fork});
        MysticRooms rooms;
        std::map<MysticCardType, int> count;
        for (int i = 0; i < 300; ++i) {
            std::map<MysticCardType, int> dealt;
            for (auto& [kind, blessing] : rooms.Deal()) {
                const bool isBlessing = kind == FixedAlter || kind == RandomAlter;
                EXPECT_EQ(isBlessing, blessing != AlterType::Total);
                EXPECT_TRUE(++dealt[kind] == 1 || kind == GoldPocket || kind == Dagger) << Name(kind);
                ++count[kind];
            }
        }
        EXPECT_EQ(count.size(), 7 - never.size()) << Name(type) << held;
        for (MysticCardType kind : never) EXPECT_EQ(count[kind], 0) << Name(type) << held << Name(kind);
        EXPECT_NEAR(count[GoldenHeart], 300 * 0.27, 30);
        services.Buffs->run.slots.clear();
    }
}

TEST(Mystic, GivesOneCardInEachRoomUntilTheFireTakesItBack) {
    Camp camp;
    MysticManager& mystic = *services.Mystic;
    const auto cards = [&] {
        std::vector<MysticCardType> kinds;
        for (auto& card : mystic.CardType()) kinds.push_back(card.kind);
        return kinds;
    };
    const auto dealt = cards();
    services.Dialogs->Play(NPCType::Mystic);
    camp.play.Wait(1).Key("Escape").Wait(0.3).Press("Mystic").Wait(1);
    EXPECT_EQ(cards(), dealt);
    services.Game->KeepRun();
    const std::size_t held = services.Buffs->run.slots.size();
    camp.play.Press("Card_1").Wait(0.1).Press("Take").Wait(0.3);
    EXPECT_TRUE(camp.play.State()["panels"].empty() && !services.Ui->Holds(Act::Steps));
    EXPECT_TRUE(mystic.IsTaken(camp.Grid().curMap));
    const int strength = camp.Hero().AttackDamagePlus, gold = services.Progression->Gold();
    for (int card : {0, 1, 2}) mystic.CardGet(card);
    EXPECT_EQ(std::tuple(strength, gold), std::tuple(camp.Hero().AttackDamagePlus, services.Progression->Gold()));
    EXPECT_LE(services.Buffs->run.slots.size(), held + 1);
    services.Game->RestoreRun();
    EXPECT_FALSE(mystic.IsTaken(camp.Grid().curMap));
    EXPECT_EQ(cards(), dealt);
}

TEST(AbyssPeople, LeadBackForGoldAndForgetNothingUnasked) {
    auto save = [] {
        Store::SetInt("AbyssMiddleSaveSelectedStage", 10);
        Store::SetText("AbyssMiddleSaveAlter", "Fork;Spear");
    };
    save();
    Camp camp;
    auto isSaved = [] { return GridManager::AbyssMiddleSaveSelectedStage.IsStored(); };
    services.Dialogs->Play(NPCType::HardcoreMystic);
    camp.play.Wait(0.5).Press("Confirm").Wait(3);
    EXPECT_FALSE(camp.play.Shows("Cancel")) << "it has that level";
    camp.play.Press("More_10").Wait(0.1).Press("Confirm").Wait(0.1).Press("Cancel").Wait(0.1);
    EXPECT_TRUE(isSaved());
    EXPECT_EQ(AbyssManager::AbyssLevel, 0);
    camp.play.Press("Confirm").Wait(0.1).Press("Confirm").Wait(0.1);
    EXPECT_FALSE(isSaved());
    EXPECT_EQ(AbyssManager::AbyssLevel, 10);
    camp.play.Wait(1).Press("Leave").Wait(0.3);

    services.Dialogs->Play(NPCType::Priest);
    camp.play.Wait(0.3);
    EXPECT_EQ(camp.play.State()["panels"], json::array({"TalkPanel"})) << "he has nothing to offer";
    services.Ui->CloseTopPopup();
    save();
    services.Progression->Gold(199);
    services.Dialogs->Play(NPCType::Priest);
    camp.play.Wait(0.5).Press("GoOn").Wait(0.5).Press("Leave").Wait(0.3);
    EXPECT_EQ(services.Progression->Gold(), 199) << "too dear";
    services.Progression->Gold(250);
    camp.play.Press("GoOn").Until([&] { return camp.Room().ThisObject().name.starts_with("AbyssCheckpoint") && Camp::IsPlaying(); }).Wait(0.5);
    EXPECT_EQ(services.Progression->Gold(), 50);
    EXPECT_EQ(camp.play.State()["blessings"], json::array({"Fork", "Spear"}));
    EXPECT_FALSE(services.Ui->Holds(Act::Steps));
}

TEST(AbyssPeople, TakeNoGoldForWhatDoesNotComeBack) {
    Camp camp;
    Bless(AlterType::Fork, AlterType::DeliveryServices, AlterType::Spear);
    camp.Grid().AbyssMiddleSave();
    EXPECT_EQ(camp.Grid().AbyssMiddleSavePrice(), 200) << "what was delivered is his already";
    services.Game->SwitchPlayer(PlayerType::Poor);
    EXPECT_EQ(camp.Grid().AbyssMiddleSavePrice(), 100) << "no blessing stays with him";
}

TEST(Blacksmith, LetsHimChooseAnyLevelThatHeKnows) {
    Store::SetInt("DungeonLevel", 12);
    Camp camp;
    services.Dialogs->Play(NPCType::BlackSmith);
    camp.play.Wait(0.5);
    EXPECT_TRUE(camp.play.State()["dungeonLevel"] == 12 && !camp.play.Shows("Confirm")) << "the next one needs essences";
    camp.play.Press("Less_10").Wait(0.2).Press("Confirm").Wait(1.2);
    EXPECT_EQ(camp.play.State()["dungeonLevel"], 2);
    camp.play.Press("More_10").Press("More_10").Wait(0.2).Press("Confirm").Wait(1.2);
    EXPECT_EQ(camp.play.State()["dungeonLevel"], 12);

    camp.play.Press("Less_1").Wait(0.1).Press("Confirm").Wait(0.1).Press("ShortCut").Wait(0.1).Press("Confirm").Wait(0.5).Until(&Camp::IsPlaying);
    EXPECT_EQ(camp.play.State()["panels"], json::array()) << "it went along to the dwarf's passage";
}
