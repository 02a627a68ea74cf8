// Steady frames allocate no memory.

#include "Allocations.h"
#include "Engine/Animation/FigureBook.h"
#include "Engine/Animation/SkeletonPose.h"
#include "Engine/Animation/Tween.h"
#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(SteadyFrame, TakesNoMemory) {
    float value = 0;
    auto set = [&value](float v) { value = v; };
    // Both loop without end, so none finishes while memory is counted. The 200 frames make 3.2
    // seconds and cross the turn of each loop, every 0.3 seconds, many times.
    Tween::Float(0, 1, 0.3f, set).SetLoops(-1, ELoop::Yoyo);
    Sequence::Create().Append(Tween::Float(0, 1, 0.2f, set)).AppendInterval(0.1f).SetLoops(-1);
    SkeletonAnimation animation;
    SkeletonPose pose;
    animation.SetData(FigureBook().Make("Goblin"));
    animation.Set(0, "Walk", true);
    auto frame = [&] {
        Tweens::Update(0.016f, 0.016f);
        animation.Update(0.016f);
        pose.Update(animation);
    };
    // The first frame may still allocate what later ones use again, so counting starts after it.
    frame();
    size_t before = allocations;
    for (int i = 0; i < 200; ++i) frame();
    EXPECT_EQ(allocations, before);
    Tweens::KillAll();
}

} // namespace
} // namespace Engine
