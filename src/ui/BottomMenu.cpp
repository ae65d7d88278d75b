#include "ui/BottomMenu.h"

#include <fmt/format.h>

#include <bitset>

#include "characters/FollowCamera.h"
#include "characters/SwipeDetector.h"
#include "combat/BuffDebuffManager.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/Tween.h"
#include "flow/AbyssManager.h"
#include "flow/GameManager.h"
#include "flow/TutorialScene.h"
#include "meta/ArtifactManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "tutorial/Tutorial2Manager.h"
#include "ui/StatPanel.h"
#include "ui/UIManager.h"

COMPONENT(BottomMenu);

constexpr float foldTime = 0.617f;                 // s, of game time: it halts in a pause
constexpr float pinFadeTime = 0.5f;                // s
constexpr float besidePad = 28, abovePad = 40;     // canvas units above the folded menu: over the pad's lower buttons, over all

// What he has found and not looked at yet. On his way he has no time for it, and the camp is another scene.
static std::bitset<Int(UnderPanel::Total)> unseen;
static bool isRelicUnseen = false;
static const AtStart reset(AtStart::ResetStatics, &BottomMenu::ForgetNews);

void BottomMenu::OnCreated() {
    services.Ui->IsMenuFolded = services.Ui->IsMenuFolded && !IsTutorialScene();
    ShowTab(selectedUnderPanel);
    if (Infomation::tutorial < 3) unseen.reset();  // the first key has found its door
    ButtonLockCheck();
}

void BottomMenu::OnFirstFrame() {
    const bool isFolded = services.Ui->IsMenuFolded;
    underPanelTransform->AnchoredPosition({0, isFolded ? -underPanelTransform->Rect().size.y : 0});
    menuFolderAnimator->Play(isFolded ? "Up_Idle" : "Down_Idle");
    services.FollowCamera->SetUnderPanelExpanded(!isFolded, 0);
    if (!IsTutorialScene()) campRest->Key(DialogManager::Greeting("CampRest"));
}

void BottomMenu::OnTick() {
    const bool isExternal = CanShowExternalController();
    externalPad->ThisObject().SetActive(isExternal);
    underPanelCanvasGroup[Int(UnderPanel::Controller)]->alpha = isExternal ? 0 : 1;  // or that pad would slide away behind the other
    HandleMenuFoldByEmptyTouch();  // after that: the touch doesn't mean the pad that comes there now
    const float left = services.Game->IsKeypadVisible() ? underPanelTransform->Rect().size.y + underPanelTransform->AnchoredPosition().y : abovePad;
    campButtons->AnchoredPosition({0, std::max(besidePad - left, 0.0f)});  // or the pad would hide them
    news->AnchoredPosition({0, std::max(abovePad - left, 0.0f)});
    PlaceStats();
}

// His values lie in the corner, above what stands there: the shop's button, or a pad for one hand. The other pads leave them room.
void BottomMenu::PlaceStats() {
    constexpr float corner = 1, overShop = 21;  // units
    const Infomation& profile = *services.Progression;
    const float shop = campButtons->AnchoredPosition().y;
    const bool hasShop = services.Grid->IsAtHome() && profile.IsFree(NPCType::DungeonMaster);
    float height = corner;
    if (profile.OneHandMode()) height = hasShop ? shop + overShop : corner + news->AnchoredPosition().y;
    else if (hasShop) height = Lerp(overShop, corner, shop / besidePad);  // they change places while the menu slides
    const auto stats = RectTransform::Of(services.Ui->Get<StatPanel>().ThisObject());
    stats->AnchoredPosition({stats->AnchoredPosition().x, height});
}

void BottomMenu::Refresh() {
    if (services.Grid->IsAtHome() && !services.Ui->IsMenuFolded) unseen[static_cast<std::size_t>(selectedUnderPanel)] = false;  // it lies open before him
    ButtonLockCheck();
    FloorUISetting();
}

// ---- Folding ----

bool BottomMenu::IsAtRest() const {
    return services.Game->selectedNPC == NPCType::Total && !Tweens::IsTweening(*underPanelTransform) && !services.Ui->Holds(Act::Menu);
}

// The second guide lets the menu move only where it speaks about it.
bool BottomMenu::IsOpenInTutorial(bool byButton) const {
    if (!IsTutorialScene()) return true;
    if (!services.Tutorial2) return false;
    const int step = services.Tutorial2->tutorialTextIndex();
    return step == 5 || (step >= 12 && (byButton || step <= 21 || step >= 29));
}

bool BottomMenu::CanToggleUnderPanelNow() const { return IsAtRest() && IsOpenInTutorial(false); }

void BottomMenu::SwipeButtonOnOff() {
    if (IsAtRest() && IsOpenInTutorial(true)) return Fold(underPanelTransform->AnchoredPosition().y == 0);
    if (services.Game->selectedNPC != NPCType::Total || services.Ui->Holds(Act::Menu)) services.Game->BackKey();
}

void BottomMenu::Fold(bool folds) {
    CanvasGroup& tab = *underPanelCanvasGroup[Int(selectedUnderPanel)];
    if (folds) tab.blocksTouches = false;
    Tweens::Kill(*underPanelTransform);
    services.Ui->IsMenuFolded = folds;
    menuFolderAnimator->SetBool(folds ? "Down" : "Up", true);
    services.FollowCamera->SetUnderPanelExpanded(!folds, foldTime);
    services.Ui->RefreshPanels();  // the shop's button is gone before his values pass it
    Tween::AnchoredMoveY(*underPanelTransform, folds ? -underPanelTransform->Rect().size.y : 0, foldTime).OnComplete(this, [this, folds] {
        if (!folds) underPanelCanvasGroup[Int(selectedUnderPanel)]->blocksTouches = true;
        else if (services.Tutorial2) services.Tutorial2->Done({5});
    });
    UpdateControllerVisibility();
}

void BottomMenu::EnsureMenuFoldedForTutorial() {
    if (std::abs(underPanelTransform->AnchoredPosition().y) < 1e-3f) SwipeButtonOnOff();
}

static bool IsRoomTouched() {
    bool isTouched = false;
    for (auto& touch : Input::Touches()) {
        if (touch.phase != Input::Phase::Began) continue;
        if (!Interface::Topmost(touch.position)) return true;
        isTouched = true;
    }
    return !isTouched && Input::WasPointerPressed() && !Interface::Topmost(Input::PointerPosition());
}

// Who swipes over the room needs no pad.
void BottomMenu::HandleMenuFoldByEmptyTouch() {
    if (std::abs(underPanelTransform->AnchoredPosition().y) < 1e-3f && CanToggleUnderPanelNow() && IsRoomTouched() && !Lesson::IsSpeaking()) SwipeButtonOnOff();
}

// ---- Tabs ----

void BottomMenu::SelectUnderPanel(UnderPanel tab) {
    if (services.Input->StepsOn() || services.Game->selectedNPC != NPCType::Total || services.Ui->Holds(Act::Menu) || IsTutorialScene()) return;
    if (services.Ui->IsMenuFolded) Fold(false);  // also while it still goes down, as after a touch of the room
    if (tab != selectedUnderPanel) {
        ShowTab(tab);
        ShowNewPin(tab, false);
    }
    UpdateControllerVisibility();
}

void BottomMenu::ShowTab(UnderPanel tab) {
    selectedUnderPanel = tab;
    for (int i = 0; i < Int(UnderPanel::Total); ++i) {
        CanvasGroup& group = *underPanelCanvasGroup[i];
        const bool isChosen = i == Int(tab);
        group.blocksTouches = isChosen;
        group.ThisObject().SetActive(isChosen);
        tabButtons[i]->Child("Cursor")->SetActive(isChosen);
    }
}

void BottomMenu::Restore() {
    ShowTab(selectedUnderPanel);
    FadeUnderPanelNewPins(services.Grid->IsAtHome());
    menuFolderAnimator->SetBool("X", false);
}

void BottomMenu::ShowNewPin(UnderPanel tab, bool isNew) {
    unseen[static_cast<std::size_t>(tab)] = isNew;
    ButtonLockCheck();
}

void BottomMenu::ShowNewRelic(bool isNew) {
    isRelicUnseen = isNew;
    ButtonLockCheck();
}

void BottomMenu::ForgetNews() {
    unseen.reset();
    isRelicUnseen = false;
    ArtifactManager::news.reset();
}

void BottomMenu::FadeUnderPanelNewPins(float targetAlpha) {
    for (auto& button : tabButtons) {
        Image& pin = *button->Child("New")->Find<Image>();
        Tweens::Kill(pin);
        Tween::Fade(pin, targetAlpha, pinFadeTime);
    }
}

void BottomMenu::ButtonLockCheck() {
    const bool areBooksLocked = !Infomation::IsFree(NPCType::MonsterScholar);
    underPanellock->SetActive(areBooksLocked);
    relicBook->SetActive(Infomation::IsFree(NPCType::Shaman));
    newRelic->SetActive(isRelicUnseen);
    for (UnderPanel tab : Kinds<UnderPanel>())
        tabButtons[Int(tab)]->Child("New")->SetActive(unseen[static_cast<std::size_t>(tab)] && !(areBooksLocked && tab == UnderPanel::MonsterBook));
}

void BottomMenu::FloorUISetting() {
    if (!services.Grid->curMap) return;
    const bool isCamp = services.Grid->IsAtHome(), isAbyss = services.Grid->IsInAbyss() && !isCamp;
    if (std::exchange(wasAtHome, isCamp) != isCamp) FadeUnderPanelNewPins(isCamp);  // what is new can wait until he has time
    campText->SetActive(isCamp && services.Buffs->run.slots.empty());
    const bool hasAbyssBless = isAbyss || (isCamp && services.Abyss->AbyssEnter == 1);
    Object& abyssBlessButton = *tabButtons[Int(UnderPanel::AbyssBless)];
    if (abyssBlessButton.ActiveSelf() == hasAbyssBless) return;
    abyssBlessButton.SetActive(hasAbyssBless);
    if (hasAbyssBless || selectedUnderPanel != UnderPanel::AbyssBless) return;
    ShowTab(UnderPanel::Controller);           // a folded menu stays folded
    UpdateControllerVisibility();
}

// ---- The pads ----

void BottomMenu::UpdateControllerVisibility() {
    pad->UpdateControllerVisibility();
    externalPad->UpdateControllerVisibility();
}

Ref<Object> BottomMenu::ButtonNear(Vec2 screen) const { return (services.Ui->IsMenuFolded ? externalPad : pad)->ButtonNear(screen); }

bool BottomMenu::CanShowExternalController() const {
    if (IsTutorialScene()) return false;
    const UIManager& ui = *services.Ui;
    const GameManager& game = *services.Game;
    if (!ui.IsMenuFolded || !game.IsKeypadVisible() || !game.FloorStart() || game.selectedNPC != NPCType::Total || Clock::timeScale <= 0) return false;
    return !IsShown(ui.commonDim) && !ui.Holds(Act::Steps) && !ui.Holds(Act::Menu);
}
