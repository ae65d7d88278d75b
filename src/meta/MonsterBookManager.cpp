#include "meta/MonsterBookManager.h"

#include <nlohmann/json.hpp>

#include "data/AchieveData.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Script.h"
#include "meta/AchieveManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "ui/BookPanel.h"
#include "ui/GainPopup.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(MonsterBookManager);

SavedTable<MonsterType, int> MonsterBookManager::monsterExperience{"*_Experience"};

// What the book proves counts as achieved, too.
void MonsterBookManager::OnFirstFrame() {
    using enum MonsterType;
    monsterExperience[AbyssEyeHand] = 0;       // belongs to the eye
    const struct { Achieve what; std::vector<MonsterType> slain; } proofs[] = {
        {Achieve::ClearGorgonCount, {Gorgon}}, {Achieve::ClearVoidKnightCount, {VoidKnight}}, {Achieve::ClearGaurdianCount, {Gaurdian}},
        {Achieve::ClearFakeBossCount, {Prince, Princess}}, {Achieve::ClearBossCount, {Gorgon, VoidKnight, Gaurdian, Prince, Princess}}};
    for (auto& [what, slain] : proofs) {
        int count = 0;
        for (MonsterType kind : slain) count += monsterExperience[kind];
        if (count > AchieveManager::AchieveCount[what]) services.Achievements->AchieveCountSet(what, count);
    }
}

int MonsterBookManager::LevelOf(MonsterType kind) {
    return static_cast<int>(std::ranges::count_if(needCount, [slain = monsterExperience[kind]()](int needed) { return slain >= needed; }));
}

void MonsterBookManager::Slay(MonsterType kind) {
    const int before = LevelOf(kind);
    ++monsterExperience[kind];
    if (LevelOf(kind) == before) return;
    services.Ui->EnemyLevelUp(kind, LevelOf(kind));
    services.Ui->ShowNewPin(UnderPanel::MonsterBook);
}

template <class Page>
static std::vector<MonsterType> KindsOf() {
    std::vector<MonsterType> kinds;
    for (Page kind : Kinds<Page>()) kinds.push_back(*Same<MonsterType>(kind));
    return kinds;
}

std::vector<std::vector<MonsterType>> MonsterBookManager::Pages() {
    std::vector<std::vector<MonsterType>> pages = {
        KindsOf<Stage1_Monster>(), KindsOf<Stage2_Monster>(), KindsOf<Stage3_Monster>(), KindsOf<Stage4_Monster>(), KindsOf<Stage5_Monster>(),
        KindsOf<Stage6_Monster>(), KindsOf<Stage7_Monster>(), KindsOf<Stage8_Monster>(), KindsOf<Stage9_Monster>(), KindsOf<Arcade_Monster>()};
    const bool isPrince = services.Progression->DungeonMasterType() == DungeonMaster::Prince;
    for (auto& page : pages) std::erase(page, isPrince ? MonsterType::Prince : MonsterType::Princess);
    return pages;
}

// ---- Rewards ----

static const auto& Rewards() { return RecordOf<AchieveData>().rewards; }

bool MonsterBookManager::IsRewardDue(int reward) const {
    return reward >= 0 && reward < static_cast<int>(std::size(taken)) && taken[reward] == 0 && services.Grid->IsAtHome() &&
           services.Achievements->MaxAchieveCount() >= Rewards().at(static_cast<std::size_t>(reward)).medals;
}

void MonsterBookManager::GetMaxAchieveReward(int reward) {
    if (!IsRewardDue(reward)) return;
    const auto& [medals, gold, skinTokens, hourglasses] = Rewards()[static_cast<std::size_t>(reward)];
    Buy({}, [&] {
        services.Progression->AddGold(gold);
        services.Inventory->AddItem(InventoryItemType::SkinToken, skinTokens);
        services.Inventory->AddItem(InventoryItemType::Hourglass, hourglasses);
        taken[reward] = 1;
    });
    services.Achievements->AchieveCountAdd(Achieve::GetGold, gold);
    services.Sound->PlayOneShotSFX(services.Sound->boxOpenSFX);
    constexpr float shownFor = 10;             // s
    services.Ui->Get<GainPopup>().Show("AchiveReward", {Prize::Gold(gold), {InventoryItemType::SkinToken, skinTokens}, {InventoryItemType::Hourglass, hourglasses}},
                                       "Portrait_Chest", shownFor);
}

void MonsterBookManager::OpenMonsterBook() { services.Ui->Get<BookPanel>().OpenAt(Book::Monsters); }
void MonsterBookManager::OpenAchieveBook() { services.Ui->Get<BookPanel>().OpenAt(Book::Medals); }

// ---- For programs ----

static const ScriptState medalState([](nlohmann::json& state) {
    if (!services.Achievements) return;
    nlohmann::json medals = nlohmann::json::object();
    for (Achieve kind : Kinds<Achieve>())
        if (const int tier = services.Achievements->TierOf(kind)) medals[std::string(Name(kind))] = tier;
    state["medals"] = medals;
});
