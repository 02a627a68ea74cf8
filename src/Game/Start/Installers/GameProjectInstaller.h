#pragma once
// Everything that lives as long as the game runs: tables, the player's data, screens, sounds. Scenes add their own.
//
//     InstallGame(application.Services());
//     return application.Run(GameSceneDirector::LoadingScene);

#include "Engine/Inject/Container.h"

namespace Game {

void InstallGame(Container& project);

} // namespace Game
