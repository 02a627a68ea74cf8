/*
 * Wires the unit views into the game in one call: component types are registered first, then the
 * weapon animations, the idle tween controller and the health signal go in, and finally the
 * systems that feed the views are added to the shared system list.
 */
#include "Game/World/View/View.h"

#include "Game/World/View/AfkRangeIndicator.h"
#include "Game/World/View/BlindMask.h"
#include "Game/World/View/CameraController.h"
#include "Game/World/View/EffectViews.h"
#include "Game/World/View/EnemyAlertIndicator.h"
#include "Game/World/View/EnemyVisual.h"
#include "Game/World/View/FaintView.h"
#include "Game/World/View/FleesFromHero.h"
#include "Game/World/View/FloatingHealthStatText.h"
#include "Game/World/View/Footsteps.h"
#include "Game/World/View/HealthViews.h"
#include "Game/World/View/MonsterModifierVisual.h"
#include "Game/World/View/MovementViews.h"
#include "Game/World/View/PhysicShapeTransfer.h"
#include "Game/World/View/PointerTracker.h"
#include "Game/World/View/ProjectileFlipController.h"
#include "Game/World/View/Rope.h"
#include "Game/World/View/StaminaBarView.h"
#include "Game/World/View/VisualController.h"
#include "Game/World/View/WeaponIdleTweenController.h"
#include "Game/World/View/WeaponSlotView.h"

namespace Game {

// These four are declared here by hand, so a changed signature has to be changed here as well;
// otherwise the mismatch shows up at link time instead of at compile time.
void RegisterBossTransparency(SystemList& systems);
void RegisterCameraTracking(SystemList& systems);
void RegisterFloatingText(SystemList& systems);
void RegisterLandSounds(SystemList& systems);

void InstallView(Container& project) {
    // A new view component needs its header above and its name in this list.
    RegisterComponents<AfkRangeIndicator, BarrierModifierVisual, BlindMask, BodyModifierVisual, CameraController,
                       CharacterView, EnemyAlertIndicatorView, EnemyVisual, FaintView, FloatingHealthStatText,
                       Footsteps, HideBulletOnLand, IndicatorView, MonsterModifierVisualController, LayeredItem,
                       LayerObjectSetting, OnHitVisualController, ParticleModifierVisual, PhysicShapeTransfer,
                       ProjectileFlipController, Rope, ShowDamageStatistic, StaminaBarView, FleesFromHero,
                       VirtualCamInfo, VisualController, WeaponSlotController, WeaponSlotView>();
    RegisterWeaponAnimations();
    project.Bind<WeaponIdleTweenController>();
    project.DeclareSignal<CharacterHealthChangedSignal>();
    // Held by reference, so that the registrations below go into the list that the container hands
    // out and not into a copy.
    SystemList& systems = project.Resolve<SystemList>();
    RegisterBossTransparency(systems);
    RegisterCameraTracking(systems);
    RegisterEnemyAlerts(systems);
    RegisterFloatingText(systems);
    RegisterLandSounds(systems);
    RegisterMovementViews(systems);
    RegisterPointerTracker(systems);
    RegisterTimidLife(systems);
}

} // namespace Game
