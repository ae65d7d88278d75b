#pragma once

#include "engine/Enum.h"

// The frame around an item.
ENUM(InventoryItemGrade, Grade1, Grade2, Grade3, Grade4, Grade5, Total);

// The tokens of the seasons. The numbers are those of ItemType.
ENUM(EventToken, FallToken = 39, HalloweenToken = 40, ChristmasToken = 41, Total = 42);

ENUM(NeedEssence,
    MonsterEssence1, MonsterEssence2, MonsterEssence3, MonsterEssence4, MonsterEssence5, MonsterEssence6, Total);

ENUM(DailyReward, Gold, SkinToken, Hourglass, WeeklyTicket, Total);
