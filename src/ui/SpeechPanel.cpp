#include "ui/SpeechPanel.h"

#include "characters/Player.h"
#include "data/PlayerTypes.h"
#include "dungeon/GridManager.h"
#include "flow/GameManager.h"
#include "flow/TutorialScene.h"
#include "ui/BottomMenu.h"
#include "ui/UIManager.h"

COMPONENT(SpeechPanel);

// Below the room nothing needs the place while the menu is folded and the pad away. In the corridor a hand shows there how to swipe.
static bool IsFreeBelowRoom() { return !IsTutorialScene() && services.Ui->IsMenuFolded && !services.Ui->Get<BottomMenu>().CanShowExternalController(); }

// The room stays in sight, or at least the hero: what would lie over him comes above him.
void SpeechPanel::GiveWay() {
    constexpr float heroBelow = 3, heroAbove = 17;  // from where he stands, on the canvas
    constexpr float belowRoom = -41;
    isBelowRoom = IsFreeBelowRoom();
    const float usual = isBelowRoom ? belowRoom : 0;
    lower->AnchoredPosition({0, usual});
    const Object& hero = services.Game->CurPlayer()->ThisObject();
    const float stands = Canvas::Of(ThisObject())->ToCanvas(services.Game->mainCamera->ToScreen(hero.Position())).y;
    const Rectangle plate = RectTransform::Of(*places[Int(speaker)])->WorldRect();
    const bool isOverHim = stands - heroBelow < plate.Max().y && stands + heroAbove > plate.min.y;
    if (isOverHim) lower->AnchoredPosition({0, usual + stands + heroAbove - plate.min.y});
}

Text& SpeechPanel::Open(Speaker who) {
    speaker = who;
    for (auto& place : places) place->SetActive(&place == &places[Int(speaker)]);
    portrait->sprite = Sprite("Portrait_" + std::string(Name(services.Game->selectedPlayerType)));
    Object& place = *places[Int(speaker)];
    place.Child("Next")->SetActive(false);
    place.Child("Skip")->SetActive(services.Grid->selectedStage == 0);  // later guides are a few words
    ThisObject().SetActive(true);
    GiveWay();
    if (speaker == Speaker::Roster) ThisObject().SetAsLastSibling();  // over it
    Text& line = *place.Child("Line")->Find<Text>();
    line.Set("");
    return line;
}

void SpeechPanel::OnTick() {
    if (isBelowRoom && !IsFreeBelowRoom()) GiveWay();  // the pad comes
}

void SpeechPanel::AskToReadOn() {
    for (auto& place : places) place->Child("Next")->SetActive(true);
}

bool SpeechPanel::IsSkipTouched() const { return places[Int(speaker)]->Child("Skip")->Find<Button>()->isPressed; }
