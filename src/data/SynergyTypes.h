#pragma once

#include "engine/Enum.h"

// What some sets of blessings complete.
ENUM(SynergyType,
    Icelord, SewerDemonKing, SuperPlus, SuperX, PurpleNova, PurpleHeart, Squandering, Execution, PurpleEye, MasterKey,
    VeryThumbsUp, LuckyPelago, FireSword, IceSword, StaticSword, TrinitySword, SilverWare, AdvancedNinja,
    PhoenixFeather, InsurancePolicy, MedusaFace, AthenaShield, SoulShield, Propolis, MirrorShield, Buffet, Revenge,
    RevengeIncarnation, DivineSmite, JavelinBombSpear, SoulExplosion, SpiritHandAxe, GrowthPromotion, WhiteCard,
    SlimeExplosion, EternalTorch, GoldSpoon, UnequalTreaty, Freedom, Doppelganger, ShadowNinja, PlagueBead,
    SupportRequest, PeculiarTaste, CarpetBombing, GrandCross, Champion, Shashlik, GuardBreaker, Tom, Total);

// Looked at again after a blessing is lost. The numbers are those of SynergyType.
ENUM(SynergyAlterOnType,
    Icelord = 0, SewerDemonKing = 1, SuperPlus = 2, SuperX = 3, PurpleHeart = 5, Squandering = 6, SilverWare = 16,
    AdvancedNinja = 17, Buffet = 25, Total = 26);

// What the white card never gives.
ENUM(WhiteCardBanSynergy, AthenaShield, TrinitySword, RevengeIncarnation, Total);
