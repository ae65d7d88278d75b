#include "ui/NotePopup.h"

#include <fmt/format.h>

#include "data/StringManager.h"
#include "ui/UIManager.h"

COMPONENT(NotePopup);

void NotePopup::Show(const Note& note) {
    above->sprite = note.picture;
    title->Key(note.title);
    text->Set(services.Strings->GetString(note.text, note.missing));
    about->ThisObject().SetActive(!note.about.empty());
    if (!note.about.empty()) about->Key(note.about);
    section = note.section;
    const bool leadsOn = ShopPanel::Sells(section);
    shop->SetActive(leadsOn);
    leave->SetActive(leadsOn);
    confirm->SetActive(!leadsOn);
    Open();
}

void NotePopup::OpenShop() {
    Close();
    services.Ui->Get<ShopPanel>().OpenSection(section);
}
