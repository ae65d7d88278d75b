#include <gtest/gtest.h>

#include "engine/Component.h"
#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Scene.h"

namespace {

// Says which hook of which object runs: "Ac" is A created, then e enabled, f first frame, t tick, d disabled, x destroyed.
// Others can act inside a hook: `on["Bd"] = ...`.
struct Witness : Component {
    void OnCreated() override { Say('c'); }
    void OnEnabled() override { Say('e'); }
    void OnFirstFrame() override { Say('f'); }
    void OnTick() override { Say('t'); }
    void OnDisabled() override { Say('d'); }
    void OnDestroyed() override { Say('x'); }
    void Say(char hook) {
        std::string what = ThisObject().name + hook;
        said += (said.empty() ? "" : " ") + what;
        if (auto act = on.find(what); act != on.end()) std::exchange(act->second, [] {})();
    }
    static inline std::string said;
    static inline std::map<std::string, std::function<void()>> on;
};
COMPONENT(Witness);

class HooksTest : public testing::Test {
protected:
    HooksTest() {
        Engine::Frame(0.02);                   // what an earlier test has destroyed goes before objects are counted
        Forget();
    }
    ~HooksTest() override { Forget(); }
    static void Forget() { Witness::said.clear(), Witness::on.clear(); }
    static std::string Said() { return std::exchange(Witness::said, ""); }

    // A(B(C) D), switched off, each with a witness.
    void MakeTree() {
        a = &Object::Make("A");
        a->SetActive(false);
        b = &Object::Make("B", &*a), c = &Object::Make("C", &*b), d = &Object::Make("D", &*a);
        for (auto& object : {a, b, c, d}) object->Add<Witness>();
    }
    Ref<Object> a, b, c, d;
};

TEST_F(HooksTest, EachChangeIsToldOnceAndHooksMayChangeTheTree) {
    struct Case {
        const char* name;
        std::function<void()> act;
        const char* said;
    } cases[] = {
        {"the first activation", [&] { a->SetActive(true); }, "Ac Bc Cc Dc Ae Be Ce De"},
        {"created once", [&] { a->SetActive(true), Said(), a->SetActive(false), a->SetActive(true); }, "Ad Bd Cd Dd Ae Be Ce De"},
        {"what is off waits", [&] { b->SetActive(false), a->SetActive(true), Witness::said += " |", b->SetActive(true); },
         "Ac Dc Ae De | Bc Cc Be Ce"},
        {"a component's own switch", [&] {
             b->Find<Witness>()->Enabled(false), a->SetActive(true), Said();
             b->Find<Witness>()->Enabled(true), b->Find<Witness>()->Enabled(false), a->SetActive(false); }, "Be Bd Ad Cd Dd"},
        {"a hook hides what is still to come", [&] { Witness::on["Ac"] = [&] { b->SetActive(false); }, a->SetActive(true); }, "Ac Dc Ae De"},
        {"a hook shows what was off", [&] { b->SetActive(false), Witness::on["Ac"] = [&] { b->SetActive(true); }, a->SetActive(true); },
         "Ac Bc Cc Be Ce Dc Ae De"},
        {"a hook hides itself", [&] { Witness::on["Be"] = [&] { b->SetActive(false); }, a->SetActive(true); }, "Ac Bc Cc Dc Ae Be Bd De"},
        {"a hook hides all", [&] { Witness::on["Ce"] = [&] { a->SetActive(false); }, a->SetActive(true); }, "Ac Bc Cc Dc Ae Be Ce Ad Bd Cd"},
        {"a hook shows all again: each learns both", [&] {
             a->SetActive(true), Said(), Witness::on["Bd"] = [&] { a->SetActive(true); }, a->SetActive(false); }, "Ad Bd Cd Dd Ae Be Ce De"},
        {"a hook destroys what is still to come", [&] { Witness::on["Ac"] = [&] { b->Destroy(); }, a->SetActive(true); }, "Ac Bx Cx Dc Ae De"},
        {"a hook destroys itself", [&] { Witness::on["Bc"] = [&] { b->Destroy(); }, a->SetActive(true); }, "Ac Bc Bx Cx Dc Ae De"},
        {"a hook destroys all", [&] { a->SetActive(true), Said(), Witness::on["Cd"] = [&] { a->Destroy(); }, a->SetActive(false); },
         "Ad Bd Cd Dd Ax Bx Cx Dx"},
        {"destroyed while on", [&] { a->SetActive(true), Said(), a->Destroy(); }, "Ad Bd Cd Dd Ax Bx Cx Dx"},
        {"destroyed without ever being on", [&] { a->Destroy(); }, "Ax Bx Cx Dx"},
        {"destroyed twice from inside", [&] { Witness::on["Bx"] = [&] { a->Destroy(), c->Destroy(); }, a->Destroy(); }, "Ax Bx Cx Dx"},
        {"what goes takes along what it is a part of", [&] { Witness::on["Bx"] = [&] { a->Destroy(); }, b->Destroy(); }, "Bx Ax Cx Dx"},
        {"a component that goes takes its object along", [&] { Witness::on["Bx"] = [&] { b->Destroy(); }, b->Components()[0]->Destroy(); }, "Bx Cx"},
        {"a new child of a dying object goes, too", [&] {
             a->SetActive(true), Said();
             Witness::on["Dx"] = [&] { Object::Make("E", &*b).Add<Witness>(); }, a->Destroy(); }, "Ad Bd Cd Dd Ax Bx Cx Dx Ex"},
        {"a hook hides and shows all that a dying object is a part of", [&] {
             a->SetActive(true), Said(), Witness::on["Dd"] = [&] { a->SetActive(false), a->SetActive(true); }, d->Destroy(); },
         "Dd Ad Bd Cd Ae Be Ce Dx"},
        {"a component added at run time", [&] { a->SetActive(true), Said(), c->Add<Witness>(), c->Components()[0]->Destroy(); }, "Cc Ce Cd Cx"},
        {"moved below what is off", [&] { a->SetActive(true), b->SetActive(false), Said(), d->SetParent(&*b); }, "Dd"},
        {"an error ends only that hook", [&] { Witness::on["Bc"] = [] { throw Error("expected by the test"); }, a->SetActive(true); },
         "Ac Bc Cc Dc Ae Be Ce De"},
    };
    for (const Case& test : cases) {
        MakeTree();
        Forget();
        test.act();
        EXPECT_EQ(Said(), test.said) << test.name;
        Forget();
        if (a) a->Destroy();
        Engine::Frame(0.02);
    }
}

TEST_F(HooksTest, FlagsChangeBeforeTheHooksRun) {
    MakeTree();
    a->SetActive(true);
    std::string seen;
    auto look = [&] { seen += d->IsActive() ? "on " : d->ActiveSelf() ? "hidden " : "off "; };
    Witness::on["Ad"] = look, a->SetActive(false);
    Witness::on["Ae"] = look, a->SetActive(true);
    Witness::on["Dd"] = look, d->SetActive(false);
    EXPECT_EQ(seen, "hidden on off ");
}

TEST_F(HooksTest, DyingObjectsSeeEachOtherUntilAllHooksHaveRun) {
    MakeTree();
    a->SetActive(true);
    Witness::on["Dx"] = [&] { EXPECT_TRUE(a && b && b->Find<Witness>() && !b->IsActive()); };
    c->LocalPosition({3, 4});
    a->Destroy();
    EXPECT_TRUE(!a && !b && !b->Find<Witness>() && !Objects::First<Witness>());
    EXPECT_EQ(c->Position(), (Vec2{3, 4})) << "what is gone can be looked at";
    Engine::Frame(0.02);
    EXPECT_THROW(c->Position(), MissingReferenceError);
}

TEST_F(HooksTest, FirstFramesComeBeforeTicksAndOnlyForWhatIsOn) {
    MakeTree();
    b->SetActive(false), a->SetActive(true), Said();
    Engine::Frame(0.02);
    EXPECT_EQ(Said(), "Af Df At Dt");
    Witness::on["At"] = [&] { b->SetActive(true); };
    Engine::Frame(0.02);
    EXPECT_EQ(Said(), "At Bc Cc Be Ce Dt");
    b->SetActive(false), b->SetActive(true), Said();
    Witness::on["Bf"] = [&] { c->SetActive(false); };
    Engine::Frame(0.02);
    EXPECT_EQ(Said(), "Bf Cd At Dt Bt");
}

TEST_F(HooksTest, MemoryLastsAsLongAsItIsHeld) {
    Engine::Frame(0.02);  // what an earlier test has left is freed
    const int before = Objects::Count();
    MakeTree();
    a->Position({1, 0}), c->LocalPosition({2, 0});
    {
        Hold hold(&*c->Find<Witness>());
        Ref<Witness> witness = c->Find<Witness>();
        a->Destroy();
        Engine::Frame(0.02);
        EXPECT_EQ(witness->ThisObject().Position(), (Vec2{3, 0})) << "its parents are gone, its place is not";
        EXPECT_EQ(Objects::Count(), before + 1);
    }
    Engine::Frame(0.02);
    EXPECT_EQ(Objects::Count(), before);
}

TEST_F(HooksTest, CopiesAreWiredBeforeTheyWake) {
    MakeTree();
    a->SetActive(true), Said();
    Object& copy = a->CopyInactive(&*d);
    EXPECT_EQ(Said(), "") << "nothing runs before it is switched on";
    copy.Child("B")->SetActive(false);
    copy.SetActive(true);
    EXPECT_EQ(Said(), "Ac Dc Ae De");
    EXPECT_EQ(copy.Child("D")->ChildCount(), 0) << "the copy is no part of itself";
    Object& live = b->Copy({5, 5});
    EXPECT_EQ(Said(), "Bc Cc Be Ce");
    EXPECT_EQ(live.Child("C")->Position(), (Vec2{5, 5}));
}

// ---- Scenes ----

class ScenesTest : public HooksTest {
protected:
    ScenesTest() {
        PutContent("scenes/One.xml", Scene("One"));
        PutContent("scenes/Two.xml", Scene("Two"));
        PutContent("scenes/Broken.xml", "<scene> <object>");
    }
    static std::string Scene(const std::string& name) {
        return "<scene> <object name='" + name + "A'> <Witness/> <object name='" + name + "B'> <Witness/> </object> </object>"
               "<object name='" + name + "C' active='false'> <Witness/> </object> <object name='" + name + "D'> <Witness/> </object> </scene>";
    }
    static void Frame() { Engine::Frame(0.02); }
};

TEST_F(ScenesTest, AreSwappedAtTheEndOfTheFrame) {
    struct Listener : Mortal {
        void Loaded(const ::Scene& scene, SceneMode) { Witness::said += " " + scene.name + "!"; }
        void Unloaded(const ::Scene&) { newOnes = Object::Make("New").SceneHandle(); }
        std::int64_t newOnes = 0;
    } listener;
    Scenes::Loaded.Add(&listener, &Listener::Loaded);
    Scenes::Unloaded.Add(&listener, &Listener::Unloaded);
    Scenes::Load("One");
    EXPECT_EQ(Said(), "");
    Witness::on["OneAc"] = [] { EXPECT_TRUE(Objects::Named("OneD")) << "all exist before the first hook"; };
    Frame();
    EXPECT_EQ(Said(), "OneAc OneBc OneDc OneAe OneBe OneDe One!");
    Frame();
    EXPECT_EQ(Said(), "OneAf OneBf OneDf OneAt OneBt OneDt");

    Object::Make("Kept").Add<Witness>();
    Objects::Named("Kept")->KeepOverScenes();
    const ::Scene one = Scenes::Current();
    Scenes::Load("Two");
    EXPECT_EQ(Scenes::Current().name, "One") << "code after the call still runs in the old scene";
    Witness::on["OneBx"] = [] { Object::Make("Late").Add<Witness>(); };
    Said(), Frame();
    EXPECT_EQ(Said(), "Keptf OneAt OneBt OneDt Keptt OneAd OneBd OneDd OneAx OneBx Latec Latee OneCx OneDx Lated Latex "
                      "TwoAc TwoBc TwoDc TwoAe TwoBe TwoDe Two!");
    EXPECT_TRUE(Objects::Named("Kept") && !Objects::Named("Late"));
    EXPECT_NE(Scenes::Current().handle, one.handle);
    EXPECT_EQ(listener.newOnes, Scenes::Current().handle) << "what is made when the old one has gone belongs to the new one";
}

TEST_F(ScenesTest, WaitWhileHeldBackAndAreDroppedWithoutAHook) {
    const int before = Objects::Count();
    SceneLoad held = Scenes::LoadAsync("One");
    held.AllowActivation(false);
    Frame(), Frame();
    EXPECT_EQ(held.Progress(), 0.9f);
    EXPECT_TRUE(Said().empty() && !Objects::First<Witness>() && Objects::Count() > before);
    SceneLoad later = Scenes::LoadAsync("Two");
    Frame();
    EXPECT_TRUE(held.HasFailed() && later.IsDone());
    EXPECT_EQ(Said(), "TwoAc TwoBc TwoDc TwoAe TwoBe TwoDe");
    held.AllowActivation(true);
    Frame();
    EXPECT_EQ(Said(), "TwoAf TwoBf TwoDf TwoAt TwoBt TwoDt");

    SceneLoad released = Scenes::LoadAsync("One");
    released.AllowActivation(false);
    Frame(), Said();
    released.AllowActivation(true);
    Frame();
    EXPECT_TRUE(released.IsDone());
    EXPECT_EQ(Scenes::Current().name, "One");
}

TEST_F(ScenesTest, StandBesideEachOtherAndFailAlone) {
    Scenes::Load("One"), Frame();
    Scenes::Load("Two", SceneMode::Add), Frame();
    EXPECT_EQ(Scenes::Current().name, "One");
    Scenes::SetCurrent(Scenes::All()[1]);
    EXPECT_EQ(Object::Make("New").SceneHandle(), Objects::Named("TwoA")->SceneHandle());
    Scenes::Unload("Two"), Said(), Frame();
    EXPECT_TRUE(Objects::Named("OneA") && !Objects::Named("TwoA") && !Objects::Named("New"));
    EXPECT_EQ(Scenes::Current().name, "One");

    SceneLoad broken = Scenes::LoadAsync("Broken");
    Frame();
    EXPECT_TRUE(broken.HasFailed() && Objects::Named("OneA"));
    EXPECT_THROW(Scenes::Load("Nowhere"), KeyNotFoundError);
    EXPECT_THROW(Scenes::Unload("Two"), KeyNotFoundError);
}

TEST_F(ScenesTest, LeaveNothingBehind) {
    Scenes::Load("One"), Frame();
    const int before = Objects::Count();
    for (int i = 0; i < 1000; ++i) Scenes::Load(i % 2 ? "One" : "Two"), Frame(), Said();
    EXPECT_EQ(Objects::Count(), before);
}

}  // namespace
