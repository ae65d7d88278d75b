#include "enemies/Enemy_Mimic.h"

#include "characters/Player.h"
#include "data/MonsterTypes.h"
#include "data/PetTypes.h"
#include "engine/Layers.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "world/SoundManager.h"

COMPONENT(Enemy_Mimic);

constexpr float shakeTime = 0.3f;  // s, that the box shakes before its teeth are seen

bool Enemy_Mimic::SparesHero() const { return services.Game->selectedPetType == PetType::Mimic; }

void Enemy_Mimic::OnEnabled() {
    isOpen = isOpen && IsResumingFromMapSuspension();
    Enemy_Melee::OnEnabled();
    Become(isOpen);
    ShowTeeth(isOpen);
    if (!isOpen) ReleaseNode(ThisNode);
}

void Enemy_Mimic::Become(bool monster) {
    Object& object = ThisObject();
    object.tag = monster ? "Enemy" : "Box";
    object.layer = Layers::Number(monster ? "Enemy" : "Default");
    SetColliderEnabled(monster);
    if (monster) EnemyHPSetting();
    else hpBarObject->SetActive(false);
    thisAnimator->SetBool("Open", monster);
}

void Enemy_Mimic::ShowTeeth(bool shown) {
    const int kind = static_cast<int>(enemyType) - static_cast<int>(MonsterType::WoodMimic);  // boxes and mimics stand in one order
    thisRenderer->sprite = shown ? "Monster_" + std::string(Name(enemyType)) : std::string(Name(BoxType{kind}));
}

void Enemy_Mimic::WakeUp() {
    if (isOpen || !ExistHP()) return;
    isOpen = true;
    Become(true);
    JoinRoom();
    UseSkill(OpenAttack());
}

Routine Enemy_Mimic::OpenAttack() {
    using enum ::Direction;
    for (::Direction way : {Up, Down, Left, Right})
        if (ThisNode->GetNode(way) == services.Game->CurPlayer()->ThisNode) Direction(way);
    thisAnimator->SetBool("OpenAttack", true);
    co_await Seconds(shakeTime);
    ShowTeeth(true);
    services.Sound->PlayOneShotSFX(services.Sound->openBoxSFX);
    co_await Yielders::WaitForAnimation(thisAnimator, "OpenAttack");
}
