#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "data/AlterTypes.h"
#include "data/BuffTypes.h"
#include "data/SynergyTypes.h"
#include "engine/Object.h"

class Boss_Ghost_Core;
class Enemy;
class Map;
class SecondShadow;

// All that blessings, synergies and spirit gifts leave behind during a run. It has no rules: who gains or loses one
// changes it, and the hero, the monsters and the display read it through BuffDebuffManager.
struct BuffStateContainer {
    void Reset();              // the run is over
    void ResetSynergyFlags();
    void CaptureCheckpoint();  // a camp fire was lit
    void ReadCheckpoint();

    // What the hero's statistics read.
    float Shoes = 0;  // move-speed bonus from picked-up shoes items (each adds its item value / 100)
    float LightScale = 1;  // factor on the hero's light radius
    float PlusMoveSpeedRate = 0;  // additive move-speed rate from blessings and synergies
    int PlusAttackDamage = 0;  // flat attack bonus from blessings and synergies
    float AttackDamageRate = 1;  // attack factor
    float PlusAttackDelayRate = 1;  // attack-speed factor
    float SkillTimeRate = 1;  // skill-time factor (BluePotion)
    float LightningTime = 0;  // interval between the strikes of the running Lightning routine; 0 when it is not running
    float IceTime = 0;  // freeze time dealt by the running Ice routine (times SnowFlowerRate); 0 when it is not running
    bool IsFire = false;  // Fire held
    float FireTime = 0;
    float VampireRate = 0;  // life-steal rate (Vampire)
    float GoldPlusRate = 0;  // extra gold rate (Gold)
    int PlusMaxHP = 0;  // max-HP bonus
    int ReverseCount = 0;  // Reverse blessings taken; when odd, swipe directions are mirrored
    bool IsTime = false;  // Time held
    float TimeAttackSpeedRate = 1;  // attack-speed factor of Time for the current room
    float TimeMoveSpeedRate = 0;  // move-speed term of Time for the current room
    float AttackFireRate = 0;
    float DefenseFireRate = 0;  // percent chance that being hit sets the attacker on fire (BurningHeart)
    int FireTickCount = 0;
    float AttackIceRate = 0;
    float DefenseIceRate = 0;
    int EnemyPlusAttackDamage = 0;
    int EnemyPlusTargettingDistance = 0;  // added to every enemy's targeting distance; stays 0 likewise

    // Blessings: which are held, and what they have gathered.
    bool IsGlass = false, IsPoison = false, IsBoots = false, IsStoneBoots = false, IsBrokenArrow = false;
    bool IsCharm = false, IsPocket = false, IsHalo = false, IsDice = false;
    int DicePlusAttack = 0;  // attack of the current Dice roll
    bool IsThorn = false;
    float BoxRate = 1;  // factor on the breakable obstacles placed in a room (Box)
    bool IsBead = false, IsKeyRing = false, IsGoldenKey = false, IsBeeAttack = false, IsDecimal = false;
    int DecimalStepCount = 0;  // steps counted for Decimal
    bool IsPerfume = false, IsRedEye = false, IsBlueEye = false, IsTorch = false, IsPreciseAim = false;
    bool IsRearAim = false, IsNova = false, IsIceNova = false, IsClaw = false, IsHammer = false, IsAnvil = false;
    int AnvilPlusAttack = 0;  // attack gained by Anvil each time the hero is hit, at most 20
    bool IsSponge = false, IsDishcloth = false, IsFeather = false, IsThumbsUp = false;
    int ThumbsUpCount = 0;  // ThumbsUp blessings taken (read by the synergy recipes)
    bool IsBrokenKey = false, IsJelly = false, IsHeater = false;
    int HeaterPlusAttack = 0;  // Heater's attack bonus
    int HeaterStepCount = 0;  // steps counted for Heater
    bool IsVendingMachine = false, IsSlugs = false, IsSunflower = false;
    int SunflowerPlusAttack = 0;  // Sunflower's attack bonus for the current room
    bool IsBoomerang = false, IsCross = false, IsBloodstainedDagger = false, IsCondensedBead = false;
    bool IsBucket = false, IsIcicle = false, IsReverseIcicle = false, IsHeartDice = false;
    float HeartDiceHP = 0;  // enemy HP modifier of the current HeartDice roll (read when an enemy is set up)
    bool IsMushroom = false, IsSlugsX = false;
    float ShieldRate = 0;
    bool IsHolyShield = false;
    float ThornShieldRate = 0;
    bool IsSnowFlower = false;
    float SnowFlowerRate = 1;  // factor on freeze times; SnowFlower sets its configured value
    bool IsFruitBasket = false, IsAntiSlip = false, IsDynamite = false, IsCandle = false;
    bool IsBlackLightSword = false, IsHolyWater = false;
    int HolyWaterPlusAttack = 0;  // HolyWater's attack bonus, 0 to 20
    bool IsRegenerator = false;
    int RegeneratorShieldRate = 0;
    bool IsFork = false, IsBreathOfTheSpirit = false, IsEyePatch = false, IsLastLeaf = false;
    bool LastLeafOn = false;  // LastLeaf's one-time rescue is still armed
    bool IsBrokenMirror = false, IsCatClaw = false, IsCheetahClaw = false, IsThreeLeafClover = false;
    bool ThreeLeafCloverBuff = false;  // ThreeLeafClover's timed buff is running
    int ThreeLeafCloverPlusAttack = 0;  // attack granted by that running buff
    bool IsFourLeafClover = false;
    bool FourLeafCloverBuff = false;  // FourLeafClover's timed buff is running
    int FourLeafCloverPlusAttack = 0;  // attack granted by that running buff
    bool IsBinary = false;
    int BinaryStepCount = 0;  // steps counted for Binary
    bool IsAncientShield = false, IsBarrier = false;
    float BarrierShieldRate = 0;
    bool IsBloodPack = false, IsHandAxe = false, IsGhoulMask = false, IsSkeletonMask = false, IsGhostSword = false;
    float GhostSwordRate = 0;  // percent chance of GhostSword's dark slash, worked out again on every hit
    bool IsCrossBomb = false, IsCrossBombX = false, IsSoulPiece = false, IsBirdFeather = false, IsSoulCage = false;
    bool IsBurningHeart = false, IsBurningIce = false, IsSupersaturation = false, IsGorgonToooth = false;
    bool IsBigbang = false, IsGoldBomb = false, IsGoblinClub = false, IsNormalDamagePlus = false;
    bool IsBossDamagePlus = false, IsShackles = false, IsPetAbyssPlant = false, IsMagnet = false;
    bool IsLightning = false, IsIce = false, IsGoldenFox = false, IsMaidasHand = false;
    int MaidasGoldCount = 0;  // gold dropped through MaidasHand in the current room
    bool IsGoldenBoots = false, IsAlchemy = false, IsHeart = false, IsColdHeart = false, IsBrokenHeart = false;
    bool IsBloodyCoin = false, IsMeteor = false, IsReverse = false, IsStardust = false, IsCloud = false;
    bool IsCloudHit = false;
    bool IsSurpriseBox = false;
    int RainbowIndexCount = 0;  // lowered by 1 when a RainbowQuestionmark is removed; nothing else uses it
    bool IsStarPowder = false, IsNatureForce = false;
    int NatureForceCount = 0;  // food eaten towards the next NatureForce bonus (0 or 1)
    int NatureForcePlusAttack = 0;  // attack gained through NatureForce
    bool IsGlassCloak = false, IsVoodooDoll = false, IsObsession = false;
    int ObsessionPlusDamage = 0;  // damage bonus gained by killing Obsession targets
    bool IsFortress = false;
    float FortressShieldRate = 0;  // Fortress's shield-rate bonus
    bool IsSpoon = false, IsGlassBook = false;
    int GlassBookPlusAttack = 0;
    bool IsAncientBook = false, IsPrayer = false, IsGreed = false;
    float GreedGoldPlusRate = 0;  // extra gold rate of Greed
    bool IsBombWick = false, IsGhostCloak = false, IsShuriken = false, IsHolySeed = false, IsCursedChest = false;
    bool IsPalmLeafFan = false, IsDevilPledge = false;
    int DevilPledgePlusAttack = 0;  // attack gained in place of HP gains while DevilPledge is held
    bool IsStardustCloak = false, IsAngelicDevotion = false, IsToyHammer = false, IsSmallSaw = false;
    bool IsAbyssMushroom = false, IsCreditCard = false;
    int CreditCardDamage = 0;
    bool IsContract = false;
    bool ContractOn = false;  // Contract's effect is in force
    bool IsSatellite = false, IsStatic = false, IsNatureLove = false, IsPunchingBag = false;
    bool IsBrokenHourglass = false;
    int BrokenHourglassDamage = 0;  // BrokenHourglass's attack bonus
    bool IsJavelinSpear = false, IsJokerCard = false, IsAceCard = false, IsJointResponsibility = false;
    bool IsLaser = false, IsInclinedScale = false, IsGodHand = false, IsPoisonBead = false, IsSpiritTorch = false;
    bool IsAbyssTorch = false, IsSecondShadow = false, IsValhallaFlag = false;
    float ValhallaTime = 0;  // timer of the planted ValhallaFlag
    int ValhallaDamage = 0;  // ValhallaFlag's attack bonus
    bool IsReflux = false;
    float RefluxTime = 0;  // timer of Reflux
    bool IsFrenzyOrb = false;
    bool IsOrbFrenzyFirstAttack = false;  // FrenzyOrb's first attack in the room is still to come
    bool OrbFrenzyDamageText = false;  // an attack asked for FrenzyOrb's damage text
    int OrbFrenzyDamage = 0;  // FrenzyOrb's extra damage
    bool IsRechargeableBattery = false;
    int RechargeableBatteryCount = 0;  // charge counter of RechargeableBattery
    bool IsBoundHeart = false;
    float BindingHeartDamage = 0;  // BoundHeart's bonus
    bool IsSisyphusStone = false;
    int SisyphusStoneDamage = 0;  // SisyphusStone's attack bonus

    // Synergies.
    bool IsSpiritHandAxe = false, IsGrowthPromotion = false, IsSlimeExplosion = false, IsEternalTorch = false;
    bool IsGoldSpoon = false, IsUnequalTreaty = false;
    bool UnequalTreatyOn = false;  // UnequalTreaty's effect is in force
    bool IsFreedom = false, IsDoppelganger = false, IsShadowNinja = false, IsPlagueBead = false;
    bool IsSupportRequest = false, IsPeculiarTaste = false, IsCarpetBombing = false, IsGrandCross = false;
    bool IsChampion = false, IsShashlik = false;
    int ShashlikCount = 0;  // Shashlik gauge count
    bool IsGuardBreaker = false, IsTom = false;

    // Spirit gifts.
    int SpiritBuffAttack = 0;  // size of the attack spirit gift
    int SpiritBuffHP = 0;  // size of the HP spirit gift
    int SpiritBuffShield = 0;  // size of the shield spirit gift
    bool IsSpiritShield = false;  // SpiritShield buff on
    bool IsSpiritAttack = false;  // SpiritAttack buff on
    bool IsSpiritDefense = false;  // SpiritDefense buff on
    bool IsSpiritSpeed = false;  // SpiritSpeed buff on
    float SpiritBuffDuration = 0;  // duration of the spirit buff
    float SpiritBuffIntensity = 0;  // intensity of the spirit buff
    int SpiritBuffStackCount = 0;  // stacks of the spirit buff
    float SpiritBuffCooldown = 0;  // cooldown of the spirit buff

    // What is held, in order. alterList, AppliedMaxHpAlterDeltas and spiritAlterList belong together: entry i of each is one blessing.
    std::map<AlterType, int> alterCountList;  // copies held of each blessing
    std::vector<AlterType> alterList;  // held blessings in slot order, repeats allowed
    std::vector<int> AppliedMaxHpAlterDeltas;  // parallel to alterList: the max-HP change each slot's blessing applied
    AlterType LastAcquireBuff = AlterType::Move;
    std::vector<SpiritBuffType> spiritAlterList;
    SpiritBuffType curSpiritBuffType = SpiritBuffType::Empty;
    std::vector<AlterType> checkPointAlterList;
    std::vector<SynergyType> synergyList;  // active synergies in order of activation
    std::vector<SynergyType> checkPointSynergyList;
    std::unordered_map<Ref<Map>, int> GoldenBootsGoldCount;  // gold counted per room for GoldenBoots

    // More synergies.
    bool IsIcelord = false, IsSewerDemonKing = false, IsSuperPlus = false, IsSuperX = false, IsPurpleNova = false;
    bool IsPurpleHeart = false, IsSquandering = false, IsExecution = false, IsPurpleEye = false;
    bool IsMasterKey = false, IsVeryThumbsUp = false, IsLuckyPelago = false;
    float LuckyPelagoAttackRate = 0;  // attack rate of the current LuckyPelago roll
    bool IsFireSword = false;
    bool IsFireSwordOn = false;  // FireSword's flame is lit
    bool IsIceSword = false, IsStaticSword = false, IsTrinitySword = false, IsSilverWare = false;
    bool IsAdvancedNinja = false, IsPhoenixFeather = false;
    int PhoenixFeatherReviveCount = 0;  // revivals used by PhoenixFeather
    bool IsInsurancePolicy = false;
    int InsurancePolicyCount = 0;  // InsurancePolicy's counter
    bool IsMedusaFace = false, IsAthenaShield = false, IsSoulShield = false, IsPropolis = false;
    bool IsMirrorShield = false, IsBuffet = false;
    int BuffetCount = 0;  // food blessings counted towards Buffet
    bool IsRevenge = false, IsRevengeIncarnation = false;
    float RevengeVampireRate = 0;  // life-steal rate granted by Revenge
    bool IsDivineSmite = false, IsJavelinBombSpear = false, IsSoulExplosion = false;

    // Of single rooms, living objects, and the copies kept at a camp fire.
    std::vector<int> RainbowQuestionmarkIndex;  // alterList slots that hold a RainbowQuestionmark
    std::vector<Ref<Map>> RainbowQuestionmarkMap;  // rooms where the RainbowQuestionmark reroll already ran
    std::vector<int> checkPointRainbowQuestionmarkIndex;
    int checkPointNatureForceCount = 0;
    int checkPointNatureForcePlusAttack = 0;
    Ref<Enemy> ObsessionTarget;  // the enemy Obsession marked
    std::vector<Ref<Map>> ObsessionMap;  // rooms where Obsession (or Revenge) already marked a target
    int checkPointObsessionPlusDamage = 0;
    std::unordered_map<Ref<Map>, int> GlassBookDamagedCount;  // hits taken per room, for GlassBook
    int checkPointGlassBookPlusAttack = 0;
    std::unordered_map<Ref<Map>, int> checkPointGlassBookDamagedCount;
    int checkPointDevilPledgePlusAttack = 0;
    std::vector<int> checkPointAppliedMaxHpAlterDeltas;
    std::vector<int> HolySeedNode;  // cells (node index) holding a HolySeed seed
    std::vector<int> StardustCloakNode;  // cells (node index) holding stardust of StardustCloak
    std::vector<Ref<Object>> StardustCloakParticle;  // the effect objects of that stardust
    std::vector<Ref<Map>> AngelicDevotionMap;  // rooms where AngelicDevotion already rolled
    std::vector<Ref<Enemy>> StaticEnemy;  // enemies chained by Static
    Ref<Boss_Ghost_Core> StaticCore;  // the ghost core chained by Static
    std::vector<Ref<Map>> InclinedScaleMap;  // rooms where InclinedScale already fired
    std::vector<Ref<Map>> PoisonBeadMap;  // rooms where PoisonBead already fired
    std::vector<Ref<Enemy>> PoisonBeadEnemy;  // enemies hit by PoisonBead in the current room
    Ref<::SecondShadow> SecondShadow;  // the shadow clone now standing
    Ref<Object> ValhallaFlagPos;  // the planted ValhallaFlag
    std::vector<Ref<Enemy>> RefluxEnemyList;  // enemies under Reflux
    Ref<Object> BindingHeartTransform;  // the bound-heart object
    std::vector<SynergyType> WhiteCardSynergyList;  // synergies kept alive by WhiteCard
};
