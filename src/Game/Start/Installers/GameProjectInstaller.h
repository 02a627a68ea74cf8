#pragma once
// Installs everything that lives as long as the program: tables, player data, screens, sounds. Scenes add their own
// services.
//
//     InstallGame(application.Services());
//     return application.Run(GameSceneDirector::LoadingScene);

#include "Engine/Inject/Container.h"

namespace Game {

void InstallGame(Container& project);

} // namespace Game
