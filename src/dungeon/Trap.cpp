#include "dungeon/Trap.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/Infomation.h"
#include "engine/Animator.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"
#include "tutorial/Tutorial3Manager.h"
#include "tutorial/TutorialDieManager.h"

TrapRuntimeBehaviour::TrapRuntimeBehaviour() = default;
Trap::Trap() = default;
Trap_Door::Trap_Door() = default;

void Trap::OnCreated() { animator = ThisObject().FindBelow<Animator>(); }
void Trap_Door::SetBlueEye(bool isBlueEye) { if (blueEyeLight) blueEyeLight->SetActive(isBlueEye); }

// ---- What traps do ----

void TrapRuntimeBehaviour::ShowAbsorbed() {
    services.ObjectPools->PopFromPool(Particles::PerfectShield, services.Game->CurPlayer()->ThisObject().Position());
    services.Sound->PlayOneShotSFX(services.Sound->shieldSFX);
}

bool TrapRuntimeBehaviour::IsHelpedByPet() const { return services.Game->selectedPetType == PetType::PetitSpiritKing; }

void TrapRuntimeBehaviour::HurtHero(int damage, const char* cause, int guards) {
    Player& hero = *services.Game->CurPlayer();
    if (hero.IsBlinkTrap || hero.IsImmotal) return;
    const bool isAbsorbed = (guards & Barrior && hero.SpendBarrior()) || (guards & Pet && IsHelpedByPet()) || (guards & Tom && services.Buffs->Has(SynergyType::Tom));
    if (isAbsorbed) return ShowAbsorbed();
    ++services.Game->stageMistake;
    services.Progression->BeHit = cause;
    hero.attackedEnemy = nullptr;
    ::Hurt(hero, damage);
    if (services.Game->selectedPlayerType == PlayerType::BloodMage && hero.HP() >= 1) {
        hero.HP(hero.HP() - MyMath::RoundToInt(static_cast<float>(damage) * 0.5f));
        if (hero.HP() < 0) hero.SetHP(0);
    }
    if (hero.ExistHP()) hero.BlinkTrap(0);
}

void TrapRuntimeBehaviour::HurtMonster(Character& monster, int damage) {
    if (monster.IsBlinkTrap || monster.IsImmotal) return;
    ::Hurt(monster, 10 * damage);
    if (monster.ExistHP()) monster.BlinkTrap(0);
}

bool Trap_Door::IsHeldByGuide() const {
    return (services.Tutorial3 && services.Tutorial3->tutorialTextIndex < 4) ||
           (services.TutorialDie && services.Progression->tutorialDie == 1);
}
