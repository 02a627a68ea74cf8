// Limits the stat Stamina to MaxStamina.

#include "Game/World/CombatSystem/Damage/Systems.h"

namespace Game {

namespace {

// Scans the stat changes reported for an entity and, if Stamina is among them, cuts a value above
// the maximum back to it, which is why it runs after the system that reports changes.
struct ClampStaminaStatSystem final : System {
    static constexpr auto Order = In<AbilityLogicEffectGroup>.After<NotifyStatChangeEventSystem>();

    void OnUpdate() override {
        ForEach<With<OnStatChangeTag>>([&](Entity who, const Buffer<StatChangeElement>& changes,
                                           const StatHashMap& stats) {
            const bool isConcerned = std::ranges::any_of(
                changes, [](const StatChangeElement& change) { return change.Value.StatName == StatName::Stamina; });
            const StatDataElement *stamina = stats.Find(StatName::Stamina), *most = stats.Find(StatName::MaxStamina);
            // Stats are opened for writing only if the limit is exceeded: 120 with a maximum of
            // 100 is set to 100, while exactly 100 causes no write.
            if (isConcerned && stamina && most && stamina->CurrentValue() > most->CurrentValue())
                world.Edit<StatHashMap>(who).SetStatValue(StatName::Stamina, most->CurrentValue());
        });
    }
};

} // namespace

void RegisterStamina(SystemList& systems) { systems.Add<ClampStaminaStatSystem>(); }

} // namespace Game
