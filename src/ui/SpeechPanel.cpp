#include "ui/SpeechPanel.h"

#include "characters/Player.h"
#include "flow/GameManager.h"

COMPONENT(SpeechPanel);

constexpr float row = 16;  // of a room, on the canvas

// The hero stays in sight: where he stands in the lowest rows, it comes above him.
static float LiftOver(const Player& hero) {
    const int y = hero.ThisNode ? hero.ThisNode->y : 0;
    return y > 1 ? 0 : row * static_cast<float>(y + 1);
}

Text& SpeechPanel::Open(Speaker speaker) {
    for (auto& place : places) place->SetActive(&place == &places[Int(speaker)]);
    portrait->sprite = Sprite("Portrait_" + std::string(Name(services.Game->selectedPlayerType)));
    Object& place = *places[Int(speaker)];
    place.Child("Next")->SetActive(false);
    lower->AnchoredPosition({0, LiftOver(*services.Game->CurPlayer())});
    ThisObject().SetActive(true);
    if (speaker == Speaker::Roster) ThisObject().SetAsLastSibling();  // over it
    Text& line = *place.Child("Line")->Find<Text>();
    line.Set("");
    return line;
}

void SpeechPanel::AskToReadOn() {
    for (auto& place : places) place->Child("Next")->SetActive(true);
}
