#pragma once

#include "ui/MovingPicture.h"
#include "ui/Panel.h"

// Pages that a new player turns: on each a moving picture, and a few words below it. The page "Dodge" shows the play of that name
// and the text Page_Dodge.
class PagedPopup : public Popup {
public:
    void Show();                              // from the first page
    void NextPage();
    void PrevPage();
    void ReadOn();                            // the next page, or none
    OPERATIONS(PrevPage, ReadOn);

    FIELD(std::vector<std::string>, pages);
    FIELD(std::string, guide);                // whose pages they are
    FIELD(bool, isNoted, false);              // each one in the funnel
    FIELD(Ref<Image>, above);
    FIELD(Ref<MovingPicture>, picture);
    FIELD(Ref<Text>, text);
    FIELD(Ref<Object>, previous);
    FIELD(Ref<Text>, number);
    FIELD(Ref<Text>, answer);

    int tutorialIndex = 0;                    // the page that is shown

private:
    void Turn(int page);
};

class BattlePages : public PagedPopup {};
class StonePages : public PagedPopup {};
