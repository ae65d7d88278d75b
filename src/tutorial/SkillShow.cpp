#include "tutorial/SkillShow.h"

#include "data/MapTypes.h"
#include "world/VisualBehaviours.h"

COMPONENT(SkillShow);

constexpr float restTime = 0.7f, chargeTime = 0.55f, fallenTime = 1.1f;  // s

Routine SkillShow::Play() {
    hero->SetInteger("Direction", Int(Direction::Right));
    for (;;) {
        blow->SetActive(false);
        for (Object* foe : foes->Children()) foe->SetActive(true);
        co_await Seconds(restTime);
        hero->SetBool("Charge", true);
        co_await Seconds(chargeTime);
        hero->SetBool("Charge", false);
        hero->SetBool("Skill", true);
        hasStruck = false;
        co_await Until([this] { return hasStruck; });
        if (shot) {
            shot->SetActive(true);
            co_await Seconds(shot->Find<Drift>()->seconds);
            shot->SetActive(false);
        }
        blow->SetActive(true);
        for (Object* foe : foes->Children()) foe->FindBelow<Animator>()->SetBool("Die", true);
        co_await Seconds(fallenTime);
        for (Object* foe : foes->Children()) foe->SetActive(false);  // to stand up again in the same picture
    }
}
