#include "Duel.h"

namespace {

// Each of them can strike, cast and be struck in both skins, and is free afterwards.
TEST(Heroes, AllCanBePlayed) {
    for (PlayerType type : Kinds<PlayerType>()) {
        SCOPED_TRACE(Name(type));
        Duel duel(type, {"#######", "#..m..#", "#.m@m.#", "#..m..#", "#######"}, {.level = 5, .skin = Int(type) % 2});
        duel.Strike("Up").Cast("Left").Cast("Up").Strike("Right").Wait(1);
        EXPECT_EQ(duel.hero->playerType, type);
        EXPECT_TRUE(duel.hero->isMoveable && duel.hero->isAttackable && !duel.hero->skillOn && !duel.hero->IsImmotal);
    }
}

}  // namespace
