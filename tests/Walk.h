#pragma once

#include "Play.h"
#include "SleepingManagers.h"
#include "SmallRoom.h"
#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "flow/GameManager.h"

// A hero in small rooms: he begins in the Hall, whose doors lead to the Cellar.
class Walk {
    SleepingManagers others;

public:
    explicit Walk(const std::vector<std::string>& hall, const std::vector<std::string>& cellar = {"###", "#.#", "#E#"}, int doorLeadsTo = 1,
                  const std::string& kind = "MapStage", const std::string& who = "SwordMan") {
        const std::string first = PutRoom("Hall", hall, doorLeadsTo, kind), second = PutRoom("Cellar", cellar, doorLeadsTo);
        PutContent("scenes/Walk.xml", fmt::format(R"(
            <scene>
                <object name="Managers">
                    <object name="Texts"> <StringManager/> </object> <object name="Profile"> <Infomation/> </object>
                    <object name="Clock"> <Manager/> </object> <object name="Inventory"> <InventoryManager/> </object>
                    <object name="Achievements"> <AchieveManager/> </object> <object name="Arcade"> <ArcadeManager/> </object>
                    <object name="Altars"> <AlterManager/> </object> <object name="Artifacts"> <ArtifactManager/> </object>
                    <object name="Priest"> <PriestManager/> </object> <object name="Treasures"> <TreasureManager/> </object>
                    <object name="Book"> <MonsterBookManager/> </object> <object name="Shop"> <MonsterShopManager/> </object>
                    <object name="Abyss"> <AbyssManager/> </object> <object name="Dungeon Master"> <DungeonMasterManager/> </object>
                    <object name="Blessings"> <BuffDebuffManager/> </object> <object name="Pools"> <ObjectPoolManager/> </object>
                    <use template="Sounds"/>
                    <object name="Transitions">
                        <TransitionManager floorTransition="Panel" floorTransitionTextObejct="Text" floorTransitionText="Text" floorTransitionShadowText="Text"
                            screenTransitionBlack="" screenTransitionBlackImage="" screenTransitionWhite="" screenTransitionWhiteImage=""/>
                        <canvas name="Curtains"> <box name="Panel" active="false"/> <text name="Text" active="false"> <CanvasGroup/> </text> </canvas>
                    </object>
                </object>
                <use template="Camera"/>
                <use template="Panels/UIManager" name="Interface"/>
                <object name="Grid"> <GridManager lobbyMap="{0}" lobbyStartMap="{1}" lobbyStartTutorialMap="{1}"/> </object>
                <object name="Heroes">
                    <use template="Heroes/{3}" active="false"/>
                    <use template="Heroes/{2}" active="false"/>
                </object>
                <object name="Game" tag="GameController"> <GameManager playerList="Heroes/*"/> <SwipeDetector/> </object>
            </scene>)", first, second, who, who == "Samurai" ? "Queen" : "Samurai"));
        play.emplace("Walk", pictures);
        hero = services.Game->CurPlayer();
        grid = services.Grid;
        stepTime = hero->StepTime();
    }

    // Puts him there, as if he had always stood there.
    Walk& Stand(int x, int y) {
        const NodeRef node = grid->GetNode(x, y);
        hero->TryTransferNodeOccupancy(node);
        hero->PrevNode = node;
        hero->ThisObject().Position(node->position);
        return *this;
    }
    Walk& Key(const char* key) { play->Key(key); return *this; }
    Walk& Steps(double count) { play->Wait(count * stepTime + 0.02); return *this; }
    std::string Place() const { return fmt::format("{} {}", hero->ThisNode->x, hero->ThisNode->y); }
    Tile& At(int x, int y) const { return *grid->GetNode(x, y)->tile; }

    static inline Play::Pictures pictures = Play::Without;  // With, to look at a test: play->Shot("a.png")
    std::optional<Play> play;
    Ref<Player> hero;
    Ref<GridManager> grid;
    float stepTime = 0;
};
