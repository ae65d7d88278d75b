#pragma once

#include "engine/Enum.h"

ENUM(Particles,
    Coin, Slash_01, Slash_02, Slash_03, Slash_04, Attack_01, MagicAttack_01, Thunder, FireBomb, Jump, Shield, ItemLoot,
    FireTick, Summon, GetBlink, Smoke, Heal, Vampire, StoneBreak, Reflect, AttackUp, BeeAttack, Alert, HellFire, Nova,
    IceNova, DarkWave, PoisonWave, ThumbsUp, Mushroom, Barrior, PoisonSpore, AttackWait, PertrificationWave,
    PoisonBreath, ShockWave, BlackLightSword, Blink, WindBreak, DefenceUp, AttackDefenceUp, KO, AbyssPlantVine,
    StoneEdge, VisionExplosion, HolyExplosion, LightSword, Piercing, Indicator, PurpleLay, RedLay, OrangeLay, BossKill,
    Miss, CrossBomb, CrossBombX, AimBuff, VoidThunder, VoidLay, AllyAlert, Bigbang, GuardianLay, Boomerang, GoldBomb,
    AbyssWave, ReaperSpritSlash, ReaperSkillNova, DancerPassiveFan, SkillCharge, PerfectShield, SamuraiSlash,
    CurseThunder, BerserkerBloodCross, AbyssSpear, AbyssStomp, AbyssMasterWave, AbyssMasterAttack, AbyssMasterPiercing,
    LightSwordAlert, PythonLay, InkBomb, AbyssEyeClaw, AbyssEyeThunder, AbyssEyeLay, PurpleNova, Meteor, Execution,
    TwinAttack, RedThunder, SurpriseBox, StarAlert, VisionExplosionSkin1, VeryThumbsUp, Shuriken, Vine, Stardust,
    AbyssMushroom, CookieBreak, BerserkerBloodCrossSkin1, Shelling, ThunderStrike, RedShelling, ElementalBreak,
    PurpleFireBomb, MightyVoidThunder, MightyVoidLay, ArcPlug, ArcExplosion, ColorExplosionRed, ColorExplosionGreen,
    ColorExplosionBlue, ArcAlert, ArcLightWave, MightyWave, ButtonPress, FireSword, StaticEffect, StaticEffectTrinity,
    HolyLay, DancerPassiveFanSkin1, AbyssEdge, EclipseSlash, QueenSlash, Laser, SpiritHandAxe, SqureWave, PoisonBead,
    DarkStaticEffect, ValhallaFlag, SummonHeart, FlameWall, FireballHitEffect, BeeSting, GodHand, Soul,
    SoulCage, Star, Mud, Total);

ENUM(Projectiles,
    Projectile_DarkBall, Projectile_Arrow, Projectile_MagicArrow, Projectile_Slug, Projectile_GunnerSlug,
    Projectile_GhostSwordSlash, Projectile_HandAxe, Projectile_SoulPiece, Projectile_SoulCage, Projectile_Fan,
    Projectile_Star, Projectile_PirateSlug, Projectile_FanSkin1, Projectile_Darkbullet, Projectile_DarkbulletLv1,
    Projectile_DarkbulletLv2, Projectile_DarkbulletLv3, Projectile_Shuriken, Projectile_Fireball, Total);

ENUM(EnemyProjectiles,
    EnemyProjectile_DarkplayBall, EnemyProjectile_Arrow, EnemyProjectile_MagicArrow, EnemyProjectile_FireBomb,
    EnemyProjectile_ReverseBomb, EnemyProjectile_Watcher, EnemyProjectile_AbyssFireBomb, EnemyProjectile_PoisonBid,
    Total);

ENUM(TrapProjectiles,
    TrapProjectile_DarkBall, TrapProjectile_Arrow, TrapProjectile_MagicArrow, TrapProjectile_AbyssShard, Total);

// Who is hurt, which colours the number that rises.
ENUM(DamageTarget, playerHP, playerShield, enemy, playerBackHit, gold);
