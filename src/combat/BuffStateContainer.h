#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "data/AlterTypes.h"
#include "data/BuffTypes.h"
#include "data/SynergyTypes.h"
#include "engine/Object.h"

class Enemy;
class Map;
class SecondShadow;

// All that blessings, synergies and spirit gifts leave behind during a run. It has no rules: who gains or loses one
// changes it, and the hero, the monsters and the display read it through BuffDebuffManager.
struct BuffStateContainer {
    void Reset();              // the run is over
    void ResetSynergyFlags();

    // What the hero's statistics read.
    float Shoes = 0;  // move-speed bonus from picked-up shoes items (each adds its item value / 100)
    float LightningTime = 0;  // interval between the strikes of the running Lightning routine; 0 when it is not running
    float IceTime = 0;  // freeze time dealt by the running Ice routine (times SnowFlowerRate); 0 when it is not running
    float FireTime = 0;
    float TimeAttackSpeedRate = 1;  // attack-speed factor of Time for the current room
    float TimeMoveSpeedRate = 0;  // move-speed term of Time for the current room
    int FireTickCount = 0;
    float AttackIceRate = 0;
    float DefenseIceRate = 0;
    int EnemyPlusAttackDamage = 0;
    int EnemyPlusTargettingDistance = 0;  // added to every enemy's targeting distance; stays 0 likewise

    // Blessings: which are held, and what they have gathered.
    int DicePlusAttack = 0;  // attack of the current Dice roll
    float HeartDiceHP = 0;  // enemy HP modifier of the current HeartDice roll (read when an enemy is set up)
    int RegeneratorShieldRate = 0;
    bool LastLeafOn = false;  // LastLeaf's one-time rescue is still armed
    bool ThreeLeafCloverBuff = false;  // ThreeLeafClover's timed buff is running
    int ThreeLeafCloverPlusAttack = 0;  // attack granted by that running buff
    bool FourLeafCloverBuff = false;  // FourLeafClover's timed buff is running
    int FourLeafCloverPlusAttack = 0;  // attack granted by that running buff
    float BarrierShieldRate = 0;
    float GhostSwordRate = 0;  // percent chance of GhostSword's dark slash, worked out again on every hit
    int MaidasGoldCount = 0;  // gold dropped through MaidasHand in the current room
    bool IsCloudHit = false;
    int RainbowIndexCount = 0;  // lowered by 1 when a RainbowQuestionmark is removed; nothing else uses it
    int CreditCardDamage = 0;
    bool ContractOn = false;  // Contract's effect is in force
    int BrokenHourglassDamage = 0;  // BrokenHourglass's attack bonus
    float ValhallaTime = 0;  // timer of the planted ValhallaFlag
    int ValhallaDamage = 0;  // ValhallaFlag's attack bonus
    float RefluxTime = 0;  // timer of Reflux
    bool IsOrbFrenzyFirstAttack = false;  // FrenzyOrb's first attack in the room is still to come
    bool OrbFrenzyDamageText = false;  // an attack asked for FrenzyOrb's damage text
    int OrbFrenzyDamage = 0;  // FrenzyOrb's extra damage
    float BindingHeartDamage = 0;  // BoundHeart's bonus
    int SisyphusStoneDamage = 0;  // SisyphusStone's attack bonus

    // Synergies.
    bool UnequalTreatyOn = false;  // UnequalTreaty's effect is in force
    int ShashlikCount = 0;  // Shashlik gauge count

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
    AlterType LastAcquireBuff = AlterType::Move;
    std::unordered_map<Ref<Map>, int> GoldenBootsGoldCount;  // gold counted per room for GoldenBoots

    // More synergies.
    float LuckyPelagoAttackRate = 0;  // attack rate of the current LuckyPelago roll
    bool IsFireSwordOn = false;  // FireSword's flame is lit
    int BuffetCount = 0;  // food blessings counted towards Buffet

    // Of single rooms and living objects.
    std::vector<Ref<Map>> RainbowQuestionmarkMap;  // rooms where the RainbowQuestionmark reroll already ran
    Ref<Enemy> ObsessionTarget;  // the enemy Obsession marked
    std::vector<Ref<Map>> ObsessionMap;  // rooms where Obsession (or Revenge) already marked a target
    std::vector<int> HolySeedNode;  // cells (node index) holding a HolySeed seed
    std::vector<int> StardustCloakNode;  // cells (node index) holding stardust of StardustCloak
    std::vector<Ref<Object>> StardustCloakParticle;  // the effect objects of that stardust
    std::vector<Ref<Map>> AngelicDevotionMap;  // rooms where AngelicDevotion already rolled
    std::vector<Ref<Enemy>> StaticEnemy;  // enemies chained by Static
    std::vector<Ref<Map>> InclinedScaleMap;  // rooms where InclinedScale already fired
    std::vector<Ref<Map>> PoisonBeadMap;  // rooms where PoisonBead already fired
    std::vector<Ref<Enemy>> PoisonBeadEnemy;  // enemies hit by PoisonBead in the current room
    Ref<::SecondShadow> SecondShadow;  // the shadow clone now standing
    Ref<Object> ValhallaFlagPos;  // the planted ValhallaFlag
    std::vector<Ref<Enemy>> RefluxEnemyList;  // enemies under Reflux
    Ref<Object> BindingHeartTransform;  // the bound-heart object
    std::vector<SynergyType> WhiteCardSynergyList;  // synergies kept alive by WhiteCard
};
