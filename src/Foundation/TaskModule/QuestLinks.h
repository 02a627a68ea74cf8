#pragma once
// Tasks that follow what happens elsewhere in the world. A tree that others may follow has a name and a number; a place's
// is its id. As words of a script:
//
//     "TaskGoal":        {"$type": "TriggerOnTaskQuestCompleted", "QuestSource": "Poi_wagon", "QuestId": 8, "TaskOrder": 0}
//     "TaskRequirement": {"$type": "ActiveTaskByTaskQuestActivated", …}

#include "Foundation/TaskModule/TaskBase.h"

namespace Foundation {

struct QuestInfo { // on the root of the tree
    int Id = 0;
    Name QuestSource;
    REFLECT(QuestInfo, Id, QuestSource)
};

// The step of a tree.
struct TaskQuestLink {
    Name QuestSource;
    int QuestId = 0, TaskOrder = 0;
    REFLECT(TaskQuestLink, QuestSource, QuestId, TaskOrder)
};
struct TriggerOnTaskQuestActivated : TaskQuestLink { // is completed when that step begins
    REFLECT_DERIVED(TriggerOnTaskQuestActivated, TaskQuestLink)
};
struct TriggerOnTaskQuestCompleted : TaskQuestLink { // … or is completed
    REFLECT_DERIVED(TriggerOnTaskQuestCompleted, TaskQuestLink)
};
struct ActiveTaskByTaskQuestActivated : TaskQuestLink { // begins with it
    REFLECT_DERIVED(ActiveTaskByTaskQuestActivated, TaskQuestLink)
};

namespace QuestHelper {
void InitQuestData(World& world, Entity quest, Name questSource, int questId, bool activatedOnStart = false);
}

void RegisterQuestLinks(SystemList& systems); // and their words

} // namespace Foundation
