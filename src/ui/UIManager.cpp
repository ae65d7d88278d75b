#include "ui/UIManager.h"

#include "engine/Asset.h"
#include "engine/Clock.h"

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
