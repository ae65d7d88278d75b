#include <gtest/gtest.h>

#include "characters/Arena.h"
#include "enemies/Monster.h"
#include "flow/DungeonMasterManager.h"
#include "meta/BalanceAlterManager.h"
#include "ui/ScreenShot.h"
#include "ui/UIManager.h"

namespace {

// A picture of the cells that he strikes, row by row from above: he stands in the middle of 7 x 7.
std::string Struck(Monster& knight, const NodeRef& hero) {
    const auto cells = knight.BlowCells(hero);
    std::string picture;
    for (int y = 6; y >= 0; --y) {
        for (int x = 0; x < 7; ++x) picture += std::ranges::any_of(cells, [&](auto& cell) { return cell->x == x && cell->y == y; }) ? '#' : '.';
        picture += ' ';
    }
    return picture;
}

TEST(DarkKnightTest, StrikesBroadlyBeforeHimAndGuardsHisHall) {
    Arena arena;
    arena.Make<DungeonMasterManager>();
    arena.Make<UIManager>();
    arena.Make<ScreenShot>();
    arena.Make<BalanceAlterManager>();
    arena.profile.InfomationInit();
    arena.Enter("SwordMan", {3, 2});
    const AssetHandle handle = Assets::Load("Bosses/DarkNightGeneral");
    for (bool isHall : {false, true}) {
        arena.grid.isBossMap = isHall;
        arena.grid.selectedStage = 1;
        Monster& knight = *handle.Template()->Copy({3, 3}, 0, &arena.room->ThisObject()).Find<Monster>();
        EXPECT_EQ(knight.isBoss, isHall);
        arena.Pass(0.1);
        EXPECT_TRUE(knight.ThisObject().Child("guard")->ActiveSelf());
        knight.SetHP(0);
        knight.HPDecrease();
        EXPECT_EQ(arena.game.bossClear, isHall);
        arena.Pass(0.1);
        EXPECT_FALSE(knight.ThisObject().Child("guard")->ActiveSelf()) << "nothing guards the dead";
    }
    Monster& knight = *handle.Template()->Copy({3, 3}, 0, &arena.room->ThisObject()).Find<Monster>();
    const std::pair<Direction, const char*> ways[] = {
        {Direction::Up, "....... ..###.. ..###.. ..#.#.. ....... ....... ....... "},
        {Direction::Down, "....... ....... ....... ..#.#.. ..###.. ..###.. ....... "},
        {Direction::Left, "....... ....... .###... .##.... .###... ....... ....... "},
        {Direction::Right, "....... ....... ...###. ....##. ...###. ....... ....... "}};
    for (auto [way, cells] : ways) {
        knight.Direction(way);
        EXPECT_EQ(Struck(knight, arena.grid.GetNode(0, 0)), cells) << Name(way);
    }
    EXPECT_EQ(knight.BlowCells(knight.ThisNode), std::vector<NodeRef>{});
}

}  // namespace
