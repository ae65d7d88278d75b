#include "meta/DarkShamanManager.h"

#include "../Camp.h"
#include "combat/BlessingRows.h"
#include "combat/BuffDebuffManager.h"
#include "data/NPCTypes.h"
#include "dungeon/MapSpecial.h"
#include "meta/AlterManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "ui/BlessingRow.h"
#include "ui/BlessingText.h"
#include "ui/DarkShamanPanel.h"
#include "ui/UIManager.h"

using enum AlterType;
using DarkShamanCardType::Oblivion1, DarkShamanCardType::Oblivion2, DarkShamanCardType::Illusion1, DarkShamanCardType::Illusion2, DarkShamanCardType::Fate1, DarkShamanCardType::Fate2;
using Held = std::vector<AlterType>;

namespace {

struct Shaman : Camp {
    Shaman() { services.Progression->Gold(1000); }
    ~Shaman() { Grid().curMap = home; }

    static Held Blessings() {
        Held kinds;
        for (auto& slot : services.Buffs->run.slots) kinds.push_back(slot.kind);
        return kinds;
    }
    static void Hold(const Held& kinds) {
        services.Buffs->ClearBuffDebuff();
        for (AlterType kind : kinds) services.Buffs->AlterOn(kind, -1, false);
    }
    // Into one room after the other, until she has this card.
    int Find(DarkShamanCardType card) {
        for (;;) {
            Grid().curMap = &Object::Make("Room").Add<MapSpecial>();
            const auto& dealt = services.DarkShaman->Visit().selectedCardList;
            EXPECT_EQ(std::set(dealt.begin(), dealt.end()).size(), 3);
            if (const auto found = std::ranges::find(dealt, card); found != dealt.end()) return static_cast<int>(found - dealt.begin());
        }
    }
    // A few of what lies before him, as many as she wants.
    static Held Some() {
        const Held& choices = services.DarkShaman->Visit().Choices();
        return Held(choices.begin(), choices.begin() + services.DarkShaman->ToChoose());
    }
    Ref<Map> home = Grid().curMap;
};

}  // namespace

TEST(DarkShaman, EachCardTakesAndGivesWhatItSays) {
    struct Case { DarkShamanCardType card; int price, go, come; };
    const Held held{Fork, Heart, Boots, Gold, Gold, Rock};
    for (auto [card, price, go, come] : {Case{Oblivion1, 100, 1, 0}, {Oblivion2, 200, 1, 0}, {Illusion1, 100, 1, 1}, {Illusion2, 200, 1, 1}, {Fate1, 300, 1, 1}, {Fate2, 500, 2, 2}}) {
        Shaman camp;
        DarkShamanManager& shaman = *services.DarkShaman;
        for (int i = 0; i < 20; ++i) {
            camp.Hold(held);
            services.Progression->Gold(1000);
            auto changes = shaman.SelectDarkShamanBigCard(camp.Find(card));
            EXPECT_EQ(services.Progression->Gold(), 1000 - price);
            const Held given = camp.Some();
            if (changes.empty()) changes = shaman.SelectChangeAlterList(given);
            const Held taken = camp.Some();
            if (changes.empty()) changes = shaman.SelectFateAlterList(taken);
            ASSERT_EQ(static_cast<int>(changes.size()), go) << Name(card);

            Held expected = held;
            for (auto& [place, off, on] : changes) {
                EXPECT_EQ(held[static_cast<std::size_t>(place)], off);
                EXPECT_EQ(on != Total, come > 0);
                EXPECT_NE(on, off);
                EXPECT_TRUE(given.empty() || std::ranges::count(given, off) == 1);
                EXPECT_TRUE(taken.empty() || std::ranges::count(taken, on) == 1);
                expected[static_cast<std::size_t>(place)] = on;
            }
            std::erase(expected, Total);
            if (services.Buffs->Synergies().empty()) EXPECT_EQ(camp.Blessings(), expected) << Name(card);
            EXPECT_TRUE(shaman.SelectDarkShamanBigCard(0).empty() && services.Progression->Gold() == 1000 - price) << "one in each room";
        }
    }
}

// A synergy is made of what comes and what he keeps, never of what he gives.
TEST(DarkShaman, LeadsToTheSynergyThatHeIsAfter) {
    for (AlterType kind : AlterManager::owned.List()) AlterManager::owned.Set(kind, false);
    for (AlterType kind : {Fire, Icicle}) AlterManager::owned.Set(kind, true);
    for (auto [given, has] : {std::pair{Heart, 2}, {Attack, 1}}) {
        Shaman camp;
        camp.Hold({Attack, Heart, Boots});
        DarkShamanManager& shaman = *services.DarkShaman;
        shaman.SelectDarkShamanBigCard(camp.Find(Fate1));
        shaman.SelectChangeAlterList({given});
        const auto step = services.Buffs->StepWith(Fire, has == 2 ? Held{Attack, Boots, Fire} : Held{Heart, Boots, Fire});
        EXPECT_EQ(std::tuple(step.recipe->gives, step.has, step.needs), std::tuple(SynergyType::FireSword, has, 2));
        shaman.SelectFateAlterList({Fire});
        EXPECT_EQ(services.Buffs->Has(SynergyType::FireSword), has == 2) << Name(given);
    }
}

TEST(DarkShaman, TakesNoGoldForWhatSheCannotDo) {
    Shaman camp;
    DarkShamanManager& shaman = *services.DarkShaman;
    auto buys = [&](DarkShamanCardType card) {
        shaman.SelectDarkShamanBigCard(camp.Find(card));
        return services.Progression->Gold() < 1000;
    };
    camp.Hold({Gold, Gold, Gold});
    EXPECT_FALSE(buys(Fate2)) << "they are all the same";
    camp.Hold({});
    EXPECT_FALSE(buys(Oblivion1));
    for (AlterType kind : AlterManager::owned.List()) AlterManager::banned.Set(kind, true);
    camp.Hold({Fork, Heart, Boots});
    for (auto card : {Illusion1, Illusion2, Fate1, Fate2}) EXPECT_FALSE(buys(card)) << Name(card);
    EXPECT_TRUE(buys(Oblivion1));
    EXPECT_EQ(camp.Blessings().size(), 2);
}

// What was paid waits in its room, whatever becomes of him meanwhile.
TEST(DarkShaman, APaidChoiceWaits) {
    Shaman camp;
    DarkShamanManager& shaman = *services.DarkShaman;
    camp.Hold({Fork, Heart, Boots, Rock});
    services.Game->KeepRun();
    shaman.SelectDarkShamanBigCard(camp.Find(Fate2));
    const Ref<Map> room = camp.Grid().curMap;
    shaman.SelectChangeAlterList(camp.Some());
    const Held offered = shaman.Visit().Choices();
    camp.Find(Fate1);
    EXPECT_EQ(shaman.ToChoose(), 0) << "another room";
    camp.Grid().curMap = room;
    EXPECT_EQ(shaman.Visit().Choices(), offered);

    camp.Hold({Gold});
    EXPECT_EQ(shaman.Visit().Choices(), Held{Gold}) << "he can give nothing else any more";
    camp.Hold({});
    EXPECT_EQ(shaman.ToChoose(), 0);
    camp.Hold({Gold, Heart, Rock});
    shaman.SelectChangeAlterList(camp.Some());
    EXPECT_EQ(shaman.SelectFateAlterList(camp.Some()).size(), 2);
    EXPECT_EQ(services.Progression->Gold(), 500);

    camp.Hold({Boots, Heart, Rock});
    services.Buffs->ActivateSynergy(SynergyType::SewerDemonKing);  // his boots rest
    shaman.SelectDarkShamanBigCard(camp.Find(Fate1));
    shaman.SelectChangeAlterList({Boots});
    EXPECT_EQ(shaman.SelectFateAlterList(camp.Some()).size(), 1) << "he can give them all the same";
    services.DarkShaman->RestoreRun();
    EXPECT_FALSE(shaman.Visit().hasBought) << "he got up at his fire, before it";
}

TEST(DarkShaman, AsksForWhatHeLikes) {
    Shaman camp;
    DarkShamanManager& shaman = *services.DarkShaman;
    for (auto [liking, percent] : {std::pair{0, 0}, {30, 30}, {70, 50}, {71, 50}, {170, 80}, {270, 90}, {271, 90}, {5000, 90}}) {
        DarkShamanManager::Likeability = liking;
        EXPECT_EQ(shaman.GetLikeability(), percent) << liking;
    }
    shaman.DarkShamanAlterLikeOpen();
    shaman.AlterDislike();
    EXPECT_FALSE(DarkShamanManager::likeAlterList.IsStored());
    Store::SetText("LikeAlterList", "Fork_3;Nobody_2;Heart_x;Boots_-1;Rock;Attack_1");
    std::map<AlterType, int> asked;
    for (int i = 0; i < 2000; ++i) {
        camp.Grid().curMap = &Object::Make("Room").Add<MapSpecial>();
        shaman.DarkShamanAlterLikeOpen();
        ++asked[shaman.Visit().likeDislikeAlter];
    }
    EXPECT_NEAR(asked[Fork], 2000 * 0.9 * 0.75, 100);
    EXPECT_NEAR(asked[Attack], 2000 * 0.9 * 0.25, 100);
    const AlterType last = shaman.Visit().likeDislikeAlter;
    shaman.AlterLike();
    const std::string stored = Store::GetText("LikeAlterList");
    EXPECT_TRUE(stored.starts_with("Move_0;") && stored.ends_with(";" + std::string(Name(Kinds<AlterType>().back())) + "_0")) << stored;
    EXPECT_NE(stored.find(std::string(Name(last)) + "_" + std::to_string(last == Fork ? 4 : last == Attack ? 2 : 1)), stored.npos);
}

// By buttons and `state` alone, as a program visits her.
TEST(DarkShaman, TalksTakesAPresentAndSellsACard) {
    Shaman camp;
    camp.Hold({Fork, Heart});
    services.Dialogs->Play(NPCType::DarkShaman);
    auto cards = [&] { return camp.play.State()["cards"]; };
    camp.play.Wait(0.5).Press("Talk").Wait(5).Key("Escape").Wait(0.3);
    EXPECT_EQ(cards().size(), 1) << "she wants an answer";
    camp.play.Press("Like").Wait(0.3).Press("Present").Wait(0.3).Press("Dislike").Wait(0.3);
    EXPECT_EQ(services.Progression->Gold(), 950);
    EXPECT_EQ(DarkShamanManager::Likeability, 3);
    for (const char* used : {"Talk", "Present", "Cards"}) EXPECT_FALSE(camp.play.Shows(used)) << used;
    camp.Hold({Fork, Heart, Spoon, MaidasHand});
    services.Buffs->ActivateSynergy(SynergyType::GoldSpoon);
    camp.play.Wait(0.3).Press("Cards").Wait(1);
    EXPECT_EQ(cards().size(), 3);
    camp.play.Wait(4).Key("Escape").Wait(0.3).Press("Cards").Wait(1).Press("Card_1").Wait(0.3).Press("Take").Wait(0.3);
    for (int steps = 0; !cards().empty() && steps < 2; ++steps) {
        for (int i = services.DarkShaman->ToChoose(); i-- > 0;) camp.play.Press("Blessing_" + std::to_string(i)).Wait(0.1);
        camp.play.Press("Choose").Wait(0.3);
    }
    EXPECT_TRUE(cards().empty());
    for (AlterType kind : camp.Blessings()) EXPECT_TRUE(services.Ui->Get<DarkShamanPanel>().held->FindBelow<BlessingRow>()->IconOf(kind)) << Name(kind);
    EXPECT_EQ(services.Progression->Gold(), 950) << "the golden spoon pays";
    camp.play.Press("Leave").Wait(0.5);
    EXPECT_TRUE(camp.play.State()["panels"].empty() && !services.Ui->Holds(Act::Steps));
}

TEST(DarkShaman, SaysWhatABlessingHasTurnedInto) {
    Shaman camp;
    const Held held{Fork, Heart, Boots};
    camp.Hold(held);
    auto place = [] {
        const auto& dealt = services.DarkShaman->Visit().selectedCardList;
        return std::ranges::find(dealt, Illusion1) - dealt.begin();
    };
    while (place() == DarkShamanManager::cards) services.DarkShaman->RestoreRun();  // she deals anew
    services.Dialogs->Play(NPCType::DarkShaman);
    camp.play.Wait(0.5).Press("Cards").Wait(1).Press("Card_" + std::to_string(place())).Wait(0.3).Press("Take").Wait(3);
    const Held now = camp.Blessings();
    const auto come = std::ranges::find_if(now, [&](AlterType kind) { return std::ranges::find(held, kind) == held.end(); });
    ASSERT_NE(come, now.end());
    const Ref<Object> name = services.Ui->Get<DarkShamanPanel>().reading->Child("Name");
    EXPECT_TRUE(name->IsActive() && name->Find<Text>()->Get() == BlessingName(*come)) << Name(*come);
}
