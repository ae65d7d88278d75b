#include "characters/Player.h"
#include "characters/PlayerMapChange.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/PlayerTypes.h"
#include "dungeon/AbyssRun.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapSpecial.h"
#include "flow/AbyssManager.h"
#include "flow/GameManager.h"
#include "meta/Buy.h"
#include "platform/Manager.h"
#include "platform/ProgressionFunnel.h"
#include "ui/UIManager.h"

static void Keep(auto& saved, const auto& list) {
    if (list.empty()) saved.Forget();
    else saved = list;
}

void GridManager::AbyssMiddleSave() {
    std::vector<AlterType> blessings;
    for (const auto& slot : services.Buffs->run.slots) blessings.push_back(slot.isRainbow ? AlterType::RainbowQuestionmark : slot.kind);
    Keep(AbyssRun::blessings, blessings);
    Keep(AbyssRun::synergies, services.Buffs->run.synergies);
    AbyssMiddleSaveSelectedStage = selectedStage;
    AbyssRun::date = services.ServerTime->ServerTimeNow().Text("%Y-%m-%d %H:%M");
    int floors = 0;
    for (int stage = 9; stage < selectedStage; ++stage) floors += GetStageCount(stage) - 1;
    AbyssRun::floor = floors;

    Player& hero = *services.Game->CurPlayer();
    std::vector<std::string> words{std::string(Name(hero.playerType))};
    for (const int* deed : hero.Deeds()) words.push_back(std::to_string(*deed));
    AbyssRun::hero = words;
    ProgressionFunnel::CheckpointSaved();
}

void GridManager::AbyssMiddleSaveClear() {
    AbyssMiddleSaveSelectedStage.Forget();
    AbyssRun::blessings.Forget();
    AbyssRun::synergies.Forget();
    AbyssRun::date.Forget();
    AbyssRun::floor.Forget();
    AbyssRun::hero.Forget();
    if (const auto start = curMap.As<MapAbyssStart>(); start && start->priestMarkObject) start->priestMarkObject->SetActive(false);
}

// The stage was entered on the way here, and the hero began afresh. Now he stands in the room, and can be given what he held.
void GridManager::AbyssMiddleSaveLoad() {
    Player& hero = *services.Game->CurPlayer();
    if (hero.TakesBlessing()) {
        services.Buffs->Regain(AbyssRun::blessings, AbyssRun::synergies);
        if (hero.LivesOnOnePoint()) {
            hero.SetLife(1);
            if (!hero.FightsOnShield()) hero.SetShield(0);
        }
    }
    const auto& words = AbyssRun::hero();
    const auto deeds = hero.Deeds();
    if (!words.empty() && words[0] == Name(hero.playerType))
        for (std::size_t i = 0; i < deeds.size() && i + 1 < words.size(); ++i)
            if (int count = 0; ReadSaved(words[i + 1], count)) *deeds[i] = count;
    ++AbyssMiddleSaveLoadCount;
}

std::vector<Kind> GridManager::AbyssMiddleSaveHeld() {
    std::vector<Kind> held;
    if (!services.Game->CurPlayer()->TakesBlessing()) return held;
    for (SynergyType synergy : AbyssRun::synergies()) held.push_back(synergy);
    for (AlterType blessing : AbyssRun::blessings())
        if (HeldBlessings::ComesBack(blessing)) held.push_back(blessing);
    return held;
}

int GridManager::AbyssMiddleSavePrice() const {
    return AbyssManager::middleSaveLoadPrice * std::max(static_cast<int>(AbyssMiddleSaveHeld().size()), 1);
}

// He pays when nothing can fail any more.
bool GridManager::AbyssMiddleSaveGoOn() {
    const Price price{.gold = AbyssMiddleSavePrice()};
    if (!CanPay(price)) return services.Ui->OpenNotEnoughGoldPopup(price.gold), false;
    services.Game->CurPlayer()->Beside<PlayerMapChange>()->Leave(Int(NeutralMap::CheckpointMap), 0, [price] { return Buy(price, [] {}); });
    return true;
}
