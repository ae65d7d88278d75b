#pragma once

#include "ui/Panel.h"

ENUM(Speaker, Hero, Narrator, Roster);  // the last one is the narrator, too, where the roster fills the screen's lower part

// Where the first-time guides speak. The hero, the lower menu and the roster go on meanwhile, but for what lies below it.
class SpeechPanel : public Panel {
public:
    Text& Open(Speaker who);       // empties his place and hides the others
    void AskToReadOn();            // a small arrow: the next touch leads on
    bool IsSkipTouched() const;    // and not yet pressed: that is when he lets go
    void Close() { ThisObject().SetActive(false); }
    void OnTick() override;

    Speaker speaker = Speaker::Hero;          // who spoke last

    FIELD(std::vector<Ref<Object>>, places);  // by Speaker
    FIELD(Ref<Image>, portrait);
    FIELD(Ref<RectTransform>, lower);         // the places that aren't above the roster

private:
    void GiveWay();
    bool isBelowRoom = false;
};
