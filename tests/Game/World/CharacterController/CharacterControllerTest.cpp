// Movement by joystick, and auto-play while it is not used.

#include "Game/World/CharacterController/CharacterController.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Navigation/Agents.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Interface.h"
#include "Game/Rules/UserData/UnlockManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/Components.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

struct HeroControlTest : WorldsTest {
    HeroControlTest() {
        Interface::SetScreen({1080, 1920});
        World().Create(MoveInputComponent{}, PlayerTag{});
        Object& canvas = Object::Create("Canvas");
        canvas.Add<Canvas>();
        stick = &Object::Create("stick", &canvas).Add<Joystick>();
        Frames(1);
        World().FindSystem<GetInputSystem>()->SetJoystick(*stick);
    }
    void Push(Vector2 way) {
        PointerEvent finger;
        finger.Position = stick->Transform().ScreenRect().Center();
        stick->OnPointerDown(finger);
        finger.Position += Vector2{way.x, -way.y} * 400;
        stick->OnDrag(finger);
    }
    void Release() {
        PointerEvent finger;
        stick->OnPointerUp(finger);
    }
    Vector3 PlaceOf(Entity who) { return World().Get<LocalTransform>(who).Position; }
    Joystick* stick;
};

} // namespace

TEST_F(HeroControlTest, TheStickLeadsHimAndEnemiesSlowHim) {
    Entity hero = AddHero();
    Push({1, 0});
    Frames(60);
    EXPECT_GT(PlaceOf(hero).x, 3);
    EXPECT_NEAR(PlaceOf(hero).z, 0, 0.1f);
    const float hurries = World().Get<AgentLocomotion>(hero).Speed;
    AddEnemy("ShyCap", 1, PlaceOf(hero) + Vector3{1, 0, 0});
    Frames(60);
    EXPECT_LT(World().Get<AgentLocomotion>(hero).Speed, hurries);

    Get<SignalBus>().Fire(PlayerInputStateSignal{false});
    Frames(2);
    const float there = PlaceOf(hero).x;
    Push({1, 0});
    Frames(30);
    EXPECT_NEAR(PlaceOf(hero).x, there, 0.01f) << "a blocked stick leads nobody";
}

TEST_F(HeroControlTest, AWeaponInFlightKeepsItsRange) {
    Entity hero = AddHero();
    AddEnemy("TrainingDummy", 1, {3, 0, 0});
    Frames(5);
    EXPECT_TRUE(World().IsOn<EnemyInWeaponRangeTag>(hero));
    World().ForEach<With<WeaponInfo>>([&](Entity weapon) { World().Remove<Parent>(weapon); });
    World().Create(LocalTransform{}, WorldTransform{}, Parent{World().Get<WeaponHolderComponent>(hero).Value});
    Frames(3);
    EXPECT_TRUE(World().IsOn<EnemyInWeaponRangeTag>(hero));
}

TEST_F(HeroControlTest, OnHisOwnHeWalksToTheNearestEnemy) {
    auto& user = Get<UserDataManager>();
    Get<UnlockManager>().TryAddNewUnlockFeature("afk");
    user.SetEnableAfkMode(true);
    Entity hero = AddHero();
    ASSERT_TRUE(World().Has<PlayerInIdleModeTag>(hero));
    Entity far = AddEnemy("ShyCap", 1, {-9, 0, 0});
    Entity near = AddEnemy("ShyCap", 1, {6, 0, 0});
    Entity straw = AddEnemy("TrainingDummy", 1, {2, 0, 0}); // not a target of auto-play
    for (Entity enemy : {far, near, straw}) World().Switch<UntargetableTag>(enemy, false);
    ASSERT_TRUE(Comes([&] { return World().IsOn<PlayerInIdleModeTag>(hero); }));
    EXPECT_TRUE(Comes([&] { return PlaceOf(hero).x > 2; }));
    EXPECT_EQ(World().Get<PlayerInIdleModeTag>(hero).TrackingEnemy, near);
    Entity stun = World().Create(StunComponent{}, AffectedTargetComponent{hero});
    Frames(3);
    const float stunned = PlaceOf(hero).x;
    Frames(20);
    EXPECT_NEAR(PlaceOf(hero).x, stunned, 0.01f) << "who is stunned does not walk, whoever leads him";
    World().Destroy(stun);
    Push({-1, 0});
    Frames(2);
    EXPECT_FALSE(World().IsOn<PlayerInIdleModeTag>(hero)) << "the thumb takes over at once";
    Release();

    ASSERT_TRUE(Comes([&] { return World().IsOn<PlayerInIdleModeTag>(hero); }));
    World().Switch<DisableIdleModeTag>(hero, true); // as a POI or a teleport does
    Frames(2);
    const float there = PlaceOf(hero).x;
    Frames(20);
    EXPECT_NEAR(PlaceOf(hero).x, there, 0.1f);
    Push({-1, 0});
    Frames(20);
    EXPECT_LT(PlaceOf(hero).x, there - 0.5f) << "and the stick leads him";
}

// The doors of a dungeon room stay locked until its last enemy is defeated, wherever that one is.
TEST_F(HeroControlTest, OnHisOwnHeFindsEveryEnemyOfADungeonRoom) {
    Get<UnlockManager>().TryAddNewUnlockFeature("afk");
    Get<UserDataManager>().SetEnableAfkMode(true);
    Entity hero = AddHero();
    Entity enemy = AddEnemy("ShyCap", 1, {15, 0, 0});
    World().Switch<UntargetableTag>(enemy, false);
    ASSERT_TRUE(Comes([&] { return World().IsOn<PlayerInIdleModeTag>(hero); }));
    Frames(10);
    EXPECT_FALSE(World().Get<PlayerInIdleModeTag>(hero).TrackingEnemy) << "out of sight in the open world";
    World().Add(enemy, EnemyInDungeonTag{"Hall"});
    EXPECT_TRUE(Comes([&] { return PlaceOf(hero).x > 4; }));
}

} // namespace Game
