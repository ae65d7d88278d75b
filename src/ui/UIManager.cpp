#include "ui/UIManager.h"

#include "characters/Player.h"
#include "data/StringManager.h"
#include "engine/Asset.h"
#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "ui/Alram.h"

COMPONENT(UIManager);

constexpr double refreshInterval = 0.1;  // s, unscaled: countdowns go on in a pause

UIManager::UIManager() = default;

void UIManager::OnCreated() {
    Singleton::OnCreated();
    for (auto& panel : ThisObject().AllBelow<Panel>()) panels.emplace(&panel->Class(), panel);
}

Panel& UIManager::GetPanel(const ComponentClass& type) {
    Ref<Panel>& panel = panels[&type];
    if (panel) return *panel;
    const Object& layout = Assets::Template(std::string("Panels/") + type.name);
    Object* place = commonDim ? commonDim->Parent() : &ThisObject();  // so that the dim can lie behind it
    Object& made = layout.CopyInactive(place);
    panel = made.Find<Panel>();
    if (!panel || &panel->Class() != &type) throw KeyNotFoundError(layout.name + " has no " + type.name);
    return *panel;
}

void UIManager::OnTick() {
    CloseAtTwoFingers();
    if (Clock::unscaledTime < nextRefresh) return;
    nextRefresh = Clock::unscaledTime + refreshInterval;
    for (auto& [type, panel] : panels)
        if (panel && panel->IsActiveAndEnabled()) panel->Refresh();
}

void UIManager::SetShieldIndicators(int shieldCount) { if (hud) hud->ShowShields(shieldCount); }

// STAND-IN: the lower menu's buttons for abyss and blessings come with it.
void UIManager::FloorUISetting() {}

// STAND-IN: the inventory has no panel yet.
void UIManager::InventoryInit() {}

// STAND-IN: the lower menu and the conversation have to be restored, too.
void UIManager::ForceRestoreHudAndInput(const std::string&) {
    FadeOutCommonDim(0);
    if (underCanvasGroup) underCanvasGroup->blocksTouches = underCanvasGroup->interactable = true;
}

// STAND-IN: nothing is offered yet, so the answer is no.
void UIManager::OpenRevivePopup() { if (auto hero = services.Game->CurPlayer()) hero->IsRevive = 1; }

// STAND-IN: without the way to the shop.
void UIManager::OpenNotEnoughGoldPopup() {
    if (auto alert = ManagerOf<Alram>()) alert->Open({}, services.Strings->GetString("NotEnoughGold"), 1);
}
