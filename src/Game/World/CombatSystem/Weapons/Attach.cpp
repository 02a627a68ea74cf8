// Attaches weapons to units, passes stat modifiers on to a unit's weapons, disarms and rearms the hero.

#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/EntityCore/Hierarchy.h"
#include "Foundation/REDIzar/StatSystems/Modifiers.h"
#include "Game/Rules/UserData/UserDataManager.h"
#include "Game/World/CombatSystem/Weapons/Systems.h"
#include "Game/World/CommonSystems/WeaponHolder.h"

namespace Game {

// Declared only so that Before<…> below can name it.
struct BackPackDealDamageSystem;

namespace {

struct AttachWeaponToAffectedTarget {};         // the entity becomes a weapon of its target
struct StatModifierDataAndPropagateToWeapon {}; // the effect's modifiers also apply to the target's weapons
struct WeaponStatPropagatedTag {};              // … and have been copied to them
struct HasGiftsTag {};                          // on a weapon that has received the modifiers of earlier effects
struct DisarmPlayer {};
struct RestorePlayerWeapon {};

// Gives a unit the holder that its weapons will hang on. The unit must already have a group,
// because the holder is appended to it; until then the request waits. Removing the request keeps
// the unit from getting a second holder.
struct AttachWeaponHolderSystem final : System {
    static constexpr auto Order = In<GameAbilityBeginSimulationSystemGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginSimulation>();
        ForEach<With<AttachWeaponHolder, LinkedEntity>>([&](Entity unit) {
            commands.Append(unit, LinkedEntity{CreateWeaponHolder(commands, unit)});
            commands.Remove<AttachWeaponHolder>(unit);
        });
    }
};

struct AttachWeaponToAffectedTargetSystem final : System {
    static constexpr auto Order = In<WayfarSimulationGroup>;

    void OnUpdate() override {
        auto& commands = Commands<BeginInitialization>();
        ForEach<With<AttachWeaponToAffectedTarget>>([&](Entity weapon, const AffectedTargetComponent& target) {
            const WeaponHolderComponent* holder = world.Find<WeaponHolderComponent>(target.Value);
            const TeamOwnerId* team = world.Find<TeamOwnerId>(target.Value);
            // The mark stays on the weapon, so this is tried again in the next update.
            if (!holder || !team) return; // the holder may be added later
            // The weapon hangs on the holder but belongs to the unit: Parent and WeaponHolderOwner
            // name the holder, WeaponOwner the unit. The team is copied now and doesn't follow a
            // later change.
            commands.Add(weapon, LocalTransform{}, WorldTransform{}, Parent{holder->Value}, *team,
                         WeaponHolderOwner{holder->Value}, WeaponOwner{target.Value}, WeaponInit{});
            commands.Remove<AttachWeaponToAffectedTarget>(weapon);
        });
    }
};

// Two loops cover both orders of arrival: a new effect is given to the weapons already there, and
// a new weapon gets the effects that were spread before it came. Runs after the modifiers have
// been aggregated, so that it copies this frame's values, and before BackPackDealDamageSystem.
struct PropagateStatModifierToWeaponSystem final : System {
    static constexpr auto Order =
        In<AbilityLogicEffectGroup>.After<AggregateStatModifierSystem>().Before<BackPackDealDamageSystem>();

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        // The copy has no end of its own. It is linked to the effect's group, which ties its life
        // to that of the effect.
        auto give = [&](Entity effect, const Buffer<ModifierAggregatorData>& modifiers, Entity weapon) {
            Entity copy = commands.Create(InfiniteEffect{}, AffectedTargetComponent{weapon},
                                          Buffer<ModifierAggregatorData>(modifiers));
            commands.Append(effect, LinkedEntity{copy});
        };
        ForEach<With<StatModifierDataAndPropagateToWeapon>, Without<WeaponStatPropagatedTag>>(
            [&](Entity effect, const AffectedTargetComponent& target, const Buffer<ModifierAggregatorData>& modifiers) {
                // The effect isn't marked yet, so it is looked at again once it has modifiers.
                if (modifiers.empty()) return;
                // Recorded before the copies, since `give` appends to this group.
                EnsureGroup(commands, effect);
                ForEach([&](Entity weapon, const WeaponOwner& owner) {
                    if (owner.Value == target.Value) give(effect, modifiers, weapon);
                });
                // The mark takes effect when the buffer runs, not now. If an effect and a weapon
                // are both new in this frame, the loop above pairs them and the loop below doesn't
                // see the mark yet, so the weapon gets one copy and not two. Setting the mark at
                // once would break this.
                commands.Add(effect, WeaponStatPropagatedTag{});
            });
        ForEach<Without<HasGiftsTag>>([&](Entity weapon, const WeaponOwner& owner) {
            ForEach<With<StatModifierDataAndPropagateToWeapon, WeaponStatPropagatedTag>>(
                [&](Entity effect, const AffectedTargetComponent& target,
                    const Buffer<ModifierAggregatorData>& modifiers) {
                    if (owner.Value == target.Value) give(effect, modifiers, weapon);
                });
            // Set even if there was nothing to give: later effects reach this weapon through the
            // first loop.
            commands.Add(weapon, HasGiftsTag{});
        });
    }
};

struct DisarmPlayerSystem final : System {
    static constexpr auto Order = In<AbilityCommonSystemGroup>;

    // Lets the system run only while a DisarmPlayer exists.
    void OnCreate() override { Require<DisarmPlayer>(); }

    void OnUpdate() override {
        auto& commands = Commands<EndSimulation>();
        // Takes each entity with a WeaponInfo without looking at its owner. Weapons that appear
        // while the request lasts are destroyed as well.
        ForEach<With<WeaponInfo>>([&](Entity weapon) { RequestDeferredDestroy(commands, weapon); });
    }
};

class RestorePlayerWeaponSystem final : public System {
public:
    explicit RestorePlayerWeaponSystem(UserDataManager& user) : user(user) {}

    // Handles each request once, whatever the duration of its effect.
    void OnUpdate() override {
        ForEach<With<RestorePlayerWeapon>>([&](Entity request) {
            // Removed directly from the world and not through a buffer, so the request is already
            // gone when the weapon is restored.
            world.Remove<RestorePlayerWeapon>(request);
            user.RestoreWeapon();
        });
    }

private:
    // Held by reference: the manager must outlive this system.
    UserDataManager& user;
};

} // namespace

void RegisterWeaponAttachment(SystemList& systems) {
    systems.Add<AttachWeaponHolderSystem, AttachWeaponToAffectedTargetSystem, DisarmPlayerSystem,
                PropagateStatModifierToWeaponSystem, RestorePlayerWeaponSystem>();
    CombatWords()
        .Add<MarkWord<AttachWeaponToAffectedTarget>>("AttachWeaponToAffectedTarget+_")
        .Add<MarkWord<DisarmPlayer>>("DisarmPlayer+_")
        .Add<MarkWord<RestorePlayerWeapon>>("RestorePlayerWeapon+_")
        .Add<MarkWord<StatModifierDataAndPropagateToWeapon>>("StatModifierDataAndPropagateToWeapon+_");
}

} // namespace Game
