#pragma once
// Task scripts, a small language in JSON. Each word puts a component on the task, and a system executes it. The role of
// a word decides in which list it may stand:
//
//     {"$type": "TaskOverrideInfoAuthoring",
//      "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
//      "OnActiveActions": [{"$type": "CreateEnemy", "EnemyStatId": "Wolf", "EnemyLevel": 3, "TargetTag": "hunt"}],
//      "TaskGoal":        {"$type": "KillRequireEnemyTag", …}}
//
// A word is a component with a field list, and one line that names its roles. With a method `Override`, its value can
// come from the POI's own table row, so that many POIs share one script:
//
//     struct CreateEnemy {
//         Name EnemyStatId, TargetTag;
//         int EnemyLevel = 0;
//         static constexpr std::string_view Type = "CreateEnemy"; // key in the table row
//         void Override(std::string_view parameter) { EnemyLevel = DeserializeData<int>(parameter); }
//         REFLECT(CreateEnemy, EnemyStatId, EnemyLevel, TargetTag)
//     };
//     AddTaskWord<CreateEnemy, ITaskActiveActionComponentConverter>("CreateEnemy");
//
// If the JSON differs from the component, write a class derived from the role, and add it with
// `Implementations<Role>().Add<Word>(name)`.

#include "Engine/Data/JsonObjects.h"
#include "Foundation/TaskModule/TaskBase.h"

namespace Foundation {

// Values from a table row, by the `Type` of the word that they replace.
using TaskOverrides = std::map<std::string, std::string, std::less<>>;

struct ITaskComponentConverter {
    virtual ~ITaskComponentConverter() = default;
    virtual void Convert(World& world, Entity task) const = 0;
    // Converts with values from a table row. Only words with a method `Override` use them.
    virtual void Convert(World& world, Entity task, const TaskOverrides&) const { Convert(world, task); }
};
struct ITaskInitializeComponentConverter : ITaskComponentConverter {};     // on the root, when the tree is created
struct ITaskRequirementComponentConverter : ITaskComponentConverter {};    // what activates the task
struct ITaskActiveActionComponentConverter : ITaskComponentConverter {};   // action when the task is activated
struct ITaskGoalComponentConverter : ITaskComponentConverter {};           // what completes the task, or makes it fail
struct ITaskCompleteActionComponentConverter : ITaskComponentConverter {}; // action when the task is completed
struct ITaskFailActionComponentConverter : ITaskComponentConverter {};     // action when the task has failed
struct ITaskInfoConverter : ITaskComponentConverter {};                    // a whole step

// Parses a table value: numbers, yes/no and texts as they are written, other types as JSON.
// Throws an Error if it is invalid.
void DeserializeData(std::string_view text, const TypeInfo& type, void* value);
template<class T> T DeserializeData(std::string_view text) {
    T value{};
    DeserializeData(text, TypeOf<T>(), &value);
    return value;
}

// Task word that adds its component with the values of the script.
template<class Component, class Role> struct TaskWord final : Role, Component {
    void Convert(World& world, Entity task) const override { world.Add(task, Component(*this)); }
    void Convert(World& world, Entity task, const TaskOverrides& overrides) const override {
        Component component(*this);
        if constexpr (requires { component.Override(std::string_view()); }) {
            if (auto own = overrides.find(Component::Type); own != overrides.end()) component.Override(own->second);
        }
        world.Add(task, std::move(component));
    }
    REFLECT_DERIVED(TaskWord, Component)
};
template<class Component, class... Roles> void AddTaskWord(std::string_view name) {
    (Implementations<Roles>().template Add<TaskWord<Component, Roles>>(name), ...);
}

// ---- Steps

template<class Role> using TaskWords = std::vector<std::shared_ptr<Role>>;

struct TaskEntityData {
    std::string TaskTitle = "Task Order"; // for readers of the script only
    TaskWords<ITaskInfoConverter> TaskEntity;
    REFLECT(TaskEntityData, TaskTitle, TaskEntity)

    void Convert(World& world, Entity task, const TaskOverrides& overrides = {}) const;
};

struct TaskBaseInfoAuthoring : ITaskInfoConverter {
    std::string Description; // for readers of the script only
    bool IsOptional = false;
    std::shared_ptr<ITaskRequirementComponentConverter> TaskRequirement;
    TaskWords<ITaskCompleteActionComponentConverter> OnCompleteActions;
    REFLECT(TaskBaseInfoAuthoring, Description, IsOptional, TaskRequirement, OnCompleteActions)

    using ITaskInfoConverter::Convert;
    void Convert(World& world, Entity task) const override;
};
struct TaskStateInfoAuthoring : TaskBaseInfoAuthoring {
    TaskWords<ITaskActiveActionComponentConverter> OnActiveActions;
    std::shared_ptr<ITaskGoalComponentConverter> TaskFailReq;
    TaskWords<ITaskFailActionComponentConverter> OnFailActions;
    std::shared_ptr<ITaskGoalComponentConverter> TaskGoal;
    REFLECT_DERIVED(TaskStateInfoAuthoring, TaskBaseInfoAuthoring, OnActiveActions, TaskFailReq, OnFailActions,
                    TaskGoal)

    using ITaskInfoConverter::Convert;
    void Convert(World& world, Entity task) const override;
};
// A step whose values can be replaced by a table row.
struct TaskOverrideInfoAuthoring final : TaskStateInfoAuthoring {
    REFLECT_DERIVED(TaskOverrideInfoAuthoring, TaskStateInfoAuthoring)

    using TaskStateInfoAuthoring::Convert;
    void Convert(World& world, Entity task, const TaskOverrides& overrides) const override;
};
// A step with sub tasks.
struct TaskContainerAuthoring final : TaskBaseInfoAuthoring {
    int RequireOptionalAmount = 0;
    std::vector<TaskEntityData> SubTasks;
    REFLECT_DERIVED(TaskContainerAuthoring, TaskBaseInfoAuthoring, RequireOptionalAmount, SubTasks)

    using ITaskInfoConverter::Convert;
    void Convert(World& world, Entity task) const override;
};

} // namespace Foundation
