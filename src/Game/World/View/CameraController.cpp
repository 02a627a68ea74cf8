/*
 * Picks the virtual camera that shows the world by a state name and moves, zooms and shakes it.
 * TransitToState writes CurrentState, and the subscription made in AwakeInternal then calls
 * Switch, which gives the matching camera the highest priority. Cameras are kept in one map by
 * state. Fixed ones are registered in AwakeInternal, and those of scene objects are found by
 * Announce on first use. Two systems at the end connect this to the hero: one sets the tracking
 * targets, the other changes between player and idle state.
 */
#include "Game/World/View/CameraController.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Async/Loop.h"
#include "Engine/Scene/SceneManager.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/VisualEffectSystems/Bodies.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/Data/Blueprints/Modes.h"
#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/Settings/GameSettingManager.h"
#include "Game/Rules/UserData/UserCommonManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/WayfarWorldController.h"
#include "Kit/UIModule/ScreenManager.h"

namespace Game {

namespace State = StaticValue::CameraController;

void VirtualCamInfo::Config(std::string state, CameraMode mode) {
    State = std::move(state);
    Mode = mode;
}

void VirtualCamInfo::OnDestroy() {
    // Announce sets the pointer, so an info whose camera was not registered that way has nothing
    // to remove.
    if (cameraController) cameraController->UnRegisterVC(State);
}

void CameraController::OnConstructed(ScreenManager& screens, GameSettingManager& settings, UserCommonManager& common,
                                     const ModeThemeBlueprint& themes) {
    this->screens = &screens;
    this->settings = &settings;
    this->common = &common;
    this->themes = &themes;
}

void CameraController::AwakeInternal() {
    LastControlState = previousState = State::StatePlayer;
    // Back on the main screen, restore the last camera state that the player controlled.
    subscriptions += screens->CurrentActiveScreen.Subscribe([this](const ScreenManager::AnyScreen& screen) {
        // A deep link keeps its camera state even when the main screen returns.
        if (dynamic_cast<IMainPlayScreen*>(screen.get()) && CurrentState.Get() != State::StatePlayer && !IsDeepLink)
            CurrentState = LastControlState;
    });
    RegisterVC(State::StatePlayer, *playerTrackingCamera);
    RegisterVC(State::StateTutorial, *tutorialCamera);
    RegisterVC(State::StateTown, *townCamera);
    RegisterVC(State::StateCombatBoss, *combatBossCamera);
    RegisterVC(State::StateShowcaseBoss, *showcaseBossCamera);
    RegisterVC(State::StateIdle, *idleCamera);
    // The value held before is skipped, so the first Switch comes from the assignment below. The
    // cameras must be registered by then, or Switch would search the scene for them.
    subscriptions += CurrentState.SubscribeSkipFirst([this](const std::string& state) { Switch(state); });
    CurrentState = std::string(State::StatePlayer);
    subscriptions +=
        common->CurrentRegionIdProperty().Subscribe([this](const std::string&) { SetBackGround(EGameMode::Normal); });
}

// Zones are loaded and spawners activated around the camera's collider.
void CameraController::BindEntity(World& world, Entity entity) {
    LinkView(world, entity, *this);
    world.Add(entity, CameraTag{});
    world.AddSwitched(entity, ManualStateHandling{}, false);
    // The box lies on the ground in the middle of the picture.
    world.Add(
        entity,
        PhysicsCollider::Box({0, 0, playerTrackingCamera->Distance}, Vector3{1, 1, 1} * State::ColliderSize)
            .With(CollisionResponse::Collide, PhysicLayerMask::Camera, PhysicLayerMask::POI | PhysicLayerMask::Zone));
    world.Add(entity, PhysicsBody{});
}

void CameraController::RegisterVC(const std::string& state, VirtualCamera& camera) {
    // emplace leaves an existing entry alone, so a state must be unregistered before it gets
    // another camera, as Announce does.
    if (!cameras.emplace(state, Ref(&camera)).second) throw Error("There are two cameras for {0}", state);
}

VirtualCamera* CameraController::FindCamera(const std::string& state) const {
    auto found = cameras.find(state);
    // Null means either that the state is unknown or that its camera has been destroyed.
    return found == cameras.end() ? nullptr : found->second.Get();
}

VirtualCamera& CameraController::CameraOfState(const std::string& state) const {
    if (VirtualCamera* camera = FindCamera(state)) return *camera;
    throw Error("There is no camera for {0}", state);
}

// The camera of a building may have been destroyed.
VirtualCamera& CameraController::CurrentCamera() const {
    VirtualCamera* camera = FindCamera(CurrentState.Get());
    if (!camera) camera = Brain().Live();
    return camera ? *camera : *playerTrackingCamera;
}

void CameraController::TransitToState(const std::string& state) {
    // Without this check a repeated request would set previousState to the current state, and the
    // way back would be lost.
    if (CurrentState.Get() == state) return;
    // Has to be stored before CurrentState changes, because Switch runs on that change and falls
    // back to previousState when the new state has no camera.
    previousState = CurrentState.Get();
    CurrentState = state;
    // Just these two count as controlled by the player. Tutorial, boss and idle states are passing
    // ones and are not restored on the main screen.
    if (state == State::StatePlayer || state == State::StateTown) LastControlState = state;
}

void CameraController::TransitToPrevious() {
    // previousState itself is left as it is, so a second call in a row does not go further back.
    CurrentState = previousState;
    // FreeMoveToPosition takes away the tutorial camera's target, and this gives it one again.
    if (!tutorialCamera->Follow) tutorialCamera->Follow = playerTrackingCamera->Follow;
}

void CameraController::TransitCameraToIdleMode(float orthographicSize) {
    TransitToState(State::StateIdle);
    // Must follow the transition: for a Free camera Switch starts its own zoom to 22, which this
    // call then replaces.
    SmoothZoom(orthographicSize, *idleCamera);
}

bool CameraController::Announce(const std::string& state) {
    for (VirtualCamInfo* info : Scene::FindComponents<VirtualCamInfo>(true)) {
        if (info->State != state || !info->Camera()) continue;
        // Lets the info unregister its camera when it is destroyed.
        info->cameraController = this;
        UnRegisterVC(state); // destroyed before
        RegisterVC(state, *info->Camera());
        return true;
    }
    return false;
}

void CameraController::Switch(const std::string& state) {
    if (!FindCamera(state) && !Announce(state)) {
        // A state without a camera is undone: going from the player state to an unknown one ends
        // in the player state, with its camera still chosen.
        CurrentState = previousState;
        return;
    }
    VirtualCamera& next = CameraOfState(state);
    for (auto& [name, camera] : cameras) {
        // The comparison gives priority 1 to the chosen camera and 0 to the others. Entries whose
        // camera is gone are skipped.
        if (camera) camera->Priority = camera.Get() == &next;
    }
    auto* info = next.Owner().Get<VirtualCamInfo>();
    // Cameras without a VirtualCamInfo count as Fixed and keep their zoom.
    const CameraMode mode = info ? info->Mode : CameraMode::Fixed;
    if (mode == CameraMode::Free) SmoothZoom(22, next);
    CurrentMode = mode;
}

// ---- Target

void CameraController::SetTrackingTarget(Object& target, bool isForcePosition) {
    playerTrackingCamera->Follow = target;
    // Places the camera at the target at once and keeps its rotation.
    if (isForcePosition) playerTrackingCamera->ForcePlace(target.Position(), playerTrackingCamera->Owner().Rotation());
}

// Makes the player camera follow a temporary anchor. Follow is not set back here, so the caller
// has to give it a new target, for instance in onComplete, which runs while the anchor still
// exists.
Task<> CameraController::LookAtPosition(Vector3 position, std::function<void()> onComplete, float delay) {
    Object& anchor = Object::Create("LookAtAnchor");
    anchor.SetPosition(position);
    playerTrackingCamera->Follow = anchor;
    // The anchor may be destroyed during the wait or by the callback, so it is checked through a
    // Ref before use.
    Ref<Object> place(&anchor);
    co_await Delay(delay, Owner().WhileActive());
    if (onComplete) onComplete();
    if (place) place->Destroy();
}

Task<> CameraController::FreeMoveToPosition(Vector3 end, float seconds) {
    // Read before the transition, which changes what CurrentCamera returns. The tutorial camera
    // then starts from where the picture was, without a jump.
    const Vector3 from = CurrentCamera().Owner().Position();
    TransitToState(State::StateTutorial);
    // A camera with a target would keep following it against the tween.
    tutorialCamera->Follow = {};
    tutorialCamera->Owner().SetPosition(from);
    SmoothMoveTo(end, *tutorialCamera, seconds);
    co_await Delay(seconds, Owner().WhileActive());
}

namespace {
// Camera position that shows the point in the middle of the picture.
Vector3 PlaceToSee(Vector3 point, const VirtualCamera& camera) {
    const Vector3 look = camera.Owner().Rotation() * Vector3{0, 0, 1};
    // A nearly level view would divide by almost zero below, so the camera is put straight above
    // or below the point at its own height.
    if (std::abs(look.y) < 1e-3f) return {point.x, camera.Owner().Position().y, point.z};
    // Goes back from the point along the view until the camera's height is reached. For a camera
    // at height 10 looking down by 45 degrees along z, the point (0, 0, 20) gives (0, 10, 10).
    return point - look * ((point.y - camera.Owner().Position().y) / look.y);
}
} // namespace

void CameraController::SmoothMoveTo(Vector3 position, VirtualCamera& camera, float seconds) {
    // Moves are stopped by the camera's object and SmoothZoom's tweens by the camera itself, so a
    // new move does not stop such a zoom.
    Tweens::Kill(&camera.Owner());
    Tween::Move(camera.Owner(), PlaceToSee(position, camera), std::max(seconds, 0.f)).SetEase(Ease::Linear);
}

void CameraController::LookAndZoomAt(Vector3 position, float size, VirtualCamera& camera, float seconds) {
    SmoothMoveTo(position, camera, seconds);
    Tween::Float(camera.Lens.OrthographicSize, size, seconds,
                 [&camera](float now) { camera.Lens.OrthographicSize = now; })
        .SetEase(Ease::Linear)
        .SetOwner(Ref(&camera));
}

// ---- Zoom

void CameraController::SmoothZoom(float size, VirtualCamera& camera) {
    Tweens::Kill(&camera);
    // The lambda refers to the camera directly, so the tween is tied to it through SetOwner.
    // SetTarget is what lets the next zoom find and stop this one.
    Tween::Float(camera.Lens.OrthographicSize, size, 1, [&camera](float now) { camera.Lens.OrthographicSize = now; })
        .SetEase(Ease::Linear)
        .SetTarget(&camera)
        .SetOwner(Ref(&camera));
}

void CameraController::OnCameraZoom(float zoomDelta, VirtualCamera& camera, float smoothFactor, float minZoom,
                                    float maxZoom) {
    // The same steps serve both kinds of lens: the size of an orthographic one or the field of
    // view of a perspective one.
    float& size = camera.Lens.Orthographic ? camera.Lens.OrthographicSize : camera.Lens.FieldOfView;
    // A positive delta zooms in, and NaN asks for minZoom. With size 10, delta 4 and limits 5 to
    // 20 the target is 6.
    const float target = std::clamp(std::isnan(zoomDelta) ? minZoom : size - zoomDelta, minZoom, maxZoom);
    // Covers a share of the way that grows with frame time: 0.02 s at factor 5 is a tenth, so 10
    // becomes 9.6 on the way to 6. The limit of 1 keeps a slow frame from overshooting.
    size += std::clamp(Scene::Delta() * smoothFactor, 0.f, 1.f) * (target - size);
}

void CameraController::ShakePlayerCamera(float amplitude, float frequency, float seconds) {
    if (settings->IsMuteCameraShake()) return;
    VirtualCamera& camera = CurrentCamera();
    camera.Noise = {amplitude, frequency};
    // Holds on to the camera that was shaken, so that one is stilled even if the state has changed
    // since. Unscaled time ends the shake during a pause or slow motion too.
    Tween::Timer(seconds, [&camera] { camera.Noise = {0, 0}; }).SetUnscaled().SetOwner(Ref(&camera));
}

void CameraController::SetBackGround(EGameMode mode, const std::string& modeId) {
    std::string key = EnumText(mode);
    if (mode == EGameMode::Normal) {
        // Region "2" gives the key "Normal_R2". Other modes use their theme, or the mode's own
        // name if there is none.
        key = "Normal_R" + common->CurrentRegionId();
    } else if (const std::string* theme = themes->TryGetThemeId(modeId)) {
        key = *theme;
    }
    auto color = backgrounds.find(key);
    // A key without an entry leaves the present colour in place.
    if (color != backgrounds.end()) Owner().Get<Camera>()->Background = color->second;
}

namespace {

// Cameras follow the hero's figure. Runs last, when all figures have been moved.
struct CameraTrackingCharacterSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>.Last();

    void OnUpdate() override {
        auto* camera = SingleView<CameraController>(world);
        if (!camera) return;
        // Runs when the link to the figure changes and not in each frame, so a target set
        // meanwhile, such as the anchor of LookAtPosition, is not overwritten.
        ForEach<With<CharacterTag>, Changed<GameObjectHybridLink>>([&](const GameObjectHybridLink& hero) {
            if (!hero.Value) return;
            camera->SetTrackingTarget(*hero.Value, true);
            camera->SetIdleCamTrackingTarget(*hero.Value);
            // A target that the tutorial camera already has is kept.
            if (!camera->tutorialCamera->Follow) camera->SetTutCamTrackingTarget(hero.Value.Get());
        });
    }
};

// Zooms out during auto-play.
class ControlIdleCameraSystem final : public System {
public:
    static constexpr auto Order = In<WayfarPresentGroup>;

    ControlIdleCameraSystem(const MiscParam& params, const SignalBus& signals) : params(params), signals(signals) {}

    void OnUpdate() override {
        // The query wants the tag to be present, whether on or off. Its state is read with IsOn
        // below.
        const Entity hero = world.SingleOrNone<With<CharacterTag>, Present<PlayerInIdleModeTag>>();
        auto* camera = hero ? SingleView<CameraController>(world) : nullptr;
        // Returns before wasInIdleMode is updated, so a change of mode during a deep link is
        // handled once it has ended.
        if (!camera || camera->IsDeepLink) return;
        const bool isIdle = world.IsOn<PlayerInIdleModeTag>(hero);
        const bool isShown = camera->CurrentState.Get() == State::StateIdle;
        // Compares the camera as well as the mode. If something else takes the camera away during
        // auto-play, it is brought back to idle, while outside auto-play tutorial or boss cameras
        // are left alone.
        if (isIdle == wasInIdleMode && isShown == isIdle) return;
        if (isIdle)
            camera->TransitCameraToIdleMode(params.IdleVisionRange);
        else
            camera->TransitToState(State::StatePlayer);
        wasInIdleMode = isIdle;
        // Also fired when just the camera had to be corrected, so subscribers may get the same
        // value twice in a row.
        signals.Fire(TransitToIdleModeSignal{isIdle});
    }

private:
    const MiscParam& params;
    const SignalBus& signals;
    bool wasInIdleMode = false;
};

} // namespace

void RegisterCameraTracking(SystemList& systems) {
    systems.Add<CameraTrackingCharacterSystem, ControlIdleCameraSystem>();
}

} // namespace Game
