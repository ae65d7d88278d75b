#include "ui/MovingPicture.h"

#include "characters/Player.h"
#include "engine/Asset.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"

COMPONENT(MovingPicture);
COMPONENT(Pantomime);

void MovingPicture::OnDisabled() {
    StopRoutines();
    if (stage) stage->Destroy();
}

void MovingPicture::Show(const std::string& name) {
    OnDisabled();
    play = name;
    if (!play.empty() && IsActiveAndEnabled()) Start(Perform());
}

static void Dress(Object& actor, const Player& hero) {
    const auto moves = actor.FindBelow<Animator>();
    moves->Beside<SpriteRenderer>()->sprite = hero.thisRenderer->sprite;
    moves->SetController(hero.thisAnimator->controller);
}

static void Follow(const Pantomime::Cue& cue) {
    Object& who = *cue.who;
    who.SetActive(!cue.leaves);
    for (auto& animator : who.AllBelow<Animator>()) {
        if (!cue.ends.empty()) animator->SetBool(cue.ends, false);
        if (!cue.does.empty()) animator->SetTrigger(cue.does);
    }
    if (cue.by != Vec2{}) Tween::LocalMove(who, who.LocalPosition() + cue.by, cue.seconds).SetEase(Ease::InOutSine);
}

Routine MovingPicture::Perform() {
    while (true) {
        stage = &Assets::Template("Plays/" + play).Copy(&ThisObject());
        const Pantomime& script = *stage->Find<Pantomime>();
        const Ref<Player> hero = services.Game ? services.Game->CurPlayer() : nullptr;
        if (const auto actor = stage->Child("Hero"); actor && hero) Dress(*actor, *hero);

        const double start = Clock::time;
        for (const Pantomime::Cue& cue : script.cues) {
            while (Clock::time < start + cue.at) co_await NextFrame;
            Follow(cue);
        }
        do co_await NextFrame;
        while (Clock::time < start + script.seconds);
        stage->Destroy();
    }
}
