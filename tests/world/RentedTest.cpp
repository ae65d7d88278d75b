#include "world/Rented.h"

#include <gtest/gtest.h>

#include "characters/Arena.h"

namespace {

struct Borrower : Component {
    Ref<Object> mark;
    Routine Borrow() {
        const Rented lent(mark = services.ObjectPools->PopFromPool(Particles::AllyAlert, {1, 1}));
        co_await Seconds(1);
    }
};
COMPONENT(Borrower);

}  // namespace

// However a routine ends, what it borrowed goes back, and never what somebody else holds by then.
TEST(Rented, GoesBackWithItsRoutine) {
    Arena arena;
    auto isOut = [&](const Ref<Object>& mark) { return arena.pools.Rental(mark) != 0; };
    auto& borrower = Arena::Make<Borrower>();

    borrower.Start(borrower.Borrow());
    EXPECT_TRUE(isOut(borrower.mark));
    Arena::Pass(1.1);
    EXPECT_FALSE(isOut(borrower.mark)) << "it ended by itself";

    borrower.Start(borrower.Borrow());
    borrower.ThisObject().SetActive(false);
    EXPECT_FALSE(isOut(borrower.mark)) << "its owner has gone";
    borrower.ThisObject().SetActive(true);

    RoutineHandle routine = borrower.Start(borrower.Borrow());
    arena.pools.PushAll();
    const Ref<Object> others = arena.pools.PopFromPool(Particles::AllyAlert, {2, 2});
    EXPECT_EQ(others, borrower.mark) << "the pool lends the same copy again";
    routine.Stop();
    EXPECT_TRUE(isOut(others));
}
