#pragma once
// Camera states. Each has a name and a virtual camera (player, town, boss, building). Request a state, and the picture
// blends to it.
//
//     camera.TransitToState(StaticValue::CameraController::StateTown);      // camera: SingleView<CameraController>(world)
//     co_await camera.FreeMoveToPosition(bossPlace, 1);
//     camera.TransitToPrevious();
//     camera.ShakePlayerCamera(0.3f, 2, 0.2f);
//
// Scenes and buildings add states with a VirtualCamInfo beside their virtual camera.

#include "Engine/Async/Observable.h"
#include "Engine/Async/Task.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Render/VirtualCamera.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Game/World/GameMode/GameMode.h"

namespace Kit {
class ScreenManager;
}

namespace Game {

class GameSettingManager;
class ModeThemeBlueprint;
class UserCommonManager;
class CameraController;

namespace StaticValue {

// States of the camera, as the camera prefab names them
namespace CameraController {
inline constexpr char StatePlayer[] = "StatePlayer", StateTown[] = "StateTown", StateBuilding[] = "SateBuilding",
                      StateTutorial[] = "StateTutorial", StateCombatBoss[] = "StateCombatBoss",
                      StateShowcaseBoss[] = "StateShowcaseBoss", StateIdle[] = "StateIdle";
inline constexpr float ColliderSize = 10;
} // namespace CameraController

} // namespace StaticValue

// Behaviour of a camera.
enum class CameraMode {
    PlayerTracking,
    Free,
    Fixed,
    TutCam,
    LockMode,
    CombatBossTracking,
    ShowcaseBossTracking,
    IdleMode
};
REFLECT_ENUM(CameraMode, PlayerTracking, Free, Fixed, TutCam, LockMode, CombatBossTracking, ShowcaseBossTracking,
             IdleMode)

struct ManualStateHandling { // on the camera's entity: an ability controls the camera state
    using Kind = Enableable;
};

class VirtualCamInfo final : public Component {
public:
    std::string State;
    CameraMode Mode = CameraMode::Fixed;
    REFLECT(VirtualCamInfo, State, Mode)

    void Config(std::string state, CameraMode mode);
    VirtualCamera* Camera() const { return Owner().Get<VirtualCamera>(); }
    void OnDestroy() override;

    Ref<CameraController> cameraController; // where it is registered
};

class CameraController final : public EntityBehaviour {
public:
    Ref<VirtualCamera> playerTrackingCamera, tutorialCamera, townCamera, combatBossCamera, showcaseBossCamera,
        idleCamera;
    Ref<TargetGroup> bossTargetGroup, playerTargetGroup;
    OrderedMap<std::string, Color> backgrounds; // by region ("Normal_R1"), theme or mode
    REFLECT_DERIVED(CameraController, EntityBehaviour, playerTrackingCamera, tutorialCamera, townCamera,
                    combatBossCamera, showcaseBossCamera, idleCamera, bossTargetGroup, playerTargetGroup, backgrounds)

    void OnConstructed(ScreenManager& screens, GameSettingManager& settings, UserCommonManager& common,
                       const ModeThemeBlueprint& themes);

    // ---- States
    Observable<std::string> CurrentState;
    Observable<CameraMode> CurrentMode = CameraMode::PlayerTracking;
    bool IsDeepLink = false;      // a deep link controls the camera; screens leave it alone
    std::string LastControlState; // the last of StatePlayer and StateTown

    void RegisterVC(const std::string& state, VirtualCamera& camera);
    void UnRegisterVC(const std::string& state) { cameras.erase(state); }
    VirtualCamera& CameraOfState(const std::string& state) const;
    void TransitToState(const std::string& state); // unknown states change nothing
    void TransitToPrevious();
    void TransitCameraToIdleMode(float orthographicSize);

    // ---- Target
    void SetTrackingTarget(Object& target, bool isForcePosition);
    void SetTutCamTrackingTarget(Object* target) { tutorialCamera->Follow = target; }
    void SetIdleCamTrackingTarget(Object& target) { idleCamera->Follow = target; }
    Task<> LookAtPosition(Vector3 position, std::function<void()> onComplete, float delay);
    // Call `TransitToPrevious` afterwards.
    Task<> FreeMoveToPosition(Vector3 end, float seconds);
    void SmoothMoveTo(Vector3 position, VirtualCamera& camera, float seconds);
    void LookAndZoomAt(Vector3 position, float size, VirtualCamera& camera, float seconds);

    // ---- Zoom
    void SmoothZoom(float size, VirtualCamera& camera);
    void OnCameraZoom(float zoomDelta, VirtualCamera& camera, float smoothFactor, float minZoom, float maxZoom);
    void ChangeCameraOrthographicSize(float size, VirtualCamera& camera) { camera.Lens.OrthographicSize = size; }

    void ShakePlayerCamera(float amplitude, float frequency, float seconds);
    void SetBackGround(EGameMode mode, const std::string& modeId = {});
    CameraBrain& Brain() const { return *Owner().Get<CameraBrain>(); }

protected:
    void AwakeInternal() override;
    void BindEntity(World& world, Entity entity) override;
    void OnDestroyInternal() override { subscriptions.Clear(); }

private:
    VirtualCamera* FindCamera(const std::string& state) const;
    VirtualCamera& CurrentCamera() const;
    bool Announce(const std::string& state);
    void Switch(const std::string& state);

    ScreenManager* screens = nullptr;
    GameSettingManager* settings = nullptr;
    UserCommonManager* common = nullptr;
    const ModeThemeBlueprint* themes = nullptr;
    OrderedMap<std::string, Ref<VirtualCamera>> cameras;
    std::string previousState;
    Subscriptions subscriptions;
};

} // namespace Game
