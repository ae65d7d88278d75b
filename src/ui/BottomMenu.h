#pragma once

#include "data/InterfaceTypes.h"
#include "engine/Animator.h"
#include "framework/Managers.h"
#include "ui/ControllerPad.h"

// The lower part of the screen: five tabs and what each of them shows. It folds away to leave more room to the dungeon;
// then a pad floats over the room, and the tabs stay.
class BottomMenu : public Panel {
public:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnTick() override;
    void Refresh() override;

    void SwipeButtonOnOff();                  // folds or unfolds, or goes back from a conversation
    void SelectUnderPanel(UnderPanel tab);    // by a touch, unless the thumb has only slipped off the pad
    OPERATIONS(SwipeButtonOnOff, SelectUnderPanel);
    void EnsureMenuFoldedForTutorial();
    void ButtonLockCheck();
    void FloorUISetting();                    // what depends on the stage and the room
    void UpdateControllerVisibility();        // both pads, by the player's settings
    bool CanToggleUnderPanelNow() const;      // by a touch of the room
    bool CanShowExternalController() const;
    Ref<Object> ButtonNear(Vec2 screen) const;  // of the pad that is shown, also right beside it; none elsewhere

    void ShowTab(UnderPanel tab);             // these two also where the player can't
    void Fold(bool folds);
    void Restore();                           // as it is while nothing lies over it
    void ShowNewPin(UnderPanel tab, bool isNew = true);  // until he looks into it, also at home
    void ShowNewRelic(bool isNew);
    static void ForgetNews();                 // another progress goes on here
    void FadeUnderPanelNewPins(float targetAlpha);
    UnderPanel SelectedUnderPanel() const { return selectedUnderPanel; }

    FIELD(Ref<RectTransform>, underPanelTransform);                 // slides
    FIELD(std::vector<Ref<CanvasGroup>>, underPanelCanvasGroup);    // by UnderPanel, as are the buttons
    FIELD(std::vector<Ref<Object>>, tabButtons);
    FIELD(Ref<Object>, relicBook);                                  // the shaman's
    FIELD(Ref<Object>, newRelic);
    FIELD(Ref<Object>, underPanellock);
    FIELD(Ref<Animator>, menuFolderAnimator);
    FIELD(Ref<RectTransform>, campButtons);                         // the day's gift and the shop
    FIELD(Ref<RectTransform>, news);                                // the banner
    FIELD(Ref<Object>, campText);
    FIELD(Ref<Text>, campRest);
    FIELD(Ref<ControllerPad>, pad);
    FIELD(Ref<ControllerPad>, externalPad);

private:
    bool IsAtRest() const;                    // no conversation, no altar, and not sliding
    bool IsOpenInTutorial(bool byButton) const;
    void HandleMenuFoldByEmptyTouch();
    void PlaceStats();

    UnderPanel selectedUnderPanel = UnderPanel::Controller;
    bool wasAtHome = true;
};
