#include <gtest/gtest.h>

#include <sstream>

#include "Play.h"
#include "engine/Component.h"
#include "engine/Content.h"
#include "engine/Input.h"

TEST(Script, AnswersEachCommandWithOneLine) {
    const double start = Clock::unscaledTime;
    Clock::timeScale = 0;
    std::istringstream commands(
        "# a pause\n"
        "wait 1.5\n"
        "\n"
        "key Up\n"
        "drag 270 700 270 500 0.5\n"
        "key Upp\n"
        "wait -1\n"
        "wait soon\n"
        "touch 1\n"
        "hold W 1 2\n"
        "finger 2 down 30 40\n"
        "finger 1 down 50 60\n"
        "finger 2 up\n"
        "finger 2 up\n"
        "finger 1 sideways\n"
        "type soon\n"
        "dance\n");
    std::ostringstream answers;
    Script::Run(commands, answers);
    EXPECT_EQ(answers.str(),
              "ok\n"
              "ok\n"
              "ok\n"
              "error: no key has the name Upp\n"
              "error: expected wait SECONDS\n"
              "error: expected wait SECONDS\n"
              "error: expected touch X Y\n"
              "error: expected hold NAME SECONDS\n"
              "ok\n"
              "ok\n"
              "ok\n"
              "error: this finger is not down\n"
              "error: expected finger N down X Y or finger N move X Y or finger N up\n"
              "error: no field has the focus\n"
              "error: no such command: dance\n");
    EXPECT_NEAR(Clock::unscaledTime - start, 2.1, 0.1) << "paused games wait, too";
    EXPECT_FALSE(Script::WentWell());
    EXPECT_TRUE(Input::Touches().back().finger == 1 && Input::IsPointerHeld()) << "one is still down";
    EXPECT_NE(Script::Do("state").find("\"scene\":"), std::string::npos) << Script::Do("state");
}

namespace {

double ripeAt = 0;
const ScriptCommand pick("pick", [](auto&, auto) {
    if (Clock::unscaledTime < ripeAt) throw TooEarlyError("it is green");
    return std::string("ok");
});

TEST(Script, WaitsWithALineThatComesTooEarly) {
    ripeAt = Clock::unscaledTime + 2;
    EXPECT_EQ(Script::Do("pick"), "error: it is green") << "nobody else has the time";
    std::istringstream commands("pick\n");
    std::ostringstream answers;
    Script::Run(commands, answers);
    EXPECT_EQ(answers.str(), "ok\n");
    EXPECT_NEAR(Clock::unscaledTime, ripeAt, 0.1);
}

struct Hatch : Component {
    void OnTick() override {
        if (Input::WasPressed("Return")) ThisObject().SetActive(false);
    }
};
COMPONENT(Hatch);

TEST(Play, GoesThroughTheDevicesOfAPerson) {
    PutContent("scenes/Hall.xml", "<scene> <object name='Door'> <Hatch/> </object> </scene>");
    Play play("Hall");
    EXPECT_EQ(play.State()["scene"], "Hall");
    play.Key("Up").Wait(0.1);
    EXPECT_TRUE(Objects::Named("Door"));
    play.Key("Return").Until([] { return !Objects::Named("Door"); }, 0.1);
}

}  // namespace
