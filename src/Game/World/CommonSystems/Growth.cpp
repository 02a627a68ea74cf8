// Reactions to gained experience: a number above the hero; at a new level enemies recompute their strength.

#include "Game/Rules/Services/Signals.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/CommonSystems/WorldStart.h"
#include "Game/World/WorldController/Groups.h"

namespace Game {

namespace {

// No update: it only reacts to signals.
class ShowGrowthSystem final : public System {
public:
    // Runs in the presentation group, although the class has no update of its own; the work
    // happens inside the two signal handlers.
    static constexpr auto Order = In<WayfarPresentGroup>;

    ShowGrowthSystem(SignalBus& signals, const UserDataManager& user) : signals(signals), user(user) {}

    void OnCreate() override {
        subscriptions += signals.Subscribe<ExpGainSignal>([this](const ExpGainSignal& gain) {
            const Character* hero = user.GetSelectedCharacter();
            // A gain that arrives while no hero is selected, or while his entity lacks the
            // component, is dropped and not shown later. HeroFactory adds the component switched
            // off to each hero it creates.
            if (!hero || !world.Has<ShowExpTextComponent>(hero->CharacterEntity)) return;
            // Carries the amount of this gain alone; nothing here adds it to an earlier one.
            world.AddSwitched(hero->CharacterEntity, ShowExpTextComponent{static_cast<float>(gain.Amount)}, true);
        });
        subscriptions += signals.Subscribe<PlayerLevelUpSignal>([this](const PlayerLevelUpSignal&) {
            // `Present` also finds enemies whose modifier is switched off, which are the ones that
            // need the switch.
            ForEach<With<EnemyTag>, Present<ApplyEnemyPowerModifier>>(
                [&](Entity enemy) { world.Switch<ApplyEnemyPowerModifier>(enemy, true); });
        });
    }

private:
    SignalBus& signals;
    const UserDataManager& user;
    Subscriptions subscriptions;
};

} // namespace

void RegisterGrowth(SystemList& systems) { systems.Add<ShowGrowthSystem>(); }

} // namespace Game
