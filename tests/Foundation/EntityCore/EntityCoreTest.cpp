// Game states, state machines, deferred destruction, and events for views.

#include "Engine/Base/Log.h"
#include "Engine/Navigation/Agents.h"
#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/EntityCore/GameState.h"
#include "Foundation/EntityCore/StateMachine.h"
#include "Foundation/EntityCore/ViewEvents.h"

#include <gtest/gtest.h>

using namespace Foundation;

namespace {

// Runs small worlds frame by frame and checks when requests take effect. Each test registers the
// systems it needs, asks for something through a helper, and calls world.Update, which carries it
// out. Game states and state machines follow the same rules: the last request before an update
// wins, one for the current state stays pending, and the previous state is remembered. Events for
// views are queued per entity and reach its listeners during the update.
struct BattleGroup : StateSystemGroup {
    static constexpr auto Order = In<SimulationGroup>;
    BattleGroup() : StateSystemGroup({"InBattle", "Pause"}) {}
};
// An empty list stands for any state, but there has to be one: until then the group stays idle.
struct AlwaysGroup : StateSystemGroup {
    static constexpr auto Order = In<SimulationGroup>;
    AlwaysGroup() : StateSystemGroup({}) {}
};
// Counts the updates of its group. As a template it is a class of its own for each group, so
// FindSystem can tell the counters apart.
template<class Group> struct Counter : System {
    static constexpr auto Order = In<Group>;
    void OnUpdate() override { ++Count; }
    int Count = 0;
};

TEST(GameState, DecidesWhichGroupsRunFromTheNextFrameOn) {
    SystemList systems;
    RegisterGameState(systems);
    systems.Add<BattleGroup, AlwaysGroup, Counter<BattleGroup>, Counter<AlwaysGroup>>();
    World world("Test", systems);
    int &battle = world.FindSystem<Counter<BattleGroup>>()->Count,
        &always = world.FindSystem<Counter<AlwaysGroup>>()->Count;
    world.Update(0.1f);
    EXPECT_EQ(always, 0) << "there is no state yet";

    Entity state = CreateGameState(world, "Loading");
    world.Update(0.1f);
    RequestGameState(world, "GameOver");
    RequestGameState(world, "InBattle"); // the last one wins
    // The switch comes after the groups have run, so this frame still belongs to Loading, and the
    // next one is the first for InBattle.
    world.Update(0.1f);
    EXPECT_EQ(battle, 0);
    EXPECT_EQ(always, 2);
    world.Update(0.1f);
    EXPECT_EQ(battle, 1);
    // GameOver was replaced before the update and never became a state, so it isn't the previous
    // one.
    EXPECT_EQ(world.Get<PreviousGameState>(state).Value, "Loading");

    RequestGameState(world, "InBattle");
    world.Update(0.1f);
    EXPECT_TRUE(world.IsOn<RequestChangeGameState>(state)) << "it waits for a better one";
    EXPECT_EQ(world.Get<PreviousGameState>(state).Value, "Loading");
    // true forces the change although the state is the same, so InBattle becomes its own
    // predecessor.
    RequestGameState(world, "InBattle", true);
    world.Update(0.1f);
    EXPECT_EQ(world.Get<PreviousGameState>(state).Value, "InBattle");

    RequestGameState(world, "Pause");
    world.Update(0.1f);
    // The agents stop in the same update that switches to Pause, and the switch back releases
    // them.
    EXPECT_TRUE(world.Any<With<AgentsStandStill>>());
    RequestGameState(world, "InBattle");
    world.Update(0.1f);
    EXPECT_FALSE(world.Any<With<AgentsStandStill>>());
}

// An enableable tag stays on its entity and is switched on and off, so a change of state needn't
// add or remove components.
struct Working {
    using Kind = Enableable;
};
struct Done {
    using Kind = Enableable;
};

TEST(StateMachine, SwitchesTagsAndSaysSoForOneFrame) {
    SystemList systems;
    RegisterStateMachine(systems);
    World world("Test", systems);
    Entity task = world.Create();
    world.AddSwitched(task, Working{}, false);
    world.AddSwitched(task, Done{}, false);
    EntitiesStateMachineHelper::InitializeStateEntity(world, task);
    world.SetEnabled(task, false); // disabled tasks change their state, too

    EntitiesStateMachineHelper::TransitionToState<Done>(world, task);
    // Replaces the request for Done before any update has seen it.
    EntitiesStateMachineHelper::TransitionToState<Working>(world, task);
    world.Update(0.1f);
    EXPECT_TRUE(world.IsOn<Working>(task) && !world.IsOn<Done>(task) && world.IsOn<OnStateChanged>(task));
    world.Update(0.1f);
    EXPECT_FALSE(world.IsOn<OnStateChanged>(task));

    // Working is already on, so nothing switches, and the request stays until one for another
    // state replaces it.
    EntitiesStateMachineHelper::TransitionToState<Working>(world, task);
    world.Update(0.1f);
    EXPECT_TRUE(world.IsOn<RequestChangeState>(task) && !world.IsOn<OnStateChanged>(task));
    EntitiesStateMachineHelper::TransitionToState<Done>(world, task);
    world.Update(0.1f);
    EXPECT_TRUE(!world.IsOn<Working>(task) && world.IsOn<Done>(task));
    EXPECT_EQ(world.Get<StateInfo>(task).PreviousStateTypeIndex, ComponentIdOf<Working>());
}

TEST(ViewEvents, ArriveInOrderAtTheEndOfTheFrame) {
    SystemList systems;
    RegisterViewEvents(systems);
    World world("Test", systems);
    Entity unit = world.Create();
    EventViewExtension::TryEnqueueViewEvent(world, unit, 1); // no listeners: dropped

    std::string heard;
    ListenerCollector& listeners = EventViewExtension::TryGetListenerCollector(world, unit);
    listeners.Subscribe<int>([&] { heard += "!"; });
    listeners.Subscribe<int>([&](const int& value) {
        heard += std::to_string(value);
        if (value == 1) {
            EventViewExtension::TryEnqueueViewEvent(world, unit, 9);
            EventViewExtension::TryGetListenerCollector(world, unit).Subscribe<int>([&](const int&) { heard += "+"; });
        }
    });
    EventViewExtension::TryEnqueueViewEvent(world, unit, 1);
    EventViewExtension::TryEnqueueViewEvent(world, unit, 2.5f);
    EventViewExtension::TryEnqueueViewEvent(world, unit, 2);
    world.Update(0.1f);
    // Listeners that take the value run before those that don't, although "!" was subscribed
    // first. The "+" listener is added while 1 is delivered and hears events from 2 on. Nobody
    // listens for float, so 2.5 leaves no trace, and the 9 queued during delivery waits for the
    // next frame.
    EXPECT_EQ(heard, "1!2+!");
    world.Update(0.1f);
    EXPECT_EQ(heard, "1!2+!9+!");
    EXPECT_FALSE(world.IsOn<PendingViewEventTag>(unit));
}

TEST(ViewEvents, ReachEverybodyThoughOneFails) {
    SystemList systems;
    RegisterViewEvents(systems);
    World world("Test", systems);
    Log::Capture log;
    int heard = 0;
    Entity units[] = {world.Create(), world.Create()};
    for (Entity unit : units) {
        ListenerCollector& listeners = EventViewExtension::TryGetListenerCollector(world, unit);
        // Throws at every event, before the counting listener has had its turn.
        listeners.Subscribe<int>([&](const int&) { throw Error("torn bar"); });
        listeners.Subscribe<int>([&] { ++heard; });
    }
    for (int frame = 0; frame < 3; ++frame) {
        for (Entity unit : units) EventViewExtension::TryEnqueueViewEvent(world, unit, frame);
        world.Update(0.1f);
    }
    // Two units in three frames: the exception stops neither the other listener nor the other
    // unit.
    EXPECT_EQ(heard, 6);
    EXPECT_EQ(log.Lines.size(), 2u) << "each unit's view complains once";
}

} // namespace
