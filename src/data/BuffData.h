#pragma once

#include "engine/Records.h"

// How strong each blessing and each synergy is, in their order; content/records/BuffData.xml holds the numbers.
//
// A DamageRate is a share of the hero's damage; any other Rate that a rule rolls for is a chance in percent. Times are
// in seconds. Attack speeds and the light are factors: 1.1 is a tenth more. Move speed is added: 0.1 is a tenth more.
struct BuffData {
    FIELD(float, moveSpeedRate);
    FIELD(int, attackBuff);
    // Lightning and ice. A second one only waits for the loss of the first: lightningReduceTime and icePlusTime change nothing
    FIELD(float, lightningDamageRate);
    FIELD(float, lightningLoopTime);
    FIELD(float, lightningReduceTime);
    FIELD(float, iceTime);
    FIELD(float, icePlusTime);
    FIELD(float, iceLoopTime);
    // Fire: each tick, on whatever burns
    FIELD(float, fireRate);
    FIELD(float, fireTickDamageRate);
    FIELD(int, fireTickCount);
    FIELD(float, fireLoopTime);
    // Vampire: chance to steal 1 HP
    FIELD(float, vampireRate);
    FIELD(float, vampireRatePlus);
    FIELD(float, goldRate);
    FIELD(float, goldRatePlus);
    FIELD(int, heartPlus);
    FIELD(int, coldHeartPlus);
    FIELD(float, reverseDamageRate);
    FIELD(int, glassAttackPlus);
    FIELD(int, glassReduceMaxHp);
    FIELD(int, poisonAttackPlus);
    FIELD(int, poisonHP);
    FIELD(float, poisonTime);
    // Time: chance in each room
    FIELD(float, timeRate);
    FIELD(float, timeAttackSpeedRate);
    FIELD(float, timeMoveSpeedRate);
    // Charm: chance to survive a deadly hit
    FIELD(float, charmRate);
    // Pocket: for clearing a room
    FIELD(int, minAcquireGold);
    FIELD(int, maxAcquireGold);
    FIELD(int, reviveHP);
    FIELD(int, diceAttackBuff);
    FIELD(int, diceAttackDebuff);
    // Thorn: times the damage taken
    FIELD(int, thornReflectRate);
    FIELD(float, highGradeRate);
    // Bead: times the growing chance of a special room
    FIELD(float, lightBeadRateValue);
    FIELD(float, beeAttackRate);
    FIELD(float, beeAttackDamageRate);
    FIELD(float, rockRate);
    FIELD(float, cloudRate);
    FIELD(int, cloudShield);
    // Decimal: attack for each `decimalStepCount` steps in a room
    FIELD(int, decimalStepCount);
    FIELD(int, decimalMaxStep);
    FIELD(int, decimalAttackBuff);
    FIELD(int, decimalAttackDebuff);
    FIELD(float, perfumeRate);
    FIELD(int, perfumeShieldBuff);
    FIELD(float, torchScale);
    FIELD(float, preciseAimTime);
    FIELD(float, preciseAimAlertTime);
    FIELD(float, preciseAimDamageRate);
    FIELD(float, rearAimRate);
    FIELD(float, rearAimDamageRate);
    FIELD(float, novaRate);
    FIELD(float, novaDamageRate);
    FIELD(float, iceNovaRate);
    FIELD(float, clawAttackDelayRate);
    FIELD(int, clawDamageReduce);
    // Anvil: for each hit taken in a room
    FIELD(int, anvilPlusAttackBuff);
    // Sponge: for each swamp left or cleaned
    FIELD(float, spongeHpRate);
    FIELD(int, spongeHp);
    FIELD(float, brokenKeyRate);
    FIELD(int, jellyAttackDamage);
    FIELD(int, jellyRate);
    FIELD(int, whipMaxHp);
    FIELD(int, whipAttackDamage);
    FIELD(float, whipAttackSpeedRate);
    // Heater: footprints until the hero glows as red as can be
    FIELD(float, heaterFootprintCount);
    FIELD(int, heaterAttackDamage);
    // VendingMachine: chance
    FIELD(float, vendingMachine);
    FIELD(float, slugDamageRate);
    FIELD(int, sunflowerDamage);
    // FriedChicken: HP, as with all food
    FIELD(int, friedChickenDamage);
    FIELD(float, boomerangDamageRate);
    FIELD(int, cudgelDamage);
    FIELD(int, cudgelReduceHp);
    FIELD(int, crossDamage);
    FIELD(float, crossShieldRate);
    // BloodstainedDagger: times the damage taken
    FIELD(float, bloodstainedDaggerAttackRate);
    FIELD(int, bloodstainedDaggerReceivedDamage);
    FIELD(int, peanutMaxHp);
    // CondensedBead: chance to turn the floor into swamp
    FIELD(int, condensedBeadAttackPlus);
    FIELD(float, condensedBeadRate);
    FIELD(int, bucketAttackPlus);
    // Icicle: times the damage to frozen monsters
    FIELD(int, icicleDamage);
    FIELD(float, reverseIcicleRate);
    // HeartDice: percent of a monster's HP for each pip
    FIELD(float, heartDiceEnemyHpRate);
    FIELD(float, mushroomRate);
    FIELD(float, mushroomTime);
    FIELD(float, mushroomDamageRate);
    FIELD(float, slugXDamageRate);
    FIELD(int, spearDamage);
    FIELD(float, spearMoveSpeedRate);
    FIELD(float, shieldRate);
    // HolyShield: of the damage taken
    FIELD(float, holyShieldfixedDamageRate);
    // ThornShield: times the damage that was blocked
    FIELD(float, thornShieldRate);
    FIELD(int, thornShieldReflectDamage);
    FIELD(int, milkMaxHp);
    FIELD(int, brokenHeartMaxHp);
    FIELD(int, brokenHeartReduceDamage);
    // SnowFlower: times as long; 2 marks it as held
    FIELD(float, snowFlowerDurationValue);
    // FruitBasket: hundredths of a percent more for health, less for all else
    FIELD(int, hpItemDropRate);
    FIELD(int, thickMeatMaxHp);
    FIELD(float, dynamiteDamage);
    // Candle: at each camp fire
    FIELD(int, candleHP);
    FIELD(int, candleShield);
    // BlackLightSword: HP left, below which a monster falls
    FIELD(float, blackLightSwordHPRate);
    FIELD(float, blackLightSwordBossHPRate);
    // Regenerator: for each hit taken in a room
    FIELD(int, regeneratorShieldRate);
    FIELD(int, regeneratorShieldRateLimit);
    // HolyWater: attack for each shield
    FIELD(int, holyWaterShieldRate);
    FIELD(int, eyepatchHp);
    FIELD(float, eyepatchLightScaleReduce);
    FIELD(int, friedEggMaxHp);
    FIELD(int, forkDamage);
    FIELD(float, forkAttackDelay);
    FIELD(int, breathOfTheSpiritMaxHp);
    FIELD(float, breathOfTheSpiritMoveSpeed);
    // LastLeaf: times the damage, at this HP or less and without a shield
    FIELD(int, lastLeafHp);
    FIELD(float, lastLeafDamageRate);
    FIELD(int, brokenMirrorPlusShield);
    FIELD(int, brokenMirrorReduceMaxHp);
    FIELD(float, catClawsAttackDelayRate);
    FIELD(float, cheetahClawsAttackDelayRate);
    // ThreeLeafClover: chance in each step, and added to the chances of other blessings; the attack serves both clovers
    FIELD(float, threeLeafCloverRate);
    FIELD(float, threeLeafCloverTime);
    FIELD(int, threeLeafCloverAttack);
    FIELD(float, fourLeafCloverRate);
    FIELD(float, fourLeafCloverTIme);
    // Binary: as the decimal
    FIELD(int, binaryStepCount);
    FIELD(int, binaryMaxStep);
    FIELD(int, binaryAttackBuff);
    FIELD(int, binaryAttackDebuff);
    FIELD(float, ancientShieldRate);
    FIELD(int, ancientShieldMaxHP);
    FIELD(int, ancientShieldPlusShield);
    // Barrier: at this HP or less
    FIELD(int, barrierEventHP);
    FIELD(float, barrierShieldRate);
    FIELD(int, barrierMaxHP);
    FIELD(float, ghostSwordAttackRate);
    FIELD(float, ghostSwordDamageRate);
    FIELD(int, ghostSwordSpeed);
    FIELD(int, handAxeAttackBuff);
    FIELD(int, handAxeReduceMaxHP);
    FIELD(float, handAxeAttackDamageRate);
    FIELD(int, handAxeSpeed);
    // CrossBomb: of both kinds
    FIELD(float, crossBombDamageRate);
    FIELD(float, crossBombAttackBuffRate);
    FIELD(float, crossBombXAttackBuffRate);
    FIELD(int, soulPiecePlusShield);
    FIELD(int, soulPieceSpeed);
    FIELD(int, soulCageCount);
    FIELD(float, soulCageDamageRate);
    FIELD(int, burningHeartMaxHP);
    FIELD(float, burningHeartFireRate);
    FIELD(int, burningHeartTickCount);
    // BurningIce: `burningIceFireRate` is also added to the chance of all fire
    FIELD(float, burningIceFreezingRate);
    FIELD(float, burningIceFireRate);
    FIELD(int, burningIceFireTickCount);
    FIELD(float, supersaturationFireRate);
    FIELD(int, supersaturationFireTickCount);
    FIELD(float, gorgonToothStonedRate);
    FIELD(float, gorgonToothStonedTime);
    // Bigbang: before a monster can be struck by another explosion
    FIELD(float, bigbangBlinkTime);
    // GoblinClub: of the damage, through a shield
    FIELD(float, goblinClubDamageRate);
    FIELD(int, shacklesMaxHP);
    FIELD(int, shacklesShield);
    FIELD(int, shacklesAttack);
    FIELD(float, shacklesMoveSpeedRate);
    FIELD(float, PetAbyssPlantTime);
    FIELD(float, PetAbyssPlantAlertTime);
    FIELD(int, goldenFoxRate);
    FIELD(int, goldenBootsRate);
    FIELD(float, bloodyCoinRate);
    // Meteor: seconds between two
    FIELD(float, meteorTimeRate);
    FIELD(float, meteorDamageRate);
    FIELD(float, stardustDamageRate);
    FIELD(float, surpriseBoxDamageRate);
    FIELD(float, starPowderTime);
    FIELD(float, starPowderAlertTime);
    // NatureForce: for every second food
    FIELD(int, natureForceAttackPlus);
    // VoodooDoll: of the damage
    FIELD(float, voodooAttackRate);
    FIELD(float, obsessionTime);
    FIELD(int, obsessionPlusDamage);
    // Fortress: each second that the hero stands still
    FIELD(float, fortressPlusShieldRate);
    FIELD(float, fortressDamageRate);
    FIELD(float, fortressDamagedRate);
    FIELD(float, fortressProjectilesDamageRate);
    FIELD(int, spoonDamage);
    FIELD(int, spoonShield);
    // Greed: times the damage taken
    FIELD(float, greedGoldRate);
    FIELD(float, greedDamagedRate);
    FIELD(float, bombWickRate);
    FIELD(float, bombWickTimer);
    FIELD(float, bombWickDamageRate);
    FIELD(int, bombWickPlayerDamage);
    FIELD(float, ghostCloakMoveSpeedRate);
    FIELD(float, shurikenLoopTime);
    FIELD(float, shurikenDamageRate);
    FIELD(float, holySeedTimer);
    FIELD(float, holySeedLoopTime);
    FIELD(float, holySeedDamageRate);
    // PalmLeafFan: tiles per second
    FIELD(float, palmLeafFanMoveSpeed);
    FIELD(float, stardustCloakTimer);
    FIELD(float, stardustCloakLoopTime);
    FIELD(float, stardustCloakDamageRate);
    // AngelicDevotion: share of the rooms, not percent
    FIELD(float, angelicDevotionRate);
    FIELD(float, toyHammerAttackBuffRate);
    FIELD(float, toyHammerRate);
    FIELD(float, toyHammerStunTime);
    FIELD(float, smallSawRate);
    // AbyssMushroom: chance to hurt instead of healing
    FIELD(float, abyssMushroomRate);
    FIELD(float, abyssMushroomTime);
    FIELD(float, abyssMushroomAttackRate);
    FIELD(float, abyssMushroomDamageRate);
    FIELD(float, abyssMushroomBossHealingRate);
    // CreditCard: damage that can be owed
    FIELD(int, creditCardMax);
    FIELD(float, contractTime);
    FIELD(float, contractRate);
    FIELD(float, contractDurationTime);
    FIELD(float, satelliteAttackDelay);
    FIELD(float, satelliteAttackDamageRate);
    FIELD(float, staticTime);
    FIELD(float, staticAttackDamageRate);
    // NatureLove: HP of a life leaf
    FIELD(int, natureLoveHPPlus);
    FIELD(int, lifeLeavesHP);
    // PunchingBag: seconds longer without another hit
    FIELD(float, punchingBagShieldRate);
    FIELD(float, punchingBagBlinkTimePlus);
    FIELD(int, brokenHourglassAttackPlus);
    FIELD(int, brokenHourglassAttackMinus);
    FIELD(float, brokenHourglassAttackMinusTime);
    FIELD(int, deliveryServicesItemCount);
    // JavelinSpear: for the first, second and third monster in its way
    FIELD(float, javelinSpearRate);
    FIELD(std::vector<float>, javelinSpearDamageRate);
    FIELD(float, laserDamageRate);
    // InclinedScale: times the HP of the strong monster and of the weak ones
    FIELD(float, inclinedScaleHPBuffRate);
    FIELD(float, inclinedScaleHPDebuffRate);
    FIELD(int, inclinedScaleDamagePlus);
    FIELD(float, poisonBeadDamageRate);
    FIELD(float, spiritTorchTime);
    FIELD(float, abyssTorchTime);
    FIELD(float, secondShadowTime);
    FIELD(float, valhallaFlagTime);
    FIELD(float, valhallaFlagLoopTime);
    FIELD(float, valhallaFlagPlusAttack);
    // Reflux: times the attack of the monster
    FIELD(float, refluxTime);
    FIELD(int, refluxPlusAttack);
    // FrenzyOrb: times the hero's damage
    FIELD(int, orbFrenzyPlusAttack);
    FIELD(int, orbFrenzyPlusAttackSoft);
    // RechargeableBattery: hits to fill it
    FIELD(int, energyCellCount);
    FIELD(int, energyCellDamageRate);
    // BoundHeart: distance at which it counts as near
    FIELD(float, bindingHeartPlusDamage);
    FIELD(float, bindingHeartTolerance);
    // SisyphusStone: chance that a hit heals
    FIELD(float, sisyphusPlusDamage);
    FIELD(float, sisyphusPlusEnemyHPRate);
    FIELD(float, sisyphusPlusEnemyHP);

    // Synergies
    FIELD(float, iceSynergyDamageTime);
    FIELD(float, iceSynergyDamageRate);
    FIELD(float, sewerDemonKingDamageRate);
    FIELD(float, superPlusDamageRate);
    FIELD(float, superXDamageRate);
    FIELD(float, purpleNovaRate);
    FIELD(float, purpleNovaDamageRate);
    FIELD(float, purpleNovaFireRate);
    FIELD(float, purpleNovaIceRate);
    FIELD(float, squanderingDamageRate);
    FIELD(float, executionRate);
    // LuckyPelago: for each pip
    FIELD(float, luckyPelagoDamageRate);
    FIELD(float, fireSwordRate);
    FIELD(float, fireSwordDamageRate);
    FIELD(float, iceSwordDamageRate);
    FIELD(float, staticSwordStaticAttackDamageRate);
    FIELD(float, silverWareDamageRate);
    FIELD(float, silverWareAttackDelay);
    FIELD(float, silverWareMoveSpeed);
    FIELD(int, phoenixFeatherReviveMaxCount);
    FIELD(int, phoenixFeatherReviveHP);
    FIELD(float, phoenixFeatherDamageRate);
    FIELD(float, phoenixFeatherShieldRate);
    FIELD(int, insurancePolicyCount);
    FIELD(float, medusaFaceTime);
    FIELD(float, medusaStonedTime);
    FIELD(float, athenaShieldStonedTime);
    // Buffet: kinds of food, and the chance of 1 more HP
    FIELD(int, buffetCount);
    FIELD(float, buffetRate);
    FIELD(float, revengeAttackDelay);
    FIELD(float, revengeMoveSpeedRate);
    FIELD(float, revengeAttackRate);
    FIELD(float, revengeShieldRate);
    FIELD(float, revengeVampireRate);
    FIELD(float, divineSmiteStunTime);
    FIELD(float, javelinBombSpearRate);
    FIELD(std::vector<float>, javelinBombSpearDamageRate);
    FIELD(float, eternalTorchTime);
    FIELD(float, eternalTorchDamageRate);
    FIELD(float, unequalTreatyTime);
    FIELD(float, unequalTreatyRate);
    FIELD(float, unequalTreatyDurationTime);
    FIELD(float, shadowNinjaProjectilesDamageRate);
    FIELD(float, plagueBeadPosionRate);
    // SupportRequest: seconds between two
    FIELD(float, supportRequestTimeRate);
    FIELD(float, SupportRequestDamageRate);
    FIELD(float, peculiarTasteHPRecoveryRate);
    FIELD(int, peculiarTasteHPRecovery);
    FIELD(float, carpetBombingDamageRate);
    FIELD(float, grandCrossDamageRate);
};
