#pragma once
// The opening story, and the steps of tutorials that know the game (Foundation/TutorialSystem/TutorialSystem.h).

#include "Engine/Inject/Container.h"

namespace Game {

void InstallStory(Container& project);
void InstallStoryScene(Container& scene);

} // namespace Game
