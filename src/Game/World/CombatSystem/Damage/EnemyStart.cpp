// Initialises new enemies: stronger above the hero's level, untargetable until all abilities are ready.

#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/CasterSystems/Components.h"
#include "Game/Data/Blueprints/Units.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CombatSystem/Damage/Systems.h"
#include "Game/World/View/EnemyVisual.h"

namespace Game {

// The name alone is enough for the After constraint below, so a declaration suffices.
class MonsterModifierSelectionSystem;

namespace {

struct InitEnemyPowerModifier { // the multiplier has been applied before
    // The factor already contained in the base values. It has to be known to replace it instead of
    // multiplying on top of it.
    float Factor = 1;
};

// Computed again when the hero reaches a new level.
class ApplyEnemyPowerModifierSystem final : public System {
public:
    ApplyEnemyPowerModifierSystem(const UserDataManager& user, const EnemyLevelPowerBlueprint& powers)
        : user(user), powers(powers) {}

    void OnUpdate() override {
        ForEach<With<ApplyEnemyPowerModifier>>([&](Entity who, const EnemyTag& enemy, const ViewLink<EnemyVisual>& view,
                                                   StatHashMap& stats, Switch<ApplyEnemyPowerModifier> asked) {
            // The request stays on, so the enemy is tried again in the next update until its view
            // exists.
            if (!view.Value) return;
            view.Value->ShowEliteWarningSign(enemy.Level > user.PlayerLevelValue());
            const float factor = FactorFor(enemy.Level, user.PlayerLevelValue());
            const auto* before = world.Find<InitEnemyPowerModifier>(who);
            // Divides the old factor out. If 100 was raised to 150 by 1.5 and the new factor is
            // 1.2, the change is 0.8 and the result 120, the same as 100 * 1.2.
            const float change = before ? factor / before->Factor : factor;
            world.Add(who, InitEnemyPowerModifier{factor});
            // Health follows: it keeps its share of MaxHealth.
            for (Name name : {StatName::MaxHealth, StatName::Damage}) {
                // Changes the base value, so modifiers on top of it are kept. A stat that the
                // enemy doesn't have is skipped.
                if (StatDataElement* stat = stats.Find(name)) stat->SetBaseValue(stat->BaseValue * change);
            }
            asked.Off();
        });
    }

private:
    float FactorFor(int enemy, int player) const {
        // Level 12 against a hero of level 10 looks up the bonus for 2 levels; a bonus of 0.3
        // gives 1.3. Enemies at or below the hero's level keep their normal values.
        return enemy > player ? 1 + powers.GetBonusMultiplier(enemy - player) : 1;
    }

    const UserDataManager& user;
    const EnemyLevelPowerBlueprint& powers;
};

// Requires two consecutive updates, because an ability may grant further ones.
struct RemoveEnemyStartupUntargetableSystem final : System {
    // The selection of modifiers may complete in the same frame, so readiness is checked after it.
    static constexpr auto Order = In<InPauseAndInGameWayfarStateGroup>.After<MonsterModifierSelectionSystem>();

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        ForEach<With<EnemyTag, UntargetableUntilAbilitiesReadyTag>>([&](Entity enemy) {
            // AbilitiesReadyCandidateTag remembers that the previous check succeeded.
            const bool wasReady = world.Has<AbilitiesReadyCandidateTag>(enemy);
            if (!AreAbilitiesReady(enemy)) {
                // One failed check starts the count again.
                if (wasReady) commands.Remove<AbilitiesReadyCandidateTag>(enemy);
            } else if (!wasReady) {
                commands.Add(enemy, AbilitiesReadyCandidateTag{});
            } else {
                // Second success in a row. Both startup tags go, so the query no longer finds this
                // enemy.
                commands.Remove<UntargetableUntilAbilitiesReadyTag>(enemy);
                commands.Remove<AbilitiesReadyCandidateTag>(enemy);
                // An enemy that still transforms stays untargetable until then.
                if (!world.Has<UntargetableUntilTransformTag>(enemy)) commands.Switch<UntargetableTag>(enemy, false);
            }
        });
    }

    bool AreAbilitiesReady(Entity enemy) const {
        // An enemy with a modifier pool has to finish its selection first, whatever its present
        // abilities say.
        if (world.Has<MonsterModifierPoolId>(enemy) && !world.Has<MonsterModifierSelectionCompleted>(enemy))
            return false;
        // A pending request is an ability whose prefab is still being built.
        const auto* requests = world.Find<RequestAddOrUpgradeAbility>(enemy);
        if (requests && !requests->empty()) return false;
        const auto* container = world.Find<AbilityContainerElement>(enemy);
        // An enemy without abilities counts as ready, whether the container is missing or empty.
        return !container || std::ranges::all_of(*container, [&](const AbilityContainerElement& own) {
            const Entity ability = own.AbilityInstance;
            // An ability needs its effect pool and its timeline. One that starts by itself must
            // also have been activated once, otherwise the enemy could be hit before its opening
            // ability has begun.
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
