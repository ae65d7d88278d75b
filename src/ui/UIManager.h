#pragma once

#include "composition/Managers.h"
#include "data/ItemTypes.h"
#include "engine/ui/Controls.h"
#include "ui/HudPanel.h"

struct UIManagerCompositionRuntimeServices {
    MANAGER(GameManager, Game);
    MANAGER(GridManager, Grid);
    MANAGER(StringManager, Strings);
    MANAGER(Infomation, Progression);
    MANAGER(InventoryManager, Inventory);
    MANAGER(ArcadeManager, Arcade);
    MANAGER(AbyssManager, Abyss);
    MANAGER(BuffDebuffManager, Buffs);
    MANAGER(DungeonMasterManager, DungeonMaster);
    MANAGER(FollowCamera, Camera);
    MANAGER(SoundManager, Sound);
    MANAGER(SwipeDetector, Input);
    MANAGER(TransitionManager, Transitions);
    MANAGER(Manager, ServerTime);
    MANAGER(TextController, Texts);
};

// The interface as the rest of the game calls it, a line for each operation. What a panel shows lives in the panel's own
// class, in a file of its own: Hud() is the display that is always there.
class UIManager : public Singleton<UIManager> {
public:
    UIManager();
    void OnCreated() override;

    // The display
    FIELD(Ref<HudPanel>, hud, nullptr);
    HudPanel& Hud() const { return *hud; }
    void StageNameSet();                               // the floor's name, from the current room
    std::string GetStageText() const;
    std::string GetPrevStageText() const;
    std::string GetFloorText() const;
    void SetShieldIndicators(int shieldCount);
    void FloorUISetting();
    Sprite GetItemSprite(ItemType itemType, int value) const;
    void InventoryInit();
    void ForceRestoreHudAndInput(const std::string& reason);

    // Popups and panels
    void OpenRevivePopup();                            // answers with the hero's IsRevive
    void OpenNotEnoughGoldPopup();
    bool HasOpenPopup() const;
    bool CloseTopPopup();

    // What the hero opens by walking into it. STAND-IN: these panels.
    void OpenDestinyAlter() {}
    void OpenBalanceAlter() {}
    void OpenArcade() {}
    void OpenChest() {}
    void OpenGoldenGhoulStatuePopup() {}
    void OpenAbyssMiddleSaveDeleteEnterPopup() {}      // before a new way into the abyss

    // While one of these is shown, the hero takes no steps. Each panel puts itself here.
    Ref<Object> selectPlayer, npcChatObject, arcadePopupObject, stoneTutorialPopup, battleTutorialPopup;
    bool isBuffClick = false;

    bool IsMenuFolded = false;
    FIELD(Ref<CanvasGroup>, underCanvasGroup, nullptr);  // the lower layer; while it takes no touches, no swipe begins
    FIELD(Ref<Object>, pausePanel, nullptr);
    UIManagerCompositionRuntimeServices services;
};
