#include "Duel.h"
#include "characters/Hits.h"
#include "heroes/Player_ElementalMaster.h"
#include "world/Item.h"

namespace {

const std::vector<std::string> hall{"#######", "#..m..#", "#.m.m.#", "#.m@..#", "#.....#", "#..m..#", "#######"};
enum { Far, UpLeft, UpRight, Left, Below };

Player_ElementalMaster& Master(const Duel& duel) { return *duel.hero.As<Player_ElementalMaster>(); }

TEST(ElementalMaster, TheLastElementShapesTheNextBlow) {
    struct Case {
        ElementalType element;
        std::vector<bool> struck;
    } cases[] = {{ElementalType::Total, {false, false, false, true, false}}, {ElementalType::Fire, {false, true, true, true, false}},
                 {ElementalType::Ice, {false, true, true, true, false}}, {ElementalType::Wind, {true, false, false, true, true}},
                 {ElementalType::Earth, {false, false, false, true, false}}};
    for (auto& [element, struck] : cases) {
        SCOPED_TRACE(Name(element));
        Duel duel(PlayerType::ElementalMaster, hall);
        duel.foes[Left]->ThisObject().name = "EnemyBox";
        duel.foes[Left]->EnsureStationaryBlockingTile();
        if (element != ElementalType::Total) Master(duel).GetElemental(element);
        duel.Strike("Left").Wait(0.5);
        for (std::size_t i = 0; i < struck.size(); ++i) EXPECT_EQ(duel.Lost(i) > 0, struck[i]) << i;
        EXPECT_EQ(duel.foes[UpLeft]->Fire, element == ElementalType::Fire);
        const int hp = duel.hero->HP();
        Harm(*duel.hero, {.damage = 3, .cause = "Trap", .guards = Guards::Barrior});
        EXPECT_EQ(duel.hero->HP(), element == ElementalType::Earth ? hp : hp - 3);
    }
}

TEST(ElementalMaster, AllFourPayForAQuarterOfTheRoom) {
    for (char ultimate : {' ', 'A', 'B'}) {
        SCOPED_TRACE(ultimate);
        Duel duel(PlayerType::ElementalMaster, hall, {.ultimate = ultimate});
        const int damage = duel.Damage();
        for (auto element : {ElementalType::Fire, ElementalType::Ice, ElementalType::Wind}) Master(duel).GetElemental(element);
        duel.Cast("Up");
        EXPECT_EQ(duel.Lost(Far), 0) << "three are too few";
        Master(duel).GetElemental(ElementalType::Earth);
        EXPECT_EQ(duel.Damage() > damage, ultimate == 'B') << "one ultimate lets them strengthen him";
        const auto expected = static_cast<int>(std::ceil((ultimate == 'A' ? 2.5f : 5) * static_cast<float>(duel.Damage())));
        duel.Cast("Up");
        for (int foe : {Far, UpLeft, UpRight}) EXPECT_EQ(duel.Lost(static_cast<std::size_t>(foe)), expected) << foe;
        for (int foe : {Left, Below}) EXPECT_EQ(duel.Lost(static_cast<std::size_t>(foe)), 0) << foe;
        EXPECT_EQ(duel.hero->Tokens(), 0);
    }
}

TEST(ElementalMaster, FindsElementsWhereHeFights) {
    Duel duel(PlayerType::ElementalMaster, hall);
    Map& room = *services.Grid->curMap;
    room.mapIndex = 20;
    room.safeAreaEndX = 6, room.safeAreaEndY = 2;  // behind bars
    duel.Wait(5.5);
    ASSERT_EQ(room.itemList.size(), 1u);
    duel.Wait(30);
    EXPECT_EQ(room.itemList.size(), 4u) << "no more than four wait";
    for (auto& item : room.itemList) EXPECT_GT(item->ThisObject().Position().y, 2) << "where he can fetch them";
    const Vec2 place = room.itemList[0]->ThisObject().Position();
    duel.walk.Stand(static_cast<int>(place.x), static_cast<int>(place.y));
    duel.Wait(0.3);
    EXPECT_EQ(duel.hero->Tokens(), 1);
}

}  // namespace
