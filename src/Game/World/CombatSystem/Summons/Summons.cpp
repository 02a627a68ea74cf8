// Life of a summon: creation, navigation agent, and end of its life time.

#include "Game/World/CombatSystem/Summons/Summons.h"

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/AbilityMainFlow/AbilityTemplates.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CombatSystem/Pets/Components.h"
#include "Game/World/CommonSystems/AgentNavigationUtils.h"
#include "Game/World/CommonSystems/Combat.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

// Defined in Minions.cpp. InstallSummons calls it, so one call installs both summons and minions.
void RegisterMinions(SystemList& systems);

namespace {

// ---- Creation

// On an effect: spawns one summon in each frame of its life.
struct SpawnSummonedEntity {
    // Template built by BuildTemplate; it is a child of the effect and is copied for each summon.
    Entity EntityPrefab;
    float SpawnChance = 1, SpawnDistance = 1.5f;
    bool IsLookSpawnerRotation = true; // true: in front of the effect, false: at +z
    bool IsSetRotationSpawner = true;  // also copies the rotation
};

// The request is not removed after a spawn, so each update makes a new draw for as long as the
// effect matches the query. The summon takes over the effect's caster, owner, target and list of
// targets.
struct SpawnSummonedEntitySystem final : System {
    static constexpr auto Order = In<AbilityCommonSystemGroup>.First();

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](const SpawnSummonedEntity& call, const ActivatedStateEntityOwner& owner,
                    const CasterComponent& caster, const AbilityEffectId& id, const AffectedTargetComponent& target,
                    const WorldTransform& place, const Buffer<TargetableElement>& targets) {
            // With a chance of 0.3, a draw of 0.42 spawns nothing and a draw of 0.2 spawns a
            // summon.
            if (GlobalRandom::NextFloat() > call.SpawnChance) return;
            // The summon comes into being when the buffer runs, so all further changes to it must
            // be recorded in the same buffer, after this line.
            const Entity summon = commands.Instantiate(call.EntityPrefab);
            // The template is a child of the effect. Without this the copy would be one too, and
            // the world position set below would be read as relative to the effect.
            commands.Remove<Parent>(summon);
            // An effect at (2, 0, 3) that is turned by 90 degrees around the vertical axis puts
            // its summon 1.5 further along +x, at (3.5, 0, 3). Without IsLookSpawnerRotation the
            // turn is the identity, so the summon isn't rotated either, whatever
            // IsSetRotationSpawner says.
            const Quaternion turn = call.IsLookSpawnerRotation ? place.Value.Rotation() : Quaternion();
            commands.Add(summon,
                         LocalTransform{place.Position() + turn * Vector3::Forward() * call.SpawnDistance,
                                        call.IsSetRotationSpawner ? turn : Quaternion()},
                         PendingSummonedEntityNavigationSetup{}, AbilityEffectId{0, id.Value}, target, caster, owner,
                         targets);
            // Linked to the owner's group, not to that of the effect.
            commands.Append(owner.Value, LinkedEntity{summon});
        });
    }
};

// Spawns a ring of copies. Their number is a stat of the target.
struct EntitySpawnerAmountBaseOnStat {
    Name StatName;
    EntitySpawner Spawner; // template of the spawner, except the number of copies
};

// Overwrites the live spawner with the template in each update and puts in the present number, so
// a change of the stat shows in the next update. Changes made to the EntitySpawner elsewhere are
// lost here; lasting settings belong in the template.
struct EntitySpawnerAmountBaseOnStatSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>.Last();

    void OnUpdate() override {
        ForEach([&](const EntitySpawnerAmountBaseOnStat& settings, const AffectedTargetComponent& target,
                    EntitySpawner& spawner) {
            const StatHashMap* stats = world.Find<StatHashMap>(target.Value);
            const StatDataElement* stat = stats ? stats->Find(settings.StatName) : nullptr;
            // Without the stat the spawner stays as it is: at first the idle one from the
            // converter, later the one with the last known number.
            if (!stat) return;
            const float amount = stat->CurrentValue();
            // NaN would pass through clamp, and casting it to int is undefined, so numbers that
            // aren't finite become 0. Fractions are cut off: 3.9 gives 3 copies, -2 gives 0, 5000
            // gives 1000.
            const int count = std::isfinite(amount) ? static_cast<int>(std::clamp(amount, 0.f, 1000.f)) : 0;
            spawner = settings.Spawner;
            // Equal ends leave nothing to chance: the number is exactly the stat's.
            spawner.AmountRange = {count, count};
        });
    }
};

// Builds the entity that is copied for each spawn, from the components in the ability's data. As a
// child it is tied to its effect. Both converters below use it, and everything is recorded in the
// caller's buffer.
Entity BuildTemplate(CommandBuffer& commands, Entity effect, const EntityData& summon) {
    const Entity prefab = AbilityActionEntityPrefabFactory().CreateEntity(commands, summon.components);
    commands.Add(prefab, Parent{effect});
    return prefab;
}

struct SpawnSummonedEntityAuthoring : IAbilityActionComponentConverter {
    float SpawnChance = 1, SpawnDistance = 1.5f;
    bool IsLookSpawnerRotation = true, IsSetRotationSpawner = true;
    std::optional<EntityData> EntityPrefab;

    // Refuses incomplete data on reading. Convert relies on this when it dereferences the optional
    // without a check.
    void OnRead() {
        if (!EntityPrefab) throw Error("SpawnSummonedEntityAuthoring has no EntityPrefab");
    }
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, SpawnSummonedEntity{BuildTemplate(commands, entity, *EntityPrefab), SpawnChance,
                                                 SpawnDistance, IsLookSpawnerRotation, IsSetRotationSpawner});
    }
    REFLECT(SpawnSummonedEntityAuthoring, SpawnChance, SpawnDistance, IsLookSpawnerRotation, IsSetRotationSpawner,
            EntityPrefab)
};

struct EntitySpawnerAmountBaseOnStatAuthoring : IAbilityActionComponentConverter {
    float SpawnChance = 1;
    bool IsDrop = false, IsSetChild = false, IsLookSpawnerRotation = false, IsResetRotationAfterSpawn = false,
         IsSetRotationSpawner = true;
    float SpawnerRadius = 0;
    int Clockwise = 1;
    Name StatName;
    SimpleFloatRange StartAngleRange, AngleStepRange, PositionStepRange; // angles in degrees
    std::optional<EntityData> EntityPrefab;
    bool AttachToAffectedTarget = true;

    // An unnamed stat would never be found, and the spawner would stay idle without a message; so
    // it is refused here along with a missing template.
    void OnRead() {
        if (!EntityPrefab || StatName == Name())
            throw Error("EntitySpawnerAmountBaseOnStatAuthoring needs an EntityPrefab and a StatName");
    }
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // The data has degrees and the spawner gets radians: 180 becomes about 3.14.
        // PositionStepRange isn't an angle and is passed on unchanged.
        auto radians = [](SimpleFloatRange range) {
            return SimpleFloatRange{range.min * DegToRad, range.max * DegToRad};
        };
        // The values are given by position, so their order must follow the fields of
        // EntitySpawner; a new field there must be added here at the same place. The number of
        // copies is left open for the system to fill in.
        commands.Add(entity, EntitySpawnerAmountBaseOnStat{StatName,
                                                           {BuildTemplate(commands, entity, *EntityPrefab),
                                                            SpawnChance,
                                                            IsDrop,
                                                            IsSetChild,
                                                            IsLookSpawnerRotation,
                                                            IsResetRotationAfterSpawn,
                                                            false,
                                                            IsSetRotationSpawner,
                                                            SpawnerRadius,
                                                            {},
                                                            radians(StartAngleRange),
                                                            radians(AngleStepRange),
                                                            PositionStepRange,
                                                            0,
                                                            Clockwise}});
        // Must be present from the start: the system's query asks for an EntitySpawner and would
        // otherwise never match this entity. A chance of 0 and a range of 0 keep it idle.
        commands.Add(entity, EntitySpawner{.SpawnChance = 0, .AmountRange = {0, 0}}); // until the number is known
        if (AttachToAffectedTarget) commands.Add(entity, Foundation::AttachToAffectedTarget{});
    }
    REFLECT(EntitySpawnerAmountBaseOnStatAuthoring, SpawnChance, IsDrop, IsSetChild, IsLookSpawnerRotation,
            IsResetRotationAfterSpawn, IsSetRotationSpawner, SpawnerRadius, Clockwise, StatName, StartAngleRange,
            AngleStepRange, PositionStepRange, EntityPrefab, AttachToAffectedTarget)
};

// ---- Navigation

// Adds a navigation agent with the current stat "MovementSpeed". A summon without speed becomes an obstacle.
void LetWalk(CommandBuffer& commands, Entity who, const StatHashMap& stats, const SummonedEntityAgentNavigation& how,
             bool isWalker) {
    // An obstacle needs only its radius; the other settings don't matter for it.
    if (!isWalker) return AgentNavigationUtils::SetupAgentBody(commands, who, how.Radius);
    // A missing rotation speed, or one of 0 or less, is replaced by 8 below.
    const float turning = stats.Current(StatName::RotateSpeed);
    AgentNavigationUtils::SetupAgentNavigation(commands, who,
                                               {.MovementSpeed = stats.Current(StatName::MovementSpeed),
                                                .RotateSpeed = turning > 0 ? turning : 8,
                                                .Radius = how.Radius,
                                                .AutoRepath = how.AutoRepath,
                                                .IgnoreUnitCollision = how.IgnoreUnitCollision,
                                                .AgentTypeId = how.AgentTypeId});
    // Recorded after the setup, since an earlier removal couldn't take away a path that the setup
    // adds.
    if (how.IgnoreNavMeshPath) commands.Remove<NavMeshPath>(who);
}

// For summons with navigation settings of their own. The settings are removed once applied, and an
// entity that already has an AgentBody is left alone, so that a running agent isn't set up anew.
struct SetupSummonedEntityAgentNavigationSystem final : System {
    static constexpr auto Order = In<PresentationGroup>.After<BeginPresentation>();

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<Without<AgentBody>>(
            [&](Entity who, const SummonedEntityAgentNavigation& how, const StatHashMap& stats) {
                // A speed of exactly 0 makes an obstacle here.
                LetWalk(commands, who, stats, how, stats.Current(StatName::MovementSpeed) > 0);
                commands.Remove<SummonedEntityAgentNavigation>(who);
            });
    }
};

// For summons without settings of their own: they get the defaults. The query excludes
// SummonedEntityAgentNavigation, so the two systems don't both set up the same summon.
struct SetupSummonedEntityNavigationSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<PendingSummonedEntityNavigationSetup>, Without<SummonedEntityAgentNavigation, AgentBody>>(
            [&](Entity who, const StatHashMap& stats) {
                // Find tells a missing stat from one that is 0. Without the stat, or with a
                // negative speed, the summon becomes an obstacle; with a speed of 0 it still gets
                // an agent.
                const StatDataElement* speed = stats.Find(StatName::MovementSpeed);
                LetWalk(commands, who, stats, {}, speed && speed->CurrentValue() >= 0);
                commands.Remove<PendingSummonedEntityNavigationSetup>(who);
            });
    }
};

struct JoinAffectedTargetFollowFormation { // only data: no system uses it yet
    float Distance = 0, DelayDrag = 0;
    REFLECT(JoinAffectedTargetFollowFormation, Distance, DelayDrag)
};

struct TimedSummonLifetimeConverter : IAbilityActionComponentConverter {
    float Value = 15;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, TimedSummonLifetime{Value});
    }
    REFLECT(TimedSummonLifetimeConverter, Value)
};

} // namespace

// ---- End of life. A summon that is casting may finish first, up to a limit.

struct TimedSummonLifetimeSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>;
    // Seconds that a busy summon may live beyond its time. With a life time of 12 it dies at 12 if
    // it is idle, and at 20 at the latest.
    static constexpr float ExpiredCastingGraceTime = 8;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        // The casting tag is taken as a pointer, so it is optional: summons that don't have it are
        // matched too and count as not casting.
        ForEach([&](Entity who, TimedSummonLifetime& life, const CasterStopActivateAbilityTag* casting) {
            // The time runs on below zero, and the negative part measures how long the summon has
            // overstayed.
            if ((life.RemainingTime -= Time().Delta) > 0) return;
            // Requested as soon as the time is up, even if the summon may still finish. The check
            // keeps the request from being added again in each frame of the grace time.
            if (!world.Has<ForceCancelQueuedAbility>(who)) commands.Add(who, ForceCancelQueuedAbility{});
            // A summon on its way to its target's side is also allowed to finish.
            const bool isBusy =
                (casting && casting->RemainCastingTime > 0) || world.Has<SummonedEntityMovingToAffectedTargetSide>(who);
            if (!isBusy || life.RemainingTime <= -ExpiredCastingGraceTime) commands.AddSwitched(who, DeathTag{}, true);
        });
    }
};

void InstallSummons(Container& project) {
    auto& systems = project.Resolve<SystemList>();
    RegisterMinions(systems);
    systems.Add<EntitySpawnerAmountBaseOnStatSystem, SetupSummonedEntityAgentNavigationSystem,
                SetupSummonedEntityNavigationSystem, SpawnSummonedEntitySystem, TimedSummonLifetimeSystem>();
    // These words are the type names used in the table "Ability", such as "TimedSummonLifetime+_".
    // Changing one here means changing the data as well.
    CombatWords()
        .Add<ActionWord<JoinAffectedTargetFollowFormation>>("JoinAffectedTargetFollowFormation+_")
        .Add<ActionWord<SummonedEntityAgentNavigation>>("SummonedEntityAgentNavigationAuthoring")
        .Add<EntitySpawnerAmountBaseOnStatAuthoring>("EntitySpawnerAmountBaseOnStatAuthoring")
        .Add<SpawnSummonedEntityAuthoring>("SpawnSummonedEntityAuthoring")
        .Add<TimedSummonLifetimeConverter>("TimedSummonLifetime+_");
}

} // namespace Game
