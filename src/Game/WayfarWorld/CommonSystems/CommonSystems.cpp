/*
 * Sets up the shared parts of the world in two steps. The project container gets the signals, the
 * agent body and the world-start systems; the scene container gets the factories for enemies,
 * heroes and weapons.
 */
#include "Game/WayfarWorld/CommonSystems/CommonSystems.h"

#include "Game/WayfarWorld/CommonSystems/AgentNavigationUtils.h"
#include "Game/WayfarWorld/CommonSystems/EnemyPrefabFactory.h"
#include "Game/WayfarWorld/CommonSystems/HeroFactory.h"
#include "Game/WayfarWorld/CommonSystems/WeaponFactory.h"
#include "Game/WayfarWorld/CommonSystems/WorldStart.h"

namespace Game {

void InstallCommonSystems(Container& project) {
    project.DeclareSignal<FinishInitializeWorldSignal, PlayerRespawnSingal>();
    RegisterAgentBody();
    RegisterWorldStart(project.Resolve<SystemList>());
}

void InstallCommonSystemsScene(Container& scene) {
    scene.Bind<EnemyPrefabFactory>();
    scene.Bind<HeroFactory>();
    scene.BindInterfacesAndSelf<WeaponFactory, IWeaponFactory>();
}

} // namespace Game
