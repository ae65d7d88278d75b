#pragma once

#include "data/ArcadeTypes.h"
#include "data/OfferTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "engine/Records.h"

// What makes a mode of the arcade another game. They stand in the order of ArcadeMode.
struct ArcadeData {
    FIELD(std::string, stage, "");                    // the text that names it where others name the stage
    FIELD(int, room, 1);                              // its first one: 1 the dungeon's start, 2 the abyss's, 10 the arena
    FIELD(PlayerType, notFor, PlayerType::Total);     // a hero who would have no chance, or no game
    FIELD(std::vector<AlterType>, blessings, {});     // that he begins with, and keeps: nothing makes others of them
    FIELD(std::vector<AlterType>, banned, {});        // that no altar offers
    FIELD(ArcadeMode, bannedAs, ArcadeMode::Total);   // instead: the same as there
    FIELD(std::vector<SynergyType>, noSynergies, {});  // that would take what he has to keep
    FIELD(bool, rage, false);                         // one blow fells anything, the hero too
    FIELD(bool, onlyRainbows, false);                 // all altars and fires give the blessing that is another one on each floor
    FIELD(bool, specialRooms, true);
    FIELD(std::string, master, "");                   // the palace's master has this record there; empty: his own
    FIELD(int, stars, 1);                             // how hard it is
    FIELD(int, skinTokens, 0);                        // for each time it is won
};
