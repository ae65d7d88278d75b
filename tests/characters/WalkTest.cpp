#include "Walk.h"
#include "characters/FollowCamera.h"
#include "characters/PlayerMapChange.h"
#include "characters/PlayerMove.h"
#include "characters/SwipeDetector.h"
#include "combat/Bless.h"
#include "combat/Blessing.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/PlayerTypes.h"
#include "dungeon/Door.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapIntersection.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Input.h"
#include "engine/Store.h"
#include "engine/draw/Screen.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"

namespace {

// ---- Steps ----

TEST(Walk, KeysAndSwipesLeadFromCellToCell) {
    Walk walk({"#####", "#...#", "#...#", "#####"});
    walk.Stand(1, 1).Key("Up");
    EXPECT_EQ(walk.Place(), "1 2");
    EXPECT_LT(walk.hero->ThisObject().Position().y, 2) << "he is on his way";
    walk.Steps(1);
    EXPECT_EQ(walk.hero->ThisObject().Position(), (Vec2{1, 2}));

    struct Swipe { const char* name; int x, y; const char* place; } swipes[] = {
        {"right", 100, 10, "2 2"}, {"too short", 27, 0, "2 2"}, {"down, as the window counts", 20, 90, "2 1"}, {"into the wall", 0, 90, "2 1"},
        {"neither of both", 80, 80, "2 1"}, {"left", -60, 0, "1 1"}};
    for (auto& swipe : swipes) {
        walk.play->Drag(270, 500, 270 + swipe.x, 500 + swipe.y, 0.05);
        walk.Steps(1);
        EXPECT_EQ(walk.Place(), swipe.place) << swipe.name;
    }
    Screen::Resize(1707, 960);
    for (auto [way, place] : {std::pair{40, "2 1"}, {-40, "1 1"}}) {
        walk.play->Drag(800, 500, 800 + way, 500, 0.05);
        walk.Steps(1);
        EXPECT_EQ(walk.Place(), place) << "a full screen needs no longer swipes";
    }
    Screen::Resize(540, 960);
    for (auto [key, isFlipped] : {std::pair{"Right", true}, {"Left", false}}) {
        walk.Key(key).Steps(1);
        EXPECT_EQ(walk.hero->thisRenderer->flipX, isFlipped) << "he looks where he goes, and is drawn looking left";
    }
    Bless(AlterType::Reverse);
    walk.hero->isReverse = true;
    EXPECT_EQ(walk.Key("Down").Steps(1).Place(), "1 2") << "reversed twice is reversed once";
}

TEST(Walk, HeroesStandInTheSceneInAnyOrder) {
    Walk walk({"###", "#.#", "###"});
    const auto& heroes = services.Game->playerList;
    EXPECT_EQ(walk.hero->playerType, PlayerType::SwordMan);
    EXPECT_FALSE(heroes.at(Int(PlayerType::Archer)));
    EXPECT_EQ(heroes.at(Int(PlayerType::Samurai))->playerType, PlayerType::Samurai);
}

TEST(Walk, AKeyLetGoDuringATouchIsForgotten) {
    Walk walk({"####", "#..#", "#..#", "####"});
    walk.Stand(1, 1);
    EXPECT_EQ(Script::Do("press S"), "ok");
    walk.play->Wait(0.05);
    Input::Finger(0, Input::Phase::Began, {270, 500});
    walk.play->Wait(0.05);
    EXPECT_EQ(Script::Do("release S"), "ok");
    walk.play->Wait(0.05);
    Input::Finger(0, Input::Phase::Ended, {270, 500});
    walk.play->Wait(0.05);
    EXPECT_EQ(walk.Key("Up").Steps(1).Place(), "1 2");
}

TEST(Walk, KeysPlayedInTurnMayOverlap) {
    struct Case { const char *events, *place; } cases[] = {
        {"press W,press D,release W,release D", "2 2"}, {"press W,press D,release D,release W", "1 2"}, {"press D,press W,release D,release W", "2 2"},
        {"press W,stun,press D,release W,wake,release D", "2 1"}};
    for (auto& test : cases) {
        Walk walk({"#####", "#...#", "#...#", "#...#", "#####"});
        walk.Stand(1, 1);
        std::istringstream events(test.events);
        for (std::string event; std::getline(events, event, ',');) {
            if (event == "stun" || event == "wake") walk.hero->Stun = event == "stun";
            else EXPECT_EQ(Script::Do(event), "ok");
            walk.play->Wait(0.05);
        }
        EXPECT_EQ(walk.Steps(3).Place(), test.place) << test.events;
    }
}

TEST(Walk, ASwipeThatComesTooEarlyWaits) {
    Walk walk({"######", "#...o#", "#. ..#", "#....#", "######"});
    walk.Stand(1, 1).Key("Up").Key("Up");
    EXPECT_EQ(walk.Place(), "1 2");
    EXPECT_EQ(walk.Steps(2).Place(), "1 3");

    const float delay = std::exchange(walk.hero->AttackDelayTime, 0.2f);
    EXPECT_EQ(walk.Stand(1, 1).Key("Up").Key("Up").Steps(2).Place(), "1 3") << "also while he strikes more quickly than he walks";
    walk.hero->AttackDelayTime = delay;

    walk.Stand(1, 3).Key("Down").Key("Right").Steps(2);
    EXPECT_EQ(walk.Place(), "1 2") << "but not one into a hole";

    walk.Stand(1, 1);
    walk.hero->thisPlayerMove->RestartActionLockRoutines();
    walk.Key("Up");
    EXPECT_EQ(walk.Place(), "1 1");
    walk.play->Wait(0.1 + std::max(walk.stepTime, 0.01f));
    EXPECT_EQ(walk.Place(), "1 2") << "a step is allowed before the next blow";

    walk.Stand(1, 1);
    walk.hero->thisPlayerMove->StopActionLockRoutines();
    walk.hero->isMoveable = walk.hero->isAttackable = false;
    walk.Key("Up").play->Wait(walk.hero->GetAttackDelay());
    walk.hero->isMoveable = walk.hero->isAttackable = true;
    EXPECT_EQ(walk.Steps(1).Place(), "1 1") << "and not for ever";

    Bless(AlterType::Halo);
    walk.hero->isMoveable = walk.hero->isAttackable = false;
    walk.Key("Up");
    walk.hero->FinishOff();
    walk.play->Until([&] { return walk.hero->ExistHP() && !walk.hero->IsDie; });
    EXPECT_EQ(walk.Steps(2).Place(), "1 1") << "it dies with him";
}

TEST(Walk, IceCarriesHimOn) {
    Walk walk({"########", "#.***.##", "#.**#.##", "#.** ..#", "########"});
    EXPECT_EQ(walk.Stand(1, 3).Key("Right").Steps(5).Place(), "5 3") << "to the first firm cell";
    EXPECT_EQ(walk.Stand(1, 2).Key("Right").Steps(4).Place(), "3 2") << "up to a wall";
    EXPECT_FALSE(walk.hero->slideOn);
    EXPECT_EQ(walk.Key("Left").Steps(4).Place(), "1 2") << "and he can go on";

    walk.Stand(1, 3).Key("Right");
    Bless(AlterType::AntiSlip);  // on the way
    EXPECT_EQ(walk.Steps(3).Place(), "2 3");
    EXPECT_EQ(walk.Key("Right").Steps(1).Place(), "3 3") << "what changed during a step locks nobody";

    services.Buffs->ClearBuffDebuff();
    const int hp = walk.hero->HP();
    walk.Stand(1, 1).Key("Right").Steps(8);
    walk.play->Wait(1.5);
    EXPECT_LT(walk.hero->HP(), hp) << "into a hole, it hurts";
    EXPECT_EQ(walk.Place(), "3 1") << "and leaves him at its edge";
    EXPECT_EQ(walk.At(3, 1).TileTrigger, TileTrigger::Empty);
}

TEST(Walk, WhoStopsOnIceReadsOfTheAltarBesideHim) {
    Walk walk({"#####", "#.**A", "#####"});
    walk.Stand(1, 1).Key("D").Steps(2.5);
    EXPECT_EQ(walk.Place(), "3 1");
    EXPECT_TRUE(services.Ui->Get<OfferPlate>().ThisObject().IsActive());
}

TEST(Walk, WhoDiesOnIceGetsUpWhereHeFell) {
    for (const char* who : {"SwordMan", "Ghoul"}) {        // one is raised, the other gets up by himself
        SCOPED_TRACE(who);
        Store::SetText("SelectedPlayerType", who);
        Walk walk({"########", "#.****.#", "########"}, {"###", "#.#", "#E#"}, 1, "MapStage", who);
        Bless(AlterType::Halo);
        walk.Stand(1, 1).Key("Right").Steps(1.5);
        const std::string place = walk.Place();
        Tile& tile = *walk.hero->ThisNode->tile;
        walk.hero->FinishOff();
        EXPECT_EQ(tile.ActiveCharacter(), nullptr) << "who asks finds nobody alive";
        walk.play->Until([&] { return walk.hero->ExistHP() && !walk.hero->IsDie; });
        EXPECT_EQ(walk.Place(), place);
        EXPECT_FALSE(tile.IsMovableTileEnemy()) << "the cell is his again";
        for (int x = 1; x < 7; ++x) EXPECT_EQ(walk.At(x, 1).TileTrigger, TileTrigger::Empty) << x;
    }
}

TEST(Walk, WhoGetsUpOverAHoleFalls) {
    Store::SetText("SelectedPlayerType", "Ghoul");
    Walk walk({"#####", "#...#", "#####"}, {"###", "#.#", "#E#"}, 1, "MapStage", "Ghoul");
    walk.Stand(2, 1);
    walk.hero->FinishOff();
    walk.At(2, 1).TileType = TileType::Empty;
    walk.play->Wait(4);
    EXPECT_NE(walk.Place(), "2 1");
}

TEST(Walk, WhoIsKilledOnHisWayIntoAHoleGetsUpBesideIt) {
    Store::SetText("SelectedPlayerType", "Ghoul");
    Walk walk({"#####", "#.. #", "#####"}, {"###", "#.#", "#E#"}, 1, "MapStage", "Ghoul");
    walk.Stand(2, 1).Key("Right").play->Wait(0.05);
    walk.hero->FinishOff();
    walk.play->Until([&] { return walk.hero->ExistHP(); }).Wait(1);
    EXPECT_EQ(walk.Place(), "2 1");
    EXPECT_EQ(walk.Key("Left").Steps(1).Place(), "1 1") << "and can go on";
}

// A guardian's hand dashes over who lies there.
TEST(Walk, TheCellWhereHeFellIsFreeAgain) {
    Walk walk({"#####", "#...#", "#####"});
    Bless(AlterType::Halo);
    walk.Stand(2, 1);
    walk.hero->FinishOff();
    const Ref<Enemy> slime = services.ObjectPools->PopFromPool(SpawnEnemyType::Slime, {1, 1}, &services.Grid->curMap->ThisObject())->Find<Enemy>();
    slime->Frozen = true;
    ASSERT_TRUE(slime->TryTransferNodeOccupancy(walk.grid->GetNode(2, 1)));
    walk.play->Until([&] { return walk.hero->ExistHP() && !walk.hero->IsDie; });
    EXPECT_NE(walk.Place(), "2 1");
    services.ObjectPools->PushToPool(&slime->ThisObject());
    EXPECT_TRUE(walk.At(2, 1).IsMovableTile());
}

TEST(Walk, ASwampTakesOneStep) {
    Walk walk({"######", "#.~.~#", "######"});
    EXPECT_EQ(walk.Stand(2, 1).Key("Right").Steps(1).Place(), "2 1");
    EXPECT_EQ(walk.At(2, 1).TileType, TileType::Floor);
    EXPECT_EQ(walk.Key("Right").Steps(1).Place(), "3 1");

    Bless(AlterType::Boots);
    EXPECT_EQ(walk.Key("Right").Steps(1).Key("Left").Steps(1).Place(), "3 1") << "but none from who wears boots";
    EXPECT_EQ(walk.At(4, 1).TileType, TileType::Swamp);
    Bless(AlterType::Sponge);
    walk.Key("Right").Steps(1).Key("Left").Steps(1);
    EXPECT_EQ(walk.At(4, 1).TileType, TileType::Floor) << "his sponge soaks it up all the same";
}

TEST(Walk, ABossMovesHimByForce) {
    Walk walk({"#####", "#..*#", "#. .#", "#####"});
    walk.Stand(1, 2).Key("Right").play->Wait(0.05);
    walk.hero->thisPlayerMove->ForceMove(walk.grid->GetNode(1, 2));
    walk.Key("Right").Steps(1.5);
    EXPECT_EQ(walk.Place(), "1 2") << "he hears nothing meanwhile";
    walk.hero->thisPlayerMove->ForceMove(walk.grid->GetNode(1, 1));
    walk.Steps(1);
    EXPECT_EQ(walk.Key("Up").Steps(1).Place(), "1 2") << "and is free again";
}

// ---- What stands in the way ----

TEST(Walk, ItBreaksOrKeepsHimOut) {
    Walk walk({"#####", "#.o.#", "##D##"});
    Door& door = *walk.At(2, 0).Trigger<Door>();
    walk.Stand(1, 1).Key("Right").play->Wait(0.1);
    EXPECT_EQ(walk.Place(), "1 1");
    EXPECT_EQ(walk.At(2, 1).TileTrigger, TileTrigger::Empty) << "a pot breaks";
    EXPECT_TRUE(walk.hero->thisAnimator->GetBool("Attack"));
    walk.play->Wait(1);

    door.lockType = LockType::Silver;
    door.isUnLock = false;
    auto& inventory = *services.Inventory;
    inventory.SetItem(InventoryItemType::SilverKey, 0);
    walk.Stand(2, 1).Key("Down").Steps(1);
    EXPECT_FALSE(door.isKeyUnLock);
    inventory.SetItem(InventoryItemType::SilverKey, 2);
    walk.grid->curMap->ThisObject().name = "BossMap_Hall";
    walk.Key("Down").Steps(1);
    EXPECT_EQ(inventory.GetItemCount(InventoryItemType::SilverKey), 2) << "no key is spent where none helps";
    walk.grid->curMap->ThisObject().name = "Hall";
    walk.Key("Down").Steps(1);
    EXPECT_EQ(inventory.GetItemCount(InventoryItemType::SilverKey), 1);
    EXPECT_TRUE(door.isKeyUnLock);
}

// ---- Holds ----

struct Ear : Component {
    void OnCreated() override {
        SwipeDetector::OnSwipeUp.Add(this, &Ear::Up);
        SwipeDetector::OnSkillChargeStart.Add(this, &Ear::Start);
        SwipeDetector::OnSkillActive.Add(this, &Ear::Active);
        SwipeDetector::OnSkillChargeEnd.Add(this, &Ear::End);
    }
    void Up() { heard += "up "; }
    void Start(Direction) { heard += "charge "; }
    void Active() { heard += "skill "; }
    void End() { heard += "end "; }
    std::string Heard() { return std::exchange(heard, ""); }
    std::string heard;
};
COMPONENT(Ear);

TEST(Walk, AHoldChargesTheSkill) {
    Walk walk({"###", "#.#", "#.#", "###"});
    Ear& ear = Object::Make("Ear").Add<Ear>();
    Play& play = *walk.Stand(1, 1).play;
    const double full = walk.hero->GetSkillTime();
    play.Hold("W", 0.1);
    EXPECT_EQ(ear.Heard(), "up ");
    walk.Steps(1).Stand(1, 1);
    play.Hold("W", 0.5 * full);
    EXPECT_EQ(ear.Heard(), "charge up end ") << "let go too soon";
    walk.Steps(1).Stand(1, 1);
    play.Hold("W", full + 0.1);
    EXPECT_EQ(ear.Heard(), "charge skill end ");
    EXPECT_EQ(walk.Place(), "1 1");
    play.Wait(1);
    play.Drag(270, 500, 270, 400, 2 * full);
    EXPECT_EQ(ear.Heard(), "charge skill end ") << "a finger does the same";
    play.Wait(1);

    EXPECT_EQ(Script::Do("press W"), "ok");
    play.Wait(0.3);
    ASSERT_TRUE(walk.hero->Petrify(0.1f));
    play.Wait(0.2);
    EXPECT_TRUE(walk.hero->thisAnimator->GetBool("Charge")) << "it goes on when he is no longer stone, and so does its pose";
    EXPECT_EQ(Script::Do("release W"), "ok");
    play.Wait(1);
    EXPECT_FALSE(walk.hero->thisAnimator->GetBool("Charge"));
    ear.Heard();

    walk.hero->SetHP(0);
    play.Hold("W", full + 0.1);
    EXPECT_EQ(ear.Heard(), "") << "the dead cast nothing";
}

// ---- Rooms ----

const std::vector<std::string> hall{"##D##", "#...#", "#...#", "#####"}, cellar{"#####", "#...#", "##E##"};

std::string RoomOf(const Walk& walk) {
    const std::string& name = walk.grid->curMap->ThisObject().name;
    return name.substr(0, name.find(' '));
}

TEST(RoomChanges, ADoorLeadsOnAndBack) {
    Walk walk(hall, cellar);
    walk.Stand(2, 2).Key("Up").Steps(1);
    EXPECT_FALSE(services.Game->FloorStart());
    walk.play->Wait(0.6);
    EXPECT_EQ(RoomOf(walk), "Cellar");
    EXPECT_EQ(walk.Place(), "2 0");
    walk.play->Wait(0.6);
    EXPECT_TRUE(services.Game->FloorStart());
    EXPECT_FALSE(services.Transitions->isTransition);

    const Ref<Map> first = walk.grid->curMap;
    EXPECT_EQ(walk.Key("Up").Steps(1).Place(), "2 1");
    walk.Key("Down").Steps(1).play->Wait(1.2);
    EXPECT_EQ(RoomOf(walk), "Hall");
    EXPECT_EQ(walk.Place(), "2 3");
    walk.Key("Down").Steps(1).Key("Up").Steps(1).play->Wait(1.2);
    EXPECT_EQ(walk.grid->curMap, first) << "the same room, not another of its kind";
}

// Whatever fails: the hero stands where he stood, play goes on, nothing covers the screen, and the door can be tried again.
void ExpectNothingChanged(const Walk& walk, const std::string& name) {
    EXPECT_EQ(RoomOf(walk), "Hall") << name;
    EXPECT_EQ(walk.Place(), "2 3") << name;
    EXPECT_TRUE(services.Game->FloorStart()) << name;
    EXPECT_FALSE(services.Transitions->isTransition || services.Transitions->floorTransition->IsActive()) << name;
    EXPECT_FALSE(walk.hero->Beside<PlayerMapChange>()->IsInFlight()) << name;
    EXPECT_EQ(walk.grid->progressMapList.size(), 1u) << name << ": no half-built room is left";
    EXPECT_FALSE(walk.hero->IsImmotal) << name;
}

TEST(RoomChanges, AChangeThatFailsLeavesAllAsItWas) {
    struct Case { const char* name; std::vector<std::string> cellar; int leadsTo; std::function<void(Walk&)> disturb; } cases[] = {
        {"no such room", cellar, 3, {}},
        {"nowhere to stand in it", {"###", "###"}, 1, {}},
        {"another hero is chosen meanwhile", cellar, 1, [](Walk& walk) {
             walk.hero->ThisObject().SetActive(false);
             walk.hero->ThisObject().SetActive(true);
         }},
    };
    for (auto& test : cases) {
        Walk walk(hall, test.cellar, test.leadsTo);
        Bless(AlterType::BoundHeart);          // it begins anew in each room
        walk.Stand(2, 2).Key("Up").Steps(1);
        if (test.disturb) test.disturb(walk);
        walk.play->Wait(2);
        Log::exceptions.clear();
        ExpectNothingChanged(walk, test.name);
        if (!test.disturb) EXPECT_TRUE(services.Buffs->ThisObject().FindBelow<Blessing>()) << test.name << ": it is at work again";
    }
}

TEST(RoomChanges, OneChangeAtATime) {
    Walk walk(hall, cellar);
    auto& transitions = *services.Transitions;
    ASSERT_TRUE(transitions.TryReserveFloorTransition(&*walk.grid));
    walk.Stand(2, 2).Key("Up").play->Wait(2);
    EXPECT_EQ(RoomOf(walk), "Hall") << "somebody else has the curtain";
    EXPECT_TRUE(services.Game->FloorStart());
    transitions.CancelFloorTransitionReservation(&*walk.grid);
    walk.Key("Down").Steps(1).Key("Up").play->Wait(2);
    EXPECT_EQ(RoomOf(walk), "Cellar");
}

TEST(RoomChanges, ABranchThatFailsIsNotTaken) {
    Walk walk({"#GGG#", "#...#", "#####"}, cellar, 1, "MapIntersection");
    auto& room = *walk.grid->curMap.As<MapIntersection>();
    walk.grid->containMapIndexList = {4, 5};
    const auto spread = walk.grid->curMapSpread.mapCount;
    walk.Stand(1, 1).Key("Up").play->Wait(2);
    walk.Key("Up").play->Wait(2);  // it is open now, but the rooms behind it can't be read here
    EXPECT_EQ(walk.grid->selectedStage, 0);
    EXPECT_EQ(walk.grid->intersection, 0);
    EXPECT_EQ(walk.grid->curMapSpread.mapCount, spread);
    EXPECT_EQ(walk.grid->containMapIndexList, (std::vector{4, 5}));
    EXPECT_EQ(room.GateList.size(), 3u);
    EXPECT_EQ(room.exitGate[0]->connectMapIndex, -1);
    EXPECT_TRUE(services.Game->FloorStart());
}

// Whom he has freed leaves in the dark, and the doors open before all is light again.
TEST(RoomChanges, ADoorLeadsOnAlsoBeforeTheLightIsBack) {
    Walk walk({"##D##", "#...#", "##E##"});
    services.Game->FloorStart(true);
    const Ref<Map> left = services.Grid->curMap;
    walk.Stand(2, 1);
    walk.play->Wait(1);
    services.Transitions->isTransition = true;
    walk.Key("Up").play->Wait(1);
    EXPECT_EQ(walk.Place(), "2 2");
    EXPECT_EQ(services.Grid->curMap, left);
    services.Transitions->isTransition = false;
    walk.play->Until([&] { return services.Grid->curMap != left; }, 3);
}

}  // namespace
