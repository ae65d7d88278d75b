#include "dungeon/DungeonLayoutBuilder.h"

#include <gtest/gtest.h>

#include "engine/Content.h"

TEST(DungeonLayoutBuilder, ListsTheRoomsOfEachRegion) {
    Loading loading;
    DungeonConfig config;
    Read(loading, ReadXml(loading, R"(<dungeon> <regions>
        <Cellars> <rooms>
            <shrine kind="Shrine"/> <halls kind="Normal" count="2"/> <none kind="Normal" count="-3"/>
            <end kind="Boss" bossType="Gorgon"/>
        </rooms> </Cellars>
        <Nothing/>
        <Halls> <rooms> <hall kind="Normal" bossType="Python"/> </rooms> </Halls>
    </regions> </dungeon>)"), config);
    EXPECT_TRUE(loading.problems.empty()) << testing::PrintToString(loading.problems);
    using enum RoomKind;
    EXPECT_EQ(DungeonLayoutBuilder::Expand(config), (std::vector<DungeonLayoutBuilder::Room>{
        {0, Shrine, ""}, {0, Normal, ""}, {0, Normal, ""}, {0, Boss, "Gorgon"}, {2, Normal, ""}}));
}
