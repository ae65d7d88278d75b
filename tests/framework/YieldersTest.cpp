#include "framework/Yielders.h"

#include <gtest/gtest.h>

#include "engine/AnimatorController.h"
#include "engine/Engine.h"

namespace {

struct Waiter : Component {
    Routine Wait(Ref<Animator> animator, float transitionTime) {
        co_await Yielders::WaitForAnimation(animator, "Attack", transitionTime);
        isDone = true;
    }
    bool isDone = false;
};
COMPONENT(Waiter);

TEST(Yielders, WaitForAnAnimationAndALittleLonger) {
    AnimatorController::Read("test.xml", R"(<animators> <animator name="Waited">
        <state name="Attack" seconds="0.4"/> <state name="Idle" seconds="1" loop="true"/>
    </animator> </animators>)");
    Object& object = Object::Make("Monster");
    auto& animator = object.Add<Animator>();
    animator.SetController("Waited");
    for (float transitionTime : {0.0f, 0.5f}) {
        auto& waiter = object.Add<Waiter>();
        waiter.Start(waiter.Wait(&animator, transitionTime));
        auto framesUntilDone = [&] {
            int frames = 0;
            for (; !waiter.isDone && frames < 50; ++frames) Engine::Frame(0.1);
            return frames;
        };
        EXPECT_EQ(framesUntilDone(), 50) << "it has not begun";
        animator.SetBool("Attack", true);
        EXPECT_NEAR(framesUntilDone(), 5 + transitionTime * 10, 1);
    }
}

}  // namespace
