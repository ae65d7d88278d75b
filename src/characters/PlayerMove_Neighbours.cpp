#include <fmt/format.h>

#include "characters/PlayerMove.h"
#include "combat/BlessingRows.h"
#include "combat/BuffDebuffManager.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_Alter.h"
#include "dungeon/WaysAhead.h"
#include "enemies/Enemy.h"
#include "flow/GameManager.h"
#include "tutorial/Tutorial4Manager.h"
#include "ui/BlessingRow.h"
#include "ui/BlessingText.h"
#include "ui/OfferPlate.h"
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
    statueBeside = nullptr;
    for (const NodeRef& node : adjacentNodes) {
        if (!node) continue;
        const Tile& tile = *node->tile;
        if (tile.TileTrigger == TileTrigger::GoldenGhoulStatue) statueBeside = tile.triggerObj;
        if (tile.TileTrigger == TileTrigger::NPC) AddOnce(connectNPCs, tile.Trigger<NPC>());
        if (tile.TileTrigger != TileTrigger::Alter) continue;
        const auto altar = tile.Trigger<Trap_Alter>();
        if (!altar || altar->IsOff) std::erase(prevConnectAlters, altar);  // a used one has no icon to take back
        else if (!altar->IsGuarded()) AddOnce(connectAlters, altar);       // else its text would cover the fight
    }

    for (auto& altar : connectAlters) altar->ConnectIcon();
    TellOffers();
    for (auto& altar : prevConnectAlters)
        if (altar && !Holds(connectAlters, altar)) altar->DisconnectIcon();

    for (auto& person : connectNPCs) person->Connect();
    for (auto& person : prevConnectNPCs)
        if (person && !Holds(connectNPCs, person)) person->DisConnect();
}

// The synergy that he has begun and this one goes on with. What it does he reads only beside it: three such texts would hide the altars.
static std::string Begun(AlterType kind, bool isNear) {
    const auto [recipe, has, needs] = StepWith(kind);
    if (!recipe || has < 2) return "";
    const auto [picture, name, text] = InfoOf(recipe->gives);
    return fmt::format("{} {}/{}{}", name, has, needs, isNear ? ": " + text : "");
}

static OfferPlate::Offer OfferOf(const Trap_Alter& altar, bool isNear) {
    const Sprite& picture = altar.iconRenderer->sprite;
    const std::string refusal = services.Game->CurPlayer()->Refusal();
    if (altar.IsSecret()) return {{picture, services.Strings->GetString("AlterType_Total"), services.Strings->GetString(refusal.empty() ? "AlterType_Total_Info" : refusal)}, ""};
    const AlterType kind = altar.SelectedAlterType;
    const SpiritBuffType spirit = altar.IsSpiritAlter ? altar.SelectedSpritBuffType : SpiritBuffType::Empty;
    if (!refusal.empty()) return {{picture, BlessingName(kind, spirit), services.Strings->GetString(refusal)}, ""};
    return {{picture, BlessingName(kind, spirit), BlessingInfo(kind, spirit)}, Begun(kind, isNear)};
}

// Who sees his first altars reads of them while he still comes closer: two quick steps, and one would be taken.
static bool AreAltarsNew() { return services.Tutorial4 && services.Tutorial4->tutorialTextIndex() == 4 && !services.Tutorial4->HasWords(); }

// One of several can be taken, so beside one he reads of all.
void PlayerMove::TellOffers() {
    if (!services.Ui->hud) return;
    OfferPlate& plate = services.Ui->Get<OfferPlate>();
    const auto isBeside = [this](const WayAhead& way) {
        return std::ranges::any_of(adjacentNodes, [&](const NodeRef& node) { return node && node->tile->triggerObj == way.exit; });
    };
    std::vector<WayAhead> ways = WaysAhead();
    const bool isAtWay = std::ranges::any_of(ways, isBeside);
    std::erase_if(ways, [&](const WayAhead& way) { return !isAtWay || (way.hasSign && !isBeside(way)); });
    constexpr float foot = 0.7f, head = 1.2f;            // cells, from the middle of the cell where it stands
    const float icon = AreAltarsNew() ? 3.5f : 2;        // and over an altar; hands point at the first ones
    constexpr float words = 1.1f;                        // cells: before a gate he says below him why it's shut
    const float farAway = AreAltarsNew() ? 3.5f : 3;     // cells: on a low screen a whole room can't stay in sight
    const float hero = player->ThisNode->position.y;
    std::vector<OfferPlate::Offer> offers;
    OfferPlate::Heights inSight{hero - (ways.empty() ? foot : words), hero + head}, all = inSight;
    auto add = [&](const Object& what, OfferPlate::Offer offer) {
        offers.push_back(std::move(offer));
        const float y = what.Position().y;
        auto take = [&](OfferPlate::Heights& sight) { sight = {std::min(sight.low, y - foot), std::max(sight.high, y + icon)}; };
        take(all);
        if (std::abs(y - hero) < farAway) take(inSight);
    };
    auto text = [](const char* key) { return services.Strings->GetString(key); };
    if (statueBeside) add(*statueBeside, {{"GoldenGhoulStatue", text("GoldenGhoulStatue"), text("GoldenGhoulStatue_Info")}, ""});
    std::vector<Ref<Trap_Alter>> altars;
    if (!connectAlters.empty() || AreAltarsNew())
        for (auto& altar : services.Grid->curMap->AlterList)
            if (altar && !altar->IsOff && !altar->IsGuarded()) altars.push_back(altar);
    std::ranges::sort(altars, {}, [](auto& altar) { return altar->ThisObject().Position().x; });
    for (auto& altar : altars) {
        const bool isNear = connectAlters.empty() || Holds(connectAlters, altar);
        add(altar->ThisObject(), OfferOf(*altar, isNear));
        offers.back().isNear = isNear;
    }
    for (const auto& way : ways) {
        add(*way.exit, {{Sprite(way.picture), way.name, way.after}, way.takes});
        offers.back().isNear = isBeside(way);
    }
    offers.empty() ? plate.Close() : plate.Tell(std::move(offers), inSight, all);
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
        if (buffs.Has(AlterType::Static) && player->ExistHP() && IsOpenAt(enemy, foe.cell)) buffs.Static(foe);
    }
}
