/*
 * Flies the camera to a place and back while the world is paused, and keeps the quest arrow
 * supplied with targets. MoveCameraToPos creates a Journey or joins the one underway; the flights'
 * coroutines own it together, and `underway` only observes it, so its destructor runs when the
 * last flight lets go. The arrow works apart from that: Track stores a search, and TrackNext runs
 * it after a NextTargetSignal.
 */
#include "Game/Play/Links/CameraTrip.h"

#include "Engine/Async/Loop.h"
#include "Engine/Base/Clock.h"
#include "Engine/UI/EventSystem.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Game/World/WorldMap/WorldMap.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

namespace {
// A service of the play scene, whose container has a shorter life than the links.
template<class T> T* FindInScene() {
    // Callers look services up anew instead of storing them, because the scene may change between
    // two calls.
    Container* scene = InjectionUtils::FindCurrentContainer();
    return scene ? scene->TryResolve<T>() : nullptr;
}
WayfarWorldController* CurrentController() {
    auto* worlds = FindInScene<WayfarWorldController>();
    return worlds && worlds->IsWorldAlive() ? worlds : nullptr;
}
} // namespace

World* CameraTrip::CurrentWorld() {
    auto* worlds = CurrentController();
    return worlds ? worlds->WorldInstance() : nullptr;
}

CameraTrip::CameraTrip(ScreenManager& screens, SignalBus& signals, UserDataManager& user)
    : screens(screens), signals(signals), user(user) {
    subscriptions += signals.Subscribe<NextTargetSignal>([this] { TrackNext(); });
    // Before the link's action runs, which may have no target or only open a screen.
    subscriptions += signals.Subscribe<DeepLinkSignal>([this] { findNext = {}; });
}

void CameraTrip::Track(Vector3 target, Search next) {
    // Stored even without a map or world, so that a later NextTargetSignal can still search.
    findNext = std::move(next);
    auto* map = FindInScene<WorldMapRuntimeManager>();
    if (World* world = map ? CurrentWorld() : nullptr)
        map->AddTrackingPoint(*world, {WorldMapRuntimeManager::LinkTarget, target});
}

void CameraTrip::TrackNext() {
    constexpr float near = 6; // metres: the hero is there
    auto* map = FindInScene<WorldMapRuntimeManager>();
    World* world = map && findNext ? CurrentWorld() : nullptr;
    const auto hero = world ? HeroPosition(*world) : std::nullopt;
    if (!hero || map->HasChosenPoint()) return;
    // A target 5 m away changes nothing and the search is kept; at 8 m it is tracked, and Track
    // stores the search again for the next signal.
    if (const auto target = findNext(); target && Distance(*hero, *target) > near)
        Track(*target, std::exchange(findNext, {}));
}

std::optional<Vector3> CameraTrip::HeroPosition(World& world) {
    std::optional<Vector3> place;
    // A dead hero has no position: the arrow is not renewed, and MoveBack skips the flight.
    world.ForEach<With<CharacterTag>, Without<DeathTag>>(
        [&](const WorldTransform& transform) { place = transform.Position(); });
    return place;
}

// State of a camera flight (RAII): the constructor pauses the world and hides the screens, the destructor restores them.
// A flight that begins during another one shares its Journey, so everything is restored once, after the last flight.
struct CameraTrip::Journey {
    Journey(CameraTrip& trips, CameraController& camera) : Trips(trips), Camera(&camera) {
        // Needs a live world. MoveCameraToPos has checked that, with no suspension in between.
        CurrentController()->PauseGame();
        camera.IsDeepLink = true;
        WasIdle = trips.DisableAfkMode(*CurrentWorld());
        if (const RootUICanvas* canvas = trips.screens.RootUICanvas.Get())
            Hidden = {&canvas->RootUIShowTransform(), &canvas->RootUIOverlayTransform()};
        for (auto& root : Hidden) root->SetActive(false);
    }
    ~Journey() {
        if (WasIdle) Trips.user.SetEnableAfkMode(true);
        // The user setting above is restored even without a world; this part needs the camera and
        // its world, which may be gone after a change of scene.
        if (auto* worlds = Camera ? CurrentController() : nullptr) {
            if (WasIdle) Trips.RestoreAfkMode(*worlds->WorldInstance());
            Camera->IsDeepLink = false;
            if (Resumes) worlds->ResumeUnlessCovered(); // the player may have opened a screen meanwhile
        }
        for (auto& root : Hidden) {
            if (root) root->SetActive(true);
        }
        // Comes last, so callbacks find the screens restored. One that starts a flight gets a new
        // Journey, because `underway` has expired by now.
        for (const auto& tell : OnBack) tell();
    }
    Journey(const Journey&) = delete;

    CameraTrip& Trips;
    Ref<CameraController> Camera;
    std::vector<std::function<void()>> OnBack;
    std::vector<Ref<Object>> Hidden;
    int Leg = 0; // number of the latest flight, which controls the camera
    bool WasIdle = false, Resumes = true;
};

Task<bool> CameraTrip::MoveCameraToPos(Vector3 target, float timeMove, float timeWait, bool canMoveBack,
                                       std::function<void()> onBack) {
    World* world = CurrentWorld();
    auto* camera = world ? SingleView<CameraController>(*world) : nullptr;
    if (!camera) {
        // WorldLink depends on this call to clear IsCamMoving.
        if (onBack) onBack();
        co_return false;
    }
    auto journey = underway.lock();
    if (!journey) underway = journey = std::make_shared<Journey>(*this, *camera);
    if (onBack) journey->OnBack.push_back(std::move(onBack));
    // Flight 1 gets leg 1. If flight 2 starts meanwhile, Leg becomes 2, flight 1 sees the
    // difference and returns false, and the Journey lives on with flight 2.
    const int leg = ++journey->Leg;
    co_await camera->FreeMoveToPosition(target, timeMove);

    // `until` is computed once, after the flight: arriving at 10 s with a wait of 1 s ends the
    // stay at 11 s.
    auto isSeen = [&journey, leg, until = Clock::GameTime() + timeWait] {
        return Clock::GameTime() >= until || EventSystem::Current().PressedThisFrame() || leg != journey->Leg;
    };
    co_await Until(isSeen, camera->Owner().WhileActive());
    // Stands before Resumes is set, so that a replaced flight cannot overrule the newer one.
    if (leg != journey->Leg) co_return false;
    journey->Resumes = canMoveBack;
    // MoveBack takes over this flight's share of the Journey, so the caller gets its result while
    // the camera still flies back.
    if (canMoveBack) MoveBack(std::move(journey), timeMove).Forget();
    co_return true;
}

Task<> CameraTrip::MoveBack(std::shared_ptr<Journey> journey, float seconds) {
    World* world = CurrentWorld();
    if (!world || !journey->Camera) co_return;
    const int leg = journey->Leg;
    if (auto hero = HeroPosition(*world)) co_await journey->Camera->FreeMoveToPosition(*hero, seconds);
    // A flight begun on the way back has raised Leg and keeps the camera.
    if (leg == journey->Leg) journey->Camera->TransitToState(StaticValue::CameraController::StatePlayer);
}

// Returns whether auto-play was enabled and has to be restored.
bool CameraTrip::DisableAfkMode(World& world) {
    // Two things are switched off: the user setting and the hero's idle tag. Only the setting
    // decides the result.
    const bool wanted = user.IsEnableAfkMode();
    bool wasIdle = false;
    world.ForEach<With<CharacterTag>>([&](PlayerInIdleModeTag&, Switch<PlayerInIdleModeTag> idle) {
        wasIdle = true;
        idle.Off();
    });
    if (!wasIdle && !wanted) return false;
    world.ForEach<With<CharacterTag>, Off<DisableIdleModeTag>>([](Switch<DisableIdleModeTag> off) { off.On(); });
    if (wanted) user.SetEnableAfkMode(false);
    signals.Fire(TransitToIdleModeSignal{false});
    return wanted;
}

void CameraTrip::RestoreAfkMode(World& world) {
    world.ForEach<With<CharacterTag, DisableIdleModeTag>>([](Switch<DisableIdleModeTag> off) { off.Off(); });
    signals.Fire(TransitToIdleModeSignal{false});
}

} // namespace Game
