#include "../Camp.h"
#include "data/AlterTypes.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "data/StringManager.h"
#include "engine/Input.h"
#include "flow/TransitionManager.h"
#include "meta/AchieveManager.h"
#include "meta/AlterBook.h"
#include "meta/AlterManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/MonsterBookManager.h"
#include "ui/Banner.h"
#include "ui/InfoPopup.h"
#include "ui/UIManager.h"

using nlohmann::json;

namespace {

void Free(NPCType npc) { Store::SetInt("NPCEscape_" + std::string(Name(npc)), 1); }

// Opens a book from the lower menu.
void Open(Camp& camp, const char* book) { camp.play.Press("Tab_MonsterBook").Wait(0.7).Press(book).Wait(0.5); }

}  // namespace

TEST(MonsterBook, KnowsAKindBetterInThreeSteps) {
    Camp camp;
    auto isTold = [] { return services.Ui->Get<Banner>().strip->ThisObject().IsActive(); };
    for (auto [slain, level] : {std::pair{9, 1}, {10, 1}, {49, 2}, {50, 2}, {99, 3}, {100, 3}}) {
        MonsterBookManager::monsterExperience[MonsterType::Slime] = slain;
        services.MonsterBook->Slay(MonsterType::Slime);
        EXPECT_EQ(MonsterBookManager::LevelOf(MonsterType::Slime), level) << slain;
        camp.play.Wait(0.1);
        EXPECT_EQ(isTold(), slain % 10 == 9) << slain;
        const Banner& banner = services.Ui->Get<Banner>();
        Interface::Settle(*banner.marks);
        const float textBegins = RectTransform::Of(banner.title->ThisObject())->WorldRect().min.x;
        if (isTold()) EXPECT_LT(RectTransform::Of(banner.marks->Child(level - 1))->WorldRect().Max().x, textBegins + 0.1f) << "marks on the name";
        if (isTold()) {
            camp.play.Wait(0.5);
            const Vec2 place = Canvas::Of(banner.strip->ThisObject())->ToScreen(banner.strip->WorldRect().Centre());
            Input::Finger(0, Input::Phase::Began, place), camp.play.Wait(0.05);
            EXPECT_EQ(services.Ui->Get<InfoPopup>().text->Get(), services.Strings->GetString(level == 1 ? "Known_1_Info" : "Slime_Info")) << "no more than the book tells";
            Input::Finger(0, Input::Phase::Ended, place);
        }
        camp.play.Wait(8);
    }
}

TEST(MonsterBook, ProvesWhatWasAchieved) {
    for (auto [key, value] : {std::pair{"Gorgon_Experience", 2}, {"VoidKnight_Experience", 1}, {"Prince_Experience", 1}, {"AchieveCount_ClearBossCount", 3},
                              {"AchieveCount_ClearGorgonCount", 40}, {"AbyssEyeHand_Experience", 7}})
        Store::SetInt(key, value);
    Camp camp;
    const auto& count = AchieveManager::AchieveCount;
    EXPECT_EQ(count[Achieve::ClearBossCount], 4);
    EXPECT_EQ(count[Achieve::ClearFakeBossCount], 1);
    EXPECT_EQ(count[Achieve::ClearGorgonCount], 40) << "never less than before";
    EXPECT_EQ(MonsterBookManager::monsterExperience[MonsterType::AbyssEyeHand], 0);
}

TEST(MonsterBook, ListsWhoIsNotTheDungeonsMaster) {
    Camp camp;
    for (auto [master, other] : {std::pair{DungeonMaster::Prince, MonsterType::Princess}, {DungeonMaster::Princess, MonsterType::Prince}}) {
        services.Progression->DungeonMasterType(master);
        const auto pages = MonsterBookManager::Pages();
        EXPECT_EQ(pages[7].back(), other);
        EXPECT_EQ(pages[7].size(), 8);
    }
}

TEST(Medals, OfTheHighestMetalBringEachRewardOnce) {
    Free(NPCType::MonsterScholar);
    using enum Achieve;
    for (Achieve what : {DeathCount, SwampCount, FastPassCount, HighScore, NoAlter}) AchieveManager::AchieveCount[what] = 1'000'000;
    Camp camp;
    Infomation& profile = *services.Progression;
    profile.Gold(0);
    Open(camp, "Book_Medals");
    camp.play.Press("Reward_0").Wait(0.3);
    EXPECT_EQ(profile.Gold(), 0) << "five aren't enough";
    AchieveManager::AchieveCount[NoAttack] = 1;
    const int tokens = services.Inventory->GetItemCount(InventoryItemType::SkinToken), hourglasses = services.Inventory->GetItemCount(InventoryItemType::Hourglass);
    camp.play.Press("Reward_0").Wait(0.5).Press("Take").Wait(0.5).Press("Reward_0").Wait(0.5);
    EXPECT_EQ(profile.Gold(), 10000);
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::SkinToken), tokens + 100);
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::Hourglass), hourglasses + 10);
    EXPECT_EQ(AchieveManager::AchieveCount[GetGold], 10000);
    EXPECT_EQ(Store::GetInt("MaxAchieveReward_0"), 1);
    EXPECT_EQ(camp.play.State()["medals"]["NoAttack"], 6);
    for (int unknown : {-1, 3}) services.MonsterBook->GetMaxAchieveReward(unknown);
    EXPECT_EQ(profile.Gold(), 10000);

    for (Achieve what : {MoveTileCount, UseSkillCount, GetGold, GhostKillCount, DungeonLevel, ClearAbyssCount}) AchieveManager::AchieveCount[what] = 10'000'000;
    camp.play.Press("Reward_1").Wait(9);
    EXPECT_TRUE(camp.play.Shows("Take"));
    camp.play.Wait(2);
    EXPECT_FALSE(camp.play.Shows("Take")) << "it goes by itself";
}

TEST(RelicBook, BansAsManyAsThereArePlaces) {
    Free(NPCType::MonsterScholar);
    Free(NPCType::Shaman);
    Camp camp;
    services.Progression->Gold(5000);
    auto relics = [&] { return camp.play.State()["relics"]; };
    Open(camp, "Book_Relics");
    for (const char* relic : {"Relic_Move", "Relic_Attack", "Relic_Fire"}) camp.play.Press(relic).Wait(0.1).Press("Ban").Wait(0.1);
    camp.play.Press("Relic_Heart").Wait(0.1);
    EXPECT_FALSE(camp.play.Shows("Ban")) << "the fourth finds no place";
    EXPECT_EQ(relics(), json::parse(R"({"owned": 22, "banned": 3})"));
    camp.play.Press("Place_3").Wait(0.3).Press("Confirm").Wait(0.3).Press("Ban").Wait(0.1);
    EXPECT_EQ(relics()["banned"], 4);
    EXPECT_EQ(services.Progression->Gold(), 0);
    EXPECT_EQ(AlterBook::BanPlacePrice(), 10000);
    camp.play.Press("Place_0").Wait(0.1).Press("Ban").Wait(0.1);
    EXPECT_FALSE(AlterManager::banned.Has(AlterType::Move)) << "allowed again";

    Camp::Room().mapType = MapType::MapStage;
    services.AlterBook->BanAlter(AlterType::Move);
    services.AlterBook->RewardGetNewAlterAD();
    EXPECT_EQ(relics(), json::parse(R"({"owned": 22, "banned": 3})")) << "only in the camp";
    Camp::Room().mapType = MapType::MapLobby;
}

TEST(RelicBook, HasMorePlacesOnceTheMasterHasFallen) {
    Free(NPCType::MonsterScholar);
    Free(NPCType::Shaman);
    Store::SetInt("BanPlusCount", 77);
    Camp camp;
    EXPECT_EQ(AlterBook::BanPlaces(), 3 + 20) << "damaged";
    EXPECT_EQ(AlterBook::BanPlacePrice(), 0);
    EXPECT_FALSE(services.AlterBook->UpgradeBans());
    MonsterBookManager::monsterExperience[MonsterType::Princess] = 1;
    Open(camp, "Book_Relics");
    EXPECT_EQ(AlterBook::BanPlaces(), 5 + 20);
    EXPECT_TRUE(camp.play.Shows("Confirm"));
    EXPECT_FALSE(services.AlterBook->UpgradeBans()) << "once";
}

TEST(RelicBook, FindsWhatIsMissing) {
    Free(NPCType::MonsterScholar);
    Free(NPCType::Shaman);
    for (AlterType kind : Kinds<AlterType>()) AlterManager::owned.Set(kind, kind != AlterType::Fork);
    Camp camp;
    services.Progression->Gold(1000);
    services.Dialogs->Play(NPCType::Shaman);   // who asks her sees her book
    camp.play.Wait(0.5).Press("Answer_0").Wait(0.5).PressTwice("NewRelic").Wait(0.5);
    EXPECT_FALSE(AlterManager::owned.Has(AlterType::Fork)) << "touched twice in haste, he still has the choice";
    camp.play.Press("Buy").Wait(0.5);
    EXPECT_TRUE(AlterManager::owned.Has(AlterType::Fork)) << "before he is told of it";
    EXPECT_EQ(services.Progression->Gold(), 0);
    camp.play.Press("Take").Wait(0.5).Press("NewRelic").Wait(0.5);
    EXPECT_FALSE(camp.play.Shows("Buy")) << "none is left";
    camp.play.Press("Confirm").Wait(0.3).Press("Leave").Wait(0.3);
    EXPECT_EQ(services.Game->selectedNPC, NPCType::Total);
    EXPECT_TRUE(camp.play.State()["panels"].empty());
}

TEST(Books, CanBeReadInTheMiddleOfAFight) {
    Free(NPCType::MonsterScholar);
    Free(NPCType::Shaman);
    Camp camp;
    Open(camp, "Book_Monsters");
    EXPECT_EQ(Clock::timeScale, 1) << "at home he only trains";
    camp.play.Press("Leave").Wait(0.5);
    EXPECT_EQ(Script::Do("enter Crossing"), "ok");
    camp.play.Until(&Camp::IsPlaying);
    const Object& floorName = services.Transitions->floorTransitionTextObejct->ThisObject();
    EXPECT_TRUE(floorName.IsActive());
    Open(camp, "Book_Monsters");
    EXPECT_FALSE(floorName.IsActive()) << "it would stay on the page as long as the fight stands still";
    const double opened = Clock::time;
    camp.play.Wait(5).Press("Page_Relics").Wait(0.3).Press("Place_3").Wait(0.3).Press("Cancel").Wait(5);
    EXPECT_EQ(Clock::time, opened) << "also once he was asked something";
    camp.play.Press("Leave").Wait(1);
    EXPECT_GT(Clock::time, opened);
    EXPECT_EQ(Clock::timeScale, 1);

    // One that he opens on the way out he reads on in the next room.
    camp.play.Until([] { return Script::Do("fell") == "ok" && !Camp::Room().HasFoes(); });
    EXPECT_EQ(Script::Do("enter Stables"), "ok");
    camp.play.Press("Book_Monsters").Until(&Camp::IsPlaying).Wait(0.5);
    EXPECT_TRUE(Camp::Room().HasFoes() && camp.play.Shows("Leave"));
    EXPECT_EQ(Clock::timeScale, 0);
    EXPECT_FALSE(floorName.IsActive());
    camp.play.Press("Leave").Wait(1);
    EXPECT_EQ(Clock::timeScale, 1);
}
