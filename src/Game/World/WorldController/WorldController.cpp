/*
 * Adds the nine system groups to the project's system list and binds two controllers. The gameplay
 * data belongs to the project container; the world controller belongs to the scene's, from which
 * its systems take their parameters.
 */
#include "Game/World/WorldController/WorldController.h"

#include "Game/World/WorldController/GameplayDataController.h"
#include "Game/World/WorldController/Groups.h"
#include "Game/World/WorldController/WayfarWorldController.h"

namespace Game {

void InstallWorldController(Container& project) {
    project.Resolve<SystemList>()
        .Add<WayfarLoadingGroup, WayfarInputGroup, WayfarInitializationGroup, InPauseAndInGameWayfarStateGroup,
             InPauseWayfarStateGroup, WayfarSimulationGroup, WayfarFixedUpdateGroup,
             InPauseAndInGameFixedUpdateWayfarStateGroup, WayfarPresentGroup>();
    project.Bind<GameplayDataController>();
}

void InstallWorldControllerScene(Container& scene) { scene.Bind<WayfarWorldController>(); }

} // namespace Game
