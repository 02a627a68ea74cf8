/*
 * Brings the view layer into the project: the components, the idle tweens of weapons, the signal
 * for changed health and the systems that update views in the world. Nothing is shown from here;
 * the function only registers, and the listed classes and systems do the work later.
 */
#include "Game/WayfarWorld/View/View.h"

#include "Game/WayfarWorld/View/AfkRangeIndicator.h"
#include "Game/WayfarWorld/View/BlindMask.h"
#include "Game/WayfarWorld/View/CameraController.h"
#include "Game/WayfarWorld/View/EffectViews.h"
#include "Game/WayfarWorld/View/EnemyAlertIndicator.h"
#include "Game/WayfarWorld/View/EnemyVisual.h"
#include "Game/WayfarWorld/View/FloatingHealthStatText.h"
#include "Game/WayfarWorld/View/Footsteps.h"
#include "Game/WayfarWorld/View/HealthViews.h"
#include "Game/WayfarWorld/View/MonsterModifierVisual.h"
#include "Game/WayfarWorld/View/MovementViews.h"
#include "Game/WayfarWorld/View/PhysicShapeTransfer.h"
#include "Game/WayfarWorld/View/PointerTracker.h"
#include "Game/WayfarWorld/View/ProjectileFlipController.h"
#include "Game/WayfarWorld/View/StaminaBarView.h"
#include "Game/WayfarWorld/View/VisualController.h"
#include "Game/WayfarWorld/View/WeaponIdleTweenController.h"
#include "Game/WayfarWorld/View/WeaponSlotView.h"

namespace Game {

// These three are declared by hand, so their parameters have to match the definitions; the
// compiler cannot compare them, only the linker notices.
void RegisterCameraTracking(SystemList& systems);
void RegisterFloatingText(SystemList& systems);
void RegisterLandSounds(SystemList& systems);

void InstallViews(Container& project) {
    // Component classes of this folder are gathered in one call, so a new one has to be added to
    // the list as well as included above.
    RegisterComponents<AfkRangeIndicator, BarrierModifierVisual, BlindMask, BodyModifierVisual, CameraController,
                       CharacterView, EnemyAlertIndicatorView, EnemyVisual, FloatingHealthStatText, Footsteps,
                       HideBulletOnLand, IndicatorView, MonsterModifierVisualController, OnHitVisualController,
                       ParticleModifierVisual, PhysicShapeTransfer, ProjectileFlipController, ShowDamageStatistic,
                       StaminaBarView, VirtualCamInfo, VisualController, WeaponSlotController, WeaponSlotView>();
    RegisterWeaponAnimations();
    project.Bind<WeaponIdleTweenController>();
    project.DeclareSignal<CharacterHealthChangedSignal>();
    // Resolved by reference: the systems are added to the project's own list, not to a copy.
    SystemList& systems = project.Resolve<SystemList>();
    RegisterCameraTracking(systems);
    RegisterEnemyAlerts(systems);
    RegisterFloatingText(systems);
    RegisterLandSounds(systems);
    RegisterMovementViews(systems);
    RegisterPointerTracker(systems);
}

} // namespace Game
