#include "characters/FollowCamera.h"
#include "characters/HeroAttack.h"
#include "characters/Lease.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/ArtifactManager.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

namespace {

// Blows only mark whom they strike; the skill bursts all marks in the room at once.
class Player_VisionMage : public Player {
public:
    void OnDisabled() override;
    float PlusShieldRate() override;

    FIELD(std::vector<Particles>, SkillSkinType, {Particles::VisionExplosion});
};

class Player_VisionMage_Attack : public AttackOf<Player_VisionMage> {
public:
    void Attack(Character& target, int damage) override;
    void SkillAttack(Character& target) override;
    void SkillAcitve() override { Start(Skill()); }  // is heard when the marks burst
    bool PassesGuard() const override;

private:
    void CastSkill() override;
    bool Burst(Enemy& foe, int marks) const;
    bool isSkillAttack = false;              // the marks burst just now
};

COMPONENT(Player_VisionMage);
COMPONENT(Player_VisionMage_Attack);

constexpr int mostMarks = 3;

// While he charges, he sees blows come. Pets and what he owns don't guard him everywhere in the arcade.
float Player_VisionMage::PlusShieldRate() {
    const float charge = skillGauge->IsActive() ? 30 : 0;
    const ArcadeManager& arcade = *services.Arcade;
    if (!arcade.PlaysArcade()) return charge;
    const auto pet = services.Game->CurPet();
    const auto& artifacts = *services.Artifacts;
    const float owned = arcade.PlaysWaves() ? 0 : (artifacts.stoneDefenseRate + static_cast<float>(artifacts.artifactDefenseRate)) * arcade.ArcadeStoneArtifactStatRate;
    return charge - owned - (pet ? pet->PlusShieldRate : 0);
}

void Player_VisionMage::OnDisabled() {
    Player::OnDisabled();
    if (const auto grid = services.Grid; grid && grid->curMap)
        for (auto* list : {&grid->curMap->enemyList, &grid->curMap->ghostList})
            for (auto& foe : *list)
                if (foe && foe->visionToken > 0) foe->VisionErase();
}

// ---- Marks ----

void Player_VisionMage_Attack::Attack(Character& target, int) {
    if (const Ref<Enemy> foe = target.thisEnemy; foe && foe->ExistHP() && !foe->IsImmotal) {
        foe->VisionToken();
        if (auto pet = services.Game->CurPet()) pet->Attack(target);
        if (hero->Level() >= 5 && foe->visionToken == mostMarks) SkillAttack(*hero);
        services.Sound->PlayOneShotSFX(services.Sound->playerHit, hero->playerType);
    }
    EndBlow();
}

bool Player_VisionMage_Attack::PassesGuard() const { return !isSkillAttack && Random::Value() < hero->DefencedAttackRate; }

// ---- They burst ----

void Player_VisionMage_Attack::CastSkill() {
    services.FollowCamera->Shake(Int(ShakeType::Attack));
    Target = HeroAttack::hero;               // so that the animation's hit is told, whoever stands ahead
}

// False: nothing was left to hurt.
bool Player_VisionMage_Attack::Burst(Enemy& foe, int marks) const {
    const Pool pool(foe);
    if (pool.Points() < 1) return false;
    if (!foe.ThisNode->tile->IsAttackableTileVision(hero->ThisNode, attackCheckLayer, hero->Accuracy)) return true;
    const BuffDebuffManager& buffs = *services.Buffs;
    int damage = hero->GetDamage() * (2 * marks - 1);
    if (buffs.Has(AlterType::Icicle) && foe.Frozen) damage *= buffs.Data().icicleDamage;
    if (buffs.Has(AlterType::FrenzyOrb) && buffs.OrbFrenzyDamageText) damage *= buffs.Data().orbFrenzyPlusAttackSoft;
    if (Chance(foe.GetShieldRate())) {
        ShowGuard(foe, Particles::Shield);
        damage = MyMath::CeilToInt(hero->DefencedAttackRate * static_cast<float>(damage));
    }
    pool.Take(damage + BookBonus(foe));
    pool.Settle();
    return true;
}

// Each mark hurts its bearer and all who stand around him.
void Player_VisionMage_Attack::SkillAttack(Character&) {
    // ---- Who wears marks, and who stands beside him ----
    struct Victim {
        Lease<Enemy> foe;
        int marks;
    };
    std::vector<Victim> marked, beside;
    ForEachFoe(Around(hero->ThisNode, wholeRoom), [&](Enemy& foe, const NodeRef& place) {
        if (foe.visionToken < 1) return;
        marked.push_back({foe, foe.visionToken});
        for (const NodeRef& cell : CellsIn(Around(place, 1)))
            if (const Foe other = FoeAt(cell); other && !other.isCore && other.enemy != Ref(&foe) && other.enemy->IsAttackAbleVision())
                beside.push_back({*other.enemy, foe.visionToken});
    }, Monsters | Ghosts | AskNobody | Flashing | Immortal);

    // ---- The marks burst. All of them are the room's first blow, if it has had none. ----
    BuffDebuffManager& buffs = *services.Buffs;
    auto& pools = *services.ObjectPools;
    isSkillAttack = true;
    if (!marked.empty() && buffs.Has(AlterType::FrenzyOrb)) {
        buffs.OrbFrenzyDamageText = !buffs.IsOrbFrenzyFirstAttack;
        buffs.IsOrbFrenzyFirstAttack = true;
    }
    for (auto& [foe, marks] : marked) {
        if (!foe || !foe->ExistHP()) continue;
        const NodeRef cell = foe->ThisNode;
        const Vec2 place = foe->ThisObject().Position();
        pools.PopFromPool(Particles::Slash_04, place);
        foe->VisionExplosion(hero->OfSkin(hero->SkillSkinType));
        if (Burst(*foe, marks)) StealLife(*hero, place);
        services.Sound->PlayOneShotSFX(services.Sound->playerSkill, hero->playerType);
        if (foe->ExistHP()) foe->Blink(0);
        else KillEffects(cell, place);
        buffs.PlayerAttack(*foe, false, hero->Direction());
    }

    // ---- What flies off them. Somebody between two of them feels both. ----
    buffs.OrbFrenzyDamageText = false;
    for (auto& [foe, marks] : beside) {
        if (!foe) continue;
        const NodeRef cell = foe->ThisNode;
        const Vec2 place = foe->ThisObject().Position();
        pools.PopFromPool(Particles::Slash_04, place);
        Burst(*foe, marks);
        if (!foe->ExistHP()) KillEffects(cell, place);
        else {
            foe->Blink(0);
            if (hero->HasUltimateB()) foe->VisionToken();
        }
    }
    EndBlow();
    isSkillAttack = false;
}

}  // namespace
