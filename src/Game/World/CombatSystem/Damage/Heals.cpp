// Healing without hits: by stacks of a buff, and by enemies that heal others.

#include "Engine/Base/Log.h"
#include "Engine/Entities/Transform.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/ViewSystems/FightEffects.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/VisualController.h"

namespace Game {

namespace {

// Heals entities along two paths that share nothing. For the first, the converter puts a rule and
// a modifier buffer on an ability effect, and a system later swaps the Health changes in that
// buffer for one amount computed from the target's buff stacks; it has to run after the buffer is
// aggregated and before it is applied. For the second, enemies that cast a healing ability become
// healers, whose cooldowns run down each frame and who write health straight into an ally's stats.
// The list of wounded allies is built at most once per frame and shared by the healers of that
// frame.
struct ConvertStackStatToHealComponent {
    Name StatusEffectName;
    // With the defaults, 20 stacks heal 0.2 of MaxHealth, and from 50 stacks on the cap of 0.5
    // holds.
    float HpPerStack = 0.01f, MaxHealRatio = 0.5f; // shares of the target's MaxHealth
    REFLECT(ConvertStackStatToHealComponent, StatusEffectName, HpPerStack, MaxHealRatio)
};
struct ConvertStackStatToHealConverter : ActionWord<ConvertStackStatToHealComponent> {
    void Convert(CommandBuffer& commands, Entity entity) const override {
        Sets::Convert(commands, entity);
        // The system below matches only entities with this buffer, so an effect without modifiers
        // of its own needs it too.
        commands.EnsureBuffer<ModifierAggregatorData>(entity);
    }
    REFLECT_DERIVED(ConvertStackStatToHealConverter, ConvertStackStatToHealComponent)
};

struct ConvertStackStatToHealSystem final : System {
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<AggregateStatModifierSystem>().Before<ApplyInstantStatModifierSystem>();

    void OnUpdate() override {
        // The filter looks at the buffer, so a change of the stack count alone does not bring an
        // effect back here.
        ForEach<With<HealingTag>, Changed<ModifierAggregatorData>>([&](const AffectedTargetComponent& target,
                                                                       const ConvertStackStatToHealComponent& rule,
                                                                       Buffer<ModifierAggregatorData>& aggregates) {
            const float heal = HealOf(target.Value, rule);
            // Written as a negation so that NaN returns as well. Without a positive heal, the
            // Health entries already in the buffer stay as they are.
            if (!(heal > 0)) return;
            // The heal replaces earlier Health entries instead of joining them: entries of 30 and
            // 20 with a heal of 50 leave a single 50.
            aggregates.RemoveIf([](auto& change) { return change.TargetStat == StatName::Health; });
            aggregates.push_back({StatName::Health, heal});
        });
    }

    // Example: MaxHealth 200, HpPerStack 0.01 and 30 stacks give 200 * 0.3 = 60. If Health is 170,
    // only 30 is missing and 30 is returned.
    float HealOf(Entity target, const ConvertStackStatToHealComponent& rule) const {
        const auto* stacks = world.Find<StackCountComponent>(target);
        const StatHashMap* stats = world.Find<StatHashMap>(target);
        if (!stacks || !stats) return 0;
        int count = 0;
        // The target may hold several entries of the same status effect, and their counts add up.
        for (const StackCountComponent& stack : *stacks) {
            if (stack.StatusEffectName == rule.StatusEffectName) count += stack.StackCount;
        }
        const float most = stats->Current(StatName::MaxHealth);
        const float heal = most * std::min(rule.HpPerStack * static_cast<float>(count), rule.MaxHealRatio);
        const StatDataElement* health = stats->Find(StatName::Health);
        // Health above MaxHealth makes the difference negative, which the caller then drops.
        // Without a Health stat, the amount is not limited to what is missing.
        return health ? std::min(heal, most - health->CurrentValue()) : heal;
    }
};

// Healer enemies: at each interval, heals the ally with the lowest share of health.
struct HealerComponent {
    float HealRange = 8, HealCooldown = 3, HealAmount = 0;
    // Starts at 0, so a new healer may heal in the first update that reaches it.
    float CurrentCooldown = 0;
    REFLECT(HealerComponent, HealRange, HealCooldown, HealAmount, CurrentCooldown)
};

struct HealerSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        DetectHealersFromAbilities();
        bool isLookedFor = false;
        ForEach<Without<DeathTag>>([&](Entity who, HealerComponent& healer) {
            // Goes on falling below zero while nobody needs help, so the next wounded friend in
            // range is healed at once. The heal then sets the full HealCooldown, and the time
            // spent waiting is not credited.
            healer.CurrentCooldown -= Time().Delta;
            const auto* place = world.Find<WorldTransform>(who);
            const TeamOwnerId* team = world.Find<TeamOwnerId>(who);
            if (healer.CurrentCooldown > 0 || !place || !team) return;
            // The first healer that is ready builds the list and later ones reuse it. A frame in
            // which no healer is ready costs no search.
            if (!std::exchange(isLookedFor, true)) FindWounded();
            Wounded* friendInNeed = WeakestFriend(who, place->Position(), team->Value, healer.HealRange);
            if (!friendInNeed) return;
            healer.CurrentCooldown = healer.HealCooldown;
            StatHashMap& stats = world.Edit<StatHashMap>(friendInNeed->Who);
            const float most = stats.Current(StatName::MaxHealth);
            const float now = std::min(stats.Current(StatName::Health) + healer.HealAmount, most);
            stats.SetStatValue(StatName::Health, now);
            // Keeps the shared list up to date for the next healer of this frame: an ally raised
            // from 0.2 to 0.7 no longer comes before one at 0.5. The lower bound of 0.01 avoids a
            // division by zero.
            friendInNeed->Share = now / std::max(most, 0.01f);
            // The health is already written at this point, so a healer or friend without a view
            // only goes without its animation or effect.
            if (auto* figure = FindView<VisualController>(world, who)) figure->SetState("Attack", 1, 0, true);
            if (auto* figure = FindView<VisualController>(world, friendInNeed->Who))
                ShowEffect("fx_healbuff", {}, 2, &figure->skeletonAnimation->Owner());
        });
    }

private:
    // A copy of the values needed for the choice, so that healers do not have to search the world
    // again.
    struct Wounded {
        Entity Who;
        int Team = 0;
        Vector3 Place;
        float Share = 0; // of MaxHealth
    };

    void DetectHealersFromAbilities() {
        ForEach<Changed<AbilityId>>([&](const AbilityId& ability, const CasterComponent& caster) {
            const StatHashMap* stats = world.Find<StatHashMap>(caster.Value);
            // The search is case-sensitive and finds "Heal" anywhere in the id. An enemy that is
            // already a healer is passed over, which keeps its running cooldown.
            if (ability.Value.View().find("Heal") == std::string_view::npos || !stats ||
                !world.Has<EnemyTag>(caster.Value) || world.Has<HealerComponent>(caster.Value))
                return;
            const StatDataElement* power = stats->Find(StatName::Regen);
            // The Regen stat is read once, at this moment: 3 gives heals of 30, and a caster
            // without the stat gets 10 * 5 = 50.
            world.Add(caster.Value, HealerComponent{.HealAmount = 10 * (power ? power->CurrentValue() : 5)});
            Log::Info("HealerSystem: Added HealerComponent to caster entity {0} (ability: {1})", caster.Value.Index,
                      ability.Value);
        });
    }

    void FindWounded() {
        wounded.clear();
        ForEach<With<EnemyTag>, Without<DeathTag>>(
            [&](Entity who, const TeamOwnerId& side, const WorldTransform& place, const StatHashMap& stats) {
                const StatDataElement *health = stats.Find(StatName::Health), *most = stats.Find(StatName::MaxHealth);
                // An entity that lacks Health or MaxHealth counts as full and is left out.
                const float share = health && most ? health->CurrentValue() / std::max(most->CurrentValue(), 0.01f) : 1;
                if (share < 1) wounded.push_back({who, side.Value, place.Position(), share});
            });
    }

    // The result points into the list and holds until the next FindWounded, which refills it.
    Wounded* WeakestFriend(Entity healer, Vector3 from, int team, float range) {
        Wounded* weakest = nullptr;
        for (Wounded& one : wounded) {
            // Starting from a share of 1 excludes allies that an earlier healer has just filled
            // up. Of equal shares the first one found wins. Distances are compared squared, so a
            // range of 8 becomes 64.
            if (one.Share < (weakest ? weakest->Share : 1) && one.Who != healer && one.Team == team &&
                DistanceSquared(one.Place, from) <= range * range)
                weakest = &one;
        }
        return weakest;
    }

    std::vector<Wounded> wounded; // of this frame
};

} // namespace

void RegisterHeals(SystemList& systems) {
    systems.Add<ConvertStackStatToHealSystem, HealerSystem>();
    CombatWords().Add<ConvertStackStatToHealConverter>("ConvertStackStatToHealComponent+_");
}

} // namespace Game
