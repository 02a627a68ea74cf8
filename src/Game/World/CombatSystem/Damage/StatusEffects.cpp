// Status effects by name: reports those of the hero to screens, lets abilities
// wait for a number of stacks, and removes them.

#include "Engine/Inject/SignalBus.h"
#include "Foundation/EntityCore/GlobalRandom.h"
#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

namespace {

// Handles status effects by name through requests, waits and reports that are all components on
// entities. A removal request names its target with AffectedTargetComponent; both removal systems
// pass a name to EndStatusEffects, which ends the matching effects through the EndSimulation
// command buffer. The waiting system reads the caster's stack counts and completes a trigger once
// one is high enough. The presentation system empties the change buffer of the character and sends
// its content out as one signal.
struct RemoveAllStatusEffectByNameComponent {
    Name StatusEffectName;
    REFLECT(RemoveAllStatusEffectByNameComponent, StatusEffectName)
};
struct RemoveRandomStatusEffectComponent {
    // Compared for equality, so false picks only among effects not marked as negative, not among
    // all effects.
    bool IsNegativeEffect = false;
    REFLECT(RemoveRandomStatusEffectComponent, IsNegativeEffect)
};
// Met while the caster has that many stacks.
struct TriggerByStatusEffect {
    Name StatusEffectName;
    // Tested as StackCount >= Amount, so even with 0 the caster needs an entry of that name.
    int Amount = 0;
    REFLECT(TriggerByStatusEffect, StatusEffectName, Amount)
};

class StatusEffectPresentationSystem final : public System {
public:
    static constexpr auto Order = In<WayfarSimulationGroup>;

    explicit StatusEffectPresentationSystem(const SignalBus& signals) : signals(signals) {}

    void OnUpdate() override {
        ForEach<With<CharacterTag, OnStatusEffectChangeTag>>(
            [&](Buffer<StatusEffectChangeElement>& changes, Switch<OnStatusEffectChangeTag> changed) {
                // The signal gets its own copy, since the buffer is cleared next. Without the
                // clearing, old changes would go out again with the next ones; without switching
                // the tag off, the character would be visited again with nothing new. Both are
                // done before the signal is fired.
                cachedSignal.Value.assign(changes.begin(), changes.end());
                changes.clear();
                changed.Off();
                signals.Fire(cachedSignal);
            });
    }

private:
    // Held by reference, so the bus must outlive this system.
    const SignalBus& signals;
    StatusEffectPresentationSignal cachedSignal;
};

// Ends all counted effects of that name on the target.
template<class Walk> void EndStatusEffects(Walk&& effects, CommandBuffer& commands, Entity target, Name name) {
    // The parameters of this callback decide which components the caller's ForEach asks for. The
    // walk comes in as a callable because ForEach belongs to System and this is a free function.
    effects([&](Entity effect, const StatusEffectComponent& status, const AffectedTargetComponent& affected,
                const Duration& duration) {
        if (affected.Value == target && status.StatusEffectName == name) EndDuration(commands, effect, duration);
    });
}

struct RemoveAllStatusEffectByNameSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](const AffectedTargetComponent& target, const RemoveAllStatusEffectByNameComponent& request) {
            EndStatusEffects([&](auto end) { ForEach<With<StackedComponent>>(end); }, commands, target.Value,
                             request.StatusEffectName);
        });
    }
};

// Each name has the same probability, whatever its number of stacks.
struct RemoveRandomStatusEffectSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        // The seed comes from the elapsed time: at 2.5 seconds it is 250001. The first number
        // drawn from it is discarded.
        RandomStream random(static_cast<uint32_t>(static_cast<uint64_t>(Time().Elapsed * 100000)) + 1);
        random.Draw();
        ForEach([&](const AffectedTargetComponent& target, const RemoveRandomStatusEffectComponent& request) {
            const auto* stacks = world.Find<StackCountComponent>(target.Value);
            names.clear();
            // Adds one candidate for each matching entry and ignores its StackCount. A target
            // without the component leaves the list empty, and entries whose effect entity has no
            // StatusEffectComponent are passed over.
            for (size_t i = 0; stacks && i < stacks->size(); ++i) {
                const auto* status = world.Find<StatusEffectComponent>((*stacks)[i].StatusEffectEntity);
                if (status && status->IsNegativeEffect == request.IsNegativeEffect)
                    names.push_back((*stacks)[i].StatusEffectName);
            }
            // Ends only this request. The index below needs at least one name.
            if (names.empty()) return;
            const Name chosen = names[random.NextInt(static_cast<int>(names.size()))];
            EndStatusEffects([&](auto end) { ForEach<With<StackedComponent>>(end); }, commands, target.Value, chosen);
        });
    }

private:
    // Scratch list shared by all requests, hence cleared at the start of each.
    std::vector<Name> names;
};

struct WaitTriggerByStatusEffectSystem final : System {
    static constexpr auto Order = In<AbilityTimelineGroup>;

    void OnUpdate() override {
        ForEach([&](Entity trigger, const TriggerByStatusEffect& wait, const CasterComponent& caster) {
            const auto* stacks = world.Find<StackCountComponent>(caster.Value);
            // A caster without stack counts does not meet the condition; the trigger stays and is
            // tested again on the next update.
            const bool isMet =
                stacks && std::ranges::any_of(*stacks, [&](const StackCountComponent& stack) {
                    return stack.StatusEffectName == wait.StatusEffectName && stack.StackCount >= wait.Amount;
                });
            if (isMet) CompleteTrigger<TriggerByStatusEffect>(world, trigger);
        });
    }
};

} // namespace

void RegisterStatusEffects(SystemList& systems) {
    systems.Add<RemoveAllStatusEffectByNameSystem, RemoveRandomStatusEffectSystem, StatusEffectPresentationSystem,
                WaitTriggerByStatusEffectSystem>();
    CombatWords()
        .Add<ActionWord<RemoveAllStatusEffectByNameComponent>>("RemoveAllStatusEffectByNameComponent+_")
        .Add<ActionWord<RemoveRandomStatusEffectComponent>>("RemoveRandomStatusEffectComponentAuthoring")
        .Add<ActionWord<StatusEffectComponent>>("StatusEffectComponentAuthoring")
        .Add<ActionWord<StatusEffectTag>>("StatusEffectTag+_")
        .Add<Sets<TriggerByStatusEffect, ITriggerConditionActionConverter>>("TriggerByStatusEffect+_");
}

} // namespace Game
