// POI steps with NPCs and other destructible targets, and the conditions that fail a POI.

#include "Engine/Inject/SignalBus.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/TaskModule/StepSystem.h"
#include "Game/World/CommonSystems/AgentNavigationUtils.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/NpcLogic/NpcLogic.h"
#include "Game/World/POIModule/POIModule.h"
#include "Game/World/POIModule/PoiViews.h"
#include "Game/World/TeleportFlow/TeleportManager.h"

namespace Game {

namespace {

using State = PoiCommonComponent::State;

// Shared by the two steps below, so that one SetUp serves both. An override from the POI's row is
// a single number and replaces just the health: "500" sets HpValue to 500 and leaves the shield as
// it is.
struct SetupNpcBase {
    Name TargetTag;
    int HpValue = 0, ShieldValue = 0;
    bool CreateViewAsset = false; // false: the POI's own view shows them
    Name ViewAssetPath;
    float Speed = 0; // m/s; below 0: they stay where they are
    int NpcCount = 1;
    REFLECT(SetupNpcBase, TargetTag, HpValue, ShieldValue, CreateViewAsset, ViewAssetPath, Speed, NpcCount)

    void Override(std::string_view health) { HpValue = DeserializeData<int>(health); }
};
// Creates its NPCs when the step is activated, so they appear once the POI has reached that step.
struct SetupNpcStat : SetupNpcBase {
    static constexpr std::string_view Type = "SetupNpcStat";
    REFLECT_DERIVED(SetupNpcStat, SetupNpcBase)
};
// Creates its NPCs at initialisation, so they are there before the POI is activated.
struct InitializeNpc : SetupNpcBase {
    static constexpr std::string_view Type = "InitializeNpc";
    REFLECT_DERIVED(InitializeNpc, SetupNpcBase)
};
struct RemovePatrolNpc {
    Name TargetTag;
    REFLECT(RemovePatrolNpc, TargetTag)
};
struct NPCDead { // fails the target when one of its NPCs is dead
    Name TargetTag;
    REFLECT(NPCDead, TargetTag)
};
struct PlayerDead { // has no effect: the hero's death fails every active POI
    REFLECT(PlayerDead)
};

// Creates the NPCs of a target, keeps them in its NpcEntityRef buffer and lets them join fights
// later. CheckNpcDeadSystem reads the same buffer to see whether one has died.
struct SetupNpcSystem final : StepSystem {
    void OnUpdate() override {
        WhenInitialized<InitializeNpc>([&](Entity, const SetupNpcBase& step) { SetUp(step); });
        WhenActivated<SetupNpcStat>([&](Entity, const SetupNpcBase& step) { SetUp(step); });
        WhenActivated<RemovePatrolNpc>([&](Entity, const RemovePatrolNpc& step) {
            ForActive(step.TargetTag, [&](Entity target) {
                const auto* people = world.Find<NpcEntityRef>(target);
                if (!people) return;
                // Loops over a copy, because removing components changes the world's storage and
                // could leave a pointer into the buffer dangling.
                for (const NpcEntityRef& one : Buffer<NpcEntityRef>(*people)) {
                    world.Remove<PatrolStateTag>(one.Entity);
                    world.Remove<IdleStateTag>(one.Entity);
                    world.Remove<PatrolComponent>(one.Entity);
                }
            });
        });
        // Comes after the steps, so NPCs created in this update join at once if their target is
        // already active.
        JoinFights();
    }

private:
    // NPCs can be attacked while their POI is active. Without a team they are no target.
    void JoinFights() {
        // Runs on every update. The test for a missing team means an NPC is set up once, and the
        // test for existence skips NPCs that were destroyed but are still listed.
        ForEach<With<ActivatedState>>([&](const Buffer<NpcEntityRef>& people) {
            for (const NpcEntityRef& one : people) {
                if (world.Exists(one.Entity) && !world.Has<TeamOwnerId>(one.Entity))
                    world.Add(one.Entity, TeamOwnerId{1}, AggroableTag{});
            }
        });
    }

    void SetUp(const SetupNpcBase& step) {
        // The buffer is emptied before the old NPCs are destroyed. Otherwise the new ones would be
        // listed next to entities that no longer exist.
        ForLiving(step.TargetTag, [&](Entity target) {
            // Remove the NPCs of an earlier attempt.
            for (const NpcEntityRef& one : std::exchange(world.Ensure<NpcEntityRef>(target), {}))
                world.Destroy(one.Entity);
            const Vector3 middle = PlaceOf(target);
            for (int i = 0; i < step.NpcCount; ++i) {
                // The offset is multiplied by the index, so the first NPC stands exactly on the
                // target and later ones tend to stand farther away. With x = 0.5 and z = 0.2 the
                // third one (i = 2) is moved by (1, 0, 0.4).
                const float x = GlobalRandom::NextFloat(), z = GlobalRandom::NextFloat();
                const Entity one = Create(step, middle + Vector3{x, 0, z} * static_cast<float>(i));
                // The buffer is looked up again for each NPC, since Create changes the world and
                // an earlier reference might no longer be valid.
                world.Edit<NpcEntityRef>(target).push_back({one});
            }
        });
    }

    Entity Create(const SetupNpcBase& step, Vector3 place) {
        const auto health = static_cast<float>(step.HpValue), shield = static_cast<float>(step.ShieldValue);
        // Starts with full health and without a team; JoinFights adds the team once the target is
        // active.
        const Entity one = world.Create(
            LocalTransform{place}, WorldTransform{}, TagComponent{"NPC"},
            PhysicsCollider::Box({}, {1, 1, 2})
                .With(CollisionResponse::Collide, PhysicLayerMask::Everything, PhysicLayerMask::Everything),
            PhysicsBody{}, StatHashMap{{"MaxHealth", health}, {"Health", health}, {"Shield", shield}},
            Buffer<RequestAddOrUpgradeAbility>{{"CommonDeathAbility", 1}});
        // The default speed of 0 also takes this branch and gets navigation and patrol. Only a
        // negative speed leaves them out.
        if (step.Speed >= 0) {
            AgentNavigationUtils::SetupAgentNavigation(world, one, {.MovementSpeed = step.Speed, .RotateSpeed = 8});
            world.Add(one, PatrolComponent{.SpawnPosition = place,
                                           .CurrentPosition = place,
                                           .SpawnRange = 4,
                                           .RePositionThreshold = 1.2f,
                                           .IdleTime = 0.1f});
            // Both tags are added now, one off and one on: the NPC starts idle, and changing to
            // patrol later is a mere switch.
            world.AddSwitched(one, PatrolStateTag{}, false);
            world.AddSwitched(one, IdleStateTag{}, true);
        } else {
            AgentNavigationUtils::SetupAgentBody(world, one, 0.5f);
        }
        if (step.CreateViewAsset) AddViewAssetPathComponent(world, one, step.ViewAssetPath, true);
        return one;
    }
};

struct CheckNpcDeadSystem final : StepSystem {
    static constexpr auto Order = In<TaskChangeStateSystemGroup>;

    void OnUpdate() override {
        // Looks at the steps, not the POIs: the death of an NPC matters while a step with this
        // condition is active and not yet completed.
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>([&](const NPCDead& step) {
            ForActive(step.TargetTag, [&](Entity target) {
                const auto* people = world.Find<NpcEntityRef>(target);
                auto hasFallen = [&](const NpcEntityRef& one) { return world.IsOn<DeathTag>(one.Entity); };
                // A target without NPCs, or with an empty list, can't fail here. With three NPCs,
                // one death is enough.
                if (!people || std::ranges::none_of(*people, hasFallen)) return;
                EntitiesStateMachineHelper::TransitionToState<FailedState>(world, target);
                // The target may be something other than a POI. It then fails without a reason,
                // while a POI keeps the reason for PoiFailedPhaseSystem to report.
                if (auto* place = world.TryEdit<PoiCommonComponent>(target)) place->FinalState = State::ObjectiveFail;
            });
        });
    }
};

// Fails all active POIs when the hero dies (and isn't revived) or teleports.
class FailPoiConditionSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    explicit FailPoiConditionSystem(SignalBus& signals) : signals(signals) {}

    // The callbacks capture `this`, so the subscriptions are held in a member of the system and
    // not dropped here.
    void OnCreate() override {
        subscriptions += signals.Subscribe<PlayerRespawnSingal>([this](const PlayerRespawnSingal& respawn) {
            if (!respawn.isRevive) Fail(State::PlayerDeathFail);
        });
        subscriptions += signals.Subscribe<ChangeEntrySignal>([this](const ChangeEntrySignal& signal) {
            // Other ways of changing the entry leave the POIs alone. A teleport is reported as
            // Cancel, apart from the failures by death or objective.
            if (signal.Entry == ChangeEntrySignal::Teleport) Fail(State::Cancel);
        });
    }

private:
    void Fail(State reason) {
        // Asking for PoiCommonComponent limits the loop to POIs, and a POI that is already
        // completed can't be turned into a failed one.
        ForEach<With<TaskIndex, ActivatedState>, Without<CompletedState>>([&](Entity who, PoiCommonComponent& place) {
            EntitiesStateMachineHelper::TransitionToState<FailedState>(world, who);
            place.FinalState = reason;
        });
    }

    SignalBus& signals;
    Subscriptions subscriptions;
};

} // namespace

// The strings are the "$type" names that POIBlueprint.json uses. The second type argument decides
// where a word may stand: among initialising actions, goals or actions on activation.
void RegisterPeopleOfPlaces(SystemList& systems) {
    AddTaskWord<InitializeNpc, ITaskInitializeComponentConverter>("InitializeNpc");
    AddTaskWord<NPCDead, ITaskGoalComponentConverter>("NPCDead");
    AddTaskWord<PlayerDead, ITaskGoalComponentConverter>("PlayerDead");
    AddTaskWord<RemovePatrolNpc, ITaskActiveActionComponentConverter>("RemovePatrolNpc");
    AddTaskWord<SetupNpcStat, ITaskActiveActionComponentConverter>("SetupNpcStat");
    systems.Add<SetupNpcSystem, CheckNpcDeadSystem, FailPoiConditionSystem>();
}

} // namespace Game
