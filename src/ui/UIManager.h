#pragma once

#include "engine/Saved.h"
#include "engine/ui/Controls.h"
#include "framework/Managers.h"
#include "ui/Panel.h"

enum class AlterType : int;
enum class InventoryItemType : int;
enum class ItemType : int;
enum class MonsterType : int;
enum class NeedEssence : int;
enum class UnderPanel : int;
class HudPanel;

// The interface as the rest of the game calls it, a line for each operation. What a panel shows lives in the panel's own
// class, in a file of its own: Hud() is the display that is always there.
class UIManager : public Singleton<UIManager> {
public:
    UIManager();
    void OnCreated() override;
    void OnTick() override;

    // The panel of a class, there from the scene's start or made now and hidden
    template <class T> T& Get() { return static_cast<T&>(GetPanel(*ComponentClass::of<T>)); }
    bool Holds(Act what) const;                        // whether a panel that is shown stops it
    bool TakesArrows() const;                          // they point in a window, and lead no hero
    void RefreshPanels() { nextRefresh = 0; }          // in this frame, for what must not be pressed any more

    // The display
    FIELD(Ref<Panel>, hud, nullptr);
    HudPanel& Hud() const;
    void StageNameSet();                               // the floor's name, from the current room
    std::string GetStageText() const;
    std::string GetStageTextResult() const;            // of a run that has ended
    std::string GetPrevStageText() const;
    std::string GetFloorText() const;
    void SetShieldIndicators(int shieldCount);
    void FloorUISetting();
    Sprite GetItemSprite(ItemType itemType, int value) const;  // of gold and hearts by their number; of a blessing by its type
    Sprite GetEssenceSprite(NeedEssence essence) const;
    void InventoryInit();
    void ShowNewPin(UnderPanel tab, bool isNew = true);  // on a tab of the lower menu
    void AbyssLevelLimitUp(int prevLevel, int curLevel);
    void EnemyLevelUp(MonsterType type, int level);    // what he knows of a kind has grown: 1 to 3
    void ForceRestoreHudAndInput(const std::string& reason);

    // Popups (UIManager_Popups.cpp). All run on unscaled time, also in a pause. One that is just closing can be opened again.
    void OpenPopup(Object& popup) { OpenPopup(popup, popup); }
    void OpenPopup(Object& popup, Object& popupTransform);  // the second one grows: a frame inside the popup
    void ClosePopup(Object& popup) { ClosePopup(popup, popup); }
    void ClosePopup(Object& popup, Object& popupTransform);
    Ref<Object> TopPopup() const;                      // the newest that he has to answer or to close, or null
    bool HasOpenPopup() const { return bool(TopPopup()); }
    bool CloseTopPopup();                              // the back key; false when none is open
    void CloseWithRun();                               // all that was open in its last room. A fire's cards stay for who goes on there

    // Shows a popup and hides it at the next touch or key, but not in its first moment: co_await ui->ShowUntilInput(popup).
    struct UntilInput { float least = 0.3f; bool inGameTime = false; bool pops = false; float most = 0; };  // s; most: then it goes by itself
    Routine ShowUntilInput(Ref<Object> popup, UntilInput how);
    Routine ShowUntilInput(Ref<Object> popup) { return ShowUntilInput(popup, {}); }

    // One dark layer for all. It lies behind everything, or with `onTop` above all but `front`, and can be tapped.
    struct Dim { float seconds = 0.3f; std::function<void()> onClick = {}; float alpha = 0.95f; Ref<Object> front = {}; bool onTop = false; };
    void FadeInCommonDim(const Dim& dim);
    void FadeOutCommonDim(float seconds = 0.3f);
    void SetCommonDimClickAction(std::function<void()> onClick);
    void TestCommonDim() { FadeInCommonDim({}); }
    OPERATIONS(TestCommonDim);
    FIELD(Ref<Object>, commonDim, nullptr);

    void FindAlter(AlterType relic);                   // tells that it was found
    void OpenRevivePopup();                            // answers with the hero's IsRevive
    void OpenNotEnoughGoldPopup(int price);            // Buy opens these
    void OpenNotEnoughPopup(InventoryItemType item, int price);

    static inline Saved<bool> IsMenuFolded{"MenuFolded"};
    FIELD(Ref<Object>, underCanvasGroup, nullptr);     // the lower menu, where there is one
    FIELD(Ref<CanvasGroup>, statInfoCanvasGroup, nullptr);  // what the hero can do, when he wants to see it
    Ref<Object> pausePanel;                            // once it has been opened

private:
    Panel& GetPanel(const ComponentClass& type);
    struct OpenedPopup { Ref<Object> popup, frame; bool isClosing = false; };
    OpenedPopup* Opened(const Object& popup);
    void CloseAtTwoFingers();
    void PutDim(const Dim& dim);
    void ShowLanguage();

    std::unordered_map<const ComponentClass*, Ref<Panel>> panels;
    std::vector<OpenedPopup> openedPopups;             // the newest last
    std::vector<Dim> dims;                             // who asked for it, the newest last
    double nextRefresh = 0;                            // unscaled time
    std::uint32_t shownLanguage = ~0u;                 // in which the floor's name was written
};
