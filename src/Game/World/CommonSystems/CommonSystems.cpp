/*
 * Splits the set-up by container: the project container declares the signals and supplies the
 * system list to fill, while the scene container binds the factories. WeaponFactory is also bound
 * as IWeaponFactory, so users can depend on the interface.
 */
#include "Game/World/CommonSystems/CommonSystems.h"

#include "Game/World/CommonSystems/AgentNavigationUtils.h"
#include "Game/World/CommonSystems/EnemyPrefabFactory.h"
#include "Game/World/CommonSystems/HeroFactory.h"
#include "Game/World/CommonSystems/WeaponFactory.h"
#include "Game/World/CommonSystems/WorldStart.h"

namespace Game {

void InstallCommonSystems(Container& project) {
    project.DeclareSignal<FinishInitializeWorldSignal, PlayerRespawnSingal>();
    RegisterAgentBody();
    RegisterWorldStart(project.Resolve<SystemList>());
    RegisterGrowth(project.Resolve<SystemList>());
}

void InstallCommonSystemsScene(Container& scene) {
    scene.Bind<EnemyPrefabFactory>();
    scene.Bind<HeroFactory>();
    scene.BindInterfacesAndSelf<WeaponFactory, IWeaponFactory>();
}

} // namespace Game
