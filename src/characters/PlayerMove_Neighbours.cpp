#include <fmt/format.h>

#include "characters/PlayerMove.h"
#include "combat/BlessingRows.h"
#include "combat/BuffDebuffManager.h"
#include "data/BlessingText.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_Alter.h"
#include "enemies/Enemy.h"
#include "ui/BlessingRow.h"
#include "ui/UIManager.h"
#include "world/NPC.h"

void PlayerMove::CacheAdjacentNodes() {
    const Node& node = *player->ThisNode;
    adjacentNodes = {node.GetUpperNode(), node.GetUnderNode(), node.GetLeftNode(), node.GetRightNode()};
}

template <class T>
static void AddOnce(std::vector<T>& list, const T& item) {
    if (item && std::ranges::find(list, item) == list.end()) list.push_back(item);
}

template <class T>
static bool Holds(const std::vector<T>& list, const T& item) { return std::ranges::find(list, item) != list.end(); }

// ---- Altars, the statue, people: after each step ----

void PlayerMove::ConnectCheck() {
    if (!player->ThisNode) return;
    CacheAdjacentNodes();
    prevConnectAlters.swap(connectAlters);
    prevConnectNPCs.swap(connectNPCs);
    connectAlters.clear();
    connectNPCs.clear();
    isStatueBeside = false;
    for (const NodeRef& node : adjacentNodes) {
        if (!node) continue;
        const Tile& tile = *node->tile;
        if (tile.TileTrigger == TileTrigger::GoldenGhoulStatue) isStatueBeside = true;
        if (tile.TileTrigger == TileTrigger::NPC) AddOnce(connectNPCs, tile.Trigger<NPC>());
        if (tile.TileTrigger != TileTrigger::Alter) continue;
        const auto altar = tile.Trigger<Trap_Alter>();
        if (!altar || altar->IsOff) std::erase(prevConnectAlters, altar);  // a used one has no icon to take back
        else if (!altar->IsGuarded()) AddOnce(connectAlters, altar);       // else its text would cover the fight
    }

    for (auto& altar : connectAlters) altar->ConnectIcon();
    if (isStatueBeside || !connectAlters.empty()) ShowInfo(InfoText());
    else HideInfo();
    for (auto& altar : prevConnectAlters)
        if (altar && !Holds(connectAlters, altar)) altar->DisconnectIcon();

    for (auto& person : connectNPCs) person->Connect();
    for (auto& person : prevConnectNPCs)
        if (person && !Holds(connectNPCs, person)) person->DisConnect();
}

std::string PlayerMove::InfoText() const {
    std::string text;
    if (isStatueBeside) text = services.Strings->GetString("GoldenGhoulStatue") + "\n<size=60%>\n" + services.Strings->GetString("GoldenGhoulStatue_Info") + "</size>";
    for (auto& altar : connectAlters) text += (text.empty() ? "" : "\n") + InfoOf(*altar);
    return text;
}

// The synergy that he has begun and this one goes on with.
static std::string Begun(AlterType kind) {
    const auto [recipe, has, needs] = StepWith(kind);
    return recipe && has > 1 ? fmt::format("\n<color=#ffd75e>{} {}/{}</color>", InfoOf(recipe->gives).name, has, needs) : "";
}

std::string PlayerMove::InfoOf(const Trap_Alter& altar) const {
    auto text = [](const std::string& key) { return services.Strings->GetString(key); };
    if (altar.IsSecret()) return text("AlterType_Total") + "\n<size=60%>" + text("AlterType_Total_Info") + "</size>";
    const SpiritBuffType spirit = altar.IsSpiritAlter ? altar.SelectedSpritBuffType : SpiritBuffType::Empty;
    return BlessingName(altar.SelectedAlterType, spirit) + "\n<size=60%>\n" + BlessingInfo(altar.SelectedAlterType, spirit) + Begun(altar.SelectedAlterType) + "</size>";
}

// ---- What is said about them, at the display's upper half ----

constexpr float infoTime = 1;                         // s, to come and to go
constexpr float infoLower = -50;                      // canvas units
static Vec2 InfoPlace(const UIManager& ui, float rise) { return {0, (ui.IsMenuFolded ? 65.0f : 75.0f) + rise}; }  // canvas units

static void StopInfoTweens(HudPanel& hud) {
    Tweens::Kill(*hud.infoText);
    Tweens::Kill(*hud.infoShadowText);
    Tweens::Kill(*hud.infoShadowText->Rect());
    Tweens::Kill(*hud.infoPlate);
}

static HudPanel* InfoHud() {
    const auto& ui = services.Ui;
    return ui->hud && ui->Hud().infoText && ui->Hud().infoShadowText ? &ui->Hud() : nullptr;
}

void PlayerMove::ShowInfo(const std::string& text) {
    HudPanel* hud = InfoHud();
    if (!hud || (alterInfoShow && hud->infoText->Get() == text)) return;
    alterInfoShow = true;
    hud->infoText->Set(text);
    hud->infoShadowText->Set(text);
    StopInfoTweens(*hud);
    hud->infoText->colour = hud->infoTextColor;
    hud->infoShadowText->colour = clear;
    hud->infoPlate->colour = clear;
    hud->infoShadowText->ThisObject().SetActive(true);
    const bool isHeHigh = player->ThisNode->y > services.Grid->numOfY / 2;  // it must not hide what it tells about
    hud->infoPlace->AnchoredPosition({0, isHeHigh ? infoLower : 0});
    Tween::Colour(*hud->infoPlate, white, infoTime);
    Tween::Colour(*hud->infoText, white, infoTime);
    Tween::Colour(*hud->infoShadowText, hud->infoShadowColor, infoTime);
    RectTransform& place = *hud->infoShadowText->Rect();
    place.AnchoredPosition(InfoPlace(*services.Ui, 0));
    Tween::AnchoredMove(place, InfoPlace(*services.Ui, 5), infoTime);
}

void PlayerMove::HideInfo() {
    HudPanel* hud = InfoHud();
    if (!hud || !hud->infoShadowText->ThisObject().ActiveSelf() || !std::exchange(alterInfoShow, false)) return;
    StopInfoTweens(*hud);
    Tween::Colour(*hud->infoPlate, clear, infoTime);
    Tween::Colour(*hud->infoText, hud->infoTextColor, infoTime);
    Tween::Colour(*hud->infoShadowText, clear, infoTime).OnComplete(&*hud->infoShadowText, [hud = Ref(hud)] {
        hud->infoText->Set("");
        hud->infoShadowText->Set("");
        hud->infoShadowText->ThisObject().SetActive(false);
    });
    Tween::AnchoredMove(*hud->infoShadowText->Rect(), InfoPlace(*services.Ui, 10), infoTime);
}

// ---- Foes: twenty times a second ----

// Red eyes close beside the hero.
void PlayerMove::ConnectEnemyCheck() {
    auto& buffs = *services.Buffs;
    auto isIn = [](const std::vector<Foe>& foes, const Foe& foe) { return std::ranges::find(foes, foe.enemy, &Foe::enemy) != foes.end(); };
    prevConnectFoes.swap(connectFoes);
    connectFoes.clear();
    CacheAdjacentNodes();
    for (const NodeRef& node : adjacentNodes)
        if (const Foe foe = FoeAt(node); foe && !isIn(connectFoes, foe)) connectFoes.push_back(foe);  // some stand on several cells

    for (const Foe& foe : prevConnectFoes) {
        if (foe && !isIn(connectFoes, foe)) foe.enemy->SetRedEye(buffs.Has(AlterType::RedEye));
    }
    for (std::size_t i = 0; i < connectFoes.size(); ++i) {
        const Foe foe = connectFoes[i];
        Enemy& enemy = *foe.enemy;
        if (enemy.isRedEye) enemy.SetRedEye(false);
        if (buffs.Has(AlterType::Static) && (foe.isCore || enemy.IsAttackAble())) buffs.Static(foe);
    }
}
