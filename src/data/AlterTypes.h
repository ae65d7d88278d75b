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

// These leave him one point of health: no gift is one of them.
constexpr bool IsVow(AlterType kind) { return kind == AlterType::DevilPledge || kind == AlterType::AngelicDevotion; }

// What the shuffle never gives.
ENUM(ShuffleBanAlterType, Shuffle, RainbowQuestionmark, DeliveryServices, AngelicDevotion, Total);
