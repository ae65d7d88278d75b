#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Collider.h"
#include "engine/Engine.h"
#include "engine/Layers.h"

namespace {

// Writes down what it touches: "+Hero" and "-Hero".
struct Feeler : Component {
    void OnTriggerEnter(Collider& other) override {
        said += ThisObject().name + "+" + other.ThisObject().name + " ";
        if (onEnter) onEnter();
    }
    void OnTriggerExit(Collider& other) override { said += ThisObject().name + "-" + other.ThisObject().name + " "; }
    std::function<void()> onEnter;
    static inline std::string said;
};
COMPONENT(Feeler);

class ColliderTest : public testing::Test {
protected:
    static Object& Make(const char* name, Vec2 at, Object* parent = nullptr) {
        Object& object = Object::Make(name, parent);
        object.LocalPosition(at);
        object.Add<Collider>();
        object.Add<Feeler>();
        return object;
    }
    static std::string Step(int steps = 1) {
        for (int i = 0; i < steps; ++i) Engine::Frame(Clock::fixedDelta);
        return std::exchange(Feeler::said, "");
    }
    Object &hero = Make("H", {0, 0}), &trap = Make("T", {5, 0});
};

TEST_F(ColliderTest, TellsOfEachOverlapOnce) {
    struct Case {
        const char* name;
        std::function<void()> act;
        const char* said;
    };
    Ref<Object> late;
    const Case cases[] = {
        {"apart", [] {}, ""},
        {"moved onto the other", [&] { hero.Position({4.5f, 0}); }, "H+T T+H "},
        {"still there", [&] { hero.Position({5, 0}); }, ""},
        {"beside it, as tiles are", [&] { hero.Position({4, 0}); }, "H-T T-H "},
        {"turned into it", [&] { hero.Rotation(45); }, "H+T T+H "},
        {"turned back", [&] { hero.Rotation(0); }, "H-T T-H "},
        {"corner to corner, turned, only the boxes around them meet",
         [&] { hero.Position({4.2f, 0.8f}), hero.Rotation(45), trap.Rotation(45); }, ""},
        {"resized", [&] { trap.Find<Collider>()->Size({2, 2}); }, "H+T T+H "},
        {"hidden: the other one hears it", [&] { hero.SetActive(false); }, "T-H "},
        {"shown again", [&] { hero.SetActive(true); }, "T+H H+T "},
        {"hidden and shown before the next step", [&] { hero.SetActive(false), hero.SetActive(true); }, "T-H T+H H+T "},
        {"switched off alone", [&] { trap.Find<Collider>()->Enabled(false); }, "H-T "},
        {"and on", [&] { trap.Find<Collider>()->Enabled(true); }, "H+T T+H "},
        {"on a layer that it doesn't meet", [&] { hero.layer = trap.layer = Layers::Number("Trap"); }, "H-T T-H "},
        {"and back", [&] { hero.layer = trap.layer = 0; }, "H+T T+H "},
        {"destroyed, it can still be named", [&] { late = &Make("L", hero.Position()); Step(); hero.Destroy(); }, "T-H L-H "},
        {"carried by its parent", [&] {
            Object& cart = Object::Make("Cart"); cart.LocalScale(2); late->SetParent(&cart); cart.Position({50, 0}); }, "T-L L-T "},
    };
    for (const Case& test : cases) {
        test.act();
        EXPECT_EQ(Step(), test.said) << test.name;
        EXPECT_EQ(Step(3), "") << test.name << ", later";
    }
}

TEST_F(ColliderTest, WhoLeavesDuringAStepHearsAndSaysNothingMore) {
    Object& other = Make("O", {5, 0});
    Step();
    hero.Find<Feeler>()->onEnter = [&] { hero.SetActive(false); };
    hero.Position({5, 0});
    EXPECT_EQ(Step(2), "H+T ");
    hero.Find<Feeler>()->onEnter = [&] { other.Destroy(); throw Error("expected"); };
    hero.SetActive(true);
    EXPECT_EQ(Step(2), "T+H H+T T-O ");
}

TEST_F(ColliderTest, FindsWhatIsUnderAPoint) {
    Object& cart = Object::Make("Cart");
    cart.Rotation(45), cart.LocalScale({2, 2}), cart.Position({5, 0});
    Object& box = Make("B", {0, 0}, &cart);
    auto names = [](Vec2 at) {
        std::string names;
        for (auto& found : Contacts::At(at)) names += found->ThisObject().name;
        return names;
    };
    EXPECT_EQ(names({5.4f, 0.4f}), "BT");
    EXPECT_EQ(names({6.3f, 0}), "B");
    EXPECT_EQ(names({5.9f, 0.9f}), "");
    box.SetActive(false);
    EXPECT_EQ(names({5, 0}), "T");
    EXPECT_FALSE(Contacts::AreTouching(*hero.Find<Collider>(), *trap.Find<Collider>()));
}

}  // namespace
