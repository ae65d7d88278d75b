#include "Camp.h"
#include "SmallRoom.h"
#include "combat/Bless.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/PetTypes.h"
#include "data/Pictures.h"
#include "dungeon/Door.h"
#include "dungeon/Torch.h"
#include "enemies/Monsters.h"
#include "ui/PetPanel.h"
#include "ui/UIManager.h"
#include "world/Pet.h"

namespace {

class PetTest : public MonsterTest {
protected:
    void SetUp() override {
        MonsterTest::SetUp();
        arena.game.petList = pets.Template()->Copy().AllBelow<Pet>();
        for (auto& pet : arena.game.petList) pet->ThisObject().SetActive(false);
        arena.game.FloorStart(true);
        room.mapType = MapType::MapStage;
        hero.Init();
        hero.AttackDamagePlus = 10 - hero.GetDamage();
        buffs.Follow();
    }
    void TearDown() override {
        arena.game.SwitchPet(PetType::Total);
        MonsterTest::TearDown();
    }
    Pet& Choose(PetType type) {
        arena.game.SwitchPet(type);
        return *arena.game.CurPet();
    }
    Monster& PutOne(Vec2 cell) {
        Monster& ghoul = Put(SpawnEnemyType::Ghoul, cell);
        ghoul.SetHP(ghoul.MaxHP = 1000000);
        ghoul.ShieldRate = 0;
        ghoul.Stun = true;
        return ghoul;
    }
    AssetHandle pets = Assets::Load("Pets");
};

}  // namespace

TEST_F(PetTest, StrikesWithTheHero) {
    struct Case {
        PetType type;
        int percent, least, most;  // of the blows; what they take, when the hero's take 10
    };
    using enum PetType;
    Monster &struck = PutOne({3, 4}), &other = PutOne({0, 0});
    for (auto& [type, percent, least, most] : {Case{RedDragon, 5, 20, 20}, {BlackDragon, 1, 5, 5}, {SoulDragon, 50, 1, 3}, {Crow, 30, 3, 3}, {Falcon, 10, 10, 10},
                                               {Error, 100, 1, 3}, {Chiken, 0, 0, 0}}) {
        Pet& pet = Choose(type);
        constexpr int blows = 1000;
        int hits = 0;
        const int others = other.HP();
        for (int i = 0; i < blows; ++i) {
            const int before = struck.HP();
            pet.Attack(struck);
            const int lost = before - struck.HP();
            if (lost == 0) continue;
            ++hits;
            EXPECT_TRUE(lost >= least && lost <= most) << Name(type) << " took " << lost;
        }
        EXPECT_NEAR(hits, percent * blows / 100, 3 * std::sqrt(blows * percent) / 10 + 0.1) << Name(type);
        EXPECT_EQ(other.HP() < others, type == BlackDragon) << Name(type);
        arena.pools.PushAll();
    }
    Choose(Error);
    struck.Shield(2);
    const int hp = struck.HP();
    while (struck.Shield() > 0) arena.game.CurPet()->Attack(struck);
    EXPECT_EQ(struck.HP(), hp) << "nothing passes from the shield";
    EXPECT_EQ(struck.Shield(), 0);
}

TEST_F(PetTest, GrowsWithEachStreak) {
    for (auto& [type, kills, attack, shield] : {std::tuple{PetType::Parrot, 20, 1, 0.0f}, {PetType::Crown, 10, 0, 1.0f}, {PetType::Owl, 20, 0, 1.0f}}) {
        const Pet& pet = Choose(type);
        const float block = hero.GetShieldRate();
        auto fell = [&](int count) { while (count--) arena.game.CurPet()->DestoryEnemy(); };
        fell(kills - 1);
        arena.game.CurPet()->Damaged();
        fell(kills - 1);
        EXPECT_EQ(pet.AttackPlus + pet.PlusShieldRate, 0) << Name(type) << ": he was hit in between";
        fell(1 + kills);
        EXPECT_EQ(hero.GetDamage(), 10 + 2 * attack) << Name(type);
        EXPECT_EQ(hero.GetShieldRate(), block + 2 * shield) << Name(type);
        arena.game.SwitchPet(PetType::Total);
        EXPECT_EQ(hero.GetDamage(), 10) << Name(type);
    }
}

TEST_F(PetTest, HelpsFromTimeToTime) {
    const float block = hero.GetShieldRate();
    Choose(PetType::Pot);
    arena.Pass(29.9);
    EXPECT_EQ(hero.GetShieldRate(), block);
    arena.Pass(0.2);
    EXPECT_EQ(hero.GetShieldRate(), block + 5);
    arena.Pass(5);
    EXPECT_EQ(hero.GetShieldRate(), block);

    Choose(PetType::JingleBell);
    arena.Pass(15);
    Monster& ghoul = PutOne({0, 0});
    ghoul.Stun = false, hero.isHide = true;
    arena.Pass(9.8);
    EXPECT_FALSE(ghoul.Stun) << "it rings 10 s after it has seen somebody";
    arena.Pass(0.4);
    EXPECT_TRUE(ghoul.Stun);
    arena.Pass(0.5);
    EXPECT_FALSE(ghoul.Stun);
}

TEST_F(PetTest, AFairyKnowsHerSynergy) {
    using S = SynergyType;
    for (auto& [type, synergy] : {std::pair{PetType::BlueFairy, S::IceSword}, {PetType::GreenFairy, S::StaticSword}, {PetType::RedFairy, S::FireSword}}) {
        Choose(type);
        arena.Pass(0.1);
        EXPECT_EQ(hero.GetDamage(), 10);
        Bless(synergy);
        const int blessed = hero.GetDamage();
        arena.Pass(0.1);
        EXPECT_EQ(hero.GetDamage(), blessed + (blessed + 9) / 10) << Name(type);
        buffs.run = {};
        buffs.Follow();
        arena.Pass(0.1);
        EXPECT_EQ(hero.GetDamage(), 10) << Name(type);
    }
    Bless(S::FireSword);
    buffs.ContractOn = true;  // his blows are worth nothing meanwhile
    arena.Pass(0.1);
    buffs.ContractOn = false;
    const int blessed = hero.GetDamage();
    arena.Pass(0.1);
    EXPECT_EQ(hero.GetDamage(), blessed + (blessed + 9) / 10) << "she waited for its end";
}

TEST_F(PetTest, PushesAndGives) {
    Choose(PetType::Varon);
    Monster& ghoul = PutOne({3, 4});
    for (int i = 0; i < 100 && !ghoul.ForceMoving; ++i) arena.game.CurPet()->Attack(ghoul);
    arena.Pass(0.5);
    EXPECT_EQ(ghoul.ThisNode, arena.At(3, 5));

    Choose(PetType::GiftBox);
    auto strike = [&] { for (int i = 0; i < 1000; ++i) arena.game.CurPet()->Attack(ghoul); };
    room.mapType = MapType::MapLobby;
    strike();
    EXPECT_TRUE(room.itemList.empty());
    room.mapType = MapType::MapStage;
    strike();
    ASSERT_FALSE(room.itemList.empty());
}

// In the camp, with all its lights.
TEST(Pets, FollowAndLeaveNoTrace) {
    Camp camp;
    GameManager& game = *services.Game;
    ASSERT_EQ(game.petList.size(), Kinds<PetType>().size());
    auto& torches = camp.Room().TorchList;
    ASSERT_FALSE(torches.empty());
    auto light = [&] { return camp.Hero().lightTransform->LocalScale().x; };
    auto torchLight = [&] { return torches.front()->lightTransform->LocalScale().x; };
    const auto trace = [&] {
        return std::tuple(light(), torchLight(), camp.Hero().GetDamage(), camp.Hero().GetShieldRate(), camp.Hero().GetMoveSpeed(), camp.Hero().GetSkillTime());
    };
    camp.Stand(4, 3);
    const auto before = trace();
    for (PetType type : Kinds<PetType>()) {
        game.SwitchPet(type);
        const Pet& pet = *game.CurPet();
        EXPECT_EQ(pet.ThisObject().name, Name(type)) << "the pets stand in the order of their types";
        EXPECT_EQ(services.Ui->Get<PetPanel>().pets.at(static_cast<std::size_t>(type))->name, PictureOf(type)) << "and so do their places in PetPanel.xml";
        EXPECT_TRUE(Sprite::Exists(pet.picture->sprite.Name())) << Name(type);
        EXPECT_EQ(camp.play.State()["pet"], Name(type));
        camp.play.Wait(0.6);
        EXPECT_FLOAT_EQ(light() / std::get<0>(before), type == PetType::FireSeed ? 1.2f : 1);
        EXPECT_FLOAT_EQ(torchLight() / std::get<1>(before), type == PetType::BlueFireSeed ? 1.3f : 1);
        game.SwitchPet(PetType::Total);
        camp.play.Wait(0.6);
        EXPECT_EQ(trace(), before) << Name(type);
    }
    game.SwitchPet(PetType::PurpleFireSeed);
    const Object& pet = game.CurPet()->ThisObject();
    EXPECT_LT(pet.Position().x, camp.Hero().ThisObject().Position().x);
    camp.Stand(1, 7);
    camp.play.Wait(4);
    EXPECT_NEAR(Distance(pet.Position(), {1.3f, 7}), 0, 0.06) << "he passed it, so it keeps to his other side";
    EXPECT_FLOAT_EQ(torchLight() / std::get<1>(before), 2) << "a torch is near";
    game.SwitchPet(PetType::Total);
    camp.play.Wait(0.6);
    game.SwitchPet(PetType::PurpleFireSeed);
    camp.play.Wait(0.3);
    game.SwitchPet(PetType::Total);
    camp.play.Wait(0.6);
    EXPECT_FLOAT_EQ(torchLight(), std::get<1>(before)) << "also when it was just growing";
}

TEST(Pets, ShowTheWayAndFetchWhatLiesThere) {
    Camp camp;
    GameManager& game = *services.Game;
    const AssetHandle file = Assets::Load(PutRoom("Hall", {"###D###", "#.....#", "#.....#", "#.....#", "###E###"}, 0));
    camp.Grid().Initialize(*camp.Grid().InstantiateInactiveMap(*file.Template())->Find<Map>());
    Door& special = *camp.Room().DoorList.front();
    camp.Grid().TileAt(special.ThisObject())->SetTrigger(TileTrigger::SpecialDoor, &special.ThisObject());
    auto lit = [&] {
        std::string lights;
        for (auto& door : camp.Room().DoorList) lights += door->blueEyeLight->ActiveSelf() ? door.Id() == Ref(&special).Id() ? 'S' : 'd' : '.';
        return lights;
    };
    for (auto& [type, lights] : {std::pair{PetType::Butterfly, "S."}, {PetType::BlueButterfly, ".d"}, {PetType::Chiken, ".."}}) {
        game.SwitchPet(type);
        game.CurPet()->MapChange();
        EXPECT_EQ(lit(), lights) << Name(type);
    }

    camp.Stand(1, 1);
    const int gold = services.Progression->Gold();
    services.ObjectPools->SpawnItem({2.5f, 1}, &camp.Room().RuntimeObjectRoot(), ItemType::Gold, 7);
    camp.play.Wait(1);
    EXPECT_EQ(services.Progression->Gold(), gold);
    game.SwitchPet(PetType::Crown);
    camp.play.Wait(1);
    EXPECT_EQ(services.Progression->Gold(), gold + 7);

    camp.Stand(2, 3);
    camp.At(3, 3).TileType = TileType::Empty;
    camp.play.Wait(1).Key("Right").Wait(1.2);
    EXPECT_TRUE(camp.Hero().IsDrop);
    EXPECT_NEAR(game.CurPet()->ThisObject().Position().y, 3, 0.1) << "it doesn't follow him into a hole";
}
