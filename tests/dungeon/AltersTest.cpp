#include <set>

#include "Camp.h"
#include "SmallRoom.h"
#include "characters/PlayerMove.h"
#include "combat/Bless.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "data/ItemTypes.h"
#include "data/LootData.h"
#include "data/MonsterTypes.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "devtools/BlessingCheatConsole.h"
#include "devtools/CheatManager.h"
#include "dungeon/Door.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_Alter.h"
#include "enemies/Enemy.h"
#include "engine/Asset.h"
#include "engine/Input.h"
#include "flow/ArcadeManager.h"
#include "meta/AlterManager.h"
#include "meta/Infomation.h"
#include "ui/Banner.h"
#include "ui/BlessingRow.h"
#include "ui/InfoPopup.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"
#include "world/CampFire.h"
#include "world/Item.h"
#include "world/Loot.h"
#include "world/ObjectPoolManager.h"

namespace {

using enum AlterType;
using namespace std::string_literals;

bool Holds(AlterType kind) { return services.Buffs->Has(kind); }
void OwnOnly(std::initializer_list<AlterType> kinds) {
    for (AlterType kind : Kinds<AlterType>()) AlterManager::owned.Set(kind, std::ranges::find(kinds, kind) != kinds.end());
}

class AltersTest : public testing::Test {
protected:
    // Altars in the upper row, the hero below the first.
    std::vector<Ref<Trap_Alter>> Enter(const std::string& altars) { return Enter(std::vector{"#######"s, "#" + altars + "#", "#.....#"s, "#.....#"s, "###E###"s}); }
    std::vector<Ref<Trap_Alter>> Enter(const std::vector<std::string>& rows) {
        services.Buffs->ClearBuffDebuff();
        files.push_back(Assets::Load(PutRoom("Shrine", rows)));
        Map& room = *camp.Grid().InstantiateInactiveMap(*files.back().Template())->Find<Map>();
        camp.Grid().Initialize(room);
        camp.play.Wait(0.1);
        return room.AlterList;
    }
    void Use(const Trap_Alter& altar) {
        const Vec2 place = altar.ThisObject().Position();
        camp.Stand(static_cast<int>(place.x), static_cast<int>(place.y) - 1);
        camp.play.Wait(1).Key("Up").Wait(0.2);  // he may still be busy with the last one
    }
    static bool IsBlocked(const Trap_Alter& altar) { return services.Grid->TileAt(altar.ThisObject())->TileTrigger == TileTrigger::Obstacle; }

    Camp camp;
    std::vector<AssetHandle> files;
};

}  // namespace

TEST_F(AltersTest, StandInNichesWhereAnExitHasAWallBehindIt) {
    const AssetHandle file = Assets::Load(PutRoom("Niches", {"#######", "A.....D", "#....D#", "###E###"}, 1));
    const Object& room = *file.Template();
    auto edge = [&](int x, int y) { return room.Child("Edges")->Find<Tilemap>()->Tile(x, y).Name(); };
    EXPECT_NE(room.Find<Tilemap>()->Tile(0, 3).Name().find("WallFront"), std::string::npos) << "above the altar";
    EXPECT_EQ(edge(0, 2), "");
    EXPECT_NE(edge(6, 2).find("Wall"), std::string::npos);
    EXPECT_NE(edge(5, 1).find("Wall"), std::string::npos) << "nor does one further in leave a hole";
    EXPECT_EQ(edge(3, 0), "") << "and the hero comes in through a gap";
}

// What a spirit adds stands at the picture's corner, and the screen ends right beside the wall.
TEST_F(AltersTest, ShowSpiritsInsideTheRoom) {
    const auto altars = Enter({"#######", "A.....A", "#.....#", "###E###"});
    ASSERT_EQ(altars.size(), 2);
    for (auto& altar : altars) EXPECT_EQ(altar->spiritBuffEffect->ThisObject().LocalPosition().x > 0, altar->ThisObject().Position().x < 1);
}

TEST_F(AltersTest, OneIsTakenAndTheOthersBreak) {
    for (std::size_t choice : {0, 1, 2}) {
        SCOPED_TRACE(choice);
        const auto altars = Enter("A.A.?");
        ASSERT_EQ(altars.size(), 3);
        EXPECT_NE(altars[0]->SelectedAlterType, altars[1]->SelectedAlterType);
        EXPECT_EQ(altars[2]->SelectedAlterType, Total) << "it keeps that secret";
        Use(*altars[choice]);
        EXPECT_TRUE(Holds(altars[choice]->SelectedAlterType));
        for (std::size_t i = 0; i < 3; ++i) {
            EXPECT_TRUE(altars[i]->IsOff);
            EXPECT_EQ(altars[i]->IsBreak, i != choice);
            EXPECT_EQ(IsBlocked(*altars[i]), i != choice);
        }
        Use(*altars[choice]);
        EXPECT_EQ(services.Buffs->run.slots.size(), 1) << "it is used up";
        services.Buffs->AlterOn(RainbowQuestionmark);
        EXPECT_TRUE(altars[choice]->IsOff) << "it offers nothing new when others do";
    }
}

// A card or a scale in the same room may be quicker.
TEST_F(AltersTest, OfferNothingThatHeHasByNow) {
    OwnOnly({Fork, Thorn, Halo});
    const auto altars = Enter("A...A");
    const AlterType given = altars[0]->SelectedAlterType;
    services.Buffs->AlterOn(given);
    EXPECT_NE(altars[0]->SelectedAlterType, given);
    EXPECT_FALSE(altars[0]->IsOff) << "a third one is left";
    Bless(altars[1]->SelectedAlterType);                 // in the room beside it
    services.Buffs->RestorePersistentEffectsAfterMapLoad();
    EXPECT_TRUE(altars[1]->IsOff) << "now nothing is";
}

// Also the last of many, for which the row has no room.
TEST_F(AltersTest, HandOverWhatIsTakenWhereItIsSeen) {
    const auto altars = Enter("..A..");
    Bless(Rock, Cross, Perfume, Nova, Whip, Halo, Charm, Pocket, Thorn, Mushroom, Milk, Heater);
    altars[0]->SelectedAlterType = Satellite;
    Use(*altars[0]);
    camp.play.Wait(1);
    auto& row = services.Ui->Get<BlessingRow>();
    const Object& icon = *row.IconOf(Satellite);
    auto isSeen = [&] { return RectTransform::Of(row.ThisObject())->WorldRect().Contains(RectTransform::Of(icon)->WorldRect().Centre()); };
    EXPECT_TRUE(isSeen());
    EXPECT_EQ(icon.Find<Image>()->colour, white) << "it has arrived";
    camp.play.Wait(3);
    EXPECT_FALSE(isSeen()) << "the row shows its beginning again";
    row.icons->Child(0).LocalScale(1.3f);
    Bless(Fork);
    camp.play.Wait(0.2);
    EXPECT_EQ(row.IconOf(Fork)->LocalScale().x, 1) << "one that leaps makes no other larger";
}

// A developer's order comes before everything else, once, but a secret altar keeps its secret.
TEST_F(AltersTest, OffersWhatADeveloperOrdered) {
    OwnOnly({Shield, Fork, Attack});
    EXPECT_FALSE(services.Cheats) << "no player has it";
    Object::Make("Cheats").Add<CheatManager>();
    camp.play.Key("F12").Wait(0.5);
    Input::Text("ghosts\n");
    camp.play.Wait(0.1).Key("F12").Wait(0.5);
    const auto altars = Enter("?.A.A");
    std::multiset<AlterType> offered;
    for (auto& altar : altars) offered.insert(altar->SelectedAlterType);
    EXPECT_EQ(offered.count(GhostSword), 1);
    EXPECT_EQ(offered.count(Total), 1);
    for (auto& altar : Enter("A.A.A")) EXPECT_NE(altar->SelectedAlterType, GhostSword);
}

// By their own names: nobody lists them a second time.
TEST_F(AltersTest, ADeveloperTypesWhatAScriptCanAskFor) {
    Object::Make("Cheats").Add<CheatManager>();
    camp.play.Key("F12").Wait(0.5);
    const auto console = Objects::First<BlessingCheatConsole>();
    for (const char* command : {"heard", "online 1", "signout"}) {
        console->Do(command);
        EXPECT_TRUE(console->answer->Get().starts_with(command + std::string(": "))) << console->answer->Get();
    }
    console->Do("key");
    EXPECT_TRUE(console->answer->Get().starts_with("offer ")) << "no key is pressed while a frame runs";
}

TEST_F(AltersTest, TellsWhatASecretOneHasGiven) {
    OwnOnly({Shield});
    InfoPopup& told = services.Ui->Get<InfoPopup>();
    Use(*Enter("?....")[0]);
    EXPECT_TRUE(Holds(Shield));
    EXPECT_TRUE(IsShown(&told.ThisObject()));
    EXPECT_TRUE(told.title->Get().starts_with(services.Strings->GetString("AlterType_Shield"))) << told.title->Get();  // a spirit may have added to it
    camp.play.Key("Escape").Wait(0.5);
    EXPECT_TRUE(camp.play.Shows("Continue")) << "he can pause while it is told";
    camp.play.Press("Continue").Wait(4);
    Use(*Enter("A....")[0]);
    EXPECT_FALSE(IsShown(&told.ThisObject())) << "he has read of it beside it";
}

// Neither does anybody read beforehand what another blessing brings. A fight may begin, so that stands aside.
TEST_F(AltersTest, ABlessingSaysWhatItHasBrought) {
    OwnOnly({Shield});
    services.Buffs->AlterOn(RainbowQuestionmark);
    camp.play.Wait(0.5);
    const Banner& banner = services.Ui->Get<Banner>();
    EXPECT_TRUE(banner.strip->ThisObject().IsActive());
    EXPECT_EQ(banner.heading->Get(), services.Strings->GetString("AlterType_RainbowQuestionmark"));
    EXPECT_EQ(banner.title->Get(), services.Strings->GetString("AlterType_Shield"));
    services.Buffs->AlterOn(RainbowQuestionmark);
    camp.play.Wait(4);
    EXPECT_TRUE(banner.strip->ThisObject().IsActive()) << "so does the next one that he takes";
}

// The rainbow question mark brings another one in each room, also to who leaves it before he has read which.
TEST_F(AltersTest, NewsNameOnlyBlessingsThatHeHas) {
    OwnOnly({Shield, Fork, Thorn, Whip});
    services.Buffs->AlterOn(RainbowQuestionmark);
    const Banner& banner = services.Ui->Get<Banner>();
    const auto name = [] { return services.Strings->GetString("AlterType_" + std::string(Name(services.Buffs->run.slots.at(0).kind))); };
    for (const char* room : {"Crossing", "Attic", "Adder"}) {
        const std::string last = name();
        ASSERT_EQ(Script::Do("enter "s + room), "ok");
        camp.play.Until([&] { return name() != last; }).Until(&Camp::IsPlaying);
        int read = 0;
        for (int tenths = 0; tenths < 15; ++tenths, camp.play.Wait(0.1)) {
            if (!banner.strip->ThisObject().IsActive()) continue;
            EXPECT_EQ(banner.title->Get(), name());
            ++read;
        }
        EXPECT_GE(read, 10);
    }
}

TEST_F(AltersTest, StaysDarkWhenNothingIsLeft) {
    OwnOnly({Shield});
    const auto altars = Enter("A.A.?");
    EXPECT_EQ(altars[0]->SelectedAlterType, Shield);
    EXPECT_TRUE(!altars[0]->IsOff && altars[1]->IsOff && !altars[2]->IsOff);
    Use(*altars[1]);
    EXPECT_TRUE(services.Buffs->run.slots.empty());
    OwnOnly({});
    for (auto& altar : Enter("A.A.?")) EXPECT_TRUE(altar->IsOff);
}

// A used altar has another chance, a shaman with the golden fox gives it two.
TEST_F(AltersTest, MayComeBack) {
    enum Then { Usable, Broken, FoxDecides };
    const struct { bool isShamanWithFox; float percent; Then then, afterNextUse; } cases[] = {
        {false, 100, Usable, Broken}, {false, 0, Broken, Broken}, {true, 100, Usable, FoxDecides}, {true, 0, FoxDecides, Broken}};
    for (auto& given : cases) {
        for (const char* kind : {"A", "?"}) {
            SCOPED_TRACE(fmt::format("{} {} {}", given.isShamanWithFox, given.percent, kind));
            Trap_Alter& altar = *Enter(kind + std::string("...."))[0];
            camp.Hero().playerType = given.isShamanWithFox ? PlayerType::Shaman : PlayerType::SwordMan;
            if (given.isShamanWithFox) Bless(GoldenFox);
            auto check = [&](Then then) {
                EXPECT_EQ(altar.IsBreak, then == Broken);
                EXPECT_EQ(altar.IsOff, then != Usable);
                if (then != FoxDecides) return;
                camp.play.Wait(0.4);
                EXPECT_EQ(altar.ReviveCount, 2);
                EXPECT_NE(altar.IsBreak, !altar.IsOff);
            };
            Use(altar);
            EXPECT_TRUE(altar.IsOff && !altar.IsBreak);
            altar.AlterRevive(given.percent);
            check(given.then);
            if (altar.IsOff) continue;
            Use(altar);
            check(given.then == FoxDecides ? Broken : given.afterNextUse);
        }
    }
}

// In a fight nobody chooses by a step aside, and no text covers it. Then he reads what he has begun.
TEST_F(AltersTest, WaitUntilTheLastMonsterHasFallen) {
    OwnOnly({SoulPiece});
    const auto altars = Enter("A....");
    services.ObjectPools->PopFromPool(SpawnEnemyType::Ghoul, {5, 1}, &camp.Room().ThisObject());
    Bless(Shield);
    OfferPlate& plate = services.Ui->Get<OfferPlate>();
    Use(*altars[0]);
    EXPECT_FALSE(altars[0]->IsOff || Holds(SoulPiece));
    EXPECT_EQ(camp.Hero().words->text, services.Strings->GetString("NotInFight"));
    EXPECT_FALSE(plate.ThisObject().IsActive());
    for (auto& foe : std::vector(camp.Room().enemyList)) foe->FinishOff();
    EXPECT_NE(plate.offers->AllBelow<Text>().back()->Get().find("2/2"), std::string::npos);
    Use(*altars[0]);
    EXPECT_TRUE(services.Buffs->Has(SynergyType::SoulShield));
}

// Doors are open then, too.
TEST_F(AltersTest, ServeAGhoulWhoseFriendsAreLeft) {
    services.Game->SwitchPlayer(PlayerType::Ghoul);
    OwnOnly({Move});
    const auto altars = Enter("A....");
    services.ObjectPools->PopFromPool(SpawnEnemyType::Ghoul, {5, 1}, &camp.Room().ThisObject());
    Use(*altars[0]);
    EXPECT_TRUE(Holds(Move));
}

TEST_F(AltersTest, OfferAShamanSomethingElse) {
    services.Progression->playerLevel[PlayerType::Shaman] = 5;
    services.Game->SwitchPlayer(PlayerType::Shaman);
    for (int i = 0; i < 10; ++i) {
        OwnOnly({Move, Boots});
        Trap_Alter& altar = *Enter("A....")[0];
        const AlterType offered = altar.SelectedAlterType;
        altar.AlterRevive(100);
        EXPECT_NE(altar.SelectedAlterType, offered);
        OwnOnly({altar.SelectedAlterType});
        altar.AlterChange();
        EXPECT_FALSE(altar.IsOff) << "nothing else is left";
    }
}

// He reads it before he pays. Each use may find a relic, so none is free.
TEST_F(AltersTest, TellABeggarThatHeGetsNothing) {
    services.Game->SwitchPlayer(PlayerType::Poor);
    ArcadeManager& arcade = *services.Arcade;
    for (bool isThird : {false, true}) {
        services.Progression->playerPlusLevel[PlayerType::Poor] = isThird ? 5 : 0;
        services.Progression->playerUltimateSkill[PlayerType::Poor] = isThird;
        const auto altars = Enter("A.A..");
        arcade.played = ArcadeMode::EnemyWave;
        arcade.waveShardCount = 3 * arcade.alterShardCost;
        const int shards = arcade.waveShardCount;
        for (int use = 1; use <= 3; ++use) {
            const bool gets = isThird && use == 3;
            camp.Stand(static_cast<int>(altars[0]->ThisObject().Position().x), static_cast<int>(altars[0]->ThisObject().Position().y) - 1);
            camp.Hero().thisPlayerMove->ConnectCheck();
            camp.play.Wait(0.2);
            const std::string refusal = services.Strings->GetString(isThird ? "BeggarsThirdBlessing" : "BeggarsBlessing");
            const auto texts = services.Ui->Get<OfferPlate>().offers->AllBelow<Text>();
            EXPECT_EQ(std::ranges::any_of(texts, [&](auto& text) { return text->Get().find(refusal) != std::string::npos; }), !gets) << use;
            Use(*altars[0]);
            EXPECT_EQ(services.Buffs->run.slots.size(), gets);
            EXPECT_EQ(arcade.waveShardCount, shards - use * arcade.alterShardCost);
        }
        arcade.played = ArcadeMode::Total;
    }
}

// A card takes the part that an altar still offers.
TEST_F(AltersTest, OfferNothingThatARainbowHasJustMadeUseless) {
    OwnOnly({IceNova});
    const auto altars = Enter("A....");
    EXPECT_EQ(altars[0]->SelectedAlterType, IceNova);
    Bless(Nova);
    OwnOnly({AceCard});
    services.Buffs->AlterOn(RainbowQuestionmark);
    EXPECT_TRUE(services.Buffs->Has(SynergyType::PurpleNova));
    EXPECT_NE(altars[0]->SelectedAlterType, IceNova);
}

// Who swears off health, or gives all his blessings for others, chooses that himself.
TEST_F(AltersTest, GiveNothingThatCostsMuchToWhoIsNotAsked) {
    OwnOnly({DevilPledge, AngelicDevotion, Shuffle, Heart});
    for (int i = 0; i < 30; ++i) EXPECT_EQ(services.Alter->DrawGift(), Heart);
    CampFire::Take(CandleCard::Alter);
    EXPECT_TRUE(Holds(Heart));
    CampFire::Take(CandleCard::Alter);
    EXPECT_TRUE(Holds(Heart)) << "nothing else is left";
    EXPECT_FALSE(Holds(DevilPledge) || Holds(AngelicDevotion));
}

// Each of several bosses leaves a blessing, and the fire has one as well.
TEST_F(AltersTest, GiveNothingThatLiesThereAlready) {
    OwnOnly({Heart, Halo, Fork});
    Enter(".....");
    for (int left = 3; left > 0; --left) Loot().Drop({DropItem::Alter, 100, 1, 1}, {static_cast<float>(left), 2}, &camp.Room().RuntimeObjectRoot());
    std::set<int> kinds;
    for (auto& item : camp.Room().itemList) kinds.insert(item->itemValue);
    EXPECT_EQ(kinds.size(), 3);
}

// What a synergy does takes three lines, and each altar may go on with one.
TEST_F(AltersTest, TellWhatASynergyDoesOnlyBesideThem) {
    OwnOnly({SoulPiece, Glass});
    const auto altars = Enter("A...A");
    Bless(Shield);
    const OfferPlate& plate = services.Ui->Get<OfferPlate>();
    for (auto& altar : altars) {
        camp.Stand(static_cast<int>(altar->ThisObject().Position().x), static_cast<int>(altar->ThisObject().Position().y) - 1);
        camp.Hero().thisPlayerMove->ConnectCheck();
        std::vector<bool> isWhole;
        for (auto& text : plate.offers->AllBelow<Text>())
            if (text->Get().find("2/2") != std::string::npos) isWhole.push_back(!text->Get().ends_with("2/2"));
        EXPECT_EQ(isWhole, (std::vector{altar == altars.front(), altar == altars.back()}));
    }
}

// Beside one he reads of all, and sees them; on a tall screen also who is farther away.
TEST_F(AltersTest, AreComparedOnAPlateThatHidesNone) {
    const OfferPlate& plate = services.Ui->Get<OfferPlate>();
    auto check = [&](const std::vector<Ref<Trap_Alter>>& altars) {
        for (auto& altar : altars) {
            const Vec2 place = altar->ThisObject().Position();
            camp.Stand(static_cast<int>(place.x), static_cast<int>(place.y) - 1);
            camp.Hero().thisPlayerMove->ConnectCheck();
            camp.play.Wait(0.5);
            EXPECT_EQ(plate.offers->AllBelow<LayoutGroup>().size(), 1 + 2 * altars.size());
            const Rectangle covered = plate.plate->WorldRect();
            EXPECT_GT(covered.size.y, 30);
            auto isCovered = [&](const Object& what) {
                return covered.Contains({0, Canvas::Of(plate.ThisObject())->ToCanvas(services.Game->mainCamera->ToScreen(what.Position())).y});
            };
            EXPECT_FALSE(isCovered(camp.Hero().ThisObject()));
            for (auto& other : altars) EXPECT_FALSE(isCovered(other->ThisObject()) || isCovered(other->iconRenderer->ThisObject()));
        }
    };
    check(Enter("A.A.?"));
    camp.Stand(3, 1);
    camp.Hero().thisPlayerMove->ConnectCheck();
    camp.play.Wait(0.5);
    EXPECT_FALSE(plate.ThisObject().IsActive());

    Screen::Resize(540, 1200);
    check(Enter({"#######", "#..?..#", "#.....#", "#A...A#", "#.....#", "#.....#", "#.....#", "###E###"}));
    Screen::Resize(540, 960);
}

TEST_F(AltersTest, APrayerIsHeard) {
    const auto altars = Enter("A....");
    Bless(Prayer, AngelicDevotion);
    const int damage = camp.Hero().GetDamage();
    OwnOnly({Candle});
    altars[0]->AlterChange();
    Use(*altars[0]);
    EXPECT_EQ(camp.Hero().GetDamage(), damage + 1) << "health is of no use to him";
}

TEST_F(AltersTest, IsSoldForShardsBetweenWaves) {
    const auto altars = Enter("A.A..");
    ArcadeManager& arcade = *services.Arcade;
    arcade.played = ArcadeMode::EnemyWave;
    arcade.waveShardCount = arcade.alterShardCost - 1;
    const AlterType offered = altars[0]->SelectedAlterType;
    Use(*altars[0]);
    EXPECT_TRUE(!Holds(offered) && services.Game->CurPlayer()->words->ThisObject().IsActive());
    ++arcade.waveShardCount;
    Use(*altars[0]);
    EXPECT_TRUE(Holds(offered));
    EXPECT_EQ(arcade.waveShardCount, 0);
    for (auto& altar : altars) EXPECT_FALSE(altar->IsOff) << "the next one has its price";
    EXPECT_NE(altars[0]->SelectedAlterType, altars[1]->SelectedAlterType);

    arcade.waveShardCount = 2 * arcade.alterShardCost;
    camp.play.Wait(1).Key("Up").Key("Up").Wait(1);
    EXPECT_EQ(arcade.waveShardCount, arcade.alterShardCost) << "nobody buys what he hasn't read";
}

// The first choice of a run, made by walking.
TEST(FirstChoice, CompletesASynergy) {
    for (auto& [taken, synergy] : {std::pair(BeeAttack, SynergyType::Propolis), std::pair(SoulPiece, SynergyType::SoulShield)}) {
        SCOPED_TRACE(Name(taken));
        Store::SetInt("PlayerPlusLevel_SwordMan", 3);
        Store::SetInt("PlayerPassiveAlterA_SwordMan", 0);
        OwnOnly({BeeAttack, SoulPiece});
        Camp camp;
        camp.Stand(4, 8);
        camp.play.Until([&] {
            if (camp.IsPlaying() && camp.Room().mapIndex == 0) camp.play.Key("Up");
            return camp.IsPlaying() && camp.Room().mapIndex == 1;
        });
        EXPECT_TRUE(Holds(Shield));
        for (auto& altar : std::vector(camp.Room().AlterList)) {
            if (altar->SelectedAlterType != taken) continue;
            const Vec2 place = altar->ThisObject().Position();
            camp.Stand(static_cast<int>(place.x), static_cast<int>(place.y) - 1);
            camp.play.Key("Up").Wait(0.2);
        }
        EXPECT_TRUE(services.Buffs->Has(synergy) && !Holds(Shield));
        EXPECT_EQ(camp.Room().AlterList.size(), 1) << "the other one is broken";
        EXPECT_TRUE(std::ranges::all_of(camp.Room().DoorList, [](auto& door) { return door->isUnLock; }));
    }
    Store::Close();
}
