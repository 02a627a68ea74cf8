// Stacking of status effects: a further one is counted, extends the first, or is refused at `MaxStack`.

#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Game/World/CombatSystem/Activation/Systems.h"
#include "Game/World/CommonSystems/Hits.h"

namespace Game {

namespace {

// On a counted effect. A clean-up component: it outlives the effect until the count is corrected.
struct CountedStack {
    using Kind = Cleanup;
    // The fields repeat what the count was made with, so that it can be corrected when the
    // effect's other components are no longer there.
    Entity Target;
    Name StatusEffectName;
    bool IsNegativeEffect = false;
    bool IsSingleInstance = false;
};

// The pointer leads into the buffer and is valid only until the buffer grows or an element is
// removed.
StackCountComponent* FindStack(Buffer<StackCountComponent>& stacks, Name name) {
    auto found = std::ranges::find(stacks, name, &StackCountComponent::StatusEffectName);
    return found == stacks.end() ? nullptr : &*found;
}

// Only recorded for the hero: nothing reads, and so empties, the list of others.
void Tell(World& world, Entity target, const StatusEffectChangeElement& change) {
    if (!world.Has<CharacterTag>(target)) return;
    world.Ensure<StatusEffectChangeElement>(target).push_back(change);
    world.AddSwitched(target, OnStatusEffectChangeTag{}, true);
}

// StackedComponent marks effects that were counted, so each one goes through Count once.
struct AbilityStackSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.First();

    void OnUpdate() override {
        ForEach<With<Duration>, Without<StackedComponent>>(
            [&](Entity effect, const AffectedTargetComponent& affected, const StatusEffectComponent& status) {
                // Status is passed as a copy, so it stays usable while Count changes the
                // components of the effect.
                if (world.Exists(affected.Value)) Count(effect, affected.Value, StatusEffectComponent(status));
            });
    }

private:
    void Count(Entity effect, Entity target, const StatusEffectComponent& status) {
        auto& stacks = world.Ensure<StackCountComponent>(target);
        StackCountComponent* stack = FindStack(stacks, status.StatusEffectName);
        // A new entry starts at 0 with this effect as its holder; the common path below raises it
        // to 1.
        if (!stack) stack = &stacks.emplace_back(StackCountComponent{effect, status.StatusEffectName, 0});
        const Entity first = stack->StatusEffectEntity;
        const bool isRunning = world.IsOn<Duration>(first) && world.Has<StatusEffectComponent>(first);
        // A single instance whose holder has ended starts over, even if the old count was not
        // corrected yet.
        if (status.IsSingleInstance && !isRunning) stack->StackCount = 0;
        // A `MaxStack` below 1 means no limit. With 3, the fourth effect is refused: it is not
        // counted, not reported, and does not extend a single instance either.
        if (status.MaxStack >= 1 && stack->StackCount >= status.MaxStack) return RequestDeferredDestroy(world, effect);

        const bool isRefreshed = status.IsSingleInstance && stack->StackCount > 0;
        ++stack->StackCount;
        if (!isRefreshed) stack->StatusEffectEntity = effect;
        // Copied now, so the report below does not depend on the pointer after components have
        // been added.
        const StackCountComponent counted = *stack;
        float seconds = world.Get<Duration>(effect).Value;
        if (isRefreshed) {
            // Restores the full length of the running effect, not that of the new one: with 1.2 of
            // 5 seconds left, it returns to 5. The new effect is destroyed without a CountedStack,
            // so its end lowers no count.
            seconds = world.Get<Duration>(first).OriginValue;
            world.AddSwitched(first, Duration{seconds, seconds}, true);
            RequestDeferredDestroy(world, effect);
        } else {
            world.Add(effect, StackedComponent{});
            world.Add(effect,
                      CountedStack{target, status.StatusEffectName, status.IsNegativeEffect, status.IsSingleInstance});
        }
        Tell(world, target, {counted, seconds, false, status.IsNegativeEffect, status.IsSingleInstance});
    }
};

struct AbilityReduceStackSystem final : System {
    // Has to run before the clean-up of ability entities, while the ended effect can still be
    // matched and its count corrected.
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.Before<CleanupUnusedAbilityEntitiesSystem>();

    void OnUpdate() override {
        ForEach<Without<Duration>>([&](Entity effect, const CountedStack& counted) {
            // Copied because the component it refers to is removed two lines below.
            const CountedStack ended = counted;
            world.Remove<StackedComponent>(effect);
            world.Remove<CountedStack>(effect);
            auto* stacks = world.TryEdit<StackCountComponent>(ended.Target);
            StackCountComponent* stack = stacks ? FindStack(*stacks, ended.StatusEffectName) : nullptr;
            // Only the effect that holds a single instance may end its stack; an older one must
            // not clear the count of its successor.
            if (!stack || (ended.IsSingleInstance && stack->StatusEffectEntity != effect)) return;
            // Refreshes raised the count without leaving effects of their own, so a single
            // instance at 3 falls to 0 at once. Otherwise 3 becomes 2.
            stack->StackCount = ended.IsSingleInstance ? 0 : std::max(stack->StackCount - 1, 0);
            const StackCountComponent left = *stack;
            // The last entry takes the place of the finished one, so the order of the buffer is
            // not kept. `left` was copied before, since `stack` then shows another effect or
            // nothing.
            if (left.StackCount == 0) {
                *stack = stacks->back();
                stacks->pop_back();
            }
            Tell(world, ended.Target, {left, 0, true, ended.IsNegativeEffect, ended.IsSingleInstance});
        });
    }
};

} // namespace

void RegisterStacks(SystemList& systems) { systems.Add<AbilityReduceStackSystem, AbilityStackSystem>(); }

} // namespace Game
