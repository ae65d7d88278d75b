#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/Animator.h"
#include "engine/AnimatorController.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Canvas.h"

namespace {

// Stands above the animated picture, as a fighter does, and writes down what the animator calls.
struct Fighter : Component {
    void Hit() { Say("Hit"); }
    void HitFor(int damage) { Say(fmt::format("HitFor{}", damage)); }
    void Draw() { Say("Draw"); }
    void Ended() { Say("Ended"); }
    void Swap() { animator->SetController("TestShadow"); }
    void Vanish() { Say("Vanish"), ThisObject().SetActive(false); }
    Routine Strike() {  // as monsters do
        for (int i = 0; i < 2; ++i) {
            animator->SetBool("Attack", true);
            co_await PlayedAnimation(animator, "Attack");
            Say("struck");
        }
    }
    void Say(const std::string& word) { said += (said.empty() ? "" : " ") + word; }
    OPERATIONS(Hit, HitFor, Draw, Ended, Swap, Vanish);
    Ref<Animator> animator;
    std::string said;
};
COMPONENT(Fighter);

constexpr const char* controllers = R"(
<animators>
    <animator name="Test" parts="weapon">
        <state name="Die" seconds="0.5"/>
        <state name="Skill" seconds="0.2" next="After"> <exit call="Ended"/> </state>
        <state name="Attack" seconds="0.4" speed="AttackSpeed">
            <pose at="0.5" lean="20" weapon="60" x="-0.2" ease="Linear"/> <pose at="1"/>
            <event at="0" call="Draw"/> <event at="0.5" call="Hit"/> <exit call="Ended"/>
        </state>
        <state name="Charge" seconds="0.1" hold="true"/>
        <state name="After" seconds="0.1" when=""/>
        <state name="Spin" seconds="0.1" loop="true"> <event at="0.5" call="Hit"/> <exit call="Ended"/> </state>
        <state name="Idle" seconds="1" loop="true"/>
    </animator>
    <animator name="TestShadow" base="Test">
        <state name="Attack"> <event at="0.75" call="HitFor" with="3"/> </state>
        <state name="Leap" seconds="0.2"> <event at="0.1" call="Vanish"/> </state>
    </animator>
    <animator name="TestSwap" base="Test"> <reaction name="Hurt" seconds="9"/> <state name="Attack"> <event at="0.25" call="Swap"/> </state> </animator>
    <animator name="TestFire"> <state name="Burn" when="" seconds="0.1" loop="true"> <event at="0.5" call="Hit"/> </state> </animator>
    <animator name="TestSleeper" base="Test"> <state name="Spin" hold="true"/> <state name="Idle" seconds="2"/> </animator>
    <animator name="TestBoth" base="TestShadow TestSleeper"> <state name="Roar" seconds="0.2"/> </animator>
</animators>)";

class AnimatorTest : public testing::Test {
protected:
    AnimatorTest() {
        AnimatorController::Read("test.xml", controllers);
        fighter.animator = &animator;
    }
    void Use(const char* name) { animator.SetController(name); }
    std::string Pass(double seconds, double step = 0.05) {
        for (double end = Clock::unscaledTime + seconds - 1e-6; Clock::unscaledTime < end;) Engine::Frame(step);
        std::string all = std::exchange(fighter.said, "");
        return all + (all.empty() ? "" : " ") + "| " + animator.StateName();
    }

    Object &root = Object::Make("Hero"), &body = Object::Make("Body", &root);
    Fighter& fighter = root.Add<Fighter>();
    SpriteRenderer& sprite = body.Add<SpriteRenderer>();
    Animator& animator = body.Add<Animator>();
};

TEST_F(AnimatorTest, TellsItsCourse) {
    struct Case {
        const char* name;
        std::function<void()> act;
        double seconds;
        const char* said;
    };
    auto set = [this](const char* name, bool on = true) { return [=, this] { animator.SetBool(name, on); }; };
    const Case cases[] = {
        {"idle", [] {}, 0.1, "| Idle"},
        {"a bool enters its state at once, and no event comes inside that call", [&] {
            animator.SetBool("Attack", true); EXPECT_TRUE(animator.IsState("Attack")); EXPECT_EQ(fighter.said, ""); }, 0.1, "Draw | Attack"},
        {"an event at its time", [] {}, 0.15, "Hit | Attack"},
        {"played out, it is still there", [] {}, 0.15, "| Attack"},
        {"in the next frame it clears its bool and leaves", [] {}, 0.05, "Ended | Idle"},
        {"its bool is free", [&] { EXPECT_FALSE(animator.GetBool("Attack")); }, 0.05, "| Idle"},
        {"what ranks lower waits", [&] { animator.SetBool("Attack", true), animator.SetBool("Charge", true); }, 0.1, "Draw | Attack"},
        {"and comes when its time has come", [] {}, 0.4, "Hit Ended | Charge"},
        {"a held state stays", [] {}, 2, "| Charge"},
        {"until its bool is cleared", set("Charge", false), 0.05, "| Idle"},
        {"what ranks higher breaks it off, and it ends all the same", [&] {
            animator.SetBool("Attack", true), animator.SetBool("Skill", true); EXPECT_FALSE(animator.GetBool("Attack")); }, 0.1, "Ended | Skill"},
        {"a named successor", [] {}, 0.15, "Ended | After"},
        {"after a long frame nothing is left out, and all is in order", set("Attack"), 0.05, "Draw | Attack"},
        {"", [&] { animator.speed = 10; }, 0.05, "Hit | Attack"},
        {"", [&] { animator.speed = 1; }, 0.05, "Ended | Idle"},
        {"a loop calls once a pass", set("Spin"), 0.3, "Hit Hit Hit | Spin"},
        {"", set("Spin", false), 0.05, "Ended | Idle"},
        {"frozen, it enters but does not move", [&] { animator.speed = 0; animator.SetBool("Attack", true); }, 1, "| Attack"},
        {"thawed, it goes on", [&] { animator.speed = 1; }, 0.2, "Draw Hit | Attack"},
        {"clearing the bool breaks it off", set("Attack", false), 0.05, "Ended | Idle"},
        {"a parameter sets the pace", [&] { animator.SetFloat("AttackSpeed", 2); animator.SetBool("Attack", true); }, 0.15, "Draw Hit | Attack"},
        {"played again it starts over and has not ended", [&] { animator.Play("Attack"); }, 0.15, "Draw Hit | Attack"},
        {"hidden, it ends at once and forgets", [&] {
            root.SetActive(false); EXPECT_EQ(fighter.said, "Ended"); EXPECT_EQ(animator.GetFloat("AttackSpeed"), 1); }, 0.1, "Ended | Idle"},
        {"what is set before it is shown stays", [&] { animator.SetBool("Charge", true); root.SetActive(true); }, 0.1, "| Charge"},
        {"one that keeps its state", [&] {
            animator.keepState = true; animator.SetBool("Charge", true); root.SetActive(false); root.SetActive(true); }, 0.1, "| Charge"},
        {"paused, it stands still", [&] { animator.SetBool("Attack", true); Clock::timeScale = 0; }, 1, "Draw | Attack"},
        {"unless it runs unscaled", [&] { animator.unscaled = true; }, 0.2, "Hit | Attack"},
        {"a parameter that it doesn't have is not set", [&] { Clock::timeScale = 1; animator.SetBool("Fly", true); EXPECT_FALSE(animator.GetBool("Fly")); }, 0.3, "Ended | Charge"},
    };
    Use("Test");
    for (const Case& test : cases) {
        test.act();
        EXPECT_EQ(Pass(test.seconds), test.said) << test.name;
    }
}

TEST_F(AnimatorTest, WhatItAddsToSeveralOthersRanksAboveTheirRest) {
    Use("TestBoth");
    EXPECT_EQ(Pass(0.1), "| Idle");
    animator.SetBool("Roar", true);
    EXPECT_EQ(Pass(0.1), "| Roar");
    EXPECT_EQ(Pass(0.3), "| Idle");
}

TEST_F(AnimatorTest, WhatItHoldsInPlaceOfALoopStays) {
    Use("TestSleeper");
    animator.SetBool("Spin", true);
    EXPECT_EQ(Pass(0.3), "Hit | Spin");
}

// A blow that follows at once must be played, too, or who waits for it strikes in every frame, or never again.
TEST_F(AnimatorTest, WaitsSeeEveryBlow) {
    Use("Test");
    for (double step : {0.01, 0.05, 0.1}) {
        fighter.Start(fighter.Strike());
        EXPECT_EQ(Pass(1.5, step), "Draw Hit struck Ended Draw Hit struck Ended | Idle") << "in steps of " << step;
    }
    EXPECT_FALSE(animator.GetBool("Attack"));
}

// Who is frozen as he lifts his arm fights on afterwards.
TEST_F(AnimatorTest, WaitsEndWithABlowThatIsBrokenOffAtOnce) {
    Use("Test");
    fighter.Start(fighter.Strike());
    animator.SetBool("Attack", false);
    EXPECT_TRUE(Pass(0.1).starts_with("struck"));
}

TEST_F(AnimatorTest, AllStatesCanBeExchangedInTheMiddleOfOne) {
    Use("TestSwap");
    animator.SetTrigger("Hurt");
    animator.SetFloat("AttackSpeed", 0.5f);
    animator.SetBool("Attack", true);
    EXPECT_EQ(Pass(0.9), "HitFor3 Ended | Idle");
    EXPECT_EQ(animator.controller, "TestShadow");
    animator.SetBool("Leap", true);
    EXPECT_EQ(Pass(0.1), "Vanish | Idle") << "and an event may hide the animator";
}

TEST_F(AnimatorTest, ALoopBeginsAnewWhenItIsShownAgain) {
    Use("TestFire");
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Pass(0.3), "Hit Hit Hit | Burn");
        root.SetActive(false), root.SetActive(true);
    }
}

TEST_F(AnimatorTest, PosesMoveThePictureAlone) {
    Use("Test");
    animator.SetBool("Attack", true);
    Pass(0.1);
    EXPECT_NEAR(sprite.pose.rotation, 10, 0.1);
    EXPECT_NEAR(sprite.pose.offset.x, -0.1f, 0.001);
    ASSERT_EQ(sprite.pose.parts.size(), 1u);
    EXPECT_EQ(sprite.pose.parts[0].name, "weapon");
    EXPECT_NEAR(sprite.pose.parts[0].rotation, 30, 0.1);
    EXPECT_EQ(body.LocalPosition(), Vec2{});
    EXPECT_EQ(body.LocalRotation(), 0);
}

TEST_F(AnimatorTest, OnACanvasTheElementItselfMoves) {
    Object& panel = Object::Make("Panel", &root);
    panel.Add<RectTransform>();
    auto& group = panel.Add<CanvasGroup>();
    panel.Add<Animator>().SetController("Popup");
    Pass(0.05);
    EXPECT_EQ(panel.LocalScale().y, 0);
    panel.Find<Animator>()->SetBool("On", true);
    Pass(1);
    EXPECT_EQ(panel.LocalScale(), (Vec2{1, 1}));
    EXPECT_EQ(group.alpha, 1);
    panel.Find<Animator>()->SetBool("On", false);
    EXPECT_TRUE(panel.Find<Animator>()->IsState("TurnOff"));
}

TEST_F(AnimatorTest, MistakesAreToldWithTheirPlace) {
    EXPECT_EQ(AnimatorController::Problems(), std::vector<std::string>());

    AnimatorController::Read("wrong.xml", R"(<animators>
        <animator name="Wrong" base="Nobody">
            <state name="Attack" next="Nowhere" seconds="soon">
                <pose at="0.5" tail="4"/>
                <event at="0.5" call="Juggle"/>
            </state>
        </animator>
        <animator name="Bare"> <facing by="Direction"/> </animator>
    </animators>)");
    std::string all;
    for (auto& problem : AnimatorController::Problems()) all += problem + "\n";
    for (const char* expected : {"wrong.xml:2: no animator Nobody", "wrong.xml:3: not a number: soon", "wrong.xml:4: a pose knows no tail",
                                 "Attack leads to no state: Nowhere", "no class has an operation Juggle", "wrong.xml:8: facing needs its ways",
                                 "wrong.xml:8: an animator without states"})
        EXPECT_NE(all.find(expected), all.npos) << expected << " in\n" << all;
    Object::Make("Actor").Add<Animator>().SetController("Bare");
    Engine::Frame(0.1);  // it stands still
}

}  // namespace
