// A boss fight from the gate to its end, and everything that can interrupt its introduction.

#include "Engine/Physics/Physics.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Joystick.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/Play/Revive/Revive.h"
#include "Game/Screens/CombatScreens/CombatBossScreen.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/GameMode/Signals.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/View/VisualController.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Support/Worlds.h"

namespace Game {
namespace {

// Plays a boss fight in a simulated world, from the hero stepping into the gate to the king's
// defeat, and breaks it off at different moments. AddArena builds the king, the gate and the hero,
// WalkThroughTheGate sets the introduction off, and the tests then follow BossStateTag, where
// IsInBossState spans the fight and IsSettingUp its introduction. AddArena has to come first,
// since later steps use the hero and king it stores. IsPlayerInControl and IsKingAwake tell
// whether each side has been released again.
struct BossesTest : SeenWorldsTest {
    // Creates a gate three metres in front of the hero, with the boss behind it.
    void AddArena() {
        king = AddEnemy("BrambleKing", 1, {0, 0, 12});
        const Entity gate = World().Create(
            LocalTransform{{0, 0, 3}}, WorldTransform{}, BossAreaComponent{}, BossEntryPositionComponent{{0, 0, 3}},
            Buffer<StatefulTriggerEvent>(),
            PhysicsCollider::Box({}, {8, 4, 1})
                .With(CollisionResponse::RaiseTriggerEvents, PhysicLayerMask::POI, PhysicLayerMask::Player));
        // The tag exists but starts switched off, so the gate doesn't look entered before the hero
        // has moved.
        World().AddSwitched(gate, OnStatefulTriggerTag{}, false);
        hero = AddHero();
        Frames(3);
    }
    // Puts the hero on the gate's own position, inside its trigger box, in one step instead of
    // walking him there.
    void WalkThroughTheGate() { World().Edit<LocalTransform>(hero).Position = {0, 0, 3}; }

    const BossStateTag& Phase() { return World().GetSingle<BossStateTag>(); }
    // Control is lost if the stick is blocked or the character has either tag. The character is
    // looked up anew instead of through hero, so the answer is about the one who is in the world
    // now.
    bool IsPlayerInControl() {
        // A temporary stick goes to the input system and its Blocked is read straight after, so
        // the answer depends on SetJoystick passing the present block on to a new stick. It is
        // destroyed at once, so repeated calls pile up no objects.
        Joystick& stick = Object::Create("stick").Add<Joystick>();
        World().FindSystem<GetInputSystem>()->SetJoystick(stick);
        const bool isFree = !stick.Blocked;
        stick.Owner().DestroyNow();
        const Entity now = World().SingleOrNone<Present<CharacterTag>>();
        return isFree && !World().Has<ManualControlMovementTag>(now) && !World().IsOn<UntargetableTag>(now);
    }
    bool IsKingAwake() {
        return World().IsOn<EnemyAggroComponent>(king) && !World().Has<ForceCancelQueuedAbility>(king);
    }

    bool IsPaused() { return World().GetSingle<CurrentGameState>().Value == GameStates::Pause; }
    // Null when another screen or none is in front, so the result works as a condition too.
    template<class P> P* Front() { return dynamic_cast<P*>(Get<ScreenManager>().CurrentActiveScreen.Get().get()); }

    Entity hero, king;
};

} // namespace

TEST_F(BossesTest, TheFightBeginsBehindTheGateAndEndsWithTheLastOfThem) {
    AddArena();
    int defeats = 0;
    auto hears = Get<SignalBus>().Subscribe<BossDefeatedSignal>([&] { ++defeats; });
    EXPECT_FALSE(Phase().IsInBossState);
    WalkThroughTheGate();
    ASSERT_TRUE(Comes([&] { return Phase().IsInBossState; }, 1));
    EXPECT_FALSE(IsPlayerInControl());
    EXPECT_TRUE(World().IsOn<UntargetableTag>(king));
    EXPECT_FALSE(IsKingAwake());
    ASSERT_TRUE(Comes([&] { return !Phase().IsSettingUp; }, 10));
    // IsSettingUp is cleared first; two more frames give other systems time to hand back control
    // and wake the king.
    Frames(2);
    EXPECT_TRUE(IsPlayerInControl());
    EXPECT_TRUE(IsKingAwake());
    EXPECT_TRUE(World().Has<PointerTargetTag>(king));
    auto* screen = dynamic_cast<CombatBossScreenPresenter*>(Get<ScreenManager>().CurrentActiveScreen.Get().get());
    ASSERT_TRUE(screen);
    EXPECT_EQ(screen->View->bossHpBarView->GetCurrentHealthPoint(), static_cast<int>(Stat(king, "Health")));
    EXPECT_EQ(screen->View->enemyTypeSprite->Sprite, "type_Fleshy");
    // Ten points less would give the king's own bar a reason to appear; it has to stay hidden, as
    // the boss screen already shows his health.
    World().Edit<StatHashMap>(king).SetStatValue(StatName::Health, Stat(king, "Health") - 10);
    Frames(5);
    EXPECT_FALSE(FindView<VisualController>(World(), king)->healthBarView->uiHpBarView->Owner().IsSetActive())
        << "a second bar";

    World().Edit<StatHashMap>(king).SetStatValue(StatName::Health, 0);
    ASSERT_TRUE(Comes([&] { return !Phase().IsInBossState; }, 3));
    // Sixty more frames leave room for a repeated BossDefeatedSignal, so a count of one really
    // means one.
    Frames(60);
    EXPECT_EQ(defeats, 1);
    EXPECT_TRUE(IsPlayerInControl());
}

// The last hit can come in the frame in which the introduction pauses the world.
TEST_F(BossesTest, AHeroWhoDiesInTheIntroductionIsAskedToRevive) {
    AddArena();
    WalkThroughTheGate();
    ASSERT_TRUE(Comes([&] { return Phase().IsInBossState; }, 1));
    EXPECT_FALSE(EventSystem::Current().IsListening()) << "the player could open another screen";
    ASSERT_TRUE(Comes([&] { return IsPaused(); }, 5));
    // Health is taken away after the pause has begun, so the death has to be noticed while the
    // world stands still.
    World().Edit<StatHashMap>(hero).SetStatValue(StatName::Health, 0);
    ASSERT_TRUE(Comes([&] { return Front<RevivePopupPresenter>(); }, 15));
    Frames(60); // the popup's opening animation
    EXPECT_TRUE(EventSystem::Current().IsListening());
    EXPECT_TRUE(IsPaused());
    // The revive is played by hand: the old hero goes, a new entity appears beyond the gate at z =
    // 5, and the signal follows once it exists.
    World().Destroy(hero);
    hero = AddHero({0, 0, 5});
    Get<SignalBus>().Fire(PlayerRespawnSingal{.isRevive = true});
    EXPECT_TRUE(Comes([&] { return IsPlayerInControl() && IsKingAwake(); }, 3));
}

TEST_F(BossesTest, AFightWaitsBehindAPopupAndItsScreenGoesWithIt) {
    AddArena();
    WalkThroughTheGate();
    ASSERT_TRUE(Comes([&] { return Front<CombatBossScreenPresenter>(); }, 10));
    // The popup covers the boss screen, and the introduction still has to run to its end beneath
    // it.
    Get<ScreenManager>().OpenScreen<RevivePopupPresenter>(RevivePopupModel{.ReviveAction = [](bool) {}}).Forget();
    ASSERT_TRUE(Comes([&] { return !Phase().IsSettingUp; }, 5));
    Frames(3);
    // The introduction is over, but the popup still needs the pause, so its end must not set the
    // world moving.
    EXPECT_TRUE(IsPaused());
    ASSERT_TRUE(Front<RevivePopupPresenter>());
    // The fight ends while its screen lies under the popup; when the popup closes, the boss screen
    // must not return.
    Get<SignalBus>().Fire(SetDisableActivePOIDungeonSignal{});
    Get<ScreenManager>().CloseCurrentScreen().Forget();
    Frames(60);
    EXPECT_TRUE(Get<ScreenManager>().ActiveScreens().empty());
}

// Nine rounds in one world: three moments, each broken off in three ways. Just the revive keeps
// the fight going, so isRevived doubles as the expected value for IsInBossState and IsKingAwake.
TEST_F(BossesTest, WhateverBreaksItOffGivesTheHeroBack) {
    for (float second : {0.5f, 1.3f, 3.f}) { // while the hero walks, while the camera moves, while it shows the boss
        for (const char* what : {"wakes elsewhere", "leaves the dungeon", "is revived"}) {
            AddArena();
            WalkThroughTheGate();
            ASSERT_TRUE(Comes([&] { return Phase().IsInBossState; }, 1));
            // Gives 30, 78 or 180 frames. The check after it makes sure the introduction is still
            // running, or the round would interrupt nothing.
            Frames(static_cast<int>(second * 60));
            ASSERT_TRUE(Phase().IsSettingUp);
            const bool isRevived = what == std::string("is revived");
            if (what == std::string("leaves the dungeon")) {
                Get<SignalBus>().Fire(SetDisableActivePOIDungeonSignal{});
            } else {
                World().Destroy(hero);
                // With the gate at z = 3, a revived hero stands at 5, on the king's side, and one
                // who wakes elsewhere at -20, far in front of it.
                hero = AddHero({0, 0, isRevived ? 5.f : -20.f});
                Get<SignalBus>().Fire(PlayerRespawnSingal{.isRevive = isRevived});
            }
            Frames(5 * 60);
            EXPECT_TRUE(IsPlayerInControl()) << what << " after " << second;
            EXPECT_TRUE(EventSystem::Current().IsListening()) << what << " after " << second;
            EXPECT_FALSE(World().IsOn<UntargetableTag>(king)) << what << " after " << second;
            EXPECT_EQ(Phase().IsInBossState, isRevived) << what << " after " << second;
            EXPECT_FALSE(Phase().IsSettingUp) << what << " after " << second;
            EXPECT_EQ(IsKingAwake(), isRevived) << what << " after " << second;

            // The next round builds its arena in the same world. A fight kept by a revive has to
            // end first, and then heroes, gate and king go, or single lookups would find two of
            // them.
            Get<SignalBus>().Fire(SetDisableActivePOIDungeonSignal{});
            Frames(60);
            World().ForEach<With<CharacterTag>>([&](Entity who) { World().Destroy(who); });
            World().ForEach<With<BossAreaComponent>>([&](Entity who) { World().Destroy(who); });
            World().Destroy(king);
            Frames(3);
        }
    }
}

} // namespace Game
