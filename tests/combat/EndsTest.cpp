#include <fmt/format.h>

#include "Play.h"
#include "characters/Hits.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "enemies/EnemyMove.h"
#include "enemies/Monsters.h"
#include "engine/Store.h"

// Whatever runs can be cut short at any moment. Afterwards nothing is lent, no bonus is left, and who lives can walk.
namespace {

using S = SynergyType;
using enum AlterType;

class EndsTest : public MonsterTest {
protected:
    static constexpr PoolCategory lendable[] = {PoolCategory::Particle, PoolCategory::PlayerProjectile, PoolCategory::JavelinSpear,
                                               PoolCategory::SecondShadow, PoolCategory::PlayerAttachEffect, PoolCategory::DamageText};

    void SetUp() override {
        MonsterTest::SetUp();
        BeginFloor();
        other.ThisObject().SetActive(false);
        arena.game.playerList[Int(PlayerType::Dancer)] = &other;
    }
    static void Pass(double seconds) {
        for (double end = Clock::time + seconds; Clock::time < end;) Engine::Frame(0.1);
    }
    void HoldAll() {
        for (AlterType kind : Kinds<AlterType>())
            if (kind != CreditCard && kind != Fortress && kind != Poison) buffs.run.slots.push_back({kind});
        for (S kind : Kinds<S>()) buffs.run.synergies.push_back(kind);
        buffs.Follow();
    }
    void Crowd() {
        for (int i = 0; i < 20; ++i) {
            const NodeRef cell = arena.At(i * 5 % grid.numOfX, i * 3 % grid.numOfY);
            if (cell->tile->ActiveCharacter()) continue;
            Monster& foe = Put(SpawnEnemyType::Ghoul, cell->position);
            foe.MaxHP = 100000;
            foe.SetHP(100000);
        }
    }
    // Everything that a blow, a step, a hit and a kill let loose.
    void LetLoose() {
        for (const Ref<Enemy>& foe : std::vector(room.enemyList)) {
            if (foe->ThisNode->x % 2) buffs.PlayerAttack(*foe, false, Direction::Left);
            else buffs.EnemyAttack(*foe);
        }
        arena.game.CurPlayer()->PrevNode = arena.At(Random::Range(0, grid.numOfX), Random::Range(0, grid.numOfY));
        buffs.PlayerMove();
        KillEffects(arena.At(1, 1), {1, 1});
    }
    std::string Lent() const {
        std::string lent;
        for (PoolCategory category : lendable)
            if (const int count = arena.pools.CountOut(category)) lent += fmt::format("{} {} ", count, Name(category));
        return lent;
    }

    Player& other = *Assets::Template("Heroes/Dancer").Copy({3, 3}).Find<Player>();
};

}  // namespace

TEST_F(EndsTest, WhateverCutsThemShort) {
    auto leaveRoom = [this] {
        buffs.PrepareForMapUnload();
        arena.pools.PushAll();
        room.ThisObject().SetActive(false);
        buffs.MapChangeInit();
        Pass(0.1);
        room.ThisObject().SetActive(true);
        buffs.ChangeMap();
    };
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"a room change", leaveRoom},
        {"a lost blessing", [this] { while (!buffs.run.slots.empty()) buffs.AlterOff(Random::Range(0, static_cast<int>(buffs.run.slots.size()))); }},
        {"a freeze", [this] { for (auto& foe : room.enemyList) foe->Freeze(0.5f); }},
        {"a death", [this] { for (const Ref<Enemy>& foe : std::vector(room.enemyList)) if (foe->ThisNode->y > 2) foe->FinishOff(); }},
        {"a revival", [this] { buffs.KeepRun(), buffs.PrepareForMapUnload(), arena.pools.PushAll(), buffs.RestoreRun(); }},
        {"another hero", [this] { arena.game.SwitchPlayer(arena.game.CurPlayer() == &hero ? PlayerType::Dancer : PlayerType::SwordMan); }},
    };
    std::map<Player*, int> plain;
    for (PlayerType type : {PlayerType::Dancer, PlayerType::SwordMan}) {
        arena.game.SwitchPlayer(type);
        plain[&*arena.game.CurPlayer()] = arena.game.CurPlayer()->GetDamage();
    }
    for (int moment = 0; moment < 100; ++moment) {
        const auto& [name, end] = ends[moment % std::size(ends)];
        SCOPED_TRACE(name);
        arena.game.FloorStart(true);
        arena.game.CurPlayer()->isHide = true;  // nobody comes
        Crowd();
        HoldAll();
        LetLoose();
        Pass(Random::Range(0.0f, 3.0f));
        end();
        Pass(0.2);

        buffs.run = {};
        buffs.Follow();
        arena.game.FloorStart(false);
        Pass(8);  // what he let loose before goes on to its end
        for (int i = 0; i < 10 && std::ranges::any_of(room.enemyList, [](auto& foe) { return foe->Fire; }); ++i) Pass(1);
        Pass(1);
        for (int i = 0; i < 20 && std::ranges::any_of(room.enemyList, [](auto& foe) { return !foe->thisEnemyMove->Moveable; }); ++i) Pass(0.2);  // a last step
        EXPECT_EQ(Lent(), "");
        for (auto& [who, damage] : plain) {
            EXPECT_EQ(who->GetDamage(), damage);
            EXPECT_FALSE(who->IsImmotal || who->ForceMoving || who->Fire);
            for (auto& worn : {who->haloObject, who->satellite, who->shacklesObject, who->smokeObject, who->glory, who->glassBarriorObject, who->revengeFire})
                EXPECT_FALSE(worn && worn->ActiveSelf());
        }
        EXPECT_FALSE(buffs.ContractOn || buffs.UnequalTreatyOn);
        for (const Ref<Enemy>& foe : room.enemyList) {
            EXPECT_FALSE(foe->Frozen || foe->Stone || foe->Stun || foe->ForceMoving || foe->Fire || foe->isInked || foe->isFrostbite || foe->IsBigBangDamaged);
            EXPECT_TRUE(foe->thisEnemyMove->Moveable && foe->thisAnimator->speed == 1);
            EXPECT_EQ(foe->ThisNode->tile->ActiveCharacter(), Ref<Character>(foe));
            EXPECT_FALSE(foe->fuse && foe->fuse->ActiveSelf());
        }
        if (HasFailure()) break;
        arena.pools.PushAll(PoolCategory::Enemy);
    }
}

// A record may say 0, or less: then there is none of it, and the game goes on. So it does where nobody finds a place.
TEST_F(EndsTest, NumbersOfNothing) {
    auto& data = const_cast<BuffData&>(buffs.Data());
    const BuffData real = data;
    Loading loading;
    for (const char* number : {"0", "-1"}) {
        SCOPED_TRACE(number);
        for (const Field& field : Describe<BuffData>().fields)
            field.kind->read(loading, Value{std::string(field.name), number, 0, {}}, reinterpret_cast<char*>(&data) + field.offset);
        for (TileType floor : {TileType::Floor, TileType::Wall}) {
            for (auto& node : room.nodes) node->tile->TileType = floor;
            Crowd();
            HoldAll();
            for (int second = 0; second < 3; ++second) LetLoose(), Pass(1);
            buffs.run = {};
            buffs.Follow();
        }
    }
    data = real;
}

TEST_F(EndsTest, TheSmallestRoom) {
    hero.ThisObject().SetActive(false);
    grid.numOfX = grid.numOfY = room.numOfX = room.numOfY = 3;
    grid.NodeInit();
    for (auto& node : room.nodes) node->tile->TileType = node->x == 1 && node->y == 1 ? TileType::Floor : TileType::Wall;
    hero.ThisObject().Position({1, 1});
    hero.ThisObject().SetActive(true);
    Crowd();
    HoldAll();
    for (int second = 0; second < 10; ++second) LetLoose(), Pass(1);
}

// The end of the scene may come at any moment, too. Play looks whether something fails then.
TEST(EndsWithTheScene, WhateverRuns) {
    Store::SetInt("Tutorial", 4);
    for (double moment : {0.1, 1.3}) {
        Play play("Game");
        play.Wait(1);
        for (AlterType kind : Kinds<AlterType>()) services.Buffs->run.slots.push_back({kind});
        services.Buffs->run.synergies = Kinds<S>();
        services.Buffs->Follow();
        const Ref<Map> room = services.Grid->curMap;
        const NodeRef cell = services.Game->CurPlayer()->ThisNode->GetNode(Direction::Up);
        const Ref<Enemy> foe = PartOf<Enemy>(services.ObjectPools->PopFromPool(SpawnEnemyType::Ghoul, cell->position, &room->ThisObject()));
        services.Buffs->PlayerAttack(*foe, false, Direction::Up);
        services.Buffs->EnemyAttack(*foe);
        KillEffects(cell, cell->position);
        play.Wait(moment);
    }
}
