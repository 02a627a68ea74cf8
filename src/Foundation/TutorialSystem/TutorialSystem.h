#pragma once
// Creates the tutorials that the player has not completed, as task trees (Foundation/TaskModule/TaskBase.h): a tutorial
// is a container, each step a sub task.
//
//     TutorialRoot
//         Walk                       main tutorials, in order
//             Task_0, Task_1 …
//     TriggeredTutorial_0_Shop   triggered tutorials
//
// Requirements, actions and goals of a step are task words. To add one, write a component, a line that registers it,
// and a system (Foundation/TaskModule/StepSystem.h); words that depend on the game are in Game/Play/Story. Input locks
// and highlights are released when the step or its world ends.

#include "Engine/Inject/Container.h"
#include "Foundation/TutorialSystem/TutorialBlueprint.h"

namespace Foundation {

struct TutorialQuestTag {};        // on every tutorial
struct TutorialSubTaskTag {};      // on every step of a tutorial
struct TriggeredTutorialQuestTag { // on triggered tutorials
    int EntryIndex = 0;            // index in the table's list
    int TutorialRecordId = 0;
    bool IsRepeatable = false;
};

namespace TutorialRuntimeEntityFactory {

Entity CreateTutorialQuestEntity(World& world, const TutorialRecord& record, int taskOrder, Name questSource,
                                 Entity taskContainerOwner = {}, const TaskExtension::InitTask& initQuestEntity = {});
// Returns no entity if the record has no requirement.
Entity CreateTriggeredTutorialQuestEntity(World& world, const TriggeredTutorialRecord& record, int entryIndex,
                                          Name questSource, Entity tutorialRoot);

} // namespace TutorialRuntimeEntityFactory

void InstallTutorialSystem(Container& project);

} // namespace Foundation
