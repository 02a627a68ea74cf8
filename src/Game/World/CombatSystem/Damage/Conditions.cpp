// Visuals of conditions (burning, slowed, stunned, shielded), whatever ability caused them.

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/VisualController.h"
#include "Kit/SoundManager/AudioManager.h"

namespace Game {

namespace {

// Each condition is one bit, so several fit into one byte and changes can be found with XOR.
enum Condition : uint8_t { Stunned = 1, Burning = 2, Slowed = 4, Shielded = 8 };

struct ConditionLook {
    Condition Which;
    std::string_view View, Sound;
    bool IsAtHead = false;
    Color Tint;
};
const ConditionLook Looks[] = {{Stunned, "State_Stun", "stun_ring", true},
                               {Burning, "State_Burn", "", false, {1, 0.77f, 0.6f, 1}},
                               {Slowed, "State_Slow", "", false, {0.66f, 0.78f, 1, 1}},
                               {Shielded, "State_Shield", "shield_up"}};

struct SeenConditions { // on a unit: the conditions that its view shows
    // OfEffects is collected anew in each update, OfStats is kept until the stats change again,
    // and Shown is what was last passed to the view.
    uint8_t OfEffects = 0, OfStats = 0, Shown = 0;
};

struct ShowConditionsSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        // Effects are polled: when one is gone, nothing sets its bit again and the condition ends.
        ForEach([](SeenConditions& seen) { seen.OfEffects = 0; });
        ForEach<With<StunComponent, Duration>>(
            [&](const AffectedTargetComponent& target) { Of(target.Value).OfEffects |= Stunned; });
        ForEach<With<PeriodEffect, DealDamageTag, Duration>>(
            [&](const AffectedTargetComponent& target) { Of(target.Value).OfEffects |= Burning; });
        ForEach<With<ViewLink<VisualController>>, Changed<StatHashMap>>([&](Entity who, const StatHashMap& stats) {
            const StatDataElement* speed = stats.Find(StatName::MovementSpeed);
            // A BonusRunTimePercent of 0.8 counts as slowed, while 0.995 is close enough to 1 not
            // to.
            const uint8_t now = (speed && speed->BonusRunTimePercent < 0.99f ? Slowed : 0) |
                                (stats.Current(StatName::Shield) > 0 ? Shielded : 0);
            // Units without a condition don't get the component. Those that have it are also
            // updated with 0, or the look would stay on.
            if (now || world.Has<SeenConditions>(who)) Of(who).OfStats = now;
        });
        ForEach([](SeenConditions& seen, const ViewLink<VisualController>& figure) {
            const uint8_t now = seen.OfEffects | seen.OfStats;
            // Without a figure Shown isn't updated, so the difference is still there once a figure
            // exists.
            if (now == seen.Shown || !figure.Value) return;
            for (const ConditionLook& look : Looks) {
                // If Shown is 2 and now is 6, they differ in 4: only Slowed is switched, and
                // Burning isn't started again.
                if (!((now ^ seen.Shown) & look.Which)) continue;
                const bool isOn = now & look.Which;
                figure.Value->ShowCondition(look.View, isOn, look.IsAtHead, look.Tint);
                AudioManager* audio = AudioManager::Instance();
                if (isOn && audio && !look.Sound.empty()) audio->PlaySound(look.Sound);
            }
            seen.Shown = now;
        });
    }

private:
    SeenConditions& Of(Entity who) {
        // Stands in when the target no longer exists, so callers can write without a check. It
        // belongs to no entity, so its bits are never shown.
        static SeenConditions nobody;
        if (!world.Exists(who)) return nobody;
        if (!world.Has<SeenConditions>(who)) world.Add(who, SeenConditions{});
        return world.Edit<SeenConditions>(who);
    }
};

} // namespace

void RegisterConditions(SystemList& systems) { systems.Add<ShowConditionsSystem>(); }

} // namespace Game
