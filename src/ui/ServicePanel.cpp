#include "ui/ServicePanel.h"

#include "ui/TalkPanel.h"
#include "ui/UIManager.h"

COMPONENT(ServicePanel);

void ServicePanel::OnEnabled() {
    if (busy) busy->SetActive(false);
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    if (IsShown(&talk.ThisObject())) {
        if (above) above->sprite = talk.above->sprite;
        if (said) said->Set(talk.Said());
        talk.ThisObject().SetActive(false);
    }
    Popup::OnEnabled();
}

void ServicePanel::Back() {
    if (IsShown(busy)) return;
    Close();
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    endsTalk ? talk.End() : talk.Resume();
}
