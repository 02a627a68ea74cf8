#pragma once
// Installs the opening story, and the tutorial steps that depend on the game (Foundation/TutorialSystem/TutorialSystem.h).

#include "Engine/Inject/Container.h"

namespace Game {

void InstallStory(Container& project);
void InstallStoryScene(Container& scene);

} // namespace Game
