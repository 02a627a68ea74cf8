#include "Game/WayfarWorld/View/View.h"

#include "Game/WayfarWorld/View/CameraController.h"
#include "Game/WayfarWorld/View/MovementViews.h"
#include "Game/WayfarWorld/View/PhysicShapeTransfer.h"
#include "Game/WayfarWorld/View/VisualController.h"
#include "Game/WayfarWorld/View/WeaponIdleTweenController.h"
#include "Game/WayfarWorld/View/WeaponSlotView.h"

namespace Game {

void RegisterCameraTracking(SystemList& systems);

void InstallViews(Container& project) {
    RegisterComponents<CameraController, PhysicShapeTransfer, VirtualCamInfo, VisualController, WeaponSlotController,
                       WeaponSlotView>();
    RegisterWeaponAnimations();
    project.Bind<WeaponIdleTweenController>();
    RegisterCameraTracking(project.Resolve<SystemList>());
    RegisterMovementViews(project.Resolve<SystemList>());
}

} // namespace Game
