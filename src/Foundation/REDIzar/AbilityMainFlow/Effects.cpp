// Completed triggers create their effects: one set of effect entities for each target.

#include "Foundation/EntityCore/GlobalRandom.h"
#include "Foundation/REDIzar/AbilityMainFlow/AbilityTemplates.h"
#include "Foundation/REDIzar/Groups.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Foundation/REDIzar/TimelineSystems/Components.h"

namespace Foundation {

// Looks up each wanted effect in the pool of the trigger's activated state, draws its chance,
// selects targets and instantiates its parts. The methods share `targets`: FindTargets refills it,
// exclusions and KeepOnePartOfEachBody thin it out, and Create is called for what is left, so
// their order matters.
struct InstantiateAbilityEffectFromPoolSystem final : System {
    static constexpr auto Order = In<AbilityMainFlowGroup>.After<TriggerAttachedTriggerSystem>();

    void OnUpdate() override {
        auto& commands = Commands<EndInitialization>();
        // Seeded from the world clock, so that a repeated battle gives the same results.
        random = RandomStream(static_cast<uint32_t>(static_cast<uint64_t>(Time().Elapsed * 100000.0)));
        // At 2.5 seconds the seed is 250000. The first number is discarded; without this line the
        // sequence shifts and other effects happen.
        random.Draw();
        ForEach<With<CompletedAllTriggerConditionTag>>(
            [&](const Buffer<CreateAbilityEffectElement>& wanted, const ActivatedStateEntityOwner& owner,
                const CasterComponent& caster, Buffer<TargetableElement>& candidates,
                Buffer<ExcludeAffectedTargetElement>& excluded, const AffectedTargetComponent* fixed) {
                // Must precede the check for an empty list below, or candidates without a team
                // would keep an effect from being cancelled.
                candidates.RemoveIf(
                    [&](TargetableElement candidate) { return !world.Has<TeamOwnerId>(candidate.Value); });
                const auto* pool = world.Find<AbilityEffectPoolComponent>(owner.Value);
                for (const CreateAbilityEffectElement& element : wanted) {
                    // Without a pool nothing is created, but the trigger's lists are still cleared
                    // below. An effect cancelled here uses up no random number.
                    if (!pool || (element.CancelOnTargetableEmpty && candidates.empty())) continue;
                    auto effect = pool->Value->Effects.find(element.EffectId);
                    // The chance is drawn once for each wanted effect, not for each target: all of
                    // its targets get it or none. Unknown ids are skipped.
                    if (effect == pool->Value->Effects.end() || !Happens(effect->second, caster.Value)) continue;
                    FindTargets(effect->second, caster.Value, candidates, fixed);
                    // Compares the exact entity, before bodies are reduced to one part, so another
                    // part of the same body can still stand for it.
                    for (const ExcludeAffectedTargetElement& left : excluded) std::erase(targets, left.Value);
                    KeepOnePartOfEachBody();
                    for (Entity target : targets)
                        Create(commands, effect->second, element.EffectId, target, owner, caster, candidates);
                }
                // Cleared even if no effect happened, so that a recycled trigger collects anew.
                candidates.clear();
                excluded.clear();
            });
        // Comes after the creation and covers unfinished triggers, too. From now on
        // CleanupUnusedAbilityEntitiesSystem may destroy them.
        ForEach<With<AwaitsFirstPassTag>>([](Switch<AwaitsFirstPassTag> waits) { waits.Off(); });
    }

    // A target with several colliders in the area is hit only once.
    void KeepOnePartOfEachBody() {
        if (std::ranges::none_of(targets, [&](Entity target) { return world.Has<TargetOwnerProxy>(target); })) return;
        auto kept = targets.begin();
        for (const Entity target : targets) {
            const Entity body = TargetOwnerProxy::Resolve(world, target);
            const bool isCounted = std::any_of(targets.begin(), kept, [&](Entity other) {
                // The first part found wins: if A1 and A2 belong to A, {A1, B, A2} becomes {A1,
                // B}. The same entity listed twice is not treated as a second part.
                return other != target && TargetOwnerProxy::Resolve(world, other) == body;
            });
            if (!isCounted) *kept++ = target;
        }
        targets.erase(kept, targets.end());
    }

    bool Happens(Entity effect, Entity caster) {
        const AbilityProbability* probability = world.Find<AbilityProbability>(effect);
        if (!probability) return true;
        // With a value of 0.25, a draw of 0.2 lets the effect happen and 0.3 doesn't.
        if (!probability->IsBaseOnStat) return random.NextFloat() <= probability->Value;
        const StatHashMap* stats = world.Find<StatHashMap>(caster);
        const StatDataElement* stat = stats ? stats->Find(probability->StatName) : nullptr;
        // A caster without the stat doesn't block the effect: it happens without a draw.
        return !stat || random.NextFloat() <= stat->CurrentValue();
    }

    void FindTargets(Entity effect, Entity caster, const Buffer<TargetableElement>& candidates,
                     const AffectedTargetComponent* fixed) {
        targets.clear();
        // A fixed target replaces the selection by type; the candidates are not consulted.
        if (fixed) {
            targets.push_back(fixed->Value);
            return;
        }
        for (AffectedTargetTypeElement type : world.Get<AffectedTargetTypeElement>(effect)) {
            AddAllAffectedTarget(targets, world, caster, candidates, type.Value);
        }
    }

    void Create(CommandBuffer& commands, Entity effect, Name id, Entity target, const ActivatedStateEntityOwner& owner,
                const CasterComponent& caster, const Buffer<TargetableElement>& candidates) {
        for (Child part : world.Get<Child>(effect)) {
            Entity made = commands.Instantiate(part.Value);
            commands.Add(made, AbilityEffectId{0, id}, AffectedTargetComponent{target}, owner, caster, candidates);
            // The instance is made from a child of the effect prefab and must not stay attached to
            // that prefab.
            commands.Remove<Parent>(made);
            // Membership keeps the activated state alive until this effect has ended, and lets
            // forced clean-up reach it.
            commands.Append(owner.Value, LinkedEntity{made});
        }
    }

    RandomStream random;
    std::vector<Entity> targets;
};

void RegisterAbilityEffects(SystemList& systems) { systems.Add<InstantiateAbilityEffectFromPoolSystem>(); }

} // namespace Foundation
