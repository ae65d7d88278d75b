#include "../Camp.h"
#include "combat/BuffDebuffManager.h"
#include "data/Infomation.h"
#include "data/InventoryManager.h"
#include "meta/DialogManager.h"
#include "meta/MonsterShopManager.h"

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
    camp.play.Press("Good_1").Wait(0.1).Press("Buy").Wait(0.5).Press("Confirm").Wait(0.3);
    EXPECT_EQ(owned(InventoryItemType::SilverKey), keys) << "too dear";
    camp.play.Press("Good_2").Wait(0.1).Press("Buy").Wait(0.1);
    EXPECT_EQ(owned(InventoryItemType::MonsterEssence2), 10);
    EXPECT_EQ(services.Progression->Gold(), 60) << "a gift";
    EXPECT_EQ(camp.play.State()["shop"], json::parse(R"([{"good": "MonsterEssence1", "price": 40, "sold": true}, {"good": "SilverKey", "price": 70, "sold": false},
                                                         {"good": "MonsterEssence2_10Bundle", "price": 0, "sold": true}])"));
    camp.play.Press("Restock").Wait(0.1);
    const json fresh = camp.play.State()["shop"];
    for (auto& offer : fresh) EXPECT_FALSE(offer["sold"]) << fresh;
    services.MonsterShop->ResetMonsterShop();
    EXPECT_EQ(camp.play.State()["shop"], fresh);
}

// What each good does, for whom health means something else, and where nothing heals.
TEST(MonsterShop, FeedsEachHeroAsHeLives) {
    Camp camp;
    struct Health { int hp, maxHP, shield, strength; bool operator==(const Health&) const = default; };
    struct Case { PlayerType hero; MonsterShopItemType good; Health gain, underPledge; };
    using enum PlayerType;
    for (auto& [type, good, gain, underPledge] : {
             Case{SwordMan, HP1, {1, 0, 0, 0}, {0, 0, 0, 0}}, {SwordMan, HP3, {3, 0, 0, 0}, {0, 0, 0, 0}}, {SwordMan, MaxHP1, {1, 1, 0, 0}, {0, 0, 0, 1}},
             {SwordMan, Shield4, {0, 0, 4, 0}, {0, 0, 0, 4}}, {DarkSwordMan, HP2, {0, 0, 0, 0}, {0, 0, 0, 0}}, {DarkSwordMan, MaxHP1, {0, 0, 1, 0}, {0, 0, 0, 1}},
             {DarkSwordMan, Shield2, {0, 0, 2, 0}, {0, 0, 0, 2}}, {Berserker, Shield2, {2, 0, 0, 0}, {0, 0, 0, 2}}, {Berserker, MaxHP1, {1, 1, 0, 0}, {0, 0, 0, 1}}}) {
        for (bool isPledged : {false, true}) {
            services.Game->SwitchPlayer(type);
            if (isPledged) services.Buffs->AlterOn(AlterType::DevilPledge);
            Player& hero = camp.Hero();
            if (!isPledged && !hero.FightsOnShield()) hero.SetHP(hero.GetMaxHP() - 5);
            auto health = [&] { return Health{hero.HP(), hero.GetMaxHP(), hero.Shield(), services.Buffs->run.earned.PlusAttackDamage}; };
            const Health before = health();
            services.Progression->Gold(1000);
            Stock(good, good, good);
            services.MonsterShop->PurchaseItem(0);
            const Health after = health(), change{after.hp - before.hp, after.maxHP - before.maxHP, after.shield - before.shield, after.strength - before.strength};
            EXPECT_EQ(change, isPledged ? underPledge : gain) << Name(type) << " " << Name(good) << (isPledged ? " under a pledge" : "") << ": " << change.hp << " " << change.maxHP << " " << change.shield << " " << change.strength;
            services.Buffs->ClearBuffDebuff();
        }
    }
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
    EXPECT_EQ(services.Progression->Gold(), 100);
    services.Game->RestoreRun();
    EXPECT_EQ(std::pair(shop.purchaseHP, shop.purchaseShield), std::pair(0, 0));
    EXPECT_EQ(services.Progression->Gold(), 180) << "the essence is his for good";
    EXPECT_EQ(services.Progression->playerAbyssExperience[services.Game->selectedPlayerType], 30);
    EXPECT_FALSE(shop.IsSoldOut(0));
    EXPECT_TRUE(shop.IsSoldOut(1));
}
