#pragma once

#include "SleepingManagers.h"
#include "Tuned.h"
#include "characters/HeroAttack.h"
#include "combat/Bless.h"
#include "data/PlayerData.h"
#include "data/PlayerTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Asset.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/AchieveManager.h"
#include "meta/AlterManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "meta/MonsterBookManager.h"
#include "meta/MonsterShopManager.h"
#include "meta/PriestManager.h"
#include "meta/TreasureManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// A monster without a mind of its own, to be struck.
class Dummy : public Character {
public:
    float GetShieldRate() override { return 0; }
    Routine Die() override {
        IsDie = true;
        co_return;
    }
    Routine DropCoroutine() override { co_return; }
};

// A bare room of 7 x 7 cells with the managers that a fight asks. Time passes by hand. Swordsmen have 14 HP here, hit for 10,
// block 10 %, and need 0.5 s between blows and 0.6 s for a charge.
class Arena {
public:
    Arena() {
        Clock::DriveByHand();
        grid.numOfX = grid.numOfY = 7;
        grid.curMap = room;
        room->numOfX = room->numOfY = 7;
        grid.NodeInit();
        for (auto& node : room->nodes) node->tile->TileType = TileType::Floor;
    }

    ~Arena() { Clock::DriveByHand(false); }

    // The current hero, made from his template.
    Player& Enter(const char* hero, Vec2 cell) {
        handle = Assets::Load(std::string("Heroes/") + hero);
        auto player = handle.Template()->Copy(cell).Find<Player>();
        game.playerList = std::vector<Ref<Player>>(static_cast<std::size_t>(PlayerType::Total));
        game.playerList[static_cast<std::size_t>(player->playerType)] = player;
        game.selectedPlayerType = player->playerType;
        buffs.curPlayer = player;
        return *player;
    }
    Dummy& Place(Vec2 cell, int hp) { return Place<Dummy>("Dummy", cell, hp); }
    Enemy& PlaceMonster(Vec2 cell, int hp) { return Place<Enemy>("Slime", cell, hp); }
    NodeRef At(int x, int y) { return grid.GetNode(x, y); }
    static void Pass(double seconds) {
        for (double end = Clock::time + seconds - 1e-6; Clock::time < end;) Engine::Frame(0.02);
    }

    template <class T>
    static T& Make(const char* name = "Manager") { return Object::Make(name).Add<T>(); }

    const Tuned<PlayerData> swordsmen{"SwordMan", {.hp = 14, .shieldRate = 10, .attackDamage = 10, .skillTime = 0.6f}};
    SleepingManagers others;
    GameManager& game = Make<GameManager>();
    Infomation& profile = Make<Infomation>();
    ArtifactManager& artifacts = Make<ArtifactManager>();
    ArcadeManager& arcade = Make<ArcadeManager>();
    PriestManager& priest = Make<PriestManager>();
    TreasureManager& treasure = Make<TreasureManager>();
    MonsterShopManager& shop = Make<MonsterShopManager>();
    MonsterBookManager& book = Make<MonsterBookManager>();
    AchieveManager& achievements = Make<AchieveManager>();
    AlterManager& alters = Make<AlterManager>();
    BuffDebuffManager& buffs = Make<BuffDebuffManager>();
    ObjectPoolManager& pools = Make<ObjectPoolManager>();
    SoundManager& sound = *Assets::Template("Sounds").Copy().Find<SoundManager>();
    GridManager& grid = MakeGrid();
    Ref<Map> room = &Make<Map>("Room");

private:
    template <class T>
    static T& Place(const char* name, Vec2 cell, int hp) {
        Object& object = Object::Make(name);
        object.SetActive(false);
        object.layer = Layers::Number("Enemy");
        object.Position(cell);
        object.Add<Collider>().Size({0.6f, 0.6f});
        T& made = object.Add<T>();
        object.SetActive(true);
        made.SetHP(hp);
        return made;
    }
    static GridManager& MakeGrid() {  // never switched on, since it would ask for the camp
        Object& object = Object::Make("Grid");
        object.SetActive(false);
        return object.Add<GridManager>();
    }
    AssetHandle handle;
};
