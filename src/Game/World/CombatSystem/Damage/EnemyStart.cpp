// A new enemy gets ready: above the hero's level it is stronger, and nobody can hit it before all its abilities are
// there.

#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/EnemyVisual.h"

namespace Game {

class MonsterModifierSelectionSystem;

namespace {

struct InitEnemyPowerModifier { // its strength has been measured before
    float Factor = 1;
};

// Again whenever the player has risen a level.
class ApplyEnemyPowerModifierSystem final : public System {
public:
    ApplyEnemyPowerModifierSystem(const UserDataManager& user, const EnemyLevelPowerBlueprint& powers)
        : user(user), powers(powers) {}

    void OnUpdate() override {
        ForEach<With<ApplyEnemyPowerModifier>>([&](Entity who, const EnemyTag& enemy, const ViewLink<EnemyVisual>& view,
                                                   StatHashMap& stats, Switch<ApplyEnemyPowerModifier> asked) {
            if (!view.Value) return;
            view.Value->ShowEliteWarningSign(enemy.Level > user.PlayerLevelValue());
            const float factor = FactorFor(enemy.Level, user.PlayerLevelValue());
            const auto* before = world.Find<InitEnemyPowerModifier>(who);
            const float change = before ? factor / before->Factor : factor;
            world.Add(who, InitEnemyPowerModifier{factor});
            // Health keeps its share of the maximum by itself.
            for (Name name : {StatName::MaxHealth, StatName::Damage}) {
                if (StatDataElement* stat = stats.Find(name)) stat->SetBaseValue(stat->BaseValue * change);
            }
            asked.Off();
        });
    }

private:
    float FactorFor(int enemy, int player) const {
        return enemy > player ? 1 + powers.GetBonusMultiplier(enemy - player) : 1;
    }

    const UserDataManager& user;
    const EnemyLevelPowerBlueprint& powers;
};

// Ready in two updates that follow each other: a grant may bring the next one.
struct RemoveEnemyStartupUntargetableSystem final : System {
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<MonsterModifierSelectionSystem>();

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<EnemyTag, UntargetableUntilAbilitiesReadyTag>>([&](Entity enemy) {
            const bool wasReady = world.Has<AbilitiesReadyCandidateTag>(enemy);
            if (!AreAbilitiesReady(enemy)) {
                if (wasReady) commands.Remove<AbilitiesReadyCandidateTag>(enemy);
            } else if (!wasReady) {
                commands.Add(enemy, AbilitiesReadyCandidateTag{});
            } else {
                commands.Remove<UntargetableUntilAbilitiesReadyTag>(enemy);
                commands.Remove<AbilitiesReadyCandidateTag>(enemy);
                // One that still has to change its shape waits for that.
                if (!world.Has<UntargetableUntilTransformTag>(enemy)) commands.Switch<UntargetableTag>(enemy, false);
            }
        });
    }

    bool AreAbilitiesReady(Entity enemy) const {
        if (world.Has<MonsterModifierPoolId>(enemy) && !world.Has<MonsterModifierSelectionCompleted>(enemy))
            return false;
        // An ability that is still being built leaves its request here until it is there.
        const auto* requests = world.Find<RequestAddOrUpgradeAbility>(enemy);
        if (requests && !requests->empty()) return false;
        const auto* container = world.Find<AbilityContainerElement>(enemy);
        return !container || std::ranges::all_of(*container, [&](const AbilityContainerElement& own) {
            const Entity ability = own.AbilityInstance;
            return world.Exists(ability) && world.Has<AbilityEffectPoolComponent>(ability) &&
                   world.Has<AbilityTimelineInitialElement>(ability) &&
                   (!world.Has<AutoActiveOnStartTag>(ability) || world.IsOn<AbilityActivatedOnceTag>(ability));
        });
    }
};

} // namespace

void RegisterEnemyStart(SystemList& systems) {
    systems.Add<ApplyEnemyPowerModifierSystem, RemoveEnemyStartupUntargetableSystem>();
}

} // namespace Game
