// Scale of entities, and height of a figure above its position.

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/CombatSystem/Movers/Systems.h"
#include "Game/World/View/VisualController.h"

namespace Game {

// The name alone is enough for the Before<> of ChangeVisualOffsetSystem, so the type can stay
// incomplete here.
struct CasterLookUpAffectedTargetSystem;

namespace {

// The scale becomes the stat's current value times Multiplier: a stat of 1.5 with a Multiplier of
// 2 gives a scale of 3.
struct ScaleEntityBaseOnStat {
    Name StatName; // a stat of the entity
    float Multiplier = 1;
    REFLECT(ScaleEntityBaseOnStat, StatName, Multiplier)
};
// Moves the target's figure relative to its entity.
struct ChangeVisualOffsetComponent {
    float TargetHeight = 0, TargetForward = 0;
    bool IsLerp = false;
    // Counts only together with IsLerp; without it the system passes 0 in its place.
    float LerpSpeed = 0; // duration in seconds
    REFLECT(ChangeVisualOffsetComponent, TargetHeight, TargetForward, IsLerp, LerpSpeed)
};

struct SetScaleSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        ForEach<Changed<SetScaleComponent>>(
            [](const SetScaleComponent& size, LocalTransform& own) { own.Scale = size.scale; });
    }
};

struct ScaleEntityBaseOnStatSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        // The filter names the request, not the stats, so it is a change of the request that leads
        // to a new scale.
        ForEach<Changed<ScaleEntityBaseOnStat>>(
            [](const ScaleEntityBaseOnStat& size, const StatHashMap& stats, LocalTransform& own) {
                // An entity without this stat keeps the scale it has.
                if (const StatDataElement* stat = stats.Find(size.StatName))
                    own.Scale = stat->CurrentValue() * size.Multiplier;
            });
    }
};

struct ChangeVisualOffsetSystem final : System {
    static constexpr auto Order = In<AbilityVisualEffectGroup>.Before<CasterLookUpAffectedTargetSystem>();

    void OnUpdate() override {
        // There is no Changed filter here: the offset is sent again at each update while the
        // effect has both components. A target without a VisualController is skipped.
        ForEach([&](const ChangeVisualOffsetComponent& offset, const AffectedTargetComponent& target) {
            if (auto* figure = FindView<VisualController>(world, target.Value))
                figure->MoveVisualOffset(offset.TargetHeight, offset.TargetForward,
                                         offset.IsLerp ? offset.LerpSpeed : 0);
        });
    }
};

} // namespace

void RegisterSizes(SystemList& systems) {
    systems.Add<ChangeVisualOffsetSystem, ScaleEntityBaseOnStatSystem, SetScaleSystem>();
    CombatWords()
        .Add<ActionWord<ChangeVisualOffsetComponent>>("ChangeVisualOffsetComponent+_")
        .Add<ActionWord<ScaleEntityBaseOnStat>>("ScaleEntityBaseOnStat+_")
        .Add<ActionWord<SetScaleComponent>>("SetScaleComponent+SetScale");
}

} // namespace Game
