#include "engine/Saved.h"

#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "engine/DateTime.h"
#include "engine/Error.h"

ENUM(Pot, Clay, Tin, Glass, Total);

namespace {

struct Garden {
    ~Garden() { Store::Close(); }

    TemporaryFolder folder;
    Saved<int> coins{"Coins", 20};
    Saved<float> rain{"Rain"};
    Saved<bool> isFenced{"Fenced"};
    Saved<Pot> pot{"Pot", Pot::Tin};
    Saved<std::vector<Pot>> shelf{"Shelf"};
    Saved<std::vector<int>> rows{"Rows"};
    Saved<DateTime> watered{"Watered"};
    SavedTable<Pot, int> plants{"Plants_"}, prices{"*_Price", 5};
    Unsaved<int> coinsAtNoon;
};

TEST(Saved, IsStoredAndReadInItsOwnForm) {
    Garden garden;
    Store::Open(garden.folder.path);
    EXPECT_EQ(garden.coins, 20);
    EXPECT_EQ(garden.prices[Pot::Glass], 5);

    garden.coins -= 5;
    garden.rain = 0.25f;
    garden.isFenced(!garden.isFenced());
    garden.pot = Pot::Glass;
    garden.shelf = {Pot::Clay, Pot::Glass};
    garden.rows = {3, 0, -1};
    garden.watered = DateTime(2025, 3, 1, 10, 0, 0, DateTime::Kind::Utc);
    ++garden.plants[Pot::Tin];
    garden.prices[Pot::Tin] = garden.plants[Pot::Tin];
    Store::Close();
    EXPECT_EQ(garden.coins, 20) << "another player begins";

    Store::Open(garden.folder.path);
    EXPECT_EQ(garden.coins, 15);
    EXPECT_EQ(garden.rain, 0.25f);
    EXPECT_TRUE(garden.isFenced);
    EXPECT_EQ(garden.shelf(), (std::vector{Pot::Clay, Pot::Glass}));
    EXPECT_EQ(garden.rows(), (std::vector{3, 0, -1}));
    EXPECT_EQ(garden.watered->ToUtc(), DateTime(2025, 3, 1, 10));
    for (auto [key, text] : {std::pair{"Pot", "Glass"}, {"Shelf", "Clay;Glass"}, {"Rows", "3;0;-1"}, {"Watered", "2025-03-01T10:00:00.0000000+00:00"}})
        EXPECT_EQ(Store::GetText(key), text);
    EXPECT_EQ(Store::GetInt("Plants_Tin") + Store::GetInt("Tin_Price"), 2);

    // What others write is seen at once, and what can't be read counts as missing.
    Store::SetText("Shelf", "Glass;Wood;Tin");
    Store::SetText("Pot", "Wood");
    garden.coins.Forget();
    EXPECT_EQ(garden.shelf(), (std::vector{Pot::Glass, Pot::Tin}));
    EXPECT_EQ(garden.pot, Pot::Tin);
    EXPECT_EQ(garden.coins, 20);
}

TEST(Saved, GoesBackWithTheTransactionThatFails) {
    Garden garden;
    garden.coins = 100;
    garden.coinsAtNoon = 70;
    auto sell = [&](bool fails) {
        Store::Transaction whole;
        {
            Store::Transaction part;
            garden.coins += 10;
            garden.coinsAtNoon = garden.coins;
        }
        garden.coins += 10;
        --garden.plants[Pot::Clay];
        if (fails) throw Error("nobody buys it");
    };
    EXPECT_THROW(sell(true), Error);
    EXPECT_EQ(garden.coins, 100);
    EXPECT_EQ(garden.coinsAtNoon, 70);
    EXPECT_EQ(garden.plants[Pot::Clay], 0);
    sell(false);
    EXPECT_EQ(garden.coins, 120);
    EXPECT_EQ(garden.coinsAtNoon, 110);
}

TEST(Saved, KeyBelongsToOneValue) {
    Garden garden;
    EXPECT_THROW(Saved<int>("Plants_Clay"), Error);
    EXPECT_EQ(AnySaved::Find("Plants_Clay"), &garden.plants[Pot::Clay]);
}

}  // namespace
