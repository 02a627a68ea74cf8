// Effects that show the sign of a monster modifier.

#include "Foundation/EntityCore/ViewLink.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/MonsterModifierVisual.h"

namespace Game {

namespace {

// Switches the sign of a modifier on a monster's view on or off, and starts the closing of its
// barrier visual. An effect is served once: the component added afterwards takes it out of the
// query, and until a view is found nothing is added, so the next update tries again. When the
// request disappears from the effect, the clean-up component supplies what is needed to switch the
// sign off.
struct MonsterModifierVisualComponent {
    Name ModifierId;
    bool IsActive = true; // false: hides it
    REFLECT(MonsterModifierVisualComponent, ModifierId, IsActive)
};
// Keeps the monster and the modifier, as the effect's target, caster and request may be gone when
// the sign has to be switched off.
struct MonsterModifierVisualCleanup {
    using Kind = Cleanup;
    Entity AffectedTarget;
    Name ModifierId;
    // Only a sign that was switched on is undone later. An effect that hid one leaves it hidden.
    bool WasActive = false;
};
struct StartMonsterBarrierClosingVisual {};
struct MonsterBarrierClosingVisualHandled {};

// Returns the effect's target if it is a monster, else the caster.
Entity MonsterOf(const World& world, Entity effect) {
    // The target takes precedence; the caster is used only by effects without an
    // AffectedTargetComponent.
    const auto* target = world.Find<AffectedTargetComponent>(effect);
    const auto* caster = world.Find<CasterComponent>(effect);
    return TargetOwnerProxy::Resolve(world, target ? target->Value : caster ? caster->Value : NoEntity);
}

// Tried again while the monster has no view.
struct MonsterModifierVisualSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        ForEach<Without<MonsterModifierVisualCleanup>>([&](Entity effect, const MonsterModifierVisualComponent& wish) {
            const Entity monster = MonsterOf(world, effect);
            auto* view = FindView<MonsterModifierVisualController>(world, monster);
            if (wish.ModifierId.Empty() || !view) return;
            view->SetModifierActive(wish.ModifierId.View(), wish.IsActive);
            // Added only after the view was changed, since this component marks the effect as
            // done.
            world.Add(effect, MonsterModifierVisualCleanup{monster, wish.ModifierId, wish.IsActive});
        });
        ForEach<Without<MonsterModifierVisualComponent>>([&](Entity effect, const MonsterModifierVisualCleanup& shown) {
            auto* view = FindView<MonsterModifierVisualController>(world, shown.AffectedTarget);
            if (shown.WasActive && view) view->SetModifierActive(shown.ModifierId.View(), false);
            // Removed even if the view is gone by now, because the clean-up component would
            // otherwise keep the effect's entity alive.
            world.Remove<MonsterModifierVisualCleanup>(effect);
        });
        ForEach<With<StartMonsterBarrierClosingVisual>, Without<MonsterBarrierClosingVisualHandled>>(
            [&](Entity effect) {
                auto* view = FindView<MonsterModifierVisualController>(world, MonsterOf(world, effect));
                auto* barrier = view ? view->TryGetVisual<BarrierModifierVisual>() : nullptr;
                // Without a view or a barrier visual the effect stays unmarked and is looked at
                // again.
                if (!barrier) return;
                barrier->BeginClosing();
                world.Add(effect, MonsterBarrierClosingVisualHandled{});
            });
    }
};

} // namespace

void RegisterModifierVisuals(SystemList& systems) {
    systems.Add<MonsterModifierVisualSystem>();
    CombatWords()
        .Add<ActionWord<MonsterModifierVisualComponent>>("MonsterModifierVisualComponent+_")
        .Add<MarkWord<StartMonsterBarrierClosingVisual>>("StartMonsterBarrierClosingVisual+_");
}

} // namespace Game
