#pragma once

#include "Play.h"
#include "characters/Player.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Store.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"

// The game itself, once its camp can be played, for one who has been through the guides.
class Camp {
public:
    Camp() { play.Until(&IsPlaying); }

    static bool IsPlaying() {
        return services.Game && services.Game->FloorStart() && !services.Transitions->isTransition;
    }
    // What lies before the papers, and after them, he doesn't watch.
    static bool IsPaperOpen(Play& play) {
        const nlohmann::json ending = play.State().value("ending", nlohmann::json::object());
        for (const char* button : {"Skip", "Strike"})
            if (ending.contains("scene") && play.Shows(button)) play.Press(button);
        return ending.value("open", false);
    }
    // Once his run has ended he reads what it was, paper by paper, and goes home.
    static void Return(Play& play, double seconds = 30) {
        auto isHome = [] { return IsPlaying() && Room().mapIndex == 0; };
        while (!isHome() && !testing::Test::HasFailure()) {
            play.Until([&] { return IsPaperOpen(play) || isHome(); }, seconds);
            if (!isHome()) play.Press(play.Shows("ToCamp") ? "ToCamp" : "Next").Wait(0.1);
        }
    }
    static GridManager& Grid() { return *services.Grid; }
    static Map& Room() { return *Grid().curMap; }
    static Player& Hero() { return *services.Game->CurPlayer(); }
    static Tile& At(int x, int y) { return *Grid().GetNode(x, y)->tile; }

    // Puts him there, as if he had always stood there.
    static void Stand(int x, int y) {
        const NodeRef node = Grid().GetNode(x, y);
        Hero().TryTransferNodeOccupancy(node);
        Hero().PrevNode = node;
        Hero().ThisObject().Position(node->position);
    }

    // He strikes about as hard as who got to that stage. In the later ones he hits harder: no blessing strikes for him.
    static void Grow(int stage) {
        constexpr int damages[] = {6, 8, 8, 12, 8, 24, 8, 32, 46, 46, 56, 66, 76, 76, 76, 76};
        Hero().AttackDamagePlus = damages[stage] - Hero().AttackDamage;
    }

private:
    struct BeyondTheGuides {
        BeyondTheGuides() {
            Store::SetInt("Tutorial", 4);
            Store::SetInt("TutorialDie", 2);
            Store::SetInt("SelectedStage", 1);
            for (NPCType npc : Kinds<NPCType>()) Store::SetInt(std::string(Name(npc)) + "DialogIndex", -1);  // he knows them all
        }
    } beyondTheGuides;

public:
    Play play{"Bootstrap"};
};
