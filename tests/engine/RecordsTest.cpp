#include "engine/Records.h"

#include <gtest/gtest.h>

#include "engine/Content.h"
#include "engine/Error.h"
#include "engine/Table.h"

namespace {

ENUM(Fruit, Apple, Pear, Total);

struct Stall {
    using Prices = Table<Fruit, int>;
    FIELD(Prices, prices);
    FIELD(std::vector<Fruit>, sold, {});
    FIELD(float, rate, 0.5f);
};

std::vector<std::string> problems;

Stall ReadStall(const std::string& text) {
    Loading loading{"stall.xml", {}, {}};
    Stall stall;
    Read(loading, ReadXml(loading, text), stall);
    problems = loading.problems;
    return stall;
}

TEST(Records, HoldTablesAndLists) {
    Stall stall = ReadStall(R"(<Stall sold="Pear, Apple Pear"> <prices Pear="3" Apple="2"/> </Stall>)");
    EXPECT_TRUE(problems.empty());
    EXPECT_EQ(stall.prices[Fruit::Apple], 2);
    EXPECT_EQ(stall.prices[Fruit::Pear], 3);
    EXPECT_EQ(stall.sold, (std::vector{Fruit::Pear, Fruit::Apple, Fruit::Pear}));
    EXPECT_EQ(stall.rate, 0.5f);
}

TEST(Records, ProblemsNameTheirLine) {
    ReadStall("<Stall\n sold=\"Pea\">\n<prices Pear=\"3\" Total=\"1\"/>\n</Stall>");
    EXPECT_EQ(problems, (std::vector<std::string>{
        "stall.xml:1: unknown name Pea",
        "stall.xml:3: prices has no place for Total",
        "stall.xml:3: prices needs Apple",
    }));
    ReadStall("<Stall>\n\n</Stal>");
    EXPECT_EQ(problems.front().substr(0, 12), "stall.xml:3:");
}

}  // namespace
