// Spreads aggro: a hit enemy alerts the others of its spawner. In town all enemies lose the hero.

#include "Engine/Physics/Physics.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/HeroTrigger.h"
#include "Game/World/CommonSystems/Hits.h"
#include "Game/World/EnemyLogic/EnemyLogic.h"

namespace Game {

namespace {

// Alerts an enemy that was hit. Runs after the steps that compute the damage.
struct EnemyAggroOnAttackSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.After<WriteLastDamageTakenSystem>();

    void OnUpdate() override {
        // Periodic damage, such as burning, only counts when it is applied.
        ForEach<Without<EndTimeComponent>>([&](const DealDamageTag& damage, const AffectedTargetComponent& target) {
            const auto* mind = world.Find<EnemyAggroComponent>(target.Value);
            if (damage.OutputDamage <= 0 || !mind || world.IsOn<AggroStateTag>(target.Value) ||
                world.IsOn<ReturnGuardStateTag>(target.Value))
                return;
            CommandBuffer& commands = Commands<EndSimulation>();
            // Switch off all states: another system may change the state before playback,
            // and with two states the AI does nothing.
            commands.Switch<AggroStateTag>(target.Value, false);
            commands.Switch<RepositionStateTag>(target.Value, false);
            commands.Switch<GuardStateTag>(target.Value, false);
            commands.Switch<ReturnGuardStateTag>(target.Value, false);
            commands.Switch<NoticingStateTag>(target.Value, true);
            EnemyAggroComponent alert = *mind;
            alert.CurrentGuardTime = alert.GuardThreshold - 0.1f; // 0.1 s until it attacks
            commands.Add(target.Value, alert);
            commands.AddSwitched(target.Value, AggroAlertSourceTag{alert.SpawnPointId}, true);
        });
    }
};

// Alerts all idle enemies of the same spawner, at any distance.
struct PoiAggroPropagationSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>.After<EnemyAggoSystem>();

    void OnUpdate() override {
        alarms.clear();
        ForEach([&](Entity who, const AggroAlertSourceTag& alarm) {
            if (!alarm.SpawnPointId.Empty()) alarms.push_back(alarm.SpawnPointId);
            Commands<BeginInitialization>().Switch<AggroAlertSourceTag>(who, false);
        });
        if (alarms.empty()) return;
        ForEach<Without<AggroStateTag, NoticingStateTag, ReturnGuardStateTag, DisableAggroTag, DeathTag>>(
            [&](Entity who, const EnemyAggroComponent& mind) {
                if (!world.IsOn<GuardStateTag>(who) && !world.IsOn<RepositionStateTag>(who)) return;
                if (std::ranges::find(alarms, mind.SpawnPointId) == alarms.end()) return;
                CommandBuffer& commands = Commands<BeginInitialization>();
                commands.Switch<GuardStateTag>(who, false);
                commands.Switch<RepositionStateTag>(who, false);
                commands.Switch<AggroStateTag>(who, true);
                ForEach<With<TriggerEnterCasterAggro>>([&](Entity trigger, const CasterComponent& owner) {
                    if (owner.Value == who) CompleteTrigger<TriggerOnCasterAggro>(commands, trigger);
                });
            });
    }

private:
    std::vector<Name> alarms;
};

// When the hero enters a town, all enemies that chase him return home.
struct EnemyReturnWhenPlayerReachTown final : System {
    static constexpr auto Order = In<WayfarFixedUpdateGroup>;

    void OnUpdate() override {
        ForEach<With<TownComponent, OnStatefulTriggerTag>>(
            [&](Entity town, const Buffer<StatefulTriggerEvent>& events) {
                if (!HeroEnters(world, town, events)) return;
                ForEach<With<EnemyAggroComponent, AggroStateTag>>([&](Entity enemy) {
                    Commands<BeginInitialization>().Switch<AggroStateTag>(enemy, false);
                    Commands<BeginInitialization>().Switch<ReturnGuardStateTag>(enemy, true);
                });
            });
    }
};

} // namespace

void RegisterCrowd(SystemList& systems);
void RegisterEnemyAi(SystemList& systems);

void InstallEnemyLogic(Container& project) {
    auto& systems = project.Resolve<SystemList>();
    RegisterCrowd(systems);
    RegisterEnemyAi(systems);
    systems.Add<EnemyAggroOnAttackSystem, PoiAggroPropagationSystem, EnemyReturnWhenPlayerReachTown>();
}

} // namespace Game
