#pragma once

#include "engine/Enum.h"

// The blessings that a hero collects in a run. Total means none.
ENUM(AlterType,
    Move, Attack, Lightning, Ice, Fire, Vampire, Gold, Heart, ColdHeart, Reverse, Glass, Poison, Time, Boots,
    StoneBoots, BrokenArrow, Charm, Pocket, Halo, Dice, Shuffle, Thorn, Box, Bead, BronzeKeyRing, BeeAttack, Rock,
    Cloud, Decimal, Perfume, RedEye, BlueEye, Torch, PreciseAim, RearAim, Nova, IceNova, Claw, Hammer, Anvil, Sponge,
    Feather, ThumbsUp, BrokenKey, Jelly, Whip, Heater, VendingMachine, Slugs, Sunflower, FriedChicken, Boomerang,
    Cudgel, Cross, BloodstainedDagger, Peanut, CondensedBead, Bucket, Icicle, ReverseIcicle, HeartDice, Mushroom,
    SlugsX, Spear, Shield, HolyShield, ThornShield, Milk, BrokenHeart, SnowFlower, FruitBasket, AntiSlip, ThickMeat,
    Dynamite, Candle, BlackLightSword, Regenerator, HolyWater, EyePatch, FriedEgg, Fork, BreathOfTheSpirit, GoldenKey,
    LastLeaf, Dishcloth, BrokenMirror, CatClaws, CheetahClaws, ThreeLeafClover, FourLeafClover, Binary, AncientShield,
    Barrier, BloodPack, GhoulMask, SkeletonMask, GhostSword, HandAxe, CrossBomb, CrossBombX, SoulPiece, BirdFeather,
    SoulCage, BurningHeart, BurningIce, Supersaturation, GorgonTooth, Bigbang, GoldBomb, GoblinClub, NormalDamagePlus,
    BossDamagePlus, Shackles, PetAbyssPlant, Magnet, GoldenFox, MaidasHand, GoldenBoots, Alchemy, BloodyCoin, Meteor,
    Stardust, SurpriseBox, BluePotion, RainbowQuestionmark, StarPowder, NatureForce, GlassCloak, VoodooDoll, Obsession,
    Fortress, Spoon, GlassBook, AncientBook, Prayer, Greed, BombWick, GhostCloak, Shuriken, HolySeed, CursedChest,
    PalmLeafFan, DevilPledge, StardustCloak, AngelicDevotion, ToyHammer, SmallSaw, AbyssMushroom, CreditCard, Contract,
    Satellite, Static, NatureLove, PunchingBag, BrokenHourglass, DeliveryServices, JavelinSpear, JokerCard, AceCard,
    JointResponsibility, Laser, InclinedScale, GodHand, PoisonBead, SpiritTorch, AbyssTorch, SecondShadow, ValhallaFlag,
    Reflux, FrenzyOrb, RechargeableBattery, BoundHeart, SisyphusStone, Total);

// These leave him one point of health: nobody gets one whom nobody asked.
constexpr bool IsVow(AlterType kind) { return kind == AlterType::DevilPledge || kind == AlterType::AngelicDevotion; }

// What the shuffle never gives.
ENUM(ShuffleBanAlterType, Shuffle, RainbowQuestionmark, DeliveryServices, AngelicDevotion, Total);

// The altars in the rooms.
ENUM(Alter, Alter_Fixed, Alter_Random, Total);

// Total ends those that spirit altars choose from; blessings grant the rest.
ENUM(SpiritBuffType,
    Empty, Attack, Hp, Shield, Total, BreathOfTheSpirit, SpiritTorch, SpiritHandAxe, AbyssTorch, EternalTorch,
    SpiritShield, SpiritAttack, SpiritDefense, SpiritSpeed);

// What the balance altar trades.
ENUM(BalanceAlterType, PlayerHP, PlayerShield, EnemyHP, Damage, Alter, Total);
ENUM(MysticCardType, FixedAlter, RandomAlter, HPRecovery, Shield, GoldenHeart, GoldPocket, Dagger, Total);
ENUM(DarkShamanCardType, Oblivion1, Oblivion2, Illusion1, Illusion2, Fate1, Fate2, Total);

// Stores and saves hold a set of blessings as six whole numbers, "AlterType1" to "AlterType6", with 31 blessings each.
constexpr int alterWords = 6;
constexpr int AlterWord(AlterType alter) { return Int(alter) / 31; }  // from 0
constexpr int AlterBit(AlterType alter) { return 1 << Int(alter) % 31; }
