#include "Game/WayfarWorld/View/View.h"

#include "Game/WayfarWorld/View/CameraController.h"
#include "Game/WayfarWorld/View/MovementViews.h"
#include "Game/WayfarWorld/View/VisualController.h"

namespace Game {

void RegisterCameraTracking(SystemList& systems);

void InstallViews(Container& project) {
    RegisterComponents<CameraController, VirtualCamInfo, VisualController>();
    RegisterCameraTracking(project.Resolve<SystemList>());
    RegisterMovementViews(project.Resolve<SystemList>());
}

} // namespace Game
