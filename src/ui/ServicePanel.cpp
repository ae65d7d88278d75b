#include "ui/ServicePanel.h"

#include "engine/Animator.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(ServicePanel);

// The room behind a window darkens slowly. Where it lies in the dark already, it must not flare up in between.
static void Darken(const Object& window, const Object& before) {
    constexpr float atOnce = 1e4f;
    const bool isDark = before.IsActive() && before.Child("Veil")->Find<CanvasGroup>()->alpha == 1;
    window.Child("Veil")->Find<Animator>()->speed = isDark ? atOnce : 1;
}

void ServicePanel::OnEnabled() {
    if (busy) busy->SetActive(false);
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    Darken(ThisObject(), talk.ThisObject());
    if (IsShown(&talk.ThisObject())) {
        if (above) above->sprite = talk.above->sprite;
        if (said) said->Set(talk.Said());
        talk.ThisObject().SetActive(false);
        isOfTalk = true;
    }
    Point(false);
    Popup::OnEnabled();
}

void ServicePanel::Celebrate(const SoundClip& sound) {
    services.Sound->PlayOneShotSFX(sound);
    Start(ShowBusy());
}

Routine ServicePanel::ShowBusy() {
    busy->SetActive(true);
    co_await Seconds(0.917f);
    busy->SetActive(false);
}

void ServicePanel::Point(bool hasChosen) {
    if (!reading) return;
    for (const char* part : {"Icon", "Name", "Info"}) reading->Child(part)->SetActive(hasChosen);
    if (said) said->ThisObject().SetActive(!hasChosen);
}

void ServicePanel::Tell(const Sprite& picture, const std::string& name, const std::string& info) {
    Point(true);
    reading->Child("Icon")->Find<Image>()->sprite = picture;
    reading->Child("Name")->Find<Text>()->Set(name);
    reading->Child("Info")->Find<Text>()->Set(info);
}

void ServicePanel::Back() {
    if (IsShown(busy)) return;
    Close();
    if (!std::exchange(isOfTalk, false)) return;  // it lay over something else
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    endsTalk ? talk.End() : talk.Resume();
}
