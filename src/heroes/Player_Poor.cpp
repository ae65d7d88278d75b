#include "characters/HeroAttack.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Shots.h"
#include "data/BuffData.h"
#include "engine/Random.h"

namespace {

// Has little: no skill, and hardly a blessing. Who brings him to his top level gets all at once, and each of his steps
// sets something off.
class Player_Poor : public Player {
public:
    void OnInit() override { alterUseCount = 0; }
    bool TakesBlessing() const override { return false; }
    bool AcceptsBlessing() override {
        if (!HasUltimateA() || ++alterUseCount < maxAlterUseCount) return false;
        alterUseCount = 0;
        return true;
    }
    std::string Refusal() const override {
        return !HasUltimateA() ? "BeggarsBlessing" : alterUseCount + 1 < maxAlterUseCount ? "BeggarsThirdBlessing" : "";
    }
    void Stepped() override;
    std::vector<int*> Deeds() override { return {&alterUseCount}; }

    FIELD(int, maxAlterUseCount, 3);
    int alterUseCount = 0;                     // since he last got one
};

void Player_Poor::Stepped() {
    if (Level() < 5) return;
    BuffDebuffManager& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    const int nova = buffs.Share(data.novaDamageRate), cross = buffs.Share(data.crossBombDamageRate);
    switch (HasUltimateB() ? Random::Range(0, 8) : 0) {
    case 0: return buffs.Nova(ThisNode, nova);
    case 1: return buffs.IceNova(ThisNode);
    case 2: return buffs.PurpleNova(ThisNode, nova);
    case 3: return buffs.SoulCageActive(ThisNode->position);
    case 4: return Volley(Projectiles::Projectile_Slug, ThisNode, Ways::Straight, buffs.Share(data.slugDamageRate));
    case 5: return Volley(Projectiles::Projectile_Slug, ThisNode, Ways::Slanting, buffs.Share(data.slugXDamageRate));
    case 6: return buffs.CrossBomb(ThisNode, cross);
    case 7: return buffs.CrossBombX(ThisNode, cross);
    }
}

class Player_Poor_Attack : public HeroAttack {
public:
    bool MayCharge() const override { return false; }
    void Attack(Character& target, int damage) override {
        Strike(target, {.damage = damage, .icicle = false, .iceSword = false, .lifeSteal = false});
    }
};

COMPONENT(Player_Poor);
COMPONENT(Player_Poor_Attack);

}  // namespace
