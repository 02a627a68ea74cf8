/*
 * Closes and opens the walls of a boss arena, changes the scenery once its boss is defeated, and
 * registers the converters and systems of boss fights. A wall has to be bound to its entity before
 * it can be locked, since locking adds a component to that entity. The scenery reads the kill
 * count when it starts; if the boss is still alive, it waits for a kill signal and then plays the
 * change as a coroutine, which may outlive its component.
 */
#include "Game/Play/Bosses/Bosses.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Entities/Worlds.h"
#include "Engine/Navigation/Ground.h"
#include "Engine/Physics/Physics.h"
#include "Foundation/EntityCore/ViewAssets.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Play/Bosses/Systems.h"
#include "Game/Rules/QuestModule/Signals.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/DeferredActions.h"
#include "Kit/UIModule/SceneDirector.h"

namespace Game {

void LockerWall::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    this->world = &world;
    wall = entity;
    // Zero seconds takes the immediate path in Grow, so the wall is open and hidden from the
    // start.
    Grow(0, 0);
}

// The rectangle is centred on zero: Size 9,1 gives corners at x -4.5 and 4.5, z -0.5 and 0.5. It
// is added at once, so the ground changes before the pieces have finished growing.
void LockerWall::LockWall() {
    const float x = Size.x / 2, z = Size.y / 2;
    world->Add(wall, GroundPiece{{}, {{{-x, 0, -z}, {x, 0, -z}, {x, 0, z}, {-x, 0, z}}}});
    Grow(1, 0.4f);
}

void LockerWall::UnlockWall() {
    // The view can still be here when its entity is gone; the pieces shrink either way.
    if (world->Exists(wall)) world->Remove<GroundPiece>(wall);
    Grow(0, 0.6f);
}

void LockerWall::Grow(float size, float seconds) {
    for (Object* piece : Owner().Children()) {
        // Without this, a wall that is closed again while opening would have two tweens on the
        // same scale, and the older one could hide the piece when it completes.
        Tweens::Kill(piece);
        if (seconds <= 0) {
            piece->SetLocalScale({1, size, 1});
            piece->SetActive(size > 0);
            continue;
        }
        piece->SetActive(true);
        // The delay grows with the distance from the middle: a piece at x = 3 or -3 starts after
        // 0.24 seconds, so with 0.4 seconds of growth it stands after 0.64.
        Tween::Scale(*piece, {1, size, 1}, seconds)
            .SetDelay(std::abs(piece->LocalPosition().x) * 0.08f)
            .SetEase(size > 0 ? Ease::OutBack : Ease::InBack)
            .OnComplete([piece, size] { piece->SetActive(size > 0); });
    }
}

void AfterBoss::OnConstructed(const UserCommonManager& common, ScreenManager& screens, SignalBus& signals,
                              GameQueueActionContext& later) {
    this->common = &common;
    this->screens = &screens;
    this->signals = &signals;
    this->later = &later;
}

void AfterBoss::Start() {
    if (!common->Data) return; // no save is loaded: a scene opened by a developer
    // Defeated in an earlier visit: show the final look at once, with no camera move and no
    // subscription.
    if (common->GetTotalKillEnemyWithName(Boss) > 0) {
        Owner().Require<SkeletonView>().Animation().Set(0, Plays, true);
        return;
    }
    following = signals->Subscribe<TrackingQuestSignal>([this](const TrackingQuestSignal& deed) {
        if (deed.RequirementType == StaticValue::RequirementQuestStaticValue::KillEnemy &&
            std::ranges::count(deed.RequirementIds, Boss))
            Change().Forget();
    });
}

Task<> AfterBoss::Change() {
    // Screens that would open now wait until the player has seen the change.
    GameQueueActionContext& others = *later; // outlives this component
    const QueueAction turn = others.AddCommonActionToQueueAction(
        [](const QueueAction&) {}, "AfterBoss", SceneDirector::CurrentSceneName + "/MainScreenView", false);
    // Both a cancelled and a failed Show end up below, so the queue entry is released in each case
    // and does not hold up other screens.
    try {
        co_await Show();
    } catch (const Cancelled&) {
    } catch (const std::exception& error) { Log::Error("Nobody sees what comes after a boss: {0}", error.what()); }
    if (!others.Remove(turn)) turn->Complete();
}

Task<> AfterBoss::Show() {
    // Each wait below can outlast this component, so self is tested again before members are used.
    const Ref<AfterBoss> self(this);
    co_await Engine::Delay(Delay);
    auto isInSight = [self] {
        // A destroyed component counts as in sight. That ends the wait, and the check after it
        // leaves the coroutine.
        const auto front = self ? self->screens->CurrentActiveScreen.Get() : nullptr;
        return !front || dynamic_cast<IInGameScreen*>(front.get());
    };
    co_await Until(isInSight);
    if (!self) co_return;
    // Stays empty when ShownFor is 0; the animation then changes without moving the camera, and
    // the coroutine ends there.
    Ref<CameraController> camera;
    if (ShownFor > 0) camera = SingleView<CameraController>(*DefaultWorld());
    if (camera) co_await camera->FreeMoveToPosition(Owner().Position() + Middle, 0.8f);
    if (self) Owner().Require<SkeletonView>().Animation().Set(0, Plays, true);
    if (!camera) co_return;
    // If the component is gone there is nothing left to look at, so the camera returns without the
    // pause.
    co_await Engine::Delay(self ? ShownFor : 0);
    namespace State = StaticValue::CameraController;
    // A state that something else has chosen in the meantime is left alone.
    if (camera && camera->CurrentState.Get() == State::StateTutorial) camera->TransitToState(State::StatePlayer);
}

void InstallBosses(Container& project) {
    RegisterComponents<AfterBoss, LockerWall>();
    AddConverter<BossAreaAuthoring>([](const BossAreaAuthoring& gate, Conversion& to) {
        to.Add(BossAreaComponent{});
        // Size covers only width and depth; the height is fixed at 4, so Size 6,1 gives the box
        // 6,4,1.
        AddHeroTrigger(to.Into, to.Self, PhysicsCollider::Box({}, {gate.Size.x, 4, gate.Size.y}));
    });
    AddConverter<BossEntryPositionAuthoring>([](const BossEntryPositionAuthoring& entry, Conversion& to) {
        to.Add(BossEntryPositionComponent{entry.position});
    });
    AddConverter<BossWallAuthoring>([](const BossWallAuthoring& wall, Conversion& to) {
        // Walls share BossAreaComponent with the gate. Cleanup finds them by it together with
        // their LockerWall view.
        to.Add(BossAreaComponent{}, AddressablePathComponent{wall.View});
    });
    auto& systems = project.Resolve<SystemList>();
    RegisterBossPhase(systems);
    RegisterBossCleanup(systems);
    RegisterBossAbilities(systems);
    RegisterPlacedEnemies(systems);
    RegisterSwoop(systems);
    RegisterThornWall(systems);
    RegisterWeaponViews(systems);
}

} // namespace Game
