/*
 * Turns the words of a parsed script into components on task entities, and single table cells into
 * typed values. A step converts its base part first, then its state part, and each word adds its
 * own component. A container then creates one entity per sub task and converts the steps of that
 * sub task onto it. Of the steps, only TaskOverrideInfoAuthoring passes table values on to its
 * words; the others drop them, so they don't reach sub tasks.
 */
#include "Foundation/TaskModule/Steps.h"

#include "Engine/Base/Error.h"
#include "Engine/Data/CsvRecords.h"

namespace Foundation {

void DeserializeData(std::string_view text, const TypeInfo& type, void* value) {
    switch (type.Shape) {
    case Shape::Text: type.SetText(value, text); return;
    case Shape::Bool:
    case Shape::Int:
    case Shape::Float:
        // An empty cell is an error for these shapes, whereas it is a valid value for Text.
        if (text.empty() || !ReadCell(type, value, text)) throw Error("\"{0}\" is no {1}", text, type.Name);
        return;
    default: FromJson(Json::Parse(text), type, value, {.Strict = true});
    }
}

namespace {

// Words are converted in this order, so that later components can rely on earlier ones.
void ConvertAll(World& world, Entity task, const TaskOverrides& overrides, const auto& words) {
    for (const auto& word : words) {
        if (!word) throw Error("A list of a task's step holds nothing at one place");
        word->Convert(world, task, overrides);
    }
}

void ConvertBase(const TaskBaseInfoAuthoring& step, World& world, Entity task, const TaskOverrides& overrides) {
    if (step.IsOptional) world.Add<OptionalTag>(task);
    // A single word may be absent and is then skipped, unlike a null entry in a list, which
    // throws.
    if (step.TaskRequirement) step.TaskRequirement->Convert(world, task, overrides);
    ConvertAll(world, task, overrides, step.OnCompleteActions);
}

void ConvertState(const TaskStateInfoAuthoring& step, World& world, Entity task, const TaskOverrides& overrides) {
    ConvertBase(step, world, task, overrides);
    ConvertAll(world, task, overrides, step.OnActiveActions);
    ConvertAll(world, task, overrides, step.OnFailActions);
    if (step.TaskGoal) step.TaskGoal->Convert(world, task, overrides);
    if (step.TaskFailReq) step.TaskFailReq->Convert(world, task, overrides);
}

} // namespace

void TaskEntityData::Convert(World& world, Entity task, const TaskOverrides& overrides) const {
    ConvertAll(world, task, overrides, TaskEntity);
}

void TaskBaseInfoAuthoring::Convert(World& world, Entity task) const { ConvertBase(*this, world, task, {}); }

void TaskStateInfoAuthoring::Convert(World& world, Entity task) const { ConvertState(*this, world, task, {}); }

void TaskOverrideInfoAuthoring::Convert(World& world, Entity task, const TaskOverrides& overrides) const {
    ConvertState(*this, world, task, overrides);
}

void TaskContainerAuthoring::Convert(World& world, Entity task) const {
    ConvertBase(*this, world, task, {});
    // Must come before the loop, because creating a sub task appends it to the buffer that is
    // added here.
    TaskExtension::MakeContainer(world, task, RequireOptionalAmount);
    // Sub tasks of a template have to be templates as well.
    const bool isPrefab = world.Has<TemplateTag>(task);
    for (size_t i = 0; i < SubTasks.size(); ++i) {
        const Entity subTask = TaskExtension::CreateTaskEntity(world, static_cast<int>(i), task, isPrefab);
        world.Add(subTask, EntityName{Format("SubTask_{0}", i)});
        SubTasks[i].Convert(world, subTask);
    }
}

} // namespace Foundation
