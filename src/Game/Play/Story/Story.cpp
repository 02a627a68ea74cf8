/*
 * Puts the story together: conversations, the opening story and the tutorial steps go into the
 * project's container, the tutorial signal into the scene's.
 */
#include "Game/Play/Story/Story.h"

#include "Game/Play/Story/ComicStory.h"
#include "Game/Play/Story/Conversation.h"
#include "Game/Play/Story/OpeningStory.h"
#include "Game/Play/Story/Signals.h"
#include "Game/Play/Story/StorySteps.h"
#include "Game/Play/Story/TutorialSteps.h"

namespace Game {

void InstallStory(Container& project) {
    InstallConversations(project);
    InstallOpeningStory(project);
    auto& systems = project.Resolve<SystemList>();
    RegisterCameraSteps(systems);
    RegisterHandSteps(systems);
    RegisterHighlightSteps(systems);
    RegisterMarkerSteps(systems);
    RegisterComponents<ComicStoryController>();
    RegisterStepGoals(systems);
    RegisterStepTriggers(systems);
    RegisterStickSteps(systems);
    RegisterViewEffects();
    RegisterWorldSteps(systems);
}

// Has to run before the scene's systems are created: FTUEActiveBySignalSystem subscribes in
// OnCreate, and only if the signal is declared.
void InstallStoryScene(Container& scene) { scene.Signals().Declare<FTUETriggerBySignal>(); }

} // namespace Game
