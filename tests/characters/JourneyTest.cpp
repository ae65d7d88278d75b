#include "Camp.h"
#include "characters/FollowCamera.h"
#include "characters/Hits.h"
#include "combat/Bless.h"
#include "data/AlterTypes.h"
#include "data/InterfaceTypes.h"
#include "dungeon/Tile.h"
#include "engine/Hooks.h"
#include "engine/Input.h"
#include "meta/AchieveManager.h"
#include "meta/ArtifactManager.h"
#include "ui/BottomMenu.h"
#include "ui/UIManager.h"

namespace {

// One run, as everybody has it. What nobody notices until it is missing is asked for on the way.
class Journey : public testing::Test {
protected:
    struct Chosen {
        Chosen() {
            Store::SetInt("PlayerPlusLevel_SwordMan", 5);
            Store::SetInt("PlayerPassiveAlterA_SwordMan", 1);
        }
    } chosen;
    Camp camp;
    Play& play = camp.play;

    static NodeRef FreeCell(const std::function<bool(Node&)>& isMeant) {
        const auto found = std::ranges::find_if(Camp::Room().nodes, [&](auto& cell) { return cell && cell->tile->IsSpawnTile() && isMeant(*cell); });
        return found == Camp::Room().nodes.end() ? nullptr : *found;
    }

    // He steps onto the exit that leads there, is struck in the middle of that step, and goes on behind it.
    void Go(const std::string& where) {
        EXPECT_EQ(Script::Do("fell"), "ok");
        play.Until([&] { return !Exit(where).is_null(); }, 20);
        const nlohmann::json exit = Exit(where);
        const int x = exit["x"], y = exit["y"];
        const struct { const char* key; int x, y; } ways[] = {{"Up", 0, -1}, {"Down", 0, 1}, {"Left", 1, 0}, {"Right", -1, 0}};
        const auto way = std::ranges::find_if(ways, [&](auto& way) {
            const NodeRef before = Camp::Grid().GetNode(x + way.x, y + way.y);
            return before && before->tile->IsSpawnTile();
        });
        ASSERT_NE(way, std::end(ways)) << where;
        Camp::Stand(x + way->x, y + way->y);
        const Ref<Map> room = &Camp::Room();
        const int hp = Camp::Hero().HP();
        play.Key(way->key);
        if (exit["kind"] == "Door") {
            EXPECT_NE(Camp::Hero().ThisObject().Position(), Camp::Hero().ThisNode->position) << "he is on his way";
            Harm(Camp::Hero(), {.damage = 1, .cause = "Thorn", .guards = 0});
            EXPECT_EQ(Camp::Hero().HP(), hp) << "nothing holds him up in a door";
        }
        play.Until([&] { return Ref(&Camp::Room()) != room && Camp::IsPlaying(); }, 20).Wait(0.2);
        Harm(Camp::Hero(), {.damage = 1, .cause = "Thorn", .guards = 0});
        EXPECT_EQ(Camp::Hero().HP(), hp - 1) << "behind it he can be hurt as ever";
        Camp::Hero().SetHP(hp);
    }

private:
    nlohmann::json Exit(const std::string& where) {
        const nlohmann::json exits = play.State()["exits"];
        for (auto& exit : exits)
            if (exit["leads"] == where && exit["open"]) return exit;
        return nullptr;
    }
};

TEST_F(Journey, LeadsThroughDoorsAndDeathAndHomeAgain) {
    Player& hero = Camp::Hero();

    // ---- At home he charges, and looks away ----
    const int casts = services.Achievements->AchieveCount[Achieve::UseSkillCount];
    EXPECT_EQ(Script::Do("press Up"), "ok");
    play.Wait(hero.GetSkillTime() + 0.1);
    EXPECT_TRUE(hero.skillGauge->IsActive());
    Input::CancelAll();
    Hooks::ForAll([](Component& component, bool focus) { component.OnApplicationFocus(focus); }, false);
    play.Wait(0.5);
    EXPECT_EQ(services.Achievements->AchieveCount[Achieve::UseSkillCount], casts);
    EXPECT_FALSE(hero.skillGauge->IsActive());

    // ---- He sets out ----
    const auto newsShine = [] { return services.Ui->Get<BottomMenu>().tabButtons[0]->Child("New")->Find<Image>()->colour.a; };
    EXPECT_EQ(newsShine(), 1);
    Go("Floor");
    EXPECT_TRUE(services.Buffs->Has(AlterType::Spear)) << "what he has chosen for his runs";
    EXPECT_EQ(services.Game->stageTimer, 0);
    for (const char* where : {"Floor", "Floor", "Back", "Floor"}) Go(where);
    EXPECT_GT(services.Game->stageTimer, 1);
    EXPECT_EQ(services.Buffs->run.slots.size(), 1u) << "once";
    play.Wait(0.5);
    EXPECT_EQ(newsShine(), 0) << "they can wait until he is home";

    // ---- He is confused for a while ----
    EXPECT_EQ(Script::Do("fell"), "ok");
    const NodeRef middle = FreeCell([](Node& cell) { return cell.GetUpperNode() && cell.GetUpperNode()->tile->IsSpawnTile() && cell.GetUnderNode()->tile->IsSpawnTile(); });
    hero.ReverseControls();
    for (const NodeRef& next : {middle->GetUnderNode(), middle->GetUpperNode()}) {
        Camp::Stand(middle->x, middle->y);
        play.Key("Up").Wait(0.5);
        EXPECT_EQ(hero.ThisNode, next);
        play.Wait(5);
    }

    // ---- He dies, and gets up on his own cell ----
    Bless(AlterType::Halo);
    hero.FinishOff();
    Tile& tile = *hero.ThisNode->tile;
    EXPECT_EQ(tile.ActiveCharacter(), nullptr);
    EXPECT_FALSE(hero.hpBar->IsActive()) << "his picture is taken";
    play.Until([&] { return hero.ExistHP() && !hero.IsDie; });
    EXPECT_FALSE(tile.IsMovableTileEnemy());

    // ---- In a wide room he stays in sight ----
    EXPECT_EQ(Script::Do("enter Bastion"), "ok");
    play.Wait(1).Until(&Camp::IsPlaying);
    auto viewFrom = [&](const NodeRef& cell) {
        Camp::Stand(cell->x, cell->y);
        play.Wait(0.1);
        return services.FollowCamera->ThisObject().Position().x;
    };
    const float left = viewFrom(FreeCell([&](Node& cell) { return cell.x < 3; }));
    EXPECT_GT(viewFrom(FreeCell([&](Node& cell) { return cell.x > 9; })), left + 3);

    // ---- He has enough ----
    services.Artifacts->AddStone(0, 1);
    services.Game->GameGiveUp();
    Camp::Return(play);
    const auto isMarked = [](UnderPanel tab) { return services.Ui->Get<BottomMenu>().tabButtons[Int(tab)]->Child("New")->IsActive(); };
    EXPECT_TRUE(isMarked(UnderPanel::Artifact)) << "now he has time for what he has found";
    EXPECT_EQ(newsShine(), 1);
    EXPECT_TRUE(services.Artifacts->IsNew(ArtifactManager::artifacts));
    play.Press("Tab_Artifact").Wait(0.7);
    EXPECT_FALSE(isMarked(UnderPanel::Artifact));
    EXPECT_EQ(services.Game->stageTimer, 0);
    EXPECT_FALSE(services.Buffs->Has(AlterType::Spear));
    EXPECT_EQ(Camp::Hero().HP(), Camp::Hero().GetMaxHP());
}

}  // namespace
