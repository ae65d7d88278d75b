#pragma once

#include <string>
#include <vector>

#include "data/ArcadeTypes.h"
#include "engine/Enum.h"
#include "engine/draw/Sprite.h"
#include "meta/LeaderBoardObject.h"

ENUM(RunEnd, Lost, StageCleared, StoryEnded, AbyssEyeFell, ArcadeWon);

// What a run was. It is taken once, when the run has ended; its records are stored in the same moment, so nothing that
// happens while the player reads can change or lose them.
struct RunSummary {
    static RunSummary Take(RunEnd end);

    RunEnd end = RunEnd::Lost;
    int stage = 0;
    bool IsDeep() const { return stage >= 10; }      // below the abyss's first hall the abyss keeps its own records
    bool HasRecord() const { return end == RunEnd::ArcadeWon || (end != RunEnd::Lost && stage >= 2); }

    std::string hero, place;                         // as they are shown
    std::string cause, boss;                         // what struck him down, and who fell last: keys of their texts
    bool GaveUp() const { return cause == "GiveUp"; }
    ArcadeMode mode = ArcadeMode::Total;
    float seconds = 0;
    int level = 0, gold = 0, steps = 0, kills = 0, mistakes = 0;
    std::vector<Sprite> blessings;                   // then the synergies

    // Of a dungeon's run. Time and mistakes cost, and only what is left is worth more on a hard way.
    struct Score {
        int gold = 0, kills = 0, time = 0, mistakes = 0, route = 0, level = 0, whole = 0;
        static Score Of(const RunSummary& run, int dungeonLevel);
    } score;
    int route = 0;                                   // the branch that he took, or another way: GridManager::intersection
    int inherited = 0;                               // how often the abyss was entered from a saved fire

    int Result() const;                              // points; an arcade's is its time
    LeaderBoardElements board = LeaderBoardElements::leaderHighScore;
    int bestBefore = 0;
    float bestTimeBefore = 0;                        // 0: none
    bool IsBest() const { return isBest; }

    bool mayRetry = false;                           // with the same hero, at once
    bool hasFire = false;                            // and may go on there,
    int purse = 0, firePurse = 0;                    // gold: what he has now, and what he'd have there

private:
    void CountDeeds() const;
    void KeepRecord();
    void KeepDungeonRecord();
    void KeepAbyssRecord();
    void KeepArcadeRecord();
    bool isBest = false;
};

std::string ClockText(float seconds);                // "1:02:05.5", with small hundredths that are never rounded up
