#include "ui/ServicePanel.h"

#include "ui/TalkPanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(ServicePanel);

void ServicePanel::OnEnabled() {
    if (busy) busy->SetActive(false);
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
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
