#pragma once
// Links between task trees: a task starts or completes when a step of another tree does. The other tree is found by
// name and number (for a POI, its id). In a script:
//
//     "TaskGoal":        {"$type": "TriggerOnTaskQuestCompleted", "QuestSource": "Poi_wagon", "QuestId": 8, "TaskOrder": 0}
//     "TaskRequirement": {"$type": "ActiveTaskByTaskQuestActivated", …}

#include "Foundation/TaskModule/TaskBase.h"

namespace Foundation {

struct QuestInfo { // on the root of a tree that others can link to
    int Id = 0;
    Name QuestSource;
    REFLECT(QuestInfo, Id, QuestSource)
};

// A step of another tree.
struct TaskQuestLink {
    Name QuestSource;
    int QuestId = 0, TaskOrder = 0;
    REFLECT(TaskQuestLink, QuestSource, QuestId, TaskOrder)
};
struct TriggerOnTaskQuestActivated : TaskQuestLink { // goal: completes when that step is activated
    REFLECT_DERIVED(TriggerOnTaskQuestActivated, TaskQuestLink)
};
struct TriggerOnTaskQuestCompleted : TaskQuestLink { // goal: completes when that step is completed
    REFLECT_DERIVED(TriggerOnTaskQuestCompleted, TaskQuestLink)
};
struct ActiveTaskByTaskQuestActivated : TaskQuestLink { // requirement: the task is activated together with that step
    REFLECT_DERIVED(ActiveTaskByTaskQuestActivated, TaskQuestLink)
};

namespace QuestHelper {
void InitQuestData(World& world, Entity quest, Name questSource, int questId, bool activatedOnStart = false);
}

void RegisterQuestLinks(SystemList& systems); // also registers their task words

} // namespace Foundation
