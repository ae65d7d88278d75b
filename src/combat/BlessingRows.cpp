#include "combat/BlessingRows.h"

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/PlayerTypes.h"

#define ADDS(...) .adds = [](Totals& sum, const BuffData& data) { (void)data; __VA_ARGS__; }
using D = BuffData;
using P = Particles;
using S = SynergyType;
using enum AlterType;
using enum Recipe::Terms;

static bool HasHealth(Player& hero) { return !hero.FightsOnShield(); }
static bool HasShield(Player& hero) { return hero.CarriesShield(); }
static bool HasBoth(Player& hero) { return HasHealth(hero) && HasShield(hero); }
static bool CanStealMore(Player& hero) { return HasHealth(hero) && hero.GetVampireRate() < Player::mostLifeSteal; }
static bool GetsQuicker(Player& hero) { return hero.GainsAttackSpeed(); }
static bool FillsGauge(Player& hero) {               // the others shoot, or have no skill
    constexpr PlayerType others[] = {PlayerType::Archer, PlayerType::Gunner, PlayerType::DarkStalker, PlayerType::Poor};
    return std::ranges::find(others, hero.playerType) == std::end(others);
}
static bool Pushes(Player& hero) { return hero.playerType != PlayerType::VisionMage; }  // her blows only leave visions
static bool IsNoGhoul(Player& hero) { return hero.playerType != PlayerType::Ghoul; }  // they know their own without a mask
static bool HoldsAny(Player&) { return !services.Buffs->run.slots.empty(); }

// Who isn't here adds nothing and is for everybody: others ask for it, or it lives in a file of its own, or both.
static constexpr Row rows[] = {
    {Move, {ADDS(sum.PlusMoveSpeedRate += data.moveSpeedRate), .stacks = true}},
    {Attack, {ADDS(sum.PlusAttackDamage += data.attackBuff), .stacks = true, .shown = P::AttackUp}},
    {Fire, {ADDS(sum.AttackFireRate += data.fireRate)}},
    {Vampire, {ADDS(sum.VampireRate += sum.VampireRate > 0 ? data.vampireRatePlus : data.vampireRate), .stacks = true, .suits = &CanStealMore}},
    {Gold, {ADDS(sum.GoldPlusRate += sum.GoldPlusRate > 0 ? data.goldRatePlus : data.goldRate), .stacks = true}},
    {Heart, {.health = &D::heartPlus}},
    {ColdHeart, {.shield = &D::coldHeartPlus}},
    {Reverse, {ADDS(sum.AttackDamageRate += data.reverseDamageRate), .shown = P::AttackUp}},
    {Glass, {ADDS(sum.PlusAttackDamage += data.glassAttackPlus), .costs = &D::glassReduceMaxHp, .shown = P::AttackUp}},
    {Poison, {ADDS(sum.PlusAttackDamage += data.poisonAttackPlus), .shown = P::AttackUp}},
    {Boots, {.unless = S::SewerDemonKing}},
    {StoneBoots, {.unless = S::Tom}},
    {BrokenArrow, {.unless = S::Tom}},
    {Shuffle, {.stacks = true, .suits = &HoldsAny}},
    {Box, {ADDS(sum.BoxRate += data.highGradeRate), .stacks = true}},
    {BronzeKeyRing, {.unless = S::MasterKey}},
    {Rock, {ADDS(sum.ShieldRate += data.rockRate), .stacks = true, .shown = P::DefenceUp}},
    {Decimal, {ADDS(sum.PlusAttackDamage += data.decimalAttackDebuff)}},
    {RedEye, {.unless = S::PurpleEye}},
    {BlueEye, {.unless = S::PurpleEye}},
    {Torch, {ADDS(sum.LightScale *= data.torchScale), .unless = S::PurpleEye}},
    {Nova, {.unless = S::PurpleNova}},
    {IceNova, {.unless = S::PurpleNova}},
    {Claw, {ADDS(sum.PlusAttackDamage -= data.clawDamageReduce, sum.PlusAttackDelayRate += data.clawAttackDelayRate - 1), .suits = &GetsQuicker}},
    {ThumbsUp, {.stacks = true}},
    {BrokenKey, {.unless = S::MasterKey}},
    {Jelly, {ADDS(sum.PlusAttackDamage += data.jellyAttackDamage), .shown = P::AttackUp}},
    {Whip, {ADDS(sum.PlusAttackDamage += data.whipAttackDamage,
                 sum.PlusAttackDelayRate += data.whipAttackSpeedRate - 1), .health = &D::whipMaxHp, .stacks = true, .shown = P::AttackUp}},
    {Slugs, {.unless = S::SuperPlus}},
    {FriedChicken, {.health = &D::friedChickenDamage, .stacks = true, .isFood = true}},
    {Cudgel, {ADDS(sum.PlusAttackDamage += data.cudgelDamage), .stacks = true, .shown = P::AttackUp}},
    {Cross, {ADDS(sum.ShieldRate += data.crossShieldRate, sum.PlusAttackDamage += data.crossDamage), .shown = P::AttackDefenceUp}},
    {BloodstainedDagger, {ADDS(sum.AttackDamageRate += data.bloodstainedDaggerAttackRate), .shown = P::AttackUp}},
    {Peanut, {.health = &D::peanutMaxHp, .stacks = true, .isFood = true}},
    {CondensedBead, {ADDS(sum.PlusAttackDamage += data.condensedBeadAttackPlus)}},
    {Bucket, {ADDS(sum.PlusAttackDamage += data.bucketAttackPlus)}},
    {SlugsX, {.unless = S::SuperX}},
    {Spear, {ADDS(sum.PlusAttackDamage += data.spearDamage, sum.PlusMoveSpeedRate += data.spearMoveSpeedRate), .stacks = true, .shown = P::AttackUp}},
    {Shield, {ADDS(sum.ShieldRate += data.shieldRate), .stacks = true, .shown = P::DefenceUp}},
    {ThornShield, {ADDS(sum.ThornShieldRate += data.thornShieldRate), .stacks = true, .shown = P::DefenceUp}},
    {Milk, {.health = &D::milkMaxHp, .stacks = true, .isFood = true}},
    {BrokenHeart, {ADDS(sum.PlusAttackDamage -= data.brokenHeartReduceDamage), .health = &D::brokenHeartMaxHp}},
    {SnowFlower, {ADDS(sum.SnowFlowerRate = data.snowFlowerDurationValue)}},
    {ThickMeat, {.health = &D::thickMeatMaxHp, .stacks = true, .isFood = true}},
    {HolyWater, {.suits = &HasShield}},
    {EyePatch, {ADDS(sum.LightScale *= 1 - data.eyepatchLightScaleReduce), .health = &D::eyepatchHp}},
    {FriedEgg, {.health = &D::friedEggMaxHp, .stacks = true, .isFood = true}},
    {Fork, {ADDS(sum.PlusAttackDamage += data.forkDamage, sum.PlusAttackDelayRate += data.forkAttackDelay - 1), .shown = P::AttackUp}},
    {BreathOfTheSpirit, {ADDS(sum.PlusMoveSpeedRate += data.breathOfTheSpiritMoveSpeed), .health = &D::breathOfTheSpiritMaxHp}},
    {GoldenKey, {.unless = S::MasterKey}},
    {LastLeaf, {.suits = &HasHealth}},
    {BrokenMirror, {.shield = &D::brokenMirrorPlusShield, .costs = &D::brokenMirrorReduceMaxHp}},
    {CatClaws, {ADDS(sum.PlusAttackDelayRate += data.catClawsAttackDelayRate - 1), .suits = &GetsQuicker}},
    {CheetahClaws, {ADDS(sum.PlusAttackDelayRate += data.cheetahClawsAttackDelayRate - 1), .suits = &GetsQuicker}},
    {Binary, {ADDS(sum.PlusAttackDamage += data.binaryAttackDebuff)}},
    {AncientShield, {ADDS(sum.ShieldRate += data.ancientShieldRate), .health = &D::ancientShieldMaxHP, .shield = &D::ancientShieldPlusShield, .shown = P::DefenceUp}},
    {Barrier, {.health = &D::barrierMaxHP}},
    {BloodPack, {.suits = &HasBoth}},
    {GhoulMask, {.suits = &IsNoGhoul}},
    {HandAxe, {ADDS(sum.PlusAttackDamage += data.handAxeAttackBuff), .costs = &D::handAxeReduceMaxHP}},
    {CrossBomb, {ADDS(sum.AttackDamageRate += data.crossBombAttackBuffRate)}},
    {CrossBombX, {ADDS(sum.AttackDamageRate += data.crossBombXAttackBuffRate)}},
    {SoulPiece, {.shield = &D::soulPiecePlusShield}},
    {BurningHeart, {ADDS(sum.DefenseFireRate += data.burningHeartFireRate), .health = &D::burningHeartMaxHP}},
    {BurningIce, {ADDS(sum.AttackFireRate += data.burningIceFireRate)}},
    {Supersaturation, {ADDS(sum.AttackFireRate += data.supersaturationFireRate)}},
    {Shackles, {ADDS(sum.PlusAttackDamage += data.shacklesAttack,
                     sum.PlusMoveSpeedRate += data.shacklesMoveSpeedRate), .health = &D::shacklesMaxHP, .shield = &D::shacklesShield}},
    {BloodyCoin, {.suits = &HasHealth}},
    {BluePotion, {ADDS(sum.SkillTimeRate -= 0.3f), .stacks = true, .suits = &FillsGauge}},
    {RainbowQuestionmark, {.stacks = true}},
    {Spoon, {ADDS(sum.PlusAttackDamage += data.spoonDamage), .shield = &D::spoonShield, .shown = P::AttackUp}},
    {Greed, {ADDS(sum.GreedGoldPlusRate = data.greedGoldRate)}},
    {PalmLeafFan, {.suits = &Pushes}},
    {GhostCloak, {ADDS(sum.PlusMoveSpeedRate += data.ghostCloakMoveSpeedRate)}},
    {ToyHammer, {ADDS(sum.AttackDamageRate += data.toyHammerAttackBuffRate)}},
    {NatureLove, {.health = &D::natureLoveHPPlus}},
    {PunchingBag, {ADDS(sum.ShieldRate += data.punchingBagShieldRate), .shown = P::DefenceUp}},
    {DeliveryServices, {.stacks = true}},

    {S::Execution, {ADDS(sum.AttackDamageRate += data.reverseDamageRate)}},
    {S::PurpleEye, {ADDS(sum.LightScale /= data.torchScale)}},
    {S::FireSword, {ADDS(sum.PlusAttackDamage += data.attackBuff)}},
    {S::IceSword, {ADDS(sum.PlusAttackDamage += data.attackBuff)}},
    {S::StaticSword, {ADDS(sum.PlusAttackDamage += data.attackBuff)}},
    {S::TrinitySword, {ADDS(sum.PlusAttackDamage += 4 * data.attackBuff)}},
    {S::SilverWare, {ADDS(sum.AttackDamageRate += data.silverWareDamageRate, sum.PlusAttackDelayRate += data.silverWareAttackDelay - 1,
                          sum.PlusMoveSpeedRate += data.silverWareMoveSpeed)}},
    {S::MedusaFace, {ADDS(sum.PlusAttackDamage += data.poisonAttackPlus)}},
    {S::AthenaShield, {ADDS(sum.PlusAttackDamage += data.poisonAttackPlus, sum.ShieldRate += data.shieldRate)}},
    {S::SoulShield, {ADDS(sum.ShieldRate += data.shieldRate)}},
    {S::Propolis, {ADDS(sum.ShieldRate += data.shieldRate)}},
    {S::MirrorShield, {ADDS(sum.PlusAttackDamage += data.glassAttackPlus,
                            sum.ShieldRate += data.shieldRate), .costs = &D::glassReduceMaxHp}},
    {S::RevengeIncarnation, {ADDS(sum.PlusAttackDelayRate += data.revengeAttackDelay - 1, sum.PlusMoveSpeedRate += data.revengeMoveSpeedRate,
                                  sum.AttackDamageRate += data.revengeAttackRate, sum.ShieldRate += data.revengeShieldRate, sum.VampireRate += data.revengeVampireRate)}},
    {S::Freedom, {ADDS(sum.PlusAttackDamage += data.shacklesAttack), .health = &D::shacklesMaxHP, .shield = &D::shacklesShield}},
    {S::PeculiarTaste, {ADDS(sum.PlusAttackDamage += data.whipAttackDamage, sum.PlusAttackDelayRate += data.whipAttackSpeedRate - 1,
                             sum.LightScale *= 1 - data.eyepatchLightScaleReduce)}},
};

const Power& PowerOf(Kind kind) {
    static const auto byKind = [] {
        std::array<Power, Kind::count + 1> powers;  // the last one: none
        for (const Row& row : rows) powers[static_cast<std::size_t>(row.kind.index)] = row.power;
        return powers;
    }();
    return byKind[static_cast<std::size_t>(kind.index)];
}

static constexpr Recipe recipes[] = {
    {S::Icelord, {Icicle, ReverseIcicle, SnowFlower}, OfferedAgain},
    {S::SewerDemonKing, {Bucket, CondensedBead}, OfferedAgain},
    {S::SuperPlus, {CrossBomb, Slugs}, OfferedAgain},
    {S::SuperX, {CrossBombX, SlugsX}, OfferedAgain},
    {S::PurpleNova, {Nova, IceNova}},
    {S::PurpleHeart, {Heart, ColdHeart, BrokenHeart}, OfferedAgain},
    {S::Squandering, {GoldBomb, Alchemy}, NoCard | OfferedAgain},
    {S::Squandering, {GoldBomb, MaidasHand}, NoCard | OfferedAgain},
    {S::Squandering, {GoldBomb, GoldenBoots}, NoCard | OfferedAgain},
    {S::Execution, {ThumbsUp, Reverse}, NoCard | OfferedAgain},
    {S::PurpleEye, {RedEye, BlueEye, Torch}},
    {S::MasterKey, {BrokenKey, GoldenKey, BronzeKeyRing}},
    {S::VeryThumbsUp, {ThumbsUp, ThumbsUp}},
    {S::LuckyPelago, {Gold, Dice}, OfferedAgain},
    {S::FireSword, {Attack, Fire}, None, S::TrinitySword},
    {S::IceSword, {Attack, Icicle}, None, S::TrinitySword},
    {S::StaticSword, {Attack, Static}, None, S::TrinitySword},
    {S::TrinitySword, {S::FireSword, S::IceSword, S::StaticSword}, NoCard},
    {S::SilverWare, {Spoon, Fork}, Fed},
    {S::AdvancedNinja, {Cloud, Shuriken}, Fed},
    {S::PhoenixFeather, {BurningHeart, Feather, BirdFeather}},
    {S::InsurancePolicy, {Charm, Contract}},
    {S::MedusaFace, {Poison, GorgonTooth}},
    {S::AthenaShield, {S::MedusaFace, Shield}, CardForLast},
    {S::SoulShield, {Shield, SoulPiece}},
    {S::MirrorShield, {Shield, Glass}},
    {S::Propolis, {Shield, BeeAttack}},
    {S::Revenge, {Charm, BloodstainedDagger, Obsession}},
    {S::DivineSmite, {ToyHammer, Cross}, None, S::GrandCross},
    {S::JavelinBombSpear, {JavelinSpear, Dynamite}},
    {S::SoulExplosion, {SoulPiece, SoulCage}},
    {S::SpiritHandAxe, {HandAxe, GhostSword}},
    {S::GrowthPromotion, {PetAbyssPlant, HolySeed}},
    {S::WhiteCard, {JokerCard, AceCard}, NoCard | OfferedAgain},  // and it becomes another one
    {S::SlimeExplosion, {Jelly, BombWick}},
    {S::EternalTorch, {SpiritTorch, AbyssTorch}},
    {S::GoldSpoon, {Spoon, MaidasHand}},
    {S::UnequalTreaty, {Contract, InclinedScale}},
    {S::Freedom, {Shackles, BronzeKeyRing}},
    {S::Doppelganger, {SecondShadow, Cloud}},
    {S::ShadowNinja, {SecondShadow, Fortress}},
    {S::PlagueBead, {VoodooDoll, PoisonBead}},
    {S::SupportRequest, {PreciseAim, Meteor}, None, S::CarpetBombing},
    {S::PeculiarTaste, {Whip, EyePatch}},
    {S::CarpetBombing, {S::SupportRequest, Laser}},
    {S::GrandCross, {S::DivineSmite, GodHand}, NoCard},
    {S::Champion, {BossDamagePlus, NormalDamagePlus}},
    {S::Shashlik, {JavelinSpear, ThickMeat}, OfferedAgain},
    {S::GuardBreaker, {GoblinClub, Hammer}, OfferedAgain},
    {S::Tom, {BrokenArrow, StoneBoots}, OfferedAgain},
};
std::span<const Recipe> Recipes() { return recipes; }
