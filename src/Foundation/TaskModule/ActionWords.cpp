// Task words for the requirement and the actions of TaskBase.h that refer to other tasks or entities:
//
//     "TaskRequirement":   {"$type": "ActivateByCompletedTask", "TaskIndexes": [0, 2]}
//     "OnActiveActions":   [{"$type": "OnTaskActivatedAction", "Components": [{"$type": "PlaySoundComponent+_", …}]}]
//     "OnCompleteActions": [{"$type": "SetActiveOnTaskCompleted", "TargetTag": "gate", "Value": true}]

#include "Foundation/REDIzar/AbilityMainFlow/AbilityTemplates.h"
#include "Foundation/TaskModule/Steps.h"

namespace Foundation {

namespace {

struct ActivateByCompletedTaskWord final : ITaskRequirementComponentConverter {
    std::vector<int> TaskIndexes; // siblings that must be completed
    using ITaskRequirementComponentConverter::Convert;
    void Convert(World& world, Entity task) const override {
        auto& awaited = world.Ensure<ActivateByCompletedTask>(task);
        for (int index : TaskIndexes) awaited.push_back({index});
    }
    REFLECT(ActivateByCompletedTaskWord, TaskIndexes)
};

// Builds a template from converters of the ability system; the action instantiates it. The template belongs to the
// world, since copies of the task share it.
template<class Action, class Role> struct InstantiateWord final : Role {
    ConverterList Components;
    using Role::Convert;
    void Convert(World& world, Entity task) const override {
        CommandBuffer commands(world);
        const Entity prefab = AbilityActionEntityPrefabFactory().CreateEntity(commands, Components);
        commands.Play();
        world.Ensure<Action>(task).push_back({prefab});
    }
    REFLECT(InstantiateWord, Components)
};

} // namespace

void RegisterActionWords() {
    using Active = ITaskActiveActionComponentConverter;
    using Complete = ITaskCompleteActionComponentConverter;
    Implementations<ITaskRequirementComponentConverter>().Add<ActivateByCompletedTaskWord>("ActivateByCompletedTask");
    Implementations<Active>().Add<InstantiateWord<OnTaskActivatedAction, Active>>("OnTaskActivatedAction");
    Implementations<Complete>().Add<InstantiateWord<OnTaskCompletedAction, Complete>>("OnTaskCompletedAction");
    AddTaskWord<SetActiveOnTaskCompleted, Complete>("SetActiveOnTaskCompleted");
}

} // namespace Foundation
