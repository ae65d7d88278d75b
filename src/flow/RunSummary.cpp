#include "flow/RunSummary.h"

#include <fmt/format.h>

#include <cmath>

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/MonsterTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "meta/LeaderBoardObject.h"
#include "platform/ProgressionFunnel.h"
#include "ui/UIManager.h"

constexpr int killWorth = 60, secondWorth = 6, flawless = 1000, mistakeCost = 300, mostMistakes = 10;
constexpr float routeRates[] = {0.1f, 0.3f, 0.2f, 0, 0.1f};  // by route
constexpr int fewKills = 10;                        // a pacifist's run has no more

static Saved<int> bestScore{"BestScore"}, bestAbyssScore{"AbyssBestLevelScore"};
static Saved<int> olderAbyssScore{"AbyssBestScore"};  // counted otherwise, before the abyss had levels

std::string ClockText(float seconds) {
    const int hundredths = static_cast<int>(std::floor(seconds * 100 + 0.001f)), rest = hundredths % 6000;
    std::string text = fmt::format("{}:{:02}:{:02}", hundredths / 360000, hundredths / 6000 % 60, rest / 100);
    if (rest % 10) text += fmt::format("<size=60%>.{:02}</size>", rest % 100);
    else if (rest % 100) text += fmt::format("<size=60%>.{}</size>", rest % 100 / 10);
    return text;
}

static std::string PlaceOf(const GridManager& grid) {
    Map& room = *grid.curMap;
    if (room.mapType == MapType::MapIntersection) return room.StageName();  // between the stages
    for (const char* hall : {"AbyssMaster", "AbyssEye"})  // beyond the last stage that has a name
        if (grid.isBossMap && room.ThisObject().name.ends_with(hall)) return services.Strings->GetString(std::string("ResultMapName_") + hall);
    return services.Ui->GetStageTextResult() + " - " + (services.Arcade->PlaysWaves() ? services.Arcade->GetWaveName() : services.Ui->GetFloorText());
}

// Who came back changed is called by his own name.
static std::string CauseOf(const Ref<Player>& hero) {
    const std::string& cause = services.Progression->BeHit;
    const Ref<Enemy> slayer = hero ? hero->attackedEnemy : nullptr;
    return slayer && cause == Name(slayer->enemyType) ? slayer->KnownAs() : cause;
}

RunSummary RunSummary::Take(RunEnd end) {
    const GameManager& game = *services.Game;
    const GridManager& grid = *services.Grid;
    const BuffDebuffManager& buffs = *services.Buffs;
    Infomation& profile = *services.Progression;

    RunSummary run;
    run.end = end;
    run.stage = grid.selectedStage;
    run.hero = services.Strings->GetString(profile.CurPlayerSkinName());
    run.place = end == RunEnd::ArcadeWon ? services.Strings->GetString(ArcadeManager::TitleOf(services.Arcade->played)) : PlaceOf(grid);
    run.cause = CauseOf(game.CurPlayer());
    run.boss = profile.ClearBoss;
    run.mode = services.Arcade->played;
    run.seconds = game.stageTimer;
    const bool isOfAbyss = end == RunEnd::Lost ? grid.IsInAbyss() : run.IsDeep();
    run.level = isOfAbyss ? services.Abyss->AbyssLevel : services.DungeonMaster->DungeonLevel();
    run.gold = game.stageGetGold, run.steps = game.stageMoveTile, run.kills = game.stageKill, run.mistakes = game.stageMistake;
    for (auto& held : buffs.run.slots) run.blessings.push_back(Sprite(PictureOf(held.kind)));
    for (SynergyType synergy : buffs.Synergies()) run.blessings.push_back(Sprite(PictureOf(synergy)));
    run.route = grid.intersection;
    run.inherited = grid.AbyssMiddleSaveLoadCount();
    run.mayRetry = run.stage >= 1 && !services.Arcade->PlaysArcade() && profile.tutorialDie == 2;
    run.hasFire = game.checkPointMap && !services.Arcade->PlaysArcade();
    run.purse = profile.Gold(), run.firePurse = profile.CheckPointGold;

    if (end == RunEnd::Lost) {
        profile.isDie = true;
        ProgressionFunnel::Result(run.GaveUp() ? "give_up" : "death");
    } else if (end != RunEnd::ArcadeWon) {
        ProgressionFunnel::EndRun("clear");
        run.CountDeeds();
    }
    run.KeepRecord();
    return run;
}

// ---- Records ----

RunSummary::Score RunSummary::Score::Of(const RunSummary& run, int dungeonLevel) {
    Score score{.gold = run.gold, .kills = run.kills * killWorth, .time = secondWorth * static_cast<int>(std::ceil(run.seconds))};
    score.mistakes = run.mistakes == 0 ? flawless : -mistakeCost * std::min(run.mistakes, mostMistakes);
    const int base = std::max(0, score.gold + score.kills + score.mistakes - score.time);
    const auto rate = static_cast<std::size_t>(run.route);
    if (run.stage >= 2 && rate < std::size(routeRates)) score.route = static_cast<int>(std::ceil(routeRates[rate] * static_cast<float>(base)));
    score.level = static_cast<int>(std::ceil(static_cast<float>(base) * 0.01f * static_cast<float>(dungeonLevel)));
    score.whole = base + score.route + score.level;
    return score;
}

int RunSummary::Result() const { return IsDeep() ? std::max(0, level * 10 - inherited) : score.whole; }

// What only a run that was won can achieve
void RunSummary::CountDeeds() const {
    AchieveManager& deeds = *services.Achievements;
    const int time = static_cast<int>(seconds);
    auto faster = [&](Achieve what) {
        if (const int before = deeds.AchieveCount[what]; before == 0 || time < before) deeds.AchieveCountSet(what, time);
    };
    if (IsDeep()) {
        deeds.AchieveCountAdd(Achieve::ClearAbyssCount, 1);
        faster(Achieve::FastAbyssClear);
        if (level >= 100) deeds.AchieveCountSet(Achieve::NoAlterAbyss, 1);
    } else if (stage >= 2) {
        if (!services.DungeonMaster->UsedShortCut()) faster(Achieve::FastClear);
        if (services.Buffs->run.slots.empty()) deeds.AchieveCountSet(Achieve::NoAlter, 1);
    }
    if (stage >= 2 && kills <= fewKills) deeds.AchieveCountSet(Achieve::NoAttack, 1);
}

void RunSummary::KeepRecord() {
    if (!HasRecord()) return;
    if (end == RunEnd::ArcadeWon) KeepArcadeRecord();
    else if (IsDeep()) KeepAbyssRecord();
    else KeepDungeonRecord();
}

void RunSummary::KeepDungeonRecord() {
    score = Score::Of(*this, level);
    bestBefore = bestScore;
    LeaderBoardObject::SubmitScore(board, score.whole);
    isBest = bestBefore < score.whole;
    if (isBest) bestScore = score.whole;
    if (services.Achievements->AchieveCount[Achieve::HighScore] < score.whole)  // the games service may know of a better one
        services.Achievements->AchieveCountSet(Achieve::HighScore, score.whole);
}

void RunSummary::KeepAbyssRecord() {
    board = LeaderBoardElements::abyssLevel;
    olderAbyssScore.Forget();
    bestBefore = bestAbyssScore;
    if (level >= 1 && Result() >= 1) LeaderBoardObject::SubmitScore(board, Result());
    isBest = bestBefore < Result();
    if (isBest) bestAbyssScore = Result();
}

void RunSummary::KeepArcadeRecord() {
    constexpr float never = 100000;
    if (mode == ArcadeMode::Total) return;  // a script has led here
    ArcadeManager::KeepWin(mode);
    board = BoardOf(mode);
    Saved<float>& best = ArcadeManager::BestTime(mode);
    bestTimeBefore = best < 1 ? 0 : static_cast<float>(best);
    LeaderBoardObject::SubmitScore(board, static_cast<std::int64_t>(std::ceil(seconds * 1000)));
    isBest = seconds < (bestTimeBefore > 0 ? bestTimeBefore : never);
    if (isBest) best = seconds;
}
