// Effects that grant and trigger abilities of their target, and that turn the caster towards it.

#include "Engine/Navigation/Agents.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/World/CombatSystem/Activation/Systems.h"

namespace Game {

namespace {

// Serves both as the authored entry and as the buffer element on an effect, so lists can be copied
// over without translation.
struct AddAndActivateAbilityToAffectedTargetElement {
    using Kind = BufferElement;
    Name AbilityId;
    int Level = 0; // level at which a missing ability is added
    REFLECT(AddAndActivateAbilityToAffectedTargetElement, AbilityId, Level)
};
using Grants = std::vector<AddAndActivateAbilityToAffectedTargetElement>;

// Draws `RandomAbilityCount` abilities, with repetition.
struct AddAndActivateRandomAbilitiesComponent {
    int RandomAbilityCount = 0;
    // Must not be null, since the system dereferences it unchecked; the converter below sets it
    // even for an empty list. Copies of the component share one list, which is never changed.
    std::shared_ptr<const Grants> AbilityInfos;
};
struct CasterLookUpAffectedTarget {
    bool IsUsingRotation = false; // true: rotates the entity, false: only its figure
    REFLECT(CasterLookUpAffectedTarget, IsUsingRotation)
};

// Turns the wish into a concrete buffer of grants, the same one that AddAndActivateAbilities
// writes directly. From there RequestAndActivateAbilityToAffectedTargetSystem handles both kinds
// alike.
struct AddAndActivateRandomAbilitiesSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        RandomStream random = RandomOfFrame(Time());
        ForEach([&](Entity effect, const AddAndActivateRandomAbilitiesComponent& wish) {
            // The buffer is set even when nothing can be drawn, so an empty source list or a count
            // of 0 yields an empty buffer.
            auto& drawn = commands.SetBuffer<AddAndActivateAbilityToAffectedTargetElement>(effect);
            const int amount = static_cast<int>(wish.AbilityInfos->size());
            // The check of `amount` keeps NextInt from being asked for an index into an empty
            // list. With 3 abilities and a count of 5, five entries are drawn, so some must
            // repeat.
            for (int i = 0; amount > 0 && i < wish.RandomAbilityCount; ++i)
                drawn.push_back((*wish.AbilityInfos)[random.NextInt(amount)]);
            // Makes the draw happen once per effect; if the wish stayed, the next update would
            // roll again and replace the result.
            commands.Remove<AddAndActivateRandomAbilitiesComponent>(effect);
        });
    }
};

// Triggers the first ability that the target has; missing ones before it are requested.
struct RequestAndActivateAbilityToAffectedTargetSystem final : System {
    // The grants are not consumed here, so an effect is evaluated again in every update in which
    // it still matches. An ability requested in one run can thus be triggered in a later one, once
    // the target owns it.
    static constexpr auto Order = In<AbilityLogicEffectGroup>;

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach([&](const Buffer<AddAndActivateAbilityToAffectedTargetElement>& grants,
                    const AffectedTargetComponent& target) {
            const auto* owned = world.Find<AbilityContainerElement>(target.Value);
            // A target without an ability container is skipped entirely: nothing is requested for
            // it either.
            if (!owned) return;
            for (const auto& grant : grants) {
                auto own = std::ranges::find(*owned, grant.AbilityId, &AbilityContainerElement::AbilityId);
                // Leaves only the lambda, so other effects are still handled. With grants A, B, C
                // and a target that owns just B, A is requested, B is triggered and C is not
                // looked at.
                if (own != owned->end()) return commands.Switch<RequestActivate>(own->AbilityInstance, true);
                // The request buffer has to exist on the target before an element can be appended
                // to it.
                commands.EnsureBuffer<RequestAddOrUpgradeAbility>(target.Value);
                commands.Append(target.Value, RequestAddOrUpgradeAbility(grant.AbilityId, grant.Level));
            }
        });
    }
};

} // namespace

// Follows the target for as long as the effect has its Duration, recomputing the direction from
// both current positions in each update.
struct CasterLookUpAffectedTargetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>;

    void OnUpdate() override {
        ForEach<With<Duration>>([&](const CasterComponent& caster, const AffectedTargetComponent& target,
                                    const CasterLookUpAffectedTarget& look) {
            const WorldTransform* from = world.Find<WorldTransform>(caster.Value);
            const WorldTransform* to = world.Find<WorldTransform>(target.Value);
            if (!from || !to) return;
            const Vector3 way = to->Position() - from->Position();
            // Without a distance there is no direction to turn to, for example when the caster is
            // its own target. The negated form also rejects NaN.
            if (!(LengthSquared(way) > 0)) return;
            if (look.IsUsingRotation) {
                // Only the rotation is taken from `way`: the position stays the same and the scale
                // is written as 1.
                world.Add(caster.Value,
                          WorldTransform{Matrix4::Trs(from->Position(), Quaternion::LookRotation(way), 1)});
            } else if (AgentBody* body = world.TryEdit<AgentBody>(caster.Value); body && body->IsStopped) {
                body->Velocity = way; // the figure faces its velocity; only for a unit that stands still
            }
        });
    }
};

namespace {

struct AddAndActivateAbilities : IAbilityActionComponentConverter {
    Grants AbilityInfos;
    // The list is fixed at authoring time, so it goes straight into the buffer and needs no draw.
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.SetBuffer<AddAndActivateAbilityToAffectedTargetElement>(entity).assign(AbilityInfos.begin(),
                                                                                        AbilityInfos.end());
    }
    REFLECT(AddAndActivateAbilities, AbilityInfos)
};
struct AddAndActivateRandomAbilities : IAbilityActionComponentConverter {
    Grants AbilityInfos;
    int RandomAbilityCount = 0;
    // Only the list and the count are stored; the draw is left to the system, so each converted
    // effect rolls for itself.
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, AddAndActivateRandomAbilitiesComponent{RandomAbilityCount,
                                                                    std::make_shared<const Grants>(AbilityInfos)});
    }
    REFLECT(AddAndActivateRandomAbilities, AbilityInfos, RandomAbilityCount)
};

} // namespace

void RegisterGrants(SystemList& systems) {
    systems.Add<AddAndActivateRandomAbilitiesSystem, CasterLookUpAffectedTargetSystem,
                RequestAndActivateAbilityToAffectedTargetSystem>();
    CombatWords()
        .Add<AddAndActivateAbilities>("AddAndActivateAbilities")
        .Add<AddAndActivateRandomAbilities>("AddAndActivateRandomAbilities")
        .Add<ActionWord<CasterLookUpAffectedTarget>>("CasterLookUpAffectedTarget+_");
}

} // namespace Game
