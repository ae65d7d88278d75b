#include "ui/UIManager.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "characters/PlayerMove.h"
#include "data/AlterTypes.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/Pictures.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "engine/Asset.h"
#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "tutorial/Tutorial4Manager.h"
#include "ui/Alram.h"
#include "ui/Banner.h"
#include "ui/BlessingRow.h"
#include "ui/BookPanel.h"
#include "ui/BottomMenu.h"
#include "ui/HudPanel.h"
#include "ui/InventoryPanel.h"
#include "ui/NotePopup.h"
#include "ui/RevivePanel.h"

COMPONENT(UIManager);

constexpr double refreshInterval = 0.1;  // s, unscaled: countdowns go on in a pause

UIManager::UIManager() = default;

void UIManager::OnCreated() {
    Singleton::OnCreated();
    for (auto& panel : ThisObject().AllBelow<Panel>()) panels.emplace(&panel->Class(), panel);
    for (PlayerType hero : Kinds<PlayerType>()) Sprite("Portrait_" + std::string(Name(hero))).Prepare();  // most windows show people
    if (!underCanvasGroup) return;
    Get<BookPanel>();                          // the largest one, and all that it shows: made now, so that it opens at once
    for (MonsterType monster : Kinds<MonsterType>()) Sprite(PictureOf(monster)).Prepare();
    for (AlterType relic : Kinds<AlterType>()) Sprite(PictureOf(relic)).Prepare();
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

// What was put together from several texts.
void UIManager::ShowLanguage() {
    StageNameSet();
    const auto hero = services.Game ? services.Game->CurPlayer() : nullptr;
    if (hero && hero->thisPlayerMove) hero->thisPlayerMove->ConnectCheck();
}

void UIManager::OnTick() {
    CloseAtTwoFingers();
    if (Clock::unscaledTime < nextRefresh) return;
    nextRefresh = Clock::unscaledTime + refreshInterval;
    if (std::exchange(shownLanguage, TextTable::changes) != TextTable::changes) ShowLanguage();
    for (auto& panel : std::vector(Panel::all))  // also those that lie in another one; and it may make some
        if (panel && panel->IsActiveAndEnabled()) panel->Refresh();
}

bool UIManager::Holds(Act what) const {
    return std::ranges::any_of(Panel::all, [=](auto& panel) {
        return panel && std::ranges::find(panel->holds, what) != panel->holds.end() && panel->IsActiveAndEnabled();
    });
}

bool UIManager::TakesArrows() const { return Holds(Act::Steps) || Clock::timeScale == 0; }

HudPanel& UIManager::Hud() const { return static_cast<HudPanel&>(*hud); }
void UIManager::SetShieldIndicators(int shieldCount) { if (hud) Hud().ShowShields(shieldCount); }

void UIManager::FloorUISetting() {
    if (underCanvasGroup) Get<BottomMenu>().FloorUISetting();
}

void UIManager::InventoryInit() {
    if (underCanvasGroup) Get<InventoryPanel>().InventoryInit();
}

void UIManager::ShowNewPin(UnderPanel tab, bool isNew) {
    if (underCanvasGroup) Get<BottomMenu>().ShowNewPin(tab, isNew);
}

void UIManager::FindAlter(AlterType relic) {
    if (!underCanvasGroup || services.Tutorial4) return;
    ShowNewPin(UnderPanel::MonsterBook);  // where all of them are listed
    Get<BottomMenu>().ShowNewRelic(true);
    Get<Banner>().Tell({"FoundRelic", InfoOf(relic)});
}

void UIManager::EnemyLevelUp(MonsterType type, int level) {
    if (!underCanvasGroup || type == MonsterType::GoldenGhoul) return;
    const std::string name(Name(type));
    const std::string info = level > 1 ? name + "_Info" : "Known_1_Info";  // the book doesn't tell more yet
    Get<Banner>().Tell({"MonsterKnown", {PictureOf(type), services.Strings->GetString(name), services.Strings->GetString(info)}, level});
}

void UIManager::AbyssLevelLimitUp(int prevLevel, int curLevel) {
    const std::string text = services.Strings->GetString("AbyssLevel_LimitUp", prevLevel, curLevel);
    Get<Banner>().Tell({"AbyssLevelUp", {"Item_AbyssEye", fmt::format("Lv.{}", curLevel), text}});
}

void UIManager::ForceRestoreHudAndInput(const std::string&) {
    FadeOutCommonDim(0);
    for (auto& panel : ThisObject().AllBelow<Panel>())
        if (!panel->holds.empty()) panel->ThisObject().SetActive(false);
    if (underCanvasGroup) Get<BottomMenu>().Restore();
}

void UIManager::OpenRevivePopup() { Start(Get<RevivePanel>().Offer()); }

void UIManager::OpenNotEnoughGoldPopup(int price) {
    const int missing = price - services.Progression->Gold();
    Get<NotePopup>().Show({"Item_Gold_Name", GetItemSprite(ItemType::Gold, 200), "NotEnough", ShopSection::Gold, missing});
}

void UIManager::OpenNotEnoughPopup(InventoryItemType item, int price) {
    const std::string name(Name(item));
    const int missing = price - services.Inventory->GetItemCount(item);
    const ShopSection section = Same<ShopSection>(item).value_or(ShopSection::None);
    Get<NotePopup>().Show({"Item_" + name + "_Name", PictureOf(item), "NotEnough", section, missing, section == ShopSection::None ? "Item_" + name + "_Info" : ""});
}
