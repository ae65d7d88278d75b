#include "heroes/Player_Ghoul.h"

#include "characters/HeroAttack.h"
#include "data/Infomation.h"
#include "meta/AchieveManager.h"
#include "services/GameplayAnalytics.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Player_Ghoul);

void Player_Ghoul::GetUp() {
    const Vec2 place = ThisObject().Position();
    services.Achievements->AchieveCountAdd(Achieve::UseSkillCount, 1);
    services.Sound->PlayOneShotSFX(services.Sound->playerSkill, playerType);
    services.Sound->PlayOneShotSFX(services.Sound->reviveSFX);
    --revivesLeft;
    if (services.Progression->SelectedUltimateSkillA(playerType)) {
        SetHP(GetMaxHP());
    } else {
        SetHP(2);
        if (services.Progression->SelectedUltimateSkillB(playerType)) {
            ultimateAttackDamageRate += 0.2f;
            services.ObjectPools->PopFromPool(Particles::AttackUp, place);
        }
    }
    BlinkAll(1);
    GameplayAnalytics::TrackPlayerRevive("GhoulSkill");
    thisAnimator->Play("Idle");
    services.ObjectPools->PopFromPool(Particles::Smoke, place);
    ThrowSpear();
}
