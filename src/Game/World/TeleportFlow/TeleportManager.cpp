/*
 * Moves the hero in timed steps: Teleport marks him as busy and fades him out, TeleportSequence
 * starts the wipe, Arrive moves him while it is closed, Appear fades him in as it opens, and
 * Finish gives back control. InitInteractingTag is the guard shared by these steps and the
 * portals. A portal's callback ends in StepInto, which takes the direction from
 * LastPortalPosition: none means to town, otherwise back to that place. World and hero are looked
 * up anew in each step, since time passes between them.
 */
#include "Game/World/TeleportFlow/TeleportManager.h"

#include "Engine/Async/Loop.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Services/SpawnVfx.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/NavMeshUtils.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

namespace {
void FadeHero(World& world, Entity hero, bool isFadeIn, float seconds) {
    if (auto* figure = FindView<VisualController>(world, hero)) figure->FadeInOut(isFadeIn, seconds);
}
} // namespace

void TeleportManager::Teleport(Vector3 target, Steps steps) {
    World* world = worlds.WorldInstance();
    const Entity hero = world ? world->SingleOrNone<With<CharacterTag>>() : Entity();
    if (!hero || world->IsOn<InitInteractingTag>(hero)) return; // already teleporting
    signals.Fire(ChangeEntrySignal{ChangeEntrySignal::Teleport});
    if (auto* camera = SingleView<CameraController>(*world))
        camera->TransitToState(StaticValue::CameraController::StatePlayer);
    // Stays on until Finish switches it off. Until then a further Teleport, OpenPortal or StepInto
    // returns early.
    world->Switch<InitInteractingTag>(hero, true);
    world->Switch<DisableIdleModeTag>(hero, true);
    signals.Fire(PlayerInputStateSignal{false});
    CreateVfx(*world, "Fx_Teleport_1", hero, 4, 2);
    // The fade lasts 0.6 s and the wipe starts after 0.9 s, so the hero is gone 0.3 s before the
    // halves begin to move.
    FadeHero(*world, hero, false, 0.6f);
    TeleportSequence(target, std::move(steps)).Forget();
}

Task<> TeleportManager::TeleportSequence(Vector3 target, Steps steps) {
    co_await Delay(0.9f, lifetime.Token());
    // Animation returns at once and this coroutine ends, so both callbacks hold their own copies
    // of the target and the steps. The world stays paused for 1.5 s after opening begins, while
    // Finish follows Appear by 1 s.
    transitions.Animation([this, target, steps] { Arrive(target, steps); }, [this, steps] { Appear(steps); }, 1.5f);
}

void TeleportManager::Arrive(Vector3 target, const Steps& steps) {
    // Runs before the hero is looked up, so it is called even when there is no hero, and what it
    // changes in the world is seen by the lines below.
    if (steps.OnBeforeChangePos) steps.OnBeforeChangePos();
    World& world = *worlds.WorldInstance();
    const Entity hero = world.SingleOrNone<With<CharacterTag>>();
    if (!hero) return;
    ResetPlayerWeaponsForRelocation(world, hero);
    world.Edit<LocalTransform>(hero).Position = target;
    world.Switch<PlayerInTownTag>(hero, false);
    // Leaving town is announced by default. StepInto turns this off for the trip into town.
    if (steps.FireExitTownSignal) signals.Fire(EnterTownSignal{false});
}

void TeleportManager::Appear(const Steps& steps) {
    World& world = *worlds.WorldInstance();
    if (Entity hero = world.SingleOrNone<With<CharacterTag>>()) {
        CreateVfx(world, "Fx_Teleport_2", hero, 1, 2);
        FadeHero(world, hero, true, 1);
    }
    RunTask([this, steps]() -> Task<> {
        co_await Delay(1, lifetime.Token());
        Finish(steps);
    }).Forget();
}

void TeleportManager::Finish(const Steps& steps) {
    if (!worlds.IsWorldAlive()) return; // the scene is being reloaded
    signals.Fire(PlayerInputStateSignal{true});
    World& world = *worlds.WorldInstance();
    if (Entity hero = world.SingleOrNone<With<CharacterTag>>()) {
        // The tag goes off before OnComplete runs, so that callback may start another teleport
        // without being turned away as busy.
        world.Switch<InitInteractingTag>(hero, false);
        // Idle mode stays disabled after the teleport if the user's setting does not enable it.
        world.Switch<DisableIdleModeTag>(hero, !user.IsEnableAfkMode());
    }
    signals.Fire(ChangeEntrySignal{ChangeEntrySignal::Walk});
    if (steps.OnComplete) steps.OnComplete();
}

// ---- Portals

void PortalInteractive::OnInteract() {
    // Asked again on the tap, because the button's state dates from the last OnStayFocus.
    if (!InteractCondition()) return;
    // Focus is given up while the portal still exists, as the action may destroy it.
    OnExitFocus();
    const auto action = world->Get<PortalAction>(entity).OnInteractAction; // a copy: it may destroy the portal
    if (action) action();
}

Entity CreatePortal(World& world, Vector3 place, std::function<void()> onEnter) {
    return world.Create(AddressablePathComponent{"InteractiveTeleportal"}, LocalTransform{place},
                        WorldTransform{Matrix4::Trs(place, {}, 1)}, PortalAction{std::move(onEnter)});
}

void TeleportManager::OpenPortal(std::function<void()> onClick) {
    World& world = *worlds.WorldInstance();
    const Entity hero = world.SingleOrNone<With<CharacterTag>>();
    if (!hero || world.IsOn<InitInteractingTag>(hero)) return;
    // With no position stored, StepInto treats the new portal as one that leads to town.
    LastPortalPosition = {};
    const Vector3 here = world.Get<WorldTransform>(hero).Position();
    // If no valid place is found, the portal stands 1.2 further along z: for a hero at (10, 0, 4)
    // that is (10, 0, 5.2).
    const auto free = NavMeshUtils::TryGetValidPositionAround(world, here, 2.5f, 5, {.MinEdgeDistance = 1.5f});
    // On narrow ground the portal stands behind the hero: within reach, and not hiding him.
    CreateNewPortalView(free.value_or(here + Vector3{0, 0, 1.2f}), std::move(onClick));
}

void TeleportManager::CreateNewPortalView(Vector3 place, std::function<void()> onClick) {
    DestroyOldPortal();
    // The caller's callback runs before StepInto, so it still sees the hero at the portal and the
    // old LastPortalPosition.
    portal = CreatePortal(*worlds.WorldInstance(), place, [this, onClick = std::move(onClick)] {
        if (onClick) onClick();
        StepInto();
    });
    worlds.WorldInstance()->Add(portal, TeleportPortalTag{});
}

void TeleportManager::ForgetPortal() {
    LastPortalPosition = {};
    DestroyOldPortal();
}

void TeleportManager::DestroyOldPortal() {
    World& world = *worlds.WorldInstance();
    // The portal may be gone already or may not have been created yet, hence the check. Clearing
    // the handle keeps a dead entity from being used later.
    if (world.Exists(portal)) world.Destroy(portal);
    portal = {};
}

void TeleportManager::StepInto() {
    World& world = *worlds.WorldInstance();
    const Entity hero = world.SingleOrNone<With<CharacterTag>>();
    if (!hero || world.IsOn<InitInteractingTag>(hero)) return;
    if (HasLastPortalPosition()) { // this portal leads back
        TeleportBackToLastPosition();
        // The portal is removed as the way back begins. The callback now running is the copy that
        // OnInteract took, so it outlives the entity.
        return DestroyOldPortal();
    }
    // Stored before the hero moves. It is both the target of the way back and the mark that the
    // next portal leads there.
    LastPortalPosition = world.Get<WorldTransform>(hero).Position();
    const Vector3 town = common.GetLastTeleportPosition();
    // The field portal stays until OnComplete creates the one in town, which replaces it. For an
    // arrival at (20, 0, 10) the new portal is placed near (17, 0, 9).
    Teleport(town, {.OnComplete =
                        [this, town] {
                            // Beside the arrival point: NPCs and buildings in front of the hero stay tappable.
                            CreateNewPortalView(NavMeshUtils::GetNearestPositionOrDefault(*worlds.WorldInstance(),
                                                                                          town + Vector3{-3, 0, -1}),
                                                nullptr);
                        },
                    .FireExitTownSignal = false});
}

void TeleportManager::TeleportBackToLastPosition(std::function<void()> onComplete) {
    // Taking the position also clears it, so the next portal leads to town again.
    Teleport(std::exchange(LastPortalPosition, {}), {.OnComplete = std::move(onComplete)});
}

void TeleportManager::ResetPlayerWeaponsForRelocation(World& world, Entity player) {
    const auto* holder = world.Find<WeaponHolderComponent>(player);
    if (!holder) return;
    // The ring is read out before weapons are destroyed, and the component pointer is not used
    // after that.
    const Entity ring = holder->Value;
    world.ForEach<With<WeaponInfo>>([&](Entity weapon, const WeaponOwner& owner) {
        if (owner.Value == player) world.Destroy(weapon);
    });
    // The ring's list is cut down to the ring itself, so it no longer names destroyed weapons.
    // This has to happen before RestoreWeapon, or new weapons could be dropped from the list too.
    if (world.Has<LinkedEntity>(ring)) world.Edit<LinkedEntity>(ring) = {{ring}};
    user.RestoreWeapon();
}

void RegisterRelocation(SystemList& systems);

void InstallTeleportFlow(Container& project) {
    RegisterRelocation(project.Resolve<SystemList>());
    RegisterComponents<PortalInteractive, TransitionView>();
    project.DeclareSignal<ChangeEntrySignal>();
}

void InstallTeleportFlowScene(Container& scene) {
    scene.Bind<TransitionServices>();
    scene.Bind<TeleportManager>();
}

} // namespace Game
