/*
 * Drives tasks through their states frame by frame and checks what each change sets off. A fixture
 * builds a world with the task systems; tests create tasks, containers and templates, directly or
 * from JSON, ask for a state with a request component and then let frames pass, since the systems
 * carry a request out and not the call itself. Results are read back from the switched state
 * components. The cases cover how containers end with their sub tasks, how siblings and tasks of
 * other quests start one another, what an end triggers, and how a table overrides values in a
 * step.
 */
#include "Foundation/EntityCore/EntityCore.h"
#include "Foundation/REDIzar/Converters.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/TaskModule/QuestLinks.h"
#include "Foundation/TaskModule/Steps.h"

#include <gtest/gtest.h>

namespace Foundation {
namespace {

// Task word of the test: counts its activations, starting from a value of the table row.
struct Counted {
    int Value = 1;
    static constexpr std::string_view Type = "Counted";
    // Replaces the value from JSON by the text of a table cell; text that isn't a number throws.
    void Override(std::string_view parameter) { Value = DeserializeData<int>(parameter); }
    REFLECT(Counted, Value)
};

struct TasksTest : testing::Test {
    TasksTest() {
        // The world takes the list of systems when it is built, so the registrations must come
        // before it.
        services.Bind<SystemList>();
        RegisterEntityCore(services.Resolve<SystemList>());
        InstallTasks(services);
        AddTaskWord<Counted, ITaskActiveActionComponentConverter, ITaskGoalComponentConverter>("Counted");
        world = std::make_unique<World>("Test", services.Resolve<SystemList>(), &services);
    }

    void Frames(int count) {
        while (count-- > 0) world->Update(0.05f);
    }
    // This asks for a change and doesn't make it: the state moves when the systems run, so Frames
    // has to follow.
    void Ask(Entity task, ComponentId state) { world->AddSwitched(task, RequestChangeState{state}, true); }
    template<class State> void Ask(Entity task) { Ask(task, ComponentIdOf<State>()); }
    // An active container with that many sub tasks; those in the list are optional.
    Entity Container(int subTasks, std::initializer_list<int> optional = {}, int required = 0) {
        // Both the root and its sub tasks start by themselves. Three frames bring a new task to
        // Activated, and the fourth clears the mark of the change, so callers get a settled
        // container.
        Entity container = TaskExtension::CreateTaskContainerEntity(
            *world, 0, subTasks, [&](Entity root) { world->Add<ActiveRequirement::AutoActiveOnStartTag>(root); },
            [&](int index, Entity task) {
                world->Add<ActiveRequirement::AutoActiveOnStartTag>(task);
                if (std::find(optional.begin(), optional.end(), index) != optional.end()) world->Add<OptionalTag>(task);
            },
            required);
        Frames(4);
        return container;
    }
    Entity SubTask(Entity container, int index) { return world->Get<SubTaskEntity>(container)[index].Value; }
    // The names of all states that are on are joined, so two at once would give a text such as
    // InActiveActivated and fail a comparison. A task without a state gives an empty text.
    std::string StateOf(Entity task) {
        std::string states;
        if (world->IsOn<InitializeState>(task)) states += "Initialize";
        if (world->IsOn<InActiveState>(task)) states += "InActive";
        if (world->IsOn<ActivatedState>(task)) states += "Activated";
        if (world->IsOn<CompletedState>(task)) states += "Completed";
        if (world->IsOn<FailedState>(task)) states += "Failed";
        return states;
    }

    // Declared before the world, which is given a pointer to it, so it is destroyed after the
    // world.
    Engine::Container services;
    std::unique_ptr<World> world;
};

TEST_F(TasksTest, ATaskBeginsInItsThirdFrame) {
    Entity task = TaskExtension::CreateTaskEntity(*world, 0);
    world->Add<ActiveRequirement::AutoActiveOnStartTag>(task);
    // Without a requirement nothing starts this one, so it stops at InActive and stays disabled.
    // The next is created as a template and gets no state at all.
    Entity waits = TaskExtension::CreateTaskEntity(*world, 0);
    Entity scheme = TaskExtension::CreateTaskEntity(*world, 0, {}, true);
    for (const char* state : {"Initialize", "InActive", "Activated"}) {
        Frames(1);
        EXPECT_EQ(StateOf(task), state);
        EXPECT_TRUE(world->IsOn<OnStateChanged>(task));
    }
    EXPECT_TRUE(world->IsEnabled(task));
    Frames(1);
    EXPECT_FALSE(world->IsOn<OnStateChanged>(task));
    EXPECT_EQ(StateOf(waits), "InActive");
    EXPECT_FALSE(world->IsEnabled(waits));
    EXPECT_EQ(StateOf(scheme), "");
}

TEST_F(TasksTest, AContainerEndsWithItsSubTasks) {
    constexpr int Completed = 1, Failed = 2;
    // A zero leaves a sub task as it is. Progress is the share of completed ones, but not each
    // change brings it up to date: with the first required one open, two completed ones still
    // leave it at 0, and in the case that fails, the last completion reveals the failure while the
    // progress stays at 1 / 3. Optional sub tasks may stay open once the required number of them
    // is completed.
    struct {
        int subTasks;
        std::initializer_list<int> optional;
        int required;
        std::vector<int> becomes; // states of the sub tasks, one frame after the other
        const char* state;
        float progress;
    } cases[] = {
        {3, {}, 0, {Completed, Completed, Completed}, "Completed", 1},
        {3, {}, 0, {0, Completed, Completed}, "Activated", 0},
        {2, {}, 0, {Completed, Failed}, "Activated", 0.5f}, // seen at the next completion
        {3, {}, 0, {Completed, Failed, Completed}, "Failed", 1 / 3.0f},
        {3, {1, 2}, 1, {Completed, 0, 0}, "Activated", 1 / 3.0f},
        {3, {1, 2}, 1, {Completed, 0, Completed}, "Completed", 2 / 3.0f},
        {2, {0, 1}, 0, {0, Completed}, "Completed", 0.5f},
    };
    for (const auto& test : cases) {
        Entity container = Container(test.subTasks, test.optional, test.required);
        for (int i = 0; i < test.subTasks; ++i) {
            EXPECT_EQ(StateOf(SubTask(container, i)), "Activated");
            if (test.becomes[i] == Completed) Ask<CompletedState>(SubTask(container, i));
            if (test.becomes[i] == Failed) Ask<FailedState>(SubTask(container, i));
            Frames(1);
        }
        Frames(2);
        EXPECT_EQ(StateOf(container), test.state);
        EXPECT_FLOAT_EQ(world->Get<TaskProgress>(container).Value, test.progress);
    }
}

TEST_F(TasksTest, OneStepFollowsAnother) {
    auto steps = ReadJson<std::vector<TaskEntityData>>(R"([
        {"TaskEntity": [{"$type": "TaskStateInfoAuthoring", "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
                         "OnCompleteActions": [{"$type": "ActiveSiblingTaskOnComplete", "IsActiveNextTask": true}]}]},
        {"TaskEntity": [{"$type": "TaskContainerAuthoring", "RequireOptionalAmount": 0, "SubTasks": [
            {"TaskEntity": [{"$type": "TaskBaseInfoAuthoring", "IsOptional": true,
                             "TaskRequirement": {"$type": "AutoActiveOnStartTag"}}]}]}]}])");
    // Created as a template and copied.
    Entity scheme = world->Create();
    TaskExtension::InitTaskContainerData(
        *world, scheme, 2, [&](int i, Entity task) { steps[i].Convert(*world, task); }, 0, 0, {}, true);
    world->Add(scheme, TemplateTag(), ActiveRequirement::AutoActiveOnStartTag());
    // The copy must refer to its own sub tasks, so they are looked up in the root and not in the
    // template. Its group has four members: the root, two steps and the inner task.
    Entity root = world->Instantiate(scheme);
    Frames(4);
    Entity first = SubTask(root, 0), second = SubTask(root, 1), inner = SubTask(second, 0);
    EXPECT_EQ(world->Get<LinkedEntity>(root).size(), 4);
    EXPECT_TRUE(world->Has<OptionalTag>(inner));
    EXPECT_EQ(StateOf(first), "Activated");
    EXPECT_EQ(StateOf(second), "InActive");

    // Completing the first step activates its next sibling, and the inner task of that second step
    // starts along with it.
    Ask<CompletedState>(first);
    Frames(3);
    EXPECT_EQ(StateOf(second), "Activated");
    EXPECT_EQ(StateOf(inner), "Activated");
    Ask<CompletedState>(inner);
    Frames(3); // completion rises one level per frame
    EXPECT_EQ(StateOf(root), "Completed");
}

TEST_F(TasksTest, ATaskWaitsForSiblings) {
    Entity container = Container(3);
    Entity late = TaskExtension::CreateTaskEntity(*world, 3, container);
    // Index 0 is listed twice and must count as one sibling. After 2 alone the task still waits;
    // after 0 it starts, whatever the order in the list.
    world->Add(late, Buffer<ActivateByCompletedTask>{{0}, {2}, {0}});
    Frames(3);
    Ask<CompletedState>(SubTask(container, 2));
    Frames(2);
    EXPECT_EQ(StateOf(late), "InActive");
    Ask<CompletedState>(SubTask(container, 0));
    Frames(2);
    EXPECT_EQ(StateOf(late), "Activated");
    Ask<CompletedState>(late);
    Frames(1);
    Ask<CompletedState>(SubTask(container, 1));
    Frames(3);
    EXPECT_EQ(StateOf(late), "Completed"); // it doesn't restart
}

TEST_F(TasksTest, EndsHaveConsequences) {
    Entity container = Container(1), task = SubTask(container, 0);
    // A template isn't counted among the entities, so the 2 below are the copies made by two
    // actions that name the same reward.
    Entity reward = world->Create(Counted{}, TemplateTag());
    Entity gate = world->Create();
    world->Add(task, Buffer<OnTaskCompletedAction>{{reward}, {reward}});
    world->Add(task, SetActiveOnTaskCompleted{gate, false});
    Ask<CompletedState>(task);
    Frames(5);
    EXPECT_EQ(world->CountOf<With<Counted>>(), 2);
    EXPECT_FALSE(world->IsEnabled(gate));
}

TEST_F(TasksTest, ScriptsCanWaitForSiblingsAndActOnEntities) {
    ConverterNames("Test", "Test").Add<Sets<Counted, IAbilityActionComponentConverter>>("Counted+_");
    auto steps = ReadJson<std::vector<TaskEntityData>>(R"([
        {"TaskEntity": [{"$type": "TaskStateInfoAuthoring", "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
            "OnActiveActions": [{"$type": "OnTaskActivatedAction", "Components": [{"$type": "Test.Counted+_, Test"}]}],
            "OnCompleteActions": [{"$type": "SetActiveOnTaskCompleted", "TargetTag": "gate", "Value": true}]}]},
        {"TaskEntity": [{"$type": "TaskStateInfoAuthoring", "TaskRequirement": {"$type": "AutoActiveOnStartTag"},
            "OnCompleteActions": [{"$type": "OnTaskCompletedAction",
                                   "Components": [{"$type": "Test.Counted+_, Test"}]}]}]},
        {"TaskEntity": [{"$type": "TaskStateInfoAuthoring",
            "TaskRequirement": {"$type": "ActivateByCompletedTask", "TaskIndexes": [0, 1]}}]}])");
    Entity gate = world->Create(TagComponent{"gate"});
    // The gate is found by its tag while it is disabled, so the search must reach disabled
    // entities as well.
    world->SetEnabled(gate, false);
    Entity root = TaskExtension::CreateTaskContainerEntity(
        *world, 0, 3, [&](Entity task) { world->Add<ActiveRequirement::AutoActiveOnStartTag>(task); },
        [&](int i, Entity task) { steps[static_cast<size_t>(i)].Convert(*world, task); });
    Frames(6);
    EXPECT_EQ(world->CountOf<With<Counted>>(), 1) << "the first step is active";
    Ask<CompletedState>(SubTask(root, 0));
    Frames(4);
    EXPECT_TRUE(world->IsEnabled(gate));
    EXPECT_EQ(StateOf(SubTask(root, 2)), "InActive");
    Ask<CompletedState>(SubTask(root, 1));
    Frames(4);
    // One came from the first step's activation and one from the second step's completion.
    EXPECT_EQ(world->CountOf<With<Counted>>(), 2);
    EXPECT_EQ(StateOf(SubTask(root, 2)), "Activated");
}

TEST_F(TasksTest, TasksFollowThoseOfOthers) {
    auto follower = [&](auto link) {
        Entity task = TaskExtension::CreateTaskEntity(*world, 0);
        link.QuestSource = "Mill", link.QuestId = 8, link.TaskOrder = 1;
        world->Add(task, link);
        return task;
    };
    Entity waitsForStart = follower(TriggerOnTaskQuestActivated());
    Entity waitsForEnd = follower(TriggerOnTaskQuestCompleted());
    world->SetEnabled(waitsForEnd, true);
    Entity begins = follower(ActiveTaskByTaskQuestActivated());
    // Two near misses come first: a quest of the same source with another number, and the task of
    // order 0 in the right quest. Neither may set off a follower, as they wait for order 1 of
    // quest 8.
    Entity other = Container(2), quest = TaskExtension::CreateTaskContainerEntity(*world, 0, 2, nullptr, nullptr);
    QuestHelper::InitQuestData(*world, other, "Mill", 9);
    QuestHelper::InitQuestData(*world, quest, "Mill", 8);
    Ask<ActivatedState>(SubTask(quest, 0));
    Frames(4);
    EXPECT_EQ(StateOf(waitsForStart), "InActive");
    Ask<ActivatedState>(SubTask(quest, 1));
    // The state is asked for by hand here, so the task is also enabled by hand, as an active task
    // would be.
    world->SetEnabled(SubTask(quest, 1), true);
    Frames(3);
    EXPECT_TRUE(world->IsOn<CompletedState>(waitsForStart));
    EXPECT_TRUE(world->IsOn<ActivatedState>(begins));
    EXPECT_TRUE(world->IsEnabled(begins));
    EXPECT_FALSE(world->IsOn<CompletedState>(waitsForEnd));
    Ask<CompletedState>(SubTask(quest, 1));
    Frames(3);
    EXPECT_TRUE(world->IsOn<CompletedState>(waitsForEnd));
}

TEST_F(TasksTest, ATableChangesWhatAStepSays) {
    // The step says 5 and the table says 250 for the same word. Of the two types tried, only the
    // override type looks at the table; spaces around the number are ignored, and without an entry
    // the 5 stays.
    auto read = [](std::string type) {
        return ReadJson<TaskEntityData>(R"({"TaskEntity": [{"$type": ")" + type +
                                        R"(", "OnActiveActions": [{"$type": "Counted", "Value": 5}]}]})");
    };
    const TaskOverrides table = {{"Counted", " 250 "}, {"Other", "x"}};
    struct {
        const char* type;
        TaskOverrides table;
        int expected;
    } cases[] = {{"TaskOverrideInfoAuthoring", table, 250},
                 {"TaskOverrideInfoAuthoring", {}, 5},
                 {"TaskStateInfoAuthoring", table, 5}};
    for (const auto& test : cases) {
        Entity task = world->Create();
        read(test.type).Convert(*world, task, test.table);
        EXPECT_EQ(world->Get<Counted>(task).Value, test.expected) << test.type;
    }
    EXPECT_THROW(read("TaskOverrideInfoAuthoring").Convert(*world, world->Create(), {{"Counted", "many"}}), Error);
    // Numbers are parsed, a plain string is kept with its leading space, and a reflected type is
    // read as JSON.
    EXPECT_FLOAT_EQ(DeserializeData<float>("1.5"), 1.5f);
    EXPECT_EQ(DeserializeData<std::string>(" as it is"), " as it is");
    EXPECT_EQ(DeserializeData<Counted>(R"({"Value": 7})").Value, 7);
}

} // namespace
} // namespace Foundation
