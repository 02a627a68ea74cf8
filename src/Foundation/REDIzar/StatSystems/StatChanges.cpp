// Reports stat changes: to systems in the same frame, to views in the next. Also keeps Health within MaxHealth, and its
// share when MaxHealth changes.

#include "Foundation/EntityCore/ViewEvents.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"

namespace Foundation {

// Reports stat changes through a buffer and an enableable tag on each entity with stats. Dirty
// stats are copied into the buffer and the tag is switched on; the scaling and clamping systems
// then react to the buffer, views get the same entries as events, and the last system empties the
// buffer and switches the tag off. Health written by scaling or clamping becomes dirty again after
// the copy was made, so it is reported by the next pass.
struct CleanupOnStatChangeEventSystem;

// Adds the buffers for change reports to all entities with stats.
struct InitializeStatComponentsSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        // The missing buffer marks an entity as new, so each is set up once. The tag starts off
        // because NotifyStatChangeEventSystem only visits entities whose tag is off.
        ForEach<With<StatHashMap>, Without<StatChangeElement>>([&](Entity who) {
            commands.SetBuffer<StatChangeElement>(who);
            commands.AddSwitched(who, OnStatChangeTag{}, false);
        });
    }
};

struct NotifyStatChangeEventSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.After<CalculateAddedStatValueSystem>();

    void OnUpdate() override {
        ForEach<Changed<StatHashMap>, Off<OnStatChangeTag>>(
            [](StatHashMap& stats, Buffer<StatChangeElement>& changes, Switch<OnStatChangeTag> reported) {
                for (auto& [name, stat] : stats.Value) {
                    if (!stat.IsDirty) continue;
                    // Copied before the flag is cleared: once IsDirty is false, the next setter
                    // overwrites OldCurrentValue, which readers of the report need.
                    changes.push_back({stat});
                    stat.IsDirty = false;
                }
                if (!changes.empty()) reported.On();
            });
    }
};

// When MaxHealth changes, Health keeps its share of it.
struct ScaleHealthOnMaxHealthChangeSystem final : System {
    // Runs before the clamp so that Health is compared with MaxHealth after scaling.
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<NotifyStatChangeEventSystem>().Before<ClampHeathStatSystem>();

    void OnUpdate() override {
        ForEach<With<OnStatChangeTag>>([&](Entity who, const Buffer<StatChangeElement>& changes, const StatHashMap&) {
            for (const StatChangeElement& change : changes) {
                float before = change.Value.OldCurrentValue, now = change.Value.CurrentValue();
                // A former maximum of 0 or less has no share to keep and would break the division
                // below; the negated comparison also rejects NaN.
                if (change.Value.StatName != StatName::MaxHealth || !(before > 0) || Approximately(before, now))
                    continue;
                if (StatDataElement* health = world.Edit<StatHashMap>(who).Find(StatName::Health)) {
                    // With 50 Health and MaxHealth going from 100 to 200, this sets 200 * (50 /
                    // 100) = 100.
                    health->SetBaseValue(now * (health->CurrentValue() / before));
                }
            }
        });
    }
};

struct ClampHeathStatSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.After<NotifyStatChangeEventSystem>();

    void OnUpdate() override {
        ForEach<With<OnStatChangeTag>>(
            [&](Entity who, const Buffer<StatChangeElement>& changes, const StatHashMap& stats) {
                bool concerned = std::any_of(changes.begin(), changes.end(),
                                             [](auto& change) { return change.Value.StatName == StatName::Health; });
                const StatDataElement *health = stats.Find(StatName::Health), *max = stats.Find(StatName::MaxHealth);
                // Only a reported Health change leads to a clamp. A report of MaxHealth alone is
                // left to the scaling system.
                if (!concerned || !health || !max || !(health->CurrentValue() > max->CurrentValue())) return;
                world.Edit<StatHashMap>(who).SetStatValue(StatName::Health, max->CurrentValue());
            });
    }
};

struct SyncStatViewSystem final : System {
    // Must run before the cleanup, which empties the buffer read here.
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.Before<CleanupOnStatChangeEventSystem>();

    void OnUpdate() override {
        ForEach<With<OnStatChangeTag, ListenerCollector>>([&](Entity who, const Buffer<StatChangeElement>& changes) {
            for (const StatChangeElement& change : changes)
                EventViewExtension::TryEnqueueViewEvent(world, who, ChangeStatEvent{change.Value});
        });
    }
};

struct CleanupOnStatChangeEventSystem final : System {
    static constexpr auto Order = In<AbilityCleanupSystemGroup>.Before<CleanupUnusedAbilityEntitiesSystem>();

    void OnUpdate() override {
        ForEach<With<OnStatChangeTag>>([](Buffer<StatChangeElement>& changes, Switch<OnStatChangeTag> reported) {
            // Both steps belong together: old entries would be reported twice, and a tag left on
            // would keep NotifyStatChangeEventSystem from visiting the entity again.
            changes.clear();
            reported.Off();
        });
    }
};

void RegisterStatChanges(SystemList& systems) {
    systems.Add<InitializeStatComponentsSystem, NotifyStatChangeEventSystem, ScaleHealthOnMaxHealthChangeSystem,
                ClampHeathStatSystem, SyncStatViewSystem, CleanupOnStatChangeEventSystem>();
}

} // namespace Foundation
