#include <fmt/format.h>

#include <set>

#include "SmallRoom.h"
#include "Traveller.h"
#include "characters/FollowCamera.h"
#include "characters/Hits.h"
#include "characters/PlayerMapChange.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/ItemTypes.h"
#include "data/PetTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/Door.h"
#include "dungeon/FloorTraps.h"
#include "dungeon/Gate.h"
#include "dungeon/MapLobby.h"
#include "dungeon/RoomExits.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy_GoldenGhoul.h"
#include "engine/Asset.h"
#include "engine/Object.h"
#include "framework/PelkorBootstrap.h"
#include "framework/PoolService.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/PriestManager.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/Box.h"
#include "world/CampFire.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

namespace {

// What stands in a room, and where. Monsters and saws go about.
std::map<std::string, int> ThingsIn(const Map& room) {
    std::map<std::string, int> things{{"monsters", static_cast<int>(room.enemyList.size())}};
    for (const char* layer : {"Obstacle", "Trap"})
        for (Object* thing : room.ThisObject().Child(layer)->Children())
            if (thing->ActiveSelf() && !thing->Find<Trap_Saw>()) ++things[fmt::format("{} at {:.0f} {:.0f}", thing->name, thing->Position().x, thing->Position().y)];
    return things;
}

// Loot, boxes and the monsters that the room began with wait for as long as a way leads back.
int PooledIn(const Map& room) {
    const auto pools = PelkorBootstrap::CompatibilityCurrent()->SessionContext()->Pools;
    int count = 0;
    for (Object* layer : room.ThisObject().Children())
        for (Object* thing : layer->Children()) count += pools->Owns(thing) && !thing->Find<Item>() && !thing->Find<Box>() && !thing->Find<Enemy>();
    return count;
}

void ExpectNothingBlocksUnseen(const Map& room) {
    for (auto& node : room.nodes) {
        const Tile& tile = *node->tile;
        if (tile.TileType == TileType::Wall || !tile.IsBlockedTile()) continue;
        EXPECT_TRUE(tile.triggerObj && tile.triggerObj->ActiveSelf() && tile.triggerObj->IsBelow(room.ThisObject()))
            << room.ThisObject().name << " at " << node->x << ' ' << node->y;
    }
}

// Breaks what can be broken, opens what can be opened, and strikes down whoever is there.
void Plunder(Traveller& traveller) {
    const Map& room = traveller.Room();
    for (auto& node : room.nodes) {
        Tile& tile = *node->tile;
        if (auto box = tile.Trigger<Box>()) box->BoxOpen();
        else if (auto pot = tile.triggerObj; pot && pot->Find<DestroyObstacle>()) BreakObstacle(*pot, node);
    }
    traveller.play.Until([&] {
        for (auto& monster : std::vector(room.enemyList)) Hurt(*monster, 10000);  // some leave young ones
        return room.enemyList.empty() && traveller.Forward()->isUnLock;
    });
    traveller.play.Wait(1);  // until all that fell lies still
}

// One stage is enough: behind its boss the way leads home.
Door* Forward(Traveller& traveller) {
    Door* on = traveller.Forward();
    if (on && traveller.Room().mapType == MapType::MapBoss) on->connectMapIndex = 0, on->connectMap = nullptr;
    return on;
}

}  // namespace

// Each room is left by the way back and by side doors, too, and entered again.
TEST(Route, AThousandRoomChangesLeaveNothingBehind) {
    Traveller traveller;
    const AssetHandle sideRoom = Assets::Load(PutRoom("Side", {"#####", "#...#", "##E##"}, -1, "MapSpecial"));
    std::vector<int> objects;
    int sideRooms = 0;
    for (int run = 0; traveller.changes < 1000 && !HasFailure(); ++run) {
        traveller.Grid().specialMaps = {sideRoom.Template()->Find<Map>()};
        traveller.Grid().MapIndexSetting();
        traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
        Ref<Map> last;
        while (Door* on = Forward(traveller)) {
            Map& room = traveller.Room();
            traveller.play.Wait(0.2);  // boxes come
            const bool isPlundered = run % 3 == 0 && room.entranceDoor;
            if (isPlundered) Plunder(traveller);
            const auto things = ThingsIn(room);
            if (last) {
                EXPECT_EQ(PooledIn(*last), 0) << last->ThisObject().name << " was left for good";
                ExpectNothingBlocksUnseen(*last);
            }
            for (int i = 0; i < 4 && last && room.entranceDoor && room.entranceDoor->connectMap == last; ++i) {
                traveller.Go(*room.entranceDoor);
                traveller.Go(*traveller.Forward());
                EXPECT_EQ(ThingsIn(room), things) << room.ThisObject().name;
                EXPECT_TRUE(on->isUnLock || !isPlundered) << "it was open";
                ExpectNothingBlocksUnseen(room);
            }
            if (Door* side = traveller.Exit(LockType::Silver)) {
                traveller.Go(*side);
                traveller.Go(*traveller.Room().entranceDoor);
                EXPECT_EQ(ThingsIn(room), things) << room.ThisObject().name;
                ++sideRooms;
            }
            last = &room;
            const bool isLast = on->connectMapIndex == 0;
            traveller.Go(*on);
            if (isLast) break;
        }
        objects.push_back(Objects::Count());
    }
    EXPECT_GT(sideRooms, 3);
    EXPECT_LE(objects.back(), objects[objects.size() / 2] + 150) << "pools may still meet a rare monster, but five hundred changes leave nothing";
    EXPECT_LE(traveller.slowFrames, 10) << "a busy machine may have a few";
}

// Who dies in the first stage each day still enters rooms that he hasn't just seen.
TEST(Route, TwoRunsThroughTheCellarsDiffer) {
    Traveller traveller;
    constexpr int runs = 30;
    std::set<std::string> before;
    int rooms = 0, known = 0, special = 0;
    for (int run = 0; run < runs; ++run) {
        traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
        std::set<std::string> names;
        bool hasSpecial = false;
        for (Door* on = Forward(traveller); on->connectMapIndex != 0; on = Forward(traveller)) {
            traveller.Go(*on);
            if (traveller.Room().mapType == MapType::MapBoss) continue;
            const std::string& name = traveller.Room().ThisObject().name;
            EXPECT_TRUE(names.insert(name).second) << name << " comes twice in a run";
            hasSpecial |= traveller.Exit(LockType::Silver) != nullptr;
        }
        traveller.Go(*traveller.Forward());
        for (auto& name : names) known += before.contains(name);
        rooms += static_cast<int>(names.size()), special += hasSpecial;
        before = names;
    }
    EXPECT_LE(known * 3, rooms) << known << " of " << rooms;
    EXPECT_GE(special * 10, runs * 8);
}

TEST(Route, TheCurtainNamesTheFloorBehindIt) {
    Traveller traveller;
    traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
    for (const char* floor : {"B 7F", "B 6F"}) {
        auto isIn = [floor](const std::string& text) { return text.find(floor) != std::string::npos; };
        traveller.Hero().Beside<PlayerMapChange>()->StartMapChange(*traveller.Forward());
        traveller.play.Until([&] { return isIn(services.Transitions->floorTransitionText->Get()); }).Until(&Camp::IsPlaying);
        EXPECT_TRUE(isIn(services.Ui->Hud().floorText->Get())) << floor;
    }
}

// Hurt at the gate, through each kind of exit, back once and on, and home: what one sees on the way.
TEST(Route, AWalkThroughARun) {
    Traveller traveller;
    Play& play = traveller.play;
    const AssetHandle sideRoom = Assets::Load(PutRoom("Side", {"#####", "#...#", "##E##"}, -1, "MapSpecial"));
    traveller.Grid().specialMaps = {sideRoom.Template()->Find<Map>()};
    traveller.Grid().MapIndexSetting();
    auto expect = [&](const char* title, int floor) {
        const Player& hero = traveller.Hero();
        EXPECT_NE(services.Ui->Hud().floorText->Get().find(title), std::string::npos) << services.Ui->Hud().floorText->Get();
        EXPECT_EQ(traveller.Room().floor, floor);
        EXPECT_EQ(services.FollowCamera->ThisObject().Position(), services.FollowCamera->GetFollowPosition());
        EXPECT_TRUE(hero.ThisNode->tile->ActiveCharacter() == Ref(&hero) && hero.ThisObject().Position() == hero.ThisNode->position);
    };
    traveller.Hero().SetHP(3);
    expect("Camp", 0);
    traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
    expect("Altar Room", 0);
    EXPECT_EQ(traveller.Hero().HP(), traveller.Hero().GetMaxHP()) << "a run begins in good health";

    traveller.Go(*traveller.Forward());
    expect("B 7F", 1);
    EXPECT_FALSE(traveller.Room().entranceDoor && traveller.Room().entranceDoor->connectMap && traveller.Room().entranceDoor->ThisObject().IsActive() &&
                 traveller.Room().At(4, 0)->tile->IsDoor()) << "no way leads back to the altars";
    traveller.Hero().SetHP(5);
    Plunder(traveller);
    traveller.Go(*traveller.Forward());
    expect("B 6F", 2);
    EXPECT_EQ(traveller.Hero().HP(), 5) << "a door heals nobody";
    Plunder(traveller);
    const Ref<Map> left = &traveller.Room();
    const Ref<Item> loot = services.ObjectPools->SpawnItem({4, 4}, &left->RuntimeObjectRoot(), ItemType::HeartSlot, 2);
    const Ref<Object> box = services.ObjectPools->PopFromPool(BoxType::Box_Gold, {2, 4});
    box->SetParent(&left->RuntimeObjectRoot());
    play.Wait(1);
    traveller.Go(*traveller.Forward());
    expect("B 5F", 3);
    traveller.Go(*traveller.Room().entranceDoor);
    expect("B 6F", 2);
    EXPECT_EQ(Ref(&traveller.Room()), left);
    EXPECT_TRUE(loot && loot->ThisObject().IsActive() && loot->ThisObject().IsBelow(left->ThisObject())) << "what was left lies there";
    EXPECT_TRUE(box->IsActive() && box->IsBelow(left->ThisObject())) << "and in its boxes";
    EXPECT_TRUE(traveller.Room().enemyList.empty());
    traveller.Go(*traveller.Forward());

    while (!traveller.Exit(LockType::Silver) && traveller.Room().floor < 7) {
        traveller.Grid().specialMapRate = 100;
        traveller.Go(*traveller.Forward());
    }
    if (Door* side = traveller.Exit(LockType::Silver)) {
        const int floor = traveller.Room().floor;
        services.Game->SwitchPet(PetType::BlueButterfly);
        traveller.Go(*side);
        EXPECT_EQ(traveller.Room().mapType, MapType::MapSpecial);
        EXPECT_TRUE(traveller.Room().entranceDoor->blueEyeLight->ActiveSelf()) << "his butterfly has come along";
        traveller.Go(*traveller.Room().entranceDoor);
        EXPECT_EQ(traveller.Room().floor, floor);
    }
    traveller.Room().floor = traveller.Grid().GetStageCount();
    EXPECT_EQ(services.Ui->GetFloorText(), "B 1F") << "an altar room before it took a floor's place";
    services.Game->GameGiveUp();
    Camp::Return(play);
    play.Wait(0.1);
    expect("Camp", 0);
    EXPECT_EQ(traveller.Hero().HP(), traveller.Hero().GetMaxHP());
}

// The way through an altar room passes a floor by, so the stage can be over before its last room.
TEST(Route, AHallIsANewFloorAlsoBehindAnAltarRoom) {
    Traveller traveller;
    GridManager& grid = traveller.Grid();
    traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
    grid.curMapSpread.mapCount = {2, 0, 0, 0, 0};
    grid.specialMapRate = 100;
    traveller.Go(*traveller.Forward());
    Door* side = traveller.Exit(LockType::Silver);
    ASSERT_TRUE(side);
    traveller.Go(*side);
    traveller.Go(*traveller.Forward());
    services.Buffs->AlterOn(AlterType::GlassBook);
    traveller.Go(*traveller.Forward());
    EXPECT_EQ(traveller.Room().mapType, MapType::MapBoss);
    EXPECT_EQ(services.Buffs->Gathered(AlterType::GlassBook), 1) << "he has left a room unhurt";
}

// A changed save may name one, or that of a newer game.
TEST(Route, AStageThatDoesNotExistLeadsHomeAllTheSame) {
    Traveller traveller;
    traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
    while (traveller.Room().mapType != MapType::MapBoss && !HasFailure()) traveller.Go(*traveller.Forward());
    GridManager::storedStage = 20;
    traveller.Hero().SetHP(3);
    traveller.Go(*Forward(traveller));
    EXPECT_EQ(traveller.Room().mapType, MapType::MapLobby);
    EXPECT_EQ(traveller.Hero().HP(), traveller.Hero().GetMaxHP());
}

// Whoever was there waits for him, those too who have come since.
TEST(Route, MonstersStayInTheirRoom) {
    Traveller traveller;
    traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
    Enemy_GoldenGhoul::floorCount = 1000;
    traveller.Go(*traveller.Forward());
    const Ref<Map> room = &traveller.Room();
    const auto isGolden = [](auto& foe) { return foe->enemyType == MonsterType::GoldenGhoul; };
    traveller.play.Until([&] { return std::ranges::any_of(room->enemyList, isGolden); });
    const std::vector<Ref<Enemy>> company = room->enemyList;
    traveller.Go(*traveller.Forward());
    traveller.Go(*traveller.Room().entranceDoor);
    EXPECT_EQ(Ref(&traveller.Room()), room);
    EXPECT_TRUE(std::ranges::is_permutation(room->enemyList, company)) << room->enemyList.size();
}

// A run goes on at the fire as it was there, however often, with new rooms ahead.
TEST(Route, ACampFireKeepsTheRun) {
    Traveller traveller;
    Play& play = traveller.play;
    GameManager& game = *services.Game;
    Player& hero = traveller.Hero();
    BuffDebuffManager& buffs = *services.Buffs;
    traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
    traveller.Go(*traveller.Forward());
    Map& room = traveller.Room();
    const NodeRef place = hero.ThisNode->GetUpperNode();
    const Ref<Object> fire = services.ObjectPools->PopFromPoolCampFire(place->position, &room);
    place->tile->SetTrigger(TileTrigger::PlayerSelect, fire);
    play.Key("Up").Wait(0.5);
    EXPECT_FALSE(fire->Find<CampFire>()->IsOn()) << "monsters are there";
    EXPECT_FALSE(game.checkPointMap);

    Plunder(traveller);
    for (AlterType kind : {AlterType::Candle, AlterType::Heart, AlterType::Spear}) buffs.AlterOn(kind);
    const int shield = hero.Shield();
    play.Key("Up").Wait(0.5);
    EXPECT_TRUE(fire->Find<CampFire>()->IsOn());
    EXPECT_EQ(hero.Shield(), shield + buffs.Data().candleShield);
    play.Key("Escape").Wait(0.5).Press("Card_Both").Wait(0.1).Press("Take").Wait(0.5);
    EXPECT_EQ(buffs.run.slots.size(), 4) << "one of the fire's cards";
    const int warmed = hero.Shield();
    play.Key("Up").Wait(1);
    EXPECT_TRUE(hero.Shield() == warmed && play.State()["panels"].empty()) << "once";

    auto seen = [&] {
        nlohmann::json state = play.State();
        for (const char* passing : {"buttons", "panels", "time", "things"}) state.erase(passing);
        const RunCounts& counts = game;
        state["counts"] = {counts.stageGetGold, counts.stageMoveTile, counts.stageKill, counts.stageMistake, counts.EnemyHPRate};
        state["route"] = {traveller.Grid().GetCurStageCount(), traveller.Grid().specialMapRate, traveller.Grid().progressMapList.size()};
        state["artifacts"] = ArtifactManager::Artifact();
        state["held"] = buffs.run.slots.size();
        state["isOnHisCell"] = hero.ThisNode->tile->ActiveCharacter() == Ref(&hero);
        return state;
    };
    game.SwitchPet(PetType::Rudolph);
    const Object& pet = game.CurPet()->ThisObject();
    const nlohmann::json lit = seen();
    for (bool isInNextRoom : {true, false}) {
        if (isInNextRoom) traveller.Go(*traveller.Forward());
        else traveller.Stand(6, 8);
        const Ref<Map> fallen = &traveller.Room();
        play.Wait(4);                          // until his pet has followed
        services.Progression->AddGold(100);
        services.Inventory->AddItem(InventoryItemType::Hourglass, -1);
        services.Inventory->AddItem(InventoryItemType::GoldKey, 2);
        services.Artifacts->AddArtifact(5);
        buffs.AlterOff(AlterType::Heart);
        for (AlterType kind : {AlterType::Glass, AlterType::Attack}) buffs.AlterOn(kind);
        game.stageGetGold += 5, game.stageMoveTile += 5, game.stageKill += 5, game.stageMistake += 5, game.EnemyHPRate = 2;
        hero.MaxHP += 3, hero.AttackDamagePlus += 3, hero.SetShield(9), hero.SetHP(0);
        EnterStage(traveller.Grid(), 0);
        game.RestoreRun();
        EXPECT_EQ(nlohmann::json::diff(lit, seen()), nlohmann::json::array()) << isInNextRoom;
        EXPECT_EQ(bool(fallen), !isInNextRoom);
        EXPECT_LT(Distance(pet.Position(), hero.ThisObject().Position()), 1);
        EXPECT_TRUE(fire->Find<CampFire>()->IsOn());
    }
    traveller.Go(*traveller.Forward());
}

// In the cellars a way leads back to it from the last room before the general.
TEST(Route, ACampFireWaitsForWhoComesBackToLightIt) {
    Traveller traveller;
    EnterStage(traveller.Grid(), 0);
    traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
    while (!traveller.Room().IsMiddleBossRoom() && !HasFailure()) traveller.Go(*traveller.Forward());
    const Ref<Map> hall = &traveller.Room();
    Plunder(traveller);
    const Vec2 light = traveller.Hero().lightTransform->LocalScale();
    traveller.Go(*traveller.Forward());
    traveller.Go(*traveller.Room().entranceDoor);
    traveller.play.Wait(1);
    EXPECT_FALSE(services.Sound->musicAudio->IsPlaying()) << "its boss has fallen";
    EXPECT_EQ(traveller.Hero().lightTransform->LocalScale(), light) << "nobody is introduced any more";
    ASSERT_EQ(hall->CampFireList.size(), 1);
    hall->CampFireList[0]->FireOn(false);
    EXPECT_EQ(services.Game->checkPointMap, hall);

    while (traveller.Room().mapType != MapType::MapBoss || hall == Ref(&traveller.Room())) traveller.Go(*traveller.Forward());
    traveller.Hero().SetHP(0);
    services.Game->RestoreRun();
    EXPECT_EQ(traveller.Grid().TileAt(traveller.Forward()->ThisObject())->TileTrigger, TileTrigger::Door) << "it leads on, not home";
}

TEST(Route, APirateHasHisDiceFromTheFirstStep) {
    for (int level : {0, 1}) {
        Traveller traveller;
        services.Progression->playerLevel[PlayerType::Pirate] = level;
        services.Game->SwitchPlayer(PlayerType::Pirate);
        traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
        EXPECT_EQ(services.Buffs->Has(AlterType::Dice), level > 0);
    }
}

// He has won it and taken all but this, which lies away from him.
Ref<Map> FirstHallWith(ItemType left, Traveller& traveller) {
    traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
    traveller.Go(*traveller.Forward());
    Plunder(traveller);
    Map& hall = traveller.Room();
    const Vec2 hero = traveller.Hero().ThisNode->position;
    const NodeRef place = *std::ranges::find_if(hall.nodes, [&](auto& node) { return node->tile->IsSpawnTile() && Distance(node->position, hero) > 2; });
    services.ObjectPools->SpawnItem(place->position, &hall.RuntimeObjectRoot(), left, 1);
    traveller.play.Wait(1);
    return &hall;
}

// Whether he takes it or leaves it, and wherever he falls.
TEST(Route, ACampFireKeepsWhatLiesAround) {
    Traveller traveller;
    Player& hero = traveller.Hero();
    const Ref<Map> hall = FirstHallWith(ItemType::GoldKey, traveller);
    const auto lying = [&] { return std::ranges::count(hall->itemList, ItemType::GoldKey, [](auto& item) { return item->itemType; }); };
    services.Priest->PlayerHP = 5;
    const int most = hero.GetMaxHP();
    services.Game->KeepRun();
    for (const char* deed : {"takes it", "leaves it", "goes on", "takes it"}) {
        SCOPED_TRACE(deed);
        EXPECT_EQ(lying(), 1);
        if (deed == std::string("takes it")) {
            (*std::ranges::find(hall->itemList, ItemType::GoldKey, [](auto& item) { return item->itemType; }))->Magnet();
            traveller.play.Until([&] { return lying() == 0; });
            EXPECT_EQ(services.Inventory->Key()[Int(LockType::Gold)], 1);
        }
        if (deed == std::string("goes on")) traveller.Go(*traveller.Forward());
        services.Priest->PlayerHP = 0;         // as a phoenix's last feather does
        hero.SetHP(0);
        services.Game->RestoreRun();
        traveller.play.Wait(1);
        EXPECT_EQ(hero.GetMaxHP(), most);
        EXPECT_EQ(services.Inventory->Key()[Int(LockType::Gold)], 0);
    }
    EXPECT_EQ(lying(), 1);
}

// Its experience stays with him, so it would make him stronger at each way back.
TEST(Route, AnEssenceIsTakenOnce) {
    Traveller traveller;
    Player& hero = traveller.Hero();
    const Ref<Map> hall = FirstHallWith(ItemType::AbyssEssence, traveller);
    const auto essence = [&]() -> Ref<Item> {
        const auto found = std::ranges::find(hall->itemList, ItemType::AbyssEssence, [](auto& item) { return item->itemType; });
        return found == hall->itemList.end() ? nullptr : *found;
    };
    services.Game->KeepRun();
    for (const std::string deed : {"leaves it", "goes on", "takes it", "has it"}) {
        SCOPED_TRACE(deed);
        if (deed == "takes it") essence()->Magnet(), traveller.play.Until([&] { return !essence(); });
        if (deed == "goes on") traveller.Go(*traveller.Forward());
        hero.SetHP(0);
        services.Game->RestoreRun();
        traveller.play.Wait(1);
        EXPECT_EQ(bool(essence()), deed == "leaves it" || deed == "goes on");
    }
    EXPECT_EQ(Infomation::playerAbyssExperience[services.Game->selectedPlayerType], 30);
}

// Or each way back would make him stronger, and another one weaker.
TEST(Route, ACampFireKeepsWhatAHeroHasEarned) {
    for (auto [type, ultimate] : {std::pair{PlayerType::Ghoul, 2}, {PlayerType::KeyMaster, 1}, {PlayerType::KeyMaster, 2}}) {
        Traveller traveller;
        services.Progression->playerPlusLevel[type] = 5;
        services.Progression->playerUltimateSkill[type] = ultimate;
        services.Game->SwitchPlayer(type);
        Player& hero = traveller.Hero();
        traveller.Go(*dynamic_cast<MapLobby&>(traveller.Room()).exitGate);
        traveller.Go(*traveller.Forward());
        for (int* deed : hero.Deeds()) *deed += 5;
        services.Game->KeepRun();
        const int damage = hero.GetDamage();
        for (int* deed : hero.Deeds()) *deed += 40;
        if (type == PlayerType::Ghoul) hero.GetUp();
        EXPECT_NE(hero.GetDamage(), damage);
        hero.SetHP(0);
        services.Game->RestoreRun();
        EXPECT_EQ(hero.GetDamage(), damage) << Name(type) << ' ' << ultimate;
    }
}

TEST(Route, ASpentBarriorIsSpentOnAnotherDay) {
    Traveller traveller;
    services.Game->SwitchPlayer(PlayerType::DarkSwordMan);
    Player& hero = traveller.Hero();
    EXPECT_TRUE(hero.SpendBarrior());
    traveller.Grid().AbyssMiddleSave();
    hero.Init();
    traveller.Grid().AbyssMiddleSaveLoad();
    EXPECT_FALSE(hero.SpendBarrior());
}

// Without a door, for a price that is taken when nothing can fail any more.
TEST(Route, AWayOutOfTheCampIsPaidOnArrival) {
    Traveller traveller;
    Infomation& profile = *services.Progression;
    PlayerMapChange& way = *traveller.Hero().Beside<PlayerMapChange>();
    const AssetHandle passage = Assets::Load(PutRoom("Passage", {"##D##", "#...#", "##E##"}, -1, "MapShortcut"));
    const Ref<Map> camp = &traveller.Room();
    const int stage = traveller.Grid().selectedStage;
    profile.Gold(500);
    auto pay = [&](int price) {
        return [&profile, price] {
            if (profile.Gold() < price) return false;
            profile.Gold(profile.Gold() - price);
            return true;
        };
    };
    auto leave = [&](int room, std::function<bool()> price) {
        way.Leave(room, 10, price);
        way.Leave(room, 10, price);  // pressed twice
        traveller.play.Wait(0.1).Until([&] { return Camp::IsPlaying() && !way.IsInFlight(); });
    };

    traveller.Grid().shortcutMap = nullptr;
    leave(6, pay(300));
    EXPECT_EQ(Ref(&traveller.Room()), camp) << "there is no such room";
    traveller.Grid().shortcutMap = traveller.Grid().abyssStartMap = passage.Template()->Find<Map>();
    leave(6, pay(600));
    leave(6, [&]() -> bool { pay(300)(); throw std::runtime_error("the till jams"); });
    EXPECT_EQ(std::exchange(Log::exceptions, {}).size(), 1u);
    EXPECT_EQ(Ref(&traveller.Room()), camp);
    EXPECT_EQ(profile.Gold(), 500);
    leave(2, pay(600));
    EXPECT_EQ(traveller.Grid().selectedStage, stage) << "the camp has its stage back";
    const int x = traveller.Hero().ThisNode->x;
    traveller.play.Key("Left").Wait(0.5);
    EXPECT_EQ(traveller.Hero().ThisNode->x, x - 1) << "he can play";

    traveller.Hero().SetHP(3);
    leave(6, pay(300));
    EXPECT_EQ(traveller.Room().mapType, MapType::MapShortcut);
    EXPECT_EQ(profile.Gold(), 200);
    EXPECT_EQ(traveller.Hero().HP(), 3) << "nobody heals him on this way";
    EXPECT_FALSE(traveller.At(2, 0).IsDoor());
    EXPECT_FALSE(camp) << "no way leads back";
}

// The fire is lit in one session, the game ends, and the next one goes on with what can still be read.
TEST(Route, ARunThroughTheAbyssGoesOnAnotherDay) {
    {
        Traveller traveller;
        EnterAbyss(traveller.Grid(), 10);
        for (AlterType kind : {AlterType::Spear, AlterType::Heart, AlterType::DeliveryServices}) services.Buffs->AlterOn(kind);
        services.Buffs->ActivateSynergy(SynergyType::FireSword);
        traveller.Grid().AbyssMiddleSave();
    }
    EXPECT_EQ(Store::GetText("AbyssMiddleSaveAlter"), "Spear;Heart;DeliveryServices");
    EXPECT_EQ(Store::GetInt("AbyssMiddleSaveFloor"), 4);
    Store::SetText("AbyssMiddleSaveAlter", "Spear;Hart;Heart;DeliveryServices");
    Store::SetText("AbyssMiddleSavePlayerData", "Ghoul;");

    Traveller traveller;
    PlayerMapChange& way = *traveller.Hero().Beside<PlayerMapChange>();
    bool isPaid = false;
    auto leave = [&] {
        way.Leave(7, 0, [&] { return isPaid; });
        traveller.play.Wait(0.1).Until([&] { return Camp::IsPlaying() && !way.IsInFlight(); });
    };
    leave();
    EXPECT_EQ(traveller.Room().mapType, MapType::MapLobby) << "he has too little gold";
    EXPECT_EQ(traveller.Grid().selectedStage, 1);
    isPaid = true;
    services.Buffs->AlterOn(AlterType::DevilPledge);  // he has one point left, until he sets out
    leave();
    const HeldBlessings::Run& held = services.Buffs->run;
    EXPECT_EQ(traveller.Grid().selectedStage, 10);
    ASSERT_EQ(held.slots.size(), 2u);
    EXPECT_TRUE(held.slots[0].kind == AlterType::Spear && held.slots[1].kind == AlterType::Heart);
    EXPECT_EQ(held.synergies, std::vector{SynergyType::FireSword});
    EXPECT_EQ(traveller.Hero().HP(), traveller.Hero().GetMaxHP());
    EXPECT_NE(traveller.Forward(), nullptr);
    EXPECT_EQ(Store::GetInt("AbyssMiddleSaveLoadCount"), 1);

    traveller.Grid().AbyssMiddleSaveClear();
    EXPECT_FALSE(Store::Has("AbyssMiddleSaveSelectedStage"));
}
