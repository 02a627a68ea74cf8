#pragma once
// Shows a new player the way. Every world in which he plays gets the tutorials that he has not had yet, as tasks
// (Foundation/TaskModule/TaskBase.h): a tutorial is a container, each of its steps a sub task.
//
//     TutorialRoot
//         Walk                       main tutorials, one after the other
//             Task_0, Task_1 …
//         TriggeredTutorial_0_Shop   … and those that wait for their moment
//
// What a step does and waits for are words of its description. A new one is a component, a line that names it, and a system
// (Foundation/TaskModule/StepSystem.h); words that know the game live in Game/Play/Story. Whatever a step takes from the
// player comes back when the step ends or its world goes.

#include "Engine/Inject/Container.h"
#include "Foundation/TutorialSystem/TutorialBlueprint.h"

namespace Foundation {

struct TutorialQuestTag {};        // on every tutorial
struct TutorialSubTaskTag {};      // on every step of one
struct TriggeredTutorialQuestTag { // on those that wait for their moment
    int EntryIndex = 0;            // in the table's list
    int TutorialRecordId = 0;
    bool IsRepeatable = false;
};

namespace TutorialRuntimeEntityFactory {

Entity CreateTutorialQuestEntity(World& world, const TutorialRecord& record, int taskOrder, Name questSource,
                                 Entity taskContainerOwner = {}, const TaskExtension::InitTask& initQuestEntity = {});
// None when it has no requirement.
Entity CreateTriggeredTutorialQuestEntity(World& world, const TriggeredTutorialRecord& record, int entryIndex,
                                          Name questSource, Entity tutorialRoot);

} // namespace TutorialRuntimeEntityFactory

void InstallTutorialSystem(Container& project);

} // namespace Foundation
