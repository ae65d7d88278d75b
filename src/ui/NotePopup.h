#pragma once

#include "ui/Panel.h"
#include "ui/ShopPanel.h"

// Says that something doesn't go: what is missing, what is locked, that nobody is left. It leads to the shop where that sells
// what he lacks.
//     services.Ui->Get<NotePopup>().Show({"Lock", "Lock_Gold", "PassiveLocked"});
class NotePopup : public Popup {
public:
    struct Note {
        std::string title;                    // texts by their ids
        Sprite picture;
        std::string text;
        ShopSection section = ShopSection::None;
        int missing = 0;                      // the text's {0}
        std::string about = {};               // a text on what is missing: where he finds it
    };
    void Show(const Note& note);
    void OpenShop();
    OPERATIONS(OpenShop);

    FIELD(Ref<Image>, above);
    FIELD(Ref<Text>, title);
    FIELD(Ref<Text>, text);
    FIELD(Ref<Text>, about);
    FIELD(Ref<Object>, leave);
    FIELD(Ref<Object>, shop);
    FIELD(Ref<Object>, confirm);

private:
    ShopSection section = ShopSection::None;
};
