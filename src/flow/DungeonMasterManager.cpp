#include "flow/DungeonMasterManager.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "data/ItemTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapLobby.h"
#include "engine/Random.h"
#include "engine/draw/WorldText.h"
#include "flow/GameManager.h"
#include "meta/AchieveManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "save/StoredForms.h"
#include "ui/UIManager.h"

COMPONENT(DungeonMasterManager);

constexpr int needsInAll = 3, firstDrawnLevel = 10;

// By NeedEssence, for each level up to the ninth, and for all further ones
constexpr int needLevelUpEssence[firstDrawnLevel - 1][6] = {
    {5, 3, 1, 0, 0, 0}, {5, 3, 1, 0, 0, 0}, {10, 5, 3, 0, 0, 0}, {10, 5, 3, 0, 0, 0}, {10, 5, 0, 3, 0, 0},
    {10, 5, 0, 3, 0, 0}, {10, 5, 0, 0, 3, 0}, {10, 5, 0, 0, 3, 0}, {15, 10, 0, 0, 0, 5}};
constexpr int needEssenceCount[] = {20, 15, 5, 5, 5, 10};
constexpr int needGold[] = {500, 1000, 3000, 5000, 10000, 10000};  // for each ten levels

int DungeonMasterManager::DungeonLevel() const { return ofRun > 0 ? ofRun() : std::clamp(chosen(), 1, dungeonMaxLevel); }

DungeonRules::DungeonRules(int level)
    : EnemyHPRate(1 + 0.3f * static_cast<float>(level / 5)),
      EnemyShieldRate(level < 3 ? 0 : static_cast<float>((level - 2) / 5 + 1)),
      EnemyAttackDamage(level / 20),
      GoldRate(1 + 0.02f * static_cast<float>(level - 1)),
      SpecialRoomRate(static_cast<float>(level / 5)),
      StoneMax(5 * (level / 10)) {
    if (level == DungeonMasterManager::dungeonMaxLevel) EnemyAttackDamage = 3, GoldRate = 2, StoneMax = 30;
}

// ---- What the next one needs ----

// Of the names that are joined by "_", those that can be used. Damaged ones are drawn anew.
static std::vector<NeedEssence> Parsed(std::string_view text) {
    std::vector<NeedEssence> essences;
    for (std::size_t start = 0; start < text.size() && essences.size() < needsInAll;) {
        const std::size_t end = std::min(text.find('_', start), text.size());
        const auto known = ReadKind(text.substr(start, end - start), lastOf<NeedEssence>);  // old saves have numbers
        if (known && std::ranges::find(essences, *known) == essences.end()) essences.push_back(*known);
        start = end + 1;
    }
    return essences;
}

void DungeonMasterManager::DrawNeeds() {
    std::vector<NeedEssence> essences = Parsed(needEssences()), others = Kinds<NeedEssence>();
    std::erase_if(others, [&](NeedEssence essence) { return std::ranges::find(essences, essence) != essences.end(); });
    Random::Shuffle(others);
    while (essences.size() < needsInAll) essences.push_back(others.back()), others.pop_back();
    std::string text;
    for (NeedEssence essence : essences) text.append(text.empty() ? "" : "_").append(Name(essence));
    needEssences = text;
}

std::vector<DungeonMasterManager::Need> DungeonMasterManager::Needs() const {
    const int level = DungeonLevel();
    std::vector<Need> needs;
    for (NeedEssence essence : level < firstDrawnLevel ? Kinds<NeedEssence>() : Parsed(needEssences())) {
        const int count = level < firstDrawnLevel ? needLevelUpEssence[level - 1][Int(essence)] : needEssenceCount[Int(essence)];
        if (count > 0) needs.push_back({essence, count, usedEssence[essence]});
    }
    return needs;
}

bool DungeonMasterManager::IsOffered() const {
    return std::ranges::all_of(Needs(), [](const Need& need) { return need.offered >= need.count; });
}

void DungeonMasterManager::UseEssence(int i) {
    if (DungeonLevel() >= dungeonMaxLevel) return;
    const auto [essence, count, offered] = Needs().at(static_cast<std::size_t>(i));
    const InventoryItemType item = *Same<InventoryItemType>(essence);
    const int given = std::min(services.Inventory->GetItemCount(item), count - offered);
    if (given < 1) return;
    Buy({.items = {{item, given}}}, [&] { usedEssence[essence] += given; });
}

int DungeonMasterManager::NeedGold() const { return needGold[DungeonLevel() / 10]; }

// ---- Another level ----

void DungeonMasterManager::DungeonLevelUp() {
    if (DungeonLevel() >= dungeonMaxLevel || !IsOffered()) return;
    auto give = [this] {
        for (NeedEssence essence : Kinds<NeedEssence>()) usedEssence[essence] = 0;
        Keep(DungeonLevel() + 1);
    };
    if (Buy({.gold = NeedGold()}, give)) Follow();
}

void DungeonMasterManager::DungeonLevelChange(int level) {
    if (level < 1 || level > dungeonMaxLevel || level == DungeonLevel()) return;
    Buy({}, [this, level] {
        for (NeedEssence essence : Kinds<NeedEssence>()) {
            if (usedEssence[essence] > 0) services.Inventory->AddItem(*Same<InventoryItemType>(essence), usedEssence[essence]);
            usedEssence[essence] = 0;
        }
        Keep(level);
    });
    Follow();
}

void DungeonMasterManager::Keep(int level) {
    chosen = level;
    needEssences.Forget();
    if (level >= firstDrawnLevel) DrawNeeds();
    RaiseRecord();
}

void DungeonMasterManager::Follow() {
    services.Artifacts->Init();
    services.Game->CurPlayer()->Init();
    DundeonLevelUIInit();
}

int DungeonMasterManager::HighestLevel() const { return std::clamp(services.Achievements->AchieveCount[Achieve::DungeonLevel](), 1, dungeonMaxLevel); }

void DungeonMasterManager::RaiseRecord() {
    if (services.Achievements->AchieveCount[Achieve::DungeonLevel] < DungeonLevel()) services.Achievements->AchieveCountSet(Achieve::DungeonLevel, DungeonLevel());
}

// ---- Start ----

void DungeonMasterManager::OnCreated() {
    Singleton::OnCreated();
    if (DungeonLevel() >= firstDrawnLevel) DrawNeeds();
}

void DungeonMasterManager::OnFirstFrame() {
    RaiseRecord();
    DundeonLevelUIInit();
}

void DungeonMasterManager::DundeonLevelUIInit() {
    const auto camp = services.Grid->curMap.As<MapLobby>();
    if (camp && camp->dungeonLevelObject) {
        camp->dungeonLevelObject->SetActive(services.Grid->selectedStage > 0);
        if (const auto text = camp->dungeonLevelObject->FindBelow<WorldText>()) text->Text(fmt::format("{:02}", DungeonLevel()));
    }
    services.Ui->StageNameSet();
}
