#pragma once
// Tasks as designers write them. A step names what activates it, what it does, and what it wants; each word puts a
// component on the task, and the component's system does the rest. Which words a list takes says its role:
//
//     {"$type": "TaskOverrideInfoAuthoring",
//      "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
//      "OnActiveActions": [{"$type": "CreateEnemy", "EnemyStatId": "Wolf", "EnemyLevel": 3, "TargetTag": "hunt"}],
//      "TaskGoal":        {"$type": "KillRequireEnemyTag", …}}
//
// A word is a component with a field list, and one line that names its roles. One with a method `Override` takes a value
// of the place's own row in the table, so that many places share one script:
//
//     struct CreateEnemy {
//         Name EnemyStatId, TargetTag;
//         int EnemyLevel = 0;
//         static constexpr std::string_view Type = "CreateEnemy"; // as the table calls it
//         void Override(std::string_view parameter) { EnemyLevel = DeserializeData<int>(parameter); }
//         REFLECT(CreateEnemy, EnemyStatId, EnemyLevel, TargetTag)
//     };
//     AddTaskWord<CreateEnemy, ITaskActiveActionComponentConverter>("CreateEnemy");
//
// A word that says something else than what the component holds is a class with that role as its base, and is added with
// `Implementations<Role>().Add<Word>(name)`.

#include "Engine/Data/JsonObjects.h"
#include "Foundation/TaskModule/TaskBase.h"

namespace Foundation {

// What a table says for one step, by the word whose value it takes.
using TaskOverrides = std::map<std::string, std::string, std::less<>>;

struct ITaskComponentConverter {
    virtual ~ITaskComponentConverter() = default;
    virtual void Convert(World& world, Entity task) const = 0;
    // The same with what the table says for it. Only those with a key of their own listen.
    virtual void Convert(World& world, Entity task, const TaskOverrides&) const { Convert(world, task); }
};
struct ITaskInitializeComponentConverter : ITaskComponentConverter {};     // on the root, when it is made
struct ITaskRequirementComponentConverter : ITaskComponentConverter {};    // what activates the task
struct ITaskActiveActionComponentConverter : ITaskComponentConverter {};   // what it does when it is activated
struct ITaskGoalComponentConverter : ITaskComponentConverter {};           // what completes it, or has it fail
struct ITaskCompleteActionComponentConverter : ITaskComponentConverter {}; // what it does when it is completed
struct ITaskFailActionComponentConverter : ITaskComponentConverter {};     // … or has failed
struct ITaskInfoConverter : ITaskComponentConverter {};                    // a whole step

// Reads a value of the table: numbers and yes or no as people write them, a text as it is, anything else as JSON. What is
// none throws an Error.
void DeserializeData(std::string_view text, const TypeInfo& type, void* value);
template<class T> T DeserializeData(std::string_view text) {
    T value{};
    DeserializeData(text, TypeOf<T>(), &value);
    return value;
}

// Puts the component on the task as the script fills it.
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
    std::string TaskTitle = "Task Order"; // for those who read the script
    TaskWords<ITaskInfoConverter> TaskEntity;
    REFLECT(TaskEntityData, TaskTitle, TaskEntity)

    void Convert(World& world, Entity task, const TaskOverrides& overrides = {}) const;
};

struct TaskBaseInfoAuthoring : ITaskInfoConverter {
    std::string Description; // for those who read the script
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
// The only one that a table may change.
struct TaskOverrideInfoAuthoring final : TaskStateInfoAuthoring {
    REFLECT_DERIVED(TaskOverrideInfoAuthoring, TaskStateInfoAuthoring)

    using TaskStateInfoAuthoring::Convert;
    void Convert(World& world, Entity task, const TaskOverrides& overrides) const override;
};
// A step of several.
struct TaskContainerAuthoring final : TaskBaseInfoAuthoring {
    int RequireOptionalAmount = 0;
    std::vector<TaskEntityData> SubTasks;
    REFLECT_DERIVED(TaskContainerAuthoring, TaskBaseInfoAuthoring, RequireOptionalAmount, SubTasks)

    using ITaskInfoConverter::Convert;
    void Convert(World& world, Entity task) const override;
};

} // namespace Foundation
