#include "Game/Play/Story/Story.h"

#include "Game/Play/Story/Signals.h"
#include "Game/Play/Story/TutorialSteps.h"

namespace Game {

void InstallStory(Container& project) {
    auto& systems = project.Resolve<SystemList>();
    RegisterStepGoals(systems);
    RegisterStepTriggers(systems);
    RegisterStickSteps(systems);
}

void InstallStoryScene(Container& scene) { scene.Signals().Declare<FTUETriggerBySignal>(); }

} // namespace Game
