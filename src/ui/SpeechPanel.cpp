#include "ui/SpeechPanel.h"

#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "flow/GameManager.h"

COMPONENT(SpeechPanel);

// The hero stays in sight: what would lie over him comes above him.
void SpeechPanel::GiveWay(const Object& hero, const Object& place) {
    constexpr float heroBelow = 3, heroAbove = 17;  // from where he stands, on the canvas
    lower->AnchoredPosition({0, 0});
    const float stands = Canvas::Of(ThisObject())->ToCanvas(services.Game->mainCamera->ToScreen(hero.Position())).y;
    const Rectangle plate = RectTransform::Of(place)->WorldRect();
    const bool isOverHim = stands - heroBelow < plate.Max().y && stands + heroAbove > plate.min.y;
    if (isOverHim) lower->AnchoredPosition({0, stands + heroAbove - plate.min.y});
}

Text& SpeechPanel::Open(Speaker who) {
    speaker = who;
    for (auto& place : places) place->SetActive(&place == &places[Int(speaker)]);
    portrait->sprite = Sprite("Portrait_" + std::string(Name(services.Game->selectedPlayerType)));
    Object& place = *places[Int(speaker)];
    place.Child("Next")->SetActive(false);
    place.Child("Skip")->SetActive(services.Grid->selectedStage == 0);  // later guides are a few words
    ThisObject().SetActive(true);
    GiveWay(services.Game->CurPlayer()->ThisObject(), place);
    if (speaker == Speaker::Roster) ThisObject().SetAsLastSibling();  // over it
    Text& line = *place.Child("Line")->Find<Text>();
    line.Set("");
    return line;
}

void SpeechPanel::AskToReadOn() {
    for (auto& place : places) place->Child("Next")->SetActive(true);
}
