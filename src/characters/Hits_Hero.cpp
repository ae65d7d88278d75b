#include "characters/Hits.h"

#include "characters/Player.h"
#include "characters/Vigour.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArtifactData.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "data/PetTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "enemies/Enemy.h"
#include "enemies/EnemyAttack.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

// ---- Gifts ----

static void Show(Particles effect, const Player& hero) { services.ObjectPools->PopFromPool(effect, hero.ThisObject().Position()); }

static bool HasPurpleHeart(const Player& hero, const Gain& gain) {
    return gain.from != Gain::Effect && services.Buffs->Has(SynergyType::PurpleHeart) && hero.CarriesShield();
}

Worth WorthOf(const Player& hero, const Gain& gain) {
    if (hero.LivesOnOnePoint()) return {.attack = services.Buffs->Has(AlterType::DevilPledge) ? gain.asStrength : 0};
    Worth worth{gain.heal, gain.maxHP, gain.shield};
    if (hero.FightsOnShield()) worth = {.shield = gain.shield + gain.asShield};
    if (!hero.CarriesShield()) (gain.raisesBerserker ? worth.maxHP : worth.heal) += gain.asHP, worth.shield = 0;
    if (worth.heal + worth.maxHP + worth.shield > 0 && HasPurpleHeart(hero, gain)) ++worth.shield;
    return worth;
}

int Give(Player& hero, const Gain& gain) {
    BuffDebuffManager& buffs = *services.Buffs;
    if (gain.isFood && buffs.RecordNatureForceFood()) Show(Particles::AttackUp, hero);
    auto [heal, maxHP, shield, attack] = WorthOf(hero, gain);
    if (attack > 0) {
        buffs.run.earned.PlusAttackDamage += attack;
        buffs.Recount();
        Show(Particles::AttackUp, hero);
    }
    if (heal + maxHP + shield < 1) return 0;

    const bool isWasted = heal > 0 && hero.HP() == hero.GetMaxHP(), isFoundFood = gain.isFood && gain.from == Gain::Heart;
    if (isWasted && buffs.Has(SynergyType::Shashlik)) buffs.ShashlikCount(std::min(buffs.ShashlikCount() + 1, buffs.shashlikGauge));
    if (isFoundFood && !hero.FightsOnShield() && buffs.Has(SynergyType::Buffet) && Chance(buffs.Data().buffetRate)) ++maxHP, buffs.ShowAtWork(SynergyType::Buffet);
    hero.MaxHP += maxHP;
    // Not SetHP and SetShield: while the floor doesn't run, nothing heals, or each reroll of a blessing would.
    if (heal + maxHP > 0) hero.HP(std::max(hero.HP(), std::min(hero.HP() + heal + maxHP, hero.GetMaxHP())));
    if (shield > 0) hero.Shield(hero.Shield() + shield);
    Show(Particles::Heal, hero);

    if (HasPurpleHeart(hero, gain)) buffs.ShowAtWork(SynergyType::PurpleHeart);
    return maxHP;
}

Vigour VigourOf(const Player& hero, int hp, int shield) {
    if (hero.FightsOnShield()) return {.shield = hp + shield};
    if (!hero.CarriesShield()) return {.hp = hp + shield};
    return {hp, shield};
}

void Strengthen(Player& hero, const Vigour& by) {
    if (by.hp > 0) hero.HP(hero.HP() + by.hp);
    if (by.shield > 0) hero.Shield(hero.Shield() + by.shield);
}

// ---- What takes a hit for him ----

void ShowGuard(const Character& guarded, Particles effect) {
    services.ObjectPools->PopFromPool(effect, guarded.ThisObject().Position());
    services.Sound->PlayOneShotSFX(services.Sound->shieldSFX);
}

bool Ward(Player& hero, int guards, int damage) {
    const bool isWarded = (guards & Guards::Barrior && hero.SpendBarrior(damage)) ||
                          (guards & Guards::Pet && services.Game->selectedPetType == PetType::PetitSpiritKing) ||
                          (guards & Guards::Tom && services.Buffs->Has(SynergyType::Tom)) ||
                          (guards & Guards::StoneBoots && services.Buffs->Has(AlterType::StoneBoots)) ||
                          (guards & Guards::BrokenArrow && services.Buffs->Has(AlterType::BrokenArrow));
    if (isWarded) ShowGuard(hero);
    return isWarded;
}

bool Block(Player& hero) {
    if (!Chance(hero.GetShieldRate())) return false;
    BuffDebuffManager& buffs = *services.Buffs;
    ShowGuard(hero, Particles::Shield);
    buffs.CheckAthenaShieldEffect();
    if (buffs.Has(SynergyType::SoulShield)) buffs.SoulPiece();
    if (buffs.Has(SynergyType::Propolis)) buffs.Propolis();
    return true;
}

// ---- Hits ----

// What blessings make of a blow before it lands.
static int Shaped(Player& hero, int damage) {
    const BuffDebuffManager& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    if (buffs.Has(AlterType::BloodstainedDagger)) damage *= data.bloodstainedDaggerReceivedDamage;
    if (!buffs.Has(AlterType::HolyShield)) return damage;
    if (auto light = services.ObjectPools->PopFromPool(Particles::Barrior, hero.ThisObject().Position())) light->SetParent(&hero.ThisObject());
    return std::max(MyMath::CeilToInt(data.holyShieldfixedDamageRate * static_cast<float>(damage)), 1);
}

static bool IsMelee(const Ref<Enemy>& foe) { return foe && foe->thisEnemyAttack && foe->thisEnemyAttack->isMelleType; }
static void Reflect(const Ref<Enemy>& foe, int damage) {
    if (IsMelee(foe) && foe->IsAttackAble() && foe->enemyType != MonsterType::Arc) services.Buffs->Reflect(*foe, damage);
}

static void Answer(const Ref<Enemy>& foe, int damage) {
    BuffDebuffManager& buffs = *services.Buffs;
    const ArtifactManager& artifacts = *services.Artifacts;
    if (IsMelee(foe)) foe->BlowLanded();
    if (buffs.Has(AlterType::Thorn)) Reflect(foe, damage * buffs.Data().thornReflectRate);
    if (artifacts.isArtifact2 && !services.Arcade->PlaysArcade() && Chance(artifacts.artifactReflectRate))
        Reflect(foe, damage * RecordOf<ArtifactData>().artifact2ReflectDamageRate);
    if (foe) buffs.EnemyAttack(*foe);
}

bool Harm(Player& hero, const Hit& hit) {
    BuffDebuffManager& buffs = *services.Buffs;
    auto helps = [&hit](int guard) { return (hit.guards & guard) == guard; };
    if (!services.Game->FloorStart()) return false;  // he has gone through a door: what still flies there finds nobody
    if (!hero.ExistHP() || hero.IsImmotal || (helps(Guards::Flash) && hero.IsBlinkTrap) || (helps(Guards::Blink) && hero.IsBlink)) return false;

    // What keeps it from him
    const bool isBlow = helps(Guards::Blessings);
    int damage = hit.damage ? *hit.damage : hit.by->GetDamage();
    if (isBlow) damage = Shaped(hero, damage);
    if (hit.by && (buffs.ContractOn || buffs.UnequalTreatyOn)) damage = 0;
    if (helps(Guards::Parry) && hero.Guards(hit.from ? *hit.from : hit.by->ThisObject().Position(), damage)) return false;
    if (isBlow && Block(hero)) {
        if (buffs.ThornShieldRate > 0) Reflect(hit.by, damage * buffs.Data().thornShieldReflectDamage);
        return false;
    }
    if (Ward(hero, hit.guards, damage)) return false;

    // It lands
    const bool isPlain = isBlow || helps(Guards::Trap);
    if (isPlain) ++services.Game->stageMistake;
    services.Progression->BeHit = hit.cause.empty() ? Name(hit.by->enemyType) : hit.cause;
    hero.attackedEnemy = hit.by;
    const int skewered = buffs.ShashlikCount();
    Hurt(hero, damage);
    // Her blood flows easily, past the shield too, but not once a charm or a piece of the skewer has saved her.
    const bool isSaved = hero.IsImmotal || buffs.ShashlikCount() < skewered;
    if (isPlain && hero.playerType == PlayerType::BloodMage && hero.HP() >= 1 && !isSaved) {
        hero.HP(hero.HP() - MyMath::RoundToInt(static_cast<float>(damage) * 0.5f));
        if (hero.HP() < 0) hero.SetHP(0);
    }
    if (!hero.ExistHP()) {
        if (isBlow) buffs.HeroFell();
        return true;
    }

    // What follows, if he lives
    if (hit.by) hero.Blink(0);
    else if (helps(Guards::Flash)) hero.BlinkTrap(0);
    if (isBlow) Answer(hit.by, damage);
    if (auto pet = services.Game->CurPet(); pet && hit.by) pet->Damaged();
    return true;
}
