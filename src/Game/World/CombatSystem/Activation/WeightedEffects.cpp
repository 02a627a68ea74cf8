// Triggers that choose their effects at random, by weight.

#include "Game/World/CombatSystem/Activation/Systems.h"

#include <numeric>

namespace Game {

namespace {

// Fills a trigger's effect buffer with groups of effects drawn by weight, ahead of
// InstantiateAbilityEffectFromPoolSystem. The two words at the end turn settings into components:
// one leads to a single drawn group, the other to several different groups that are handed out one
// at a time, with pauses. Draw serves both. A sequence keeps its progress in its own component,
// which is removed together with the buffer after the last group.
struct AbilityEffectIdsToWeight {
    std::vector<Name> AbilityEffectId;
    // Relative: weights 1 and 3 are drawn in 25 and 75 percent of cases. Draw passes over a weight
    // of 0 or less.
    int Weight = 0;
    REFLECT(AbilityEffectIdsToWeight, AbilityEffectId, Weight)
};
using EffectGroups = std::shared_ptr<const std::vector<AbilityEffectIdsToWeight>>; // shared by all copies of a trigger

struct CreateAbilityEffectElementByWeight {
    EffectGroups Groups;
    bool CancelOnTargetableEmpty = false;
};

struct CreateAbilityEffectElementsByWeightSequence {
    EffectGroups Groups;
    int SelectCount = 1; // number of different groups
    float Interval = 0;  // seconds between two groups
    bool CancelOnTargetableEmpty = false;

    // Progress of a running trigger. All groups use the targets found at its start.
    bool IsRunning = false;
    std::vector<size_t> Selected; // indices of the remaining groups, the next one last
    // 0 at the start, so the first group comes without a wait.
    float TimeUntilNextActivation = 0;
    Buffer<TargetableElement> Targets;
    Buffer<ExcludeAffectedTargetElement> Excluded;
};

void Append(Buffer<CreateAbilityEffectElement>& effects, const AbilityEffectIdsToWeight& group, bool cancels) {
    for (Name id : group.AbilityEffectId) effects.push_back({cancels, id});
}

// Returns the index of the drawn group, or the number of groups.
size_t Draw(const std::vector<float>& weights) {
    // With weights 1, 0 and 3 a roll of 2.5 leaves 1.5 after the first group, skips the second and
    // ends at the third; a roll of 0.5 ends at the first.
    float roll = GlobalRandom::NextFloat(0, std::accumulate(weights.begin(), weights.end(), 0.f));
    size_t last = weights.size();
    for (size_t i = 0; i < weights.size(); ++i) {
        if (weights[i] <= 0) continue;
        // Remembers the last group that can be drawn, in case rounding leaves a rest of the roll
        // after the loop.
        last = i;
        if ((roll -= weights[i]) <= 0) break;
    }
    return last;
}

// Draws once per trigger; a recycled trigger keeps its choice.
struct RandomAbilityEffectByWeightSystem final : System {
    static constexpr auto Order = In<AbilityMainFlowGroup>.Before<InstantiateAbilityEffectFromPoolSystem>();

    void OnUpdate() override {
        ForEach<Changed<CreateAbilityEffectElementByWeight>>(
            [&](const CreateAbilityEffectElementByWeight& choice, Buffer<CreateAbilityEffectElement>& effects) {
                weights.clear();
                for (const auto& group : *choice.Groups) weights.push_back(static_cast<float>(group.Weight));
                // The remainder below would divide by 0.
                if (weights.empty()) return;
                const size_t drawn = Draw(weights) % weights.size(); // the first one when all weights are 0
                Append(effects, (*choice.Groups)[drawn], choice.CancelOnTargetableEmpty);
            });
    }

private:
    std::vector<float> weights;
};

struct CreateAbilityEffectElementsByWeightSequenceSystem final : System {
    static constexpr auto Order =
        In<AbilityMainFlowGroup>.After<TrackingTriggerConditionProgressSystem>().Before<InstantiateAbilityEffectFromPoolSystem>();

    void OnUpdate() override {
        auto& commands = Commands<EndInitialization>();
        ForEach<With<CompletedAllTriggerConditionTag>>([&](Entity trigger,
                                                           CreateAbilityEffectElementsByWeightSequence& sequence,
                                                           Buffer<TargetableElement>& targets,
                                                           Buffer<ExcludeAffectedTargetElement>& excluded,
                                                           Buffer<CreateAbilityEffectElement>& effects) {
            // Drops the group of an earlier update, so that it isn't created again during a pause.
            effects.clear();
            if (!std::exchange(sequence.IsRunning, true)) {
                sequence.Targets = targets;
                sequence.Excluded = excluded;
                Select(sequence);
            }
            sequence.Targets.RemoveIf([&](TargetableElement target) { return !world.Has<TeamOwnerId>(target.Value); });
            // Puts the stored targets back over whatever the trigger's buffers hold now.
            targets = sequence.Targets;
            excluded = sequence.Excluded;

            // An empty selection leads straight to the removal below.
            if (sequence.CancelOnTargetableEmpty && targets.empty()) sequence.Selected.clear();
            if (!sequence.Selected.empty()) {
                // At steps of 0.1 and an interval of 0.15 the first group comes at once, the
                // second update leaves 0.05 and waits, and the third creates the next group. At
                // most one group comes per update, however long the step.
                sequence.TimeUntilNextActivation -= Time().Delta;
                if (sequence.TimeUntilNextActivation > 0) return;
                Append(effects, (*sequence.Groups)[sequence.Selected.back()], sequence.CancelOnTargetableEmpty);
                sequence.Selected.pop_back();
                sequence.TimeUntilNextActivation = sequence.Interval;
            }
            if (!sequence.Selected.empty()) return;
            // The removals are queued, not made at once, because the last group may have been
            // added to the buffer just now.
            commands.Remove<CreateAbilityEffectElementsByWeightSequence>(trigger);
            commands.Remove<CreateAbilityEffectElement>(trigger);
            commands.Remove<IgnoreCleanupTag>(trigger);
        });
    }

private:
    void Select(CreateAbilityEffectElementsByWeightSequence& sequence) {
        weights.clear();
        for (const auto& group : *sequence.Groups) weights.push_back(static_cast<float>(group.Weight));
        for (int i = 0; i < sequence.SelectCount; ++i) {
            const size_t drawn = Draw(weights);
            // No group with a weight is left, so fewer than SelectCount are chosen.
            if (drawn == weights.size()) break;
            // The last index is used first, so each new draw goes to the front: drawing 2, then 0
            // gives {0, 2}, and group 2 comes first.
            sequence.Selected.insert(sequence.Selected.begin(), drawn);
            // Keeps a group from being drawn twice.
            weights[drawn] = 0;
        }
    }

    std::vector<float> weights;
};

struct ChoiceWord : ITimelineActionComponentConverter {
    std::vector<AbilityEffectIdsToWeight> AbilityEffects;
    bool CancelOnTargetableEmpty = false;
    void Convert(CommandBuffer& commands, Entity entity) const override {
        commands.Add(entity, CreateAbilityEffectElementByWeight{Groups(), CancelOnTargetableEmpty});
        // RandomAbilityEffectByWeightSystem matches only triggers that have this buffer.
        commands.EnsureBuffer<CreateAbilityEffectElement>(entity);
    }
    // Copies the settings once per Convert; copies of the component then share that list.
    EffectGroups Groups() const {
        return std::make_shared<const std::vector<AbilityEffectIdsToWeight>>(AbilityEffects);
    }
    REFLECT(ChoiceWord, AbilityEffects, CancelOnTargetableEmpty)
};
struct SequenceWord : ChoiceWord {
    int SelectCount = 1;
    float Interval = 0.15f;
    // Doesn't call the base version, which would also add the component of the single draw.
    void Convert(CommandBuffer& commands, Entity entity) const override {
        // The values must follow the order of the struct's first four fields. A count below 1
        // becomes 1, and an interval that isn't positive becomes 0.15.
        commands.Add(entity, CreateAbilityEffectElementsByWeightSequence{Groups(), std::max(SelectCount, 1),
                                                                         Interval > 0 ? Interval : 0.15f,
                                                                         CancelOnTargetableEmpty});
        commands.EnsureBuffer<CreateAbilityEffectElement>(entity);
        commands.Add(entity, IgnoreCleanupTag{}); // keeps the trigger until its last group has been created
    }
    REFLECT_DERIVED(SequenceWord, ChoiceWord, SelectCount, Interval)
};

} // namespace

void RegisterWeightedEffects(SystemList& systems) {
    systems.Add<CreateAbilityEffectElementsByWeightSequenceSystem, RandomAbilityEffectByWeightSystem>();
    CombatWords()
        .Add<ChoiceWord>("CreateAbilityEffectElementByWeight+_")
        .Add<SequenceWord>("CreateAbilityEffectElementsByWeightSequence+_");
}

} // namespace Game
