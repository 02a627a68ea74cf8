// The figure of a unit shows the requested states, and returns to the pool unchanged.

#include "Game/World/View/VisualController.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Async/Loop.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Entities/System.h"
#include "Engine/Render/Land.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/SceneManager.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Register.h"
#include "Foundation/REDIzar/ViewSystems/Views.h"
#include "Game/World/View/View.h"
#include "Kit/SoundManager/AudioManager.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

// The members are constructed before the constructor body runs, so the loop exists by the time the
// unit is instantiated. The destructor body runs before they are destroyed, so the unit goes while
// the loop still lives.
struct VisualControllerTest : testing::Test {
    VisualControllerTest() {
        RegisterAnimation();
        RegisterAudio();
        RegisterInterface();
        RegisterRender();
        Container services;
        services.Bind<SystemList>();
        RegisterAbilityViews(services.Resolve<SystemList>());
        InstallView(services);
        unit = &Assets::Load<Template>("Arthur")->Instantiate();
        visual = unit->Get<VisualController>();
    }
    ~VisualControllerTest() override { unit->DestroyNow(); }
    // Moves the loop, the tweens and the scene forward together in steps of 0.02 s. What remains
    // after the subtractions need not be exactly zero, so one step more than the quotient is
    // possible, and tests should not rely on exact durations.
    void Pass(float seconds) {
        for (float step = 0.02f; seconds > 0; seconds -= step) {
            loop.Update(step);
            Tweens::Update(step, step);
            Scene::Update(step);
        }
    }
    std::string Playing() { return visual->skeletonAnimation->Animation().Current(0)->Name; }

    Loop loop;
    Object* unit;
    VisualController* visual;
};

} // namespace

TEST_F(VisualControllerTest, WhatDoesNotLoopPlaysToItsEnd) {
    EXPECT_EQ(Playing(), "Idle");
    visual->SetState("Attack");
    visual->SetState("Walk", 5);
    EXPECT_EQ(Playing(), "Attack") << "the blow is not over";
    Pass(2);
    visual->SetState("Walk", 5);
    EXPECT_EQ(Playing(), "Walk");
    // The entry itself is kept and compared, because a Walk that had been restarted would still
    // have the same name.
    auto walking = visual->skeletonAnimation->Animation().Current(0);
    visual->SetState("Walk", 5);
    EXPECT_EQ(visual->skeletonAnimation->Animation().Current(0), walking) << "it goes on and does not begin anew";
    visual->SetState("Attack");
    visual->SetState("Dead", 1, 0, true);
    EXPECT_EQ(Playing(), "Dead");
    // The forced state replaces Dead at once, and Hit then takes the place of the blow before it
    // has ended. Walk must therefore not wait for an end that never comes.
    visual->SetState("Attack", 1, 0, true);
    visual->TrySetAnimation("Hit");
    visual->SetState("Walk", 5);
    EXPECT_EQ(Playing(), "Walk") << "a blow that was broken off holds up nothing";
    visual->SetState("Dead", 1, 0, true);
    visual->SetState("Somersault");
    EXPECT_EQ(visual->CurrentState(), "Dead") << "what it has no animation for changes nothing";
}

TEST_F(VisualControllerTest, TheNextUnitFindsItAsItWas) {
    const Vector2 size = visual->skeletonAnimation->Scale;
    visual->SetDirection({-0.15f, 0, 0});
    EXPECT_TRUE(visual->IsLookRight()) << "a little is not enough to turn round";
    visual->SetDirection({-1, 0, 0});
    EXPECT_LT(visual->skeletonAnimation->Scale.x, 0);
    visual->MoveVisualOffset(2, 1);
    // The first argument arrives as y and the second as x, here -1 while the figure faces left.
    EXPECT_EQ(visual->skeletonAnimation->Owner().LocalPosition(), Vector3(-1, 2, 0));
    visual->SetBaseSkeletonColor({1, 0, 0, 1});
    visual->VisualTransform("Slime", "Enemy_Slime", "", 2, {});
    visual->ReceiveDamageEffect({1, 1, 1, 1}, 0.2f);
    Pass(0.1f);
    EXPECT_GT(visual->skeletonAnimation->Flash.a, 0.5f);

    // Switching the unit off and on stands for its way into the pool and out again. All that was
    // changed above must be gone afterwards.
    unit->SetActive(false);
    unit->SetActive(true);
    EXPECT_EQ(visual->skeletonAnimation->Flash.a, 0);
    EXPECT_EQ(visual->skeletonAnimation->Tint, Color(1, 1, 1, 1));
    // Only the size is compared, without its sign, which says where the figure looks.
    EXPECT_EQ(std::abs(visual->skeletonAnimation->Scale.x), size.x);
    EXPECT_EQ(visual->skeletonAnimation->Owner().LocalPosition(), Vector3());
    EXPECT_EQ(Playing(), "Idle");
}

// A single blow is still almost white halfway through its 0.12 s. The four that follow at once
// have to stay below 0.4, and after a pause of 0.4 s a blow is as bright as the first.
TEST_F(VisualControllerTest, InAHailOfBlowsHeIsStillSeen) {
    auto whiteAfterABlow = [&] {
        visual->ReceiveDamageEffect({1, 1, 1, 1}, 0.12f);
        Pass(0.06f);
        return visual->skeletonAnimation->Flash.a;
    };
    EXPECT_GT(whiteAfterABlow(), 0.8f);
    for (int i = 0; i < 4; ++i) EXPECT_LT(whiteAfterABlow(), 0.4f);
    Pass(0.4f);
    EXPECT_GT(whiteAfterABlow(), 0.8f);
}

TEST_F(VisualControllerTest, WhoHasBurntIsAsPaleAsBefore) {
    const Color pale{0.5f, 1, 1, 0.5f};
    visual->SetBaseSkeletonColor(pale);
    visual->ShowCondition("State_Burn", true, false, {1, 0.5f, 0.5f, 1});
    // The two colours are multiplied channel by channel: 0.5 * 1, 1 * 0.5, 1 * 0.5 and 0.5 * 1 all
    // give 0.5.
    EXPECT_EQ(visual->skeletonAnimation->Tint, Color(0.5f, 0.5f, 0.5f, 0.5f));
    visual->ShowCondition("State_Burn", false);
    EXPECT_EQ(visual->skeletonAnimation->Tint, pale);
}

// Footsteps sound where the land defines a ground type.
TEST_F(VisualControllerTest, StepsAreHeard) {
    AudioManager audio;
    auto sounds = [] { return Scene::FindComponents<AudioSource>().size(); };
    visual->SetState("Walk", 5);
    Pass(0.3f);
    EXPECT_EQ(sounds(), 0) << "nobody knows this ground";
    Object::Create("Lawn").Add<Land>();
    Pass(0.3f);
    EXPECT_EQ(sounds(), 1);
    // The fixture destroys only its unit, so the test removes the ground it has made.
    Scene::Find("Lawn")->DestroyNow();
}

} // namespace Game
