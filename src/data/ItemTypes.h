#pragma once

#include "engine/Enum.h"

// All that can be picked up or granted.
ENUM(ItemType,
    Gold, Heart, HeartSlot, BuffDebuff, BronzeKey, SilverKey, GoldKey, Shoes, MonsterEssence1, MonsterEssence2,
    MonsterEssence3, MonsterEssence4, MonsterEssence5, MonsterEssence6, Artifact1_Piece, Artifact2_Piece,
    Artifact3_Piece, Artifact4_Piece, StoneA, StoneB, StoneC, StoneD, StoneE, StoneF, StoneG, StoneH, Hourglass,
    RoyalKey, SkinToken, AbyssEssence, Chaosshard, DropStar, LifeLeaves, WaveShard, SpiritCore, ElementalFire,
    ElementalIce, ElementalWind, ElementalEarth, FallToken, HalloweenToken, ChristmasToken, PhotonCore, AbyssEye,
    ArcadeCoin, WeeklyTicket, Artifact1, Artifact2, Artifact3, Artifact4, Total);

// What the inventory holds and stores by name. Its Artifact0 is a piece of the first artifact, and so on.
ENUM(InventoryItemType,
    BronzeKey, SilverKey, GoldKey, MonsterEssence1, MonsterEssence2, MonsterEssence3, MonsterEssence4, MonsterEssence5,
    MonsterEssence6, Hourglass, RoyalKey, Artifact0, Artifact1, Artifact2, Artifact3, SkinToken, Chaosshard, SpiritCore,
    FallToken, HalloweenToken, ChristmasToken, PhotonCore, AbyssEye, ArcadeCoin, WeeklyTicket, Total);

// What monsters, boxes and effects drop.
ENUM(DropItem,
    Gold, Heart, HeartSlot, Alter, BronzeKey, SilverKey, GoldKey, Artifact1_Piece, Artifact2_Piece, Artifact3_Piece,
    Artifact4_Piece, Shoes, MonsterEssence1, MonsterEssence2, MonsterEssence3, MonsterEssence4, MonsterEssence5,
    MonsterEssence6, Stone_Level1, Stone_Level2, Stone_Level3, Stone_Level4, Stone_Level5, RoyalKey, SkinToken,
    AbyssEssence, Chaosshard, EventToken, WaveShard, PhotonCore, AbyssEye, Artifact1, Artifact2, Artifact3, Artifact4,
    MonsterEssenceCurStage);

ENUM(MonsterShopItemType,
    HP1, HP2, HP3, MaxHP1, Shield2, Shield4, BronzeKey, SilverKey, StoneA, StoneB, StoneC, StoneD, StoneE, StoneF,
    StoneG, StoneH, MonsterEssence1, MonsterEssence2, MonsterEssence3, MonsterEssence4, MonsterEssence5,
    MonsterEssence6, SkinToken, AbyssEssence, FallToken, HalloweenToken, ChristmasToken, PhotonCore, AbyssEye,
    MonsterEssence1_10Bundle, MonsterEssence2_10Bundle, MonsterEssence3_10Bundle, MonsterEssence4_10Bundle,
    MonsterEssence5_10Bundle, MonsterEssence6_10Bundle, Total);
