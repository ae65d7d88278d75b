#include "Camp.h"
#include "SmallRoom.h"
#include "characters/Hits.h"
#include "characters/PlayerMove.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/StringManager.h"
#include "dungeon/Door.h"
#include "dungeon/Gate.h"
#include "dungeon/MapIntersection.h"
#include "dungeon/MapShortcut.h"
#include "dungeon/ShortCutDoor.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_AbyssDoor.h"
#include "dungeon/WaysAhead.h"
#include "enemies/Enemy.h"
#include "engine/Asset.h"
#include "engine/Script.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/MonsterBookManager.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"

namespace {

class DoorTest : public testing::Test {
protected:
    Door& Enter(const char* name) {
        file = Assets::Load(PutRoom(name, {"###D###", "#.....#", "#.....#", "#.....#", "###E###"}, 0));
        Map& room = *camp.Grid().InstantiateInactiveMap(*file.Template())->Find<Map>();
        camp.Grid().Initialize(room);
        for (auto& door : room.DoorList)
            if (door.Id() != room.entranceDoor.Id()) return *door;
        throw Error("no door");
    }
    void Come() {
        auto frog = services.ObjectPools->PopFromPool(SpawnEnemyType::Frog, {1, 3}, &camp.Room().RuntimeObjectRoot());
        frog->Find<Enemy>()->Frozen = true;
    }
    void Go() { for (auto& monster : std::vector(camp.Room().enemyList)) Hurt(*monster, 10000); }
    static bool IsLockShown(const Door& door) { return std::ranges::any_of(door.lockObject, [](auto& lock) { return lock->ActiveSelf(); }); }

    Camp camp;
    AssetHandle file;
};

}  // namespace

TEST_F(DoorTest, OpensOnceTheRoomIsCleared) {
    Door& door = Enter("Hall");
    Come();
    camp.play.Wait(0.3);
    EXPECT_FALSE(door.isUnLock);
    EXPECT_TRUE(IsLockShown(door));
    Go();
    camp.play.Until([&] { return door.unlockAnimation; }, 2).Wait(0.6);
    EXPECT_TRUE(door.isUnLock && IsLockShown(door)) << "he may pass while the lock still falls";
    camp.play.Wait(0.4);
    EXPECT_FALSE(IsLockShown(door));
    Come();
    camp.play.Wait(0.2);
    EXPECT_FALSE(door.isUnLock) << "others have come";

    Go();
    camp.play.Until([&] { return door.unlockAnimation; }, 2);
    camp.Room().ThisObject().SetActive(false);
    camp.Room().ThisObject().SetActive(true);
    EXPECT_TRUE(door.isUnLock && !IsLockShown(door)) << "left while it opened, it is open";
}

TEST_F(DoorTest, ASwipeAtAShutDoorIsAnswered) {
    for (auto [room, answer] : {std::pair{"Hall", "DoorOfFight"}, {"BossHall", "DoorOfBoss"}}) {
        Enter(room);
        Come();
        services.Inventory->SetItem(InventoryItemType::BronzeKey, std::string_view(room) == "BossHall");
        camp.play.Wait(0.3);
        camp.Stand(3, 3);
        camp.play.Key("Up").Wait(0.1);
        const WorldText& words = *camp.Hero().words;
        EXPECT_TRUE(words.ThisObject().IsActive());
        EXPECT_EQ(words.text, services.Strings->GetString(answer));
        camp.play.Wait(4);
        EXPECT_FALSE(words.ThisObject().IsActive());
    }
    EXPECT_EQ(services.Inventory->Key()[0], 1) << "none is spent where it doesn't help";
}

TEST_F(DoorTest, WhoHasWonSpendsNoKey) {
    for (int keys : {0, 2}) {
        const Door& door = Enter("Hall");
        services.Inventory->SetItem(InventoryItemType::BronzeKey, keys);
        Come();
        camp.play.Wait(0.3);
        camp.Stand(3, 3);
        Go();
        camp.play.Key("Up").Wait(0.1);
        EXPECT_FALSE(camp.Hero().words->ThisObject().IsActive()) << "nobody is left to fight";
        camp.play.Wait(1);
        EXPECT_TRUE(door.isUnLock);
        EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::BronzeKey), keys) << "it opens in a moment";
    }
    Come();
    camp.play.Wait(1).Key("Up").Wait(1);
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::BronzeKey), 1) << "now only a key helps";
}

TEST_F(DoorTest, AVictoryIsSeenThoughAKeyHadOpenedTheDoor) {
    Door& door = Enter("Hall");
    Come();
    camp.play.Wait(0.3);
    door.KeyUnLock();
    camp.play.Wait(1.2);
    EXPECT_TRUE(door.isUnLock && !camp.Room().ThisObject().Child("Won"));
    Go();
    camp.play.Wait(0.3);
    EXPECT_TRUE(camp.Room().ThisObject().Child("Won"));
}

// No victory opens those.
TEST_F(DoorTest, ASilverDoorPromisesNothing) {
    Enter("Hall").lockType = LockType::Silver;
    services.Inventory->SetItem(InventoryItemType::SilverKey, 0);
    Come();
    camp.play.Wait(0.3);
    camp.Stand(3, 3);
    camp.play.Key("Up").Wait(0.1);
    EXPECT_EQ(camp.Hero().words->text, services.Strings->GetString("EmptyKey"));
}

// A monster in the entry chamber of an abyss room, while the hero is out: shut in, it could never be reached.
TEST_F(DoorTest, NobodyIsShutIntoTheEntryChamber) {
    EXPECT_EQ(Script::Do("enter Beacon"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    Map& room = camp.Room();
    for (auto& foe : std::vector(room.enemyList)) foe->FinishOff();
    camp.play.Wait(3);
    std::vector<NodeRef> inside, outside;
    for (auto& node : room.floorList)
        if (node->tile->IsSpawnTile()) (room.InSafeArea(node->position.x, node->position.y) ? inside : outside).push_back(node);
    ASSERT_FALSE(inside.empty() || outside.empty());
    const auto barred = [&] { return std::ranges::count_if(room.nodes, [](auto& node) { return node->tile->template Trigger<Trap_AbyssDoor>() && node->tile->TileTrigger == TileTrigger::Obstacle; }); };
    camp.Stand(outside.back()->x, outside.back()->y);
    camp.play.Wait(1);
    const auto doors = barred();
    EXPECT_GT(doors, 0);
    Enemy& frog = *services.ObjectPools->PopFromPool(SpawnEnemyType::Frog, inside.front()->position, &room.RuntimeObjectRoot())->Find<Enemy>();
    frog.Frozen = true, frog.FrozenTimer = 100;
    camp.play.Wait(2);
    EXPECT_EQ(barred(), 0);
    frog.FinishOff();
    Enemy& other = *services.ObjectPools->PopFromPool(SpawnEnemyType::Frog, outside.front()->position, &room.RuntimeObjectRoot())->Find<Enemy>();
    other.Frozen = true, other.FrozenTimer = 100;
    services.ObjectPools->SpawnItem(inside.front()->position, &room.RuntimeObjectRoot(), ItemType::Heart, 1);
    camp.play.Wait(2);
    EXPECT_EQ(barred(), doors) << "a heart keeps him no way back from the fight";
    other.FinishOff();
    camp.play.Wait(2);
    EXPECT_EQ(barred(), 0) << "he wants what lies there";
    while (!room.itemList.empty()) room.itemList.back()->ThisObject().SetActive(false);
    camp.play.Wait(2);
    EXPECT_EQ(barred(), doors);
}

TEST_F(DoorTest, ASkillIsNotCalledOffByAStep) {
    Enter("Hall");
    Come();  // at 1 3
    const Enemy& frog = *camp.Room().enemyList.front();
    camp.Stand(1, 2);
    camp.play.Wait(0.5);
    const int before = frog.HP();
    camp.play.Hold("Up", camp.Hero().GetSkillTime() + 0.1);
    camp.play.Key("Right").Wait(0.6);
    EXPECT_LT(frog.HP(), before);
    EXPECT_EQ(camp.Hero().ThisNode->x, 2) << "the step waited";
}

TEST_F(DoorTest, AKeyOpensBetterLocks) {
    Door& door = Enter("Hall");
    door.lockType = LockType::Silver;
    door.isUnLock = false;
    door.lockObject[1]->SetActive(true);
    services.Inventory->SetItem(InventoryItemType::SilverKey, 1);
    camp.play.Wait(1);
    EXPECT_FALSE(door.isUnLock) << "an empty room is not enough";
    EXPECT_EQ(camp.Hero().words->text, services.Strings->GetString("SilverDoor")) << "it is his first one";
    EXPECT_TRUE(door.KeyUnLock());
    camp.play.Wait(0.2);
    EXPECT_FALSE(camp.Room().ThisObject().Child("Won")) << "a key is no victory";
    Come();
    camp.play.Wait(1.2);
    EXPECT_TRUE(door.isUnLock) << "whoever comes";

    EXPECT_FALSE(Enter("BossHall").KeyUnLock()) << "no key helps there";
    camp.play.Wait(0.1);
    EXPECT_FALSE(camp.Hero().words->ThisObject().IsActive()) << "that door is elsewhere";
}

TEST_F(DoorTest, SomeBlessingsAreKeys) {
    using enum LockType;
    const struct { AlterType key; LockType lock; bool opens; } cases[] = {
        {AlterType::BronzeKeyRing, Bronze, true}, {AlterType::BronzeKeyRing, Silver, false}, {AlterType::GoldenKey, Bronze, false},
        {AlterType::GoldenKey, Silver, true},     {AlterType::GoldenKey, Gold, true},        {AlterType::GoldenKey, Royal, false}};
    for (InventoryItemType key : {InventoryItemType::BronzeKey, InventoryItemType::SilverKey, InventoryItemType::GoldKey, InventoryItemType::RoyalKey})
        services.Inventory->SetItem(key, 0);
    for (auto& [key, lock, opens] : cases) {
        Door& door = Enter("Hall");
        door.lockType = lock;
        services.Buffs->ClearBuffDebuff();
        services.Buffs->AlterOn(key);
        Come();
        camp.play.Wait(0.3);
        camp.Stand(3, 3);
        camp.play.Key("Up").Wait(0.1);
        EXPECT_EQ(door.isKeyUnLock, opens) << Name(key) << " at a lock of " << Name(lock);
    }
}

TEST_F(DoorTest, ALockedGateLetsNobodyThrough) {
    ASSERT_EQ(Script::Do("enter Crossroads"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    const Ref<Map> crossroads = &camp.Room();
    const auto gates = dynamic_cast<MapIntersection&>(camp.Room()).exitGate;
    for (std::size_t i : {2, 1, 0}) {
        const NodeRef gate = camp.Grid().GetNode(gates.at(i)->ThisObject().Position());
        camp.Stand(gate->x, gate->y - 1);
        camp.play.Key("Up").Wait(12);  // the map shows the way
        EXPECT_EQ(crossroads == &camp.Room(), i > 0) << i;
    }
}

// Each visit has its price.
TEST_F(DoorTest, TheDwarfTakesHisToll) {
    services.MonsterBook->monsterExperience[MonsterType::Gorgon] = 1;
    ASSERT_EQ(Script::Do("enter DwarfPassage"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    const auto doors = dynamic_cast<MapShortcut&>(camp.Room()).doors;
    const auto known = doors.at(1).As<ShortCutDoor>(), unknown = doors.at(2).As<ShortCutDoor>();
    const int price = known->unlockPrice;
    const struct { const Ref<ShortCutDoor>& door; int gold, left; } cases[] = {{unknown, 2 * price, 2 * price}, {known, price - 1, price - 1}, {known, price, 0}};
    for (auto& [door, gold, left] : cases) {
        services.Progression->Gold(gold);
        door->KeyUnLock();
        EXPECT_EQ(services.Progression->Gold(), left);
        EXPECT_EQ(door->isUnLock, left == 0);
    }
    for (bool isThere : {false, true}) camp.Room().ThisObject().SetActive(isThere);
    EXPECT_FALSE(known->isUnLock);
}

TEST_F(DoorTest, ShineForWhoSeesThemInAllRoomsOfHisWay) {
    const Door &first = Enter("Hall"), &second = Enter("Hall");
    for (bool isSeeing : {true, false}) {
        if (isSeeing) services.Buffs->AlterOn(AlterType::BlueEye);
        else services.Buffs->AlterOff(AlterType::BlueEye);
        for (const Door* door : {&first, &second}) EXPECT_EQ(door->blueEyeLight->ActiveSelf(), isSeeing);
    }
}

TEST_F(DoorTest, AColouredGateKnowsWhoHasMetItsBoss) {
    auto gate = [&] {
        auto made = Assets::Template("Dungeon/Gate").CopyInactive(&camp.Room().RuntimeObjectRoot()).Find<Gate>();
        made->type = GateType::Purple;
        made->ThisObject().SetActive(true);
        camp.play.Wait(0.1);
        return made;
    };
    auto isLocked = [](const Ref<Gate>& asked) { return asked->lockAnimator->ThisObject().ActiveSelf(); };
    const auto answer = [&] { return camp.Hero().words->ThisObject().IsActive() ? camp.Hero().words->text : ""; };
    auto first = gate();
    first->CheckOpen();
    EXPECT_NE(answer().find("Gorgon"), std::string::npos) << "and he says who opens it";
    camp.play.Wait(2);
    EXPECT_TRUE(isLocked(first) && !first->IsOpend());
    Assets::Template("Dungeon/ShortCutDoor").Copy({3, 3}, 0, &camp.Room().RuntimeObjectRoot()).Find<ShortCutDoor>()->KeyUnLock();
    EXPECT_NE(answer(), "") << "nor does the dwarf's passage lead where he never was";

    services.MonsterBook->monsterExperience[MonsterType::Gorgon] = 1;
    auto second = gate();
    EXPECT_TRUE(isLocked(second)) << "it unlocks before his eyes";
    camp.play.Wait(1.5);
    EXPECT_FALSE(isLocked(second));
    second->CheckOpen();
    camp.play.Wait(2);
    EXPECT_TRUE(second->IsOpend());

    services.MonsterBook->monsterExperience[MonsterType::Gorgon] = 0;
    EXPECT_FALSE(isLocked(gate())) << "from now on all of its colour start without a lock";
}

// A run that waits in the abyss is told at its door.
TEST_F(DoorTest, TheWayIntoTheAbyssTellsOfARunThatWaits) {
    ASSERT_EQ(WaysAhead().size(), 1);
    EXPECT_EQ(WaysAhead()[0].after, "");
    GridManager::AbyssMiddleSaveSelectedStage = 10;
    EXPECT_EQ(WaysAhead()[0].after, services.Strings->GetString("AbyssRunWaits"));
    GridManager::AbyssMiddleSaveSelectedStage.Forget();
}

// What he chooses between, he reads beside each of them.
TEST_F(DoorTest, TheCrossroadsTellWhereTheirGatesLead) {
    auto text = [](const char* key) { return services.Strings->GetString(key); };
    ASSERT_EQ(Script::Do("enter Crossroads"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    const OfferPlate& plate = services.Ui->Get<OfferPlate>();
    EXPECT_FALSE(plate.ThisObject().IsActive());
    camp.Stand(4, 8);
    camp.Hero().thisPlayerMove->ConnectCheck();
    const auto ways = WaysAhead();
    ASSERT_EQ(ways.size(), 3);
    EXPECT_TRUE(plate.ThisObject().IsActive());
    for (std::size_t i = 0; const char* stage : {"Stage2", "Stage4", "Stage6"}) EXPECT_EQ(ways[i++].name, text(stage));
    EXPECT_EQ(ways[0].takes, "");
    EXPECT_NE(ways[1].takes.find(text("VoidKnight")), std::string::npos);
    EXPECT_NE(ways[2].takes.find(text("Gorgon")), std::string::npos);
    services.MonsterBook->monsterExperience[MonsterType::Gorgon] = 1;
    EXPECT_EQ(WaysAhead()[2].takes, "");

    ASSERT_EQ(Script::Do("enter DwarfPassage"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    const auto shortcuts = WaysAhead();
    ASSERT_EQ(shortcuts.size(), 4);
    EXPECT_EQ(shortcuts.front().name, std::string(text("Stage2")) + " - " + text("Boss")) << "he stands before him at once";
    EXPECT_EQ(shortcuts.back().name, text("Stage8"));
}
