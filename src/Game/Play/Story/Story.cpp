#include "Game/Play/Story/Story.h"

#include "Game/Play/Story/Signals.h"

namespace Game {

void InstallStory(Container&) {}

void InstallStoryScene(Container& scene) { scene.Signals().Declare<FTUETriggerBySignal>(); }

} // namespace Game
