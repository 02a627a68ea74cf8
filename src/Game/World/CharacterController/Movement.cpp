// Movement of the hero: by joystick, or auto-play (AFK mode) when it has not been used for a while: he looks for
// enemies, walks until they are in range, and his weapons attack.

#include "Engine/Navigation/Agents.h"
#include "Foundation/REDIzar/AbilityMainFlow/Components.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/Data/Blueprints/MiscParam.h"
#include "Game/World/CharacterController/CharacterController.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/GameMode/Components.h"

namespace Game {

namespace {

// Turns input into destinations for the hero's agent, in three steps. BeginIdle switches auto-play
// on or off, Idle walks him towards an enemy while it is on, and Steer follows the joystick while
// it is off. PlayerInIdleModeTag is both the switch and the store for the tracked enemy and the
// ranges.
class ProcessMoveInputSystem final : public System {
public:
    static constexpr auto Order = In<WayfarInputGroup>.After<GetInputSystem>();

    explicit ProcessMoveInputSystem(const MiscParam& params) : dummy(params.DummyEnemyId) {}

    void OnUpdate() override {
        const auto* found = world.Find<MoveInputComponent>(world.SingleOrNone<Present<MoveInputComponent>>());
        if (!found) return;
        // A copy, so that all three steps work with the same values.
        const MoveInputComponent input = *found;
        BeginIdle(input);
        Idle(input);
        Steer(input);
    }

private:
    // Starts auto-play when the joystick has not been used for long enough.
    void BeginIdle(const MoveInputComponent& input) {
        // DisableIdleModeTag also ends a running auto-play.
        ForEach<With<CharacterTag, DisableIdleModeTag, PlayerInIdleModeTag>>(
            [](Switch<PlayerInIdleModeTag> isIdle) { isIdle.Off(); });
        // Off finds heroes who carry the tag switched off; its fields can still be read then, and
        // the waiting time comes from there.
        ForEach<With<CharacterTag>, Off<PlayerInIdleModeTag>, Off<DisableIdleModeTag>,
                Without<DeathTag, PlayerInTownTag>>([&](PlayerInIdleModeTag& idle, Switch<PlayerInIdleModeTag> isIdle,
                                                        const WorldTransform& place,
                                                        const WeaponHolderComponent& weapons) {
            // With a wait of 3 seconds, 2.9 returns here and 3 goes on.
            if (input.UnusedTime < idle.JoyStickWaitToIdleTime) return;
            // Auto-play starts even if no enemy is found; Idle then repeats the search.
            FindEnemy(idle, place.Value.T, weapons.Value);
            isIdle.On();
        });
    }

    // A touch ends auto-play and forgets the enemy. Otherwise the tracked one is kept, even if
    // another comes nearer, and a search only runs while there is none.
    void Idle(const MoveInputComponent& input) {
        ForEach<With<CharacterTag>, Off<DisableIdleModeTag>,
                Without<DeathTag, PlayerInTownTag, ManualControlMovementTag>>(
            [&](Entity hero, PlayerInIdleModeTag& idle, Switch<PlayerInIdleModeTag> isIdle, const WorldTransform& place,
                const WeaponHolderComponent& weapons, AgentBody& body, AgentLocomotion& walk, NavMeshPath& path) {
                if (input.IsJoystickTouched) {
                    isIdle.Off();
                    idle.TrackingEnemy = {};
                } else if (!idle.TrackingEnemy) {
                    FindEnemy(idle, place.Value.T, weapons.Value);
                }
                const auto* enemy = world.Find<WorldTransform>(idle.TrackingEnemy);
                // Reached after a touch, after a search without result, and when the tracked enemy
                // has lost its transform. The cleared target lets a later frame search again, and
                // the hero doesn't walk on to an old destination.
                if (!enemy) {
                    idle.TrackingEnemy = {};
                    path.AutoRepath = false;
                    body.Stop();
                } else if (LengthSquared(enemy->Value.T - place.Value.T) < idle.IdleAttackRangeSq || IsStunned(hero)) {
                    body.Stop();
                } else {
                    path.AutoRepath = true;
                    // A frame of 0.02 seconds gives 50. The lower bound prevents a division by
                    // zero when no time has passed and limits the result to about 10000.
                    walk.Acceleration = 1 / std::max(Time().Delta, 1e-4f);
                    body.SetDestination(enemy->Value.T);
                }
            });
    }

    // The nearest enemy in vision range. In a dungeon all enemies of the room count: its doors are locked until the last
    // one is defeated.
    void FindEnemy(PlayerInIdleModeTag& idle, Vector3 from, Entity holder) {
        // The first candidate beats this value, and each accepted one lowers it, so the last one
        // stored is the nearest. At equal distance the earlier one stays.
        float best = std::numeric_limits<float>::max();
        ForEach<Without<UntargetableTag, DeathTag>>(
            [&](Entity enemy, const EnemyTag& kind, const WorldTransform& place) {
                const float distance = LengthSquared(place.Value.T - from);
                if (distance >= best || kind.Id == dummy) return; // never the training dummy
                // With IdleVisionRangeSq = 100 an enemy 15 metres away (225) is passed over,
                // unless it carries EnemyInDungeonTag.
                if (distance >= idle.IdleVisionRangeSq && !world.Has<EnemyInDungeonTag>(enemy)) return;
                best = distance;
                idle.TrackingEnemy = enemy;
            });
        if (!idle.TrackingEnemy) return;
        // Distance at which he stops: the range of his last weapon.
        const auto* weapons = world.Find<Child>(holder);
        // Without weapons IdleAttackRangeSq keeps its former value.
        if (!weapons) return;
        for (const Child& weapon : *weapons) {
            const auto* stats = world.Find<StatHashMap>(weapon.Value);
            const StatDataElement* range = stats ? stats->Find(StatName::Range) : nullptr;
            const auto* place = world.Find<WorldTransform>(weapon.Value);
            // Skips children without range or transform, and those whose range is the largest
            // float: its square would overflow to infinity.
            if (!range || !place || range->CurrentValue() >= std::numeric_limits<float>::max()) continue;
            // The range counts from the weapon, but Idle measures from the hero, so the gap
            // between them is taken off. Range 5 with the weapon 1 away from him gives 4, stored
            // as 16.
            const float reach = range->CurrentValue() - Length(place->Value.T - from);
            idle.IdleAttackRangeSq = reach * reach;
        }
    }

    // Sets a destination just ahead of the hero, which moves along with him every frame. From (2,
    // 0, 5) the input (0, 1) leads to (2, 0, 6): the stick's y becomes the world's z.
    void Steer(const MoveInputComponent& input) {
        ForEach<With<CharacterTag>, Without<ManualControlMovementTag, PlayerInIdleModeTag>>(
            [&](Entity hero, const LocalTransform& place, AgentBody& body, AgentLocomotion& walk) {
                // Without the stop he would still walk to the last destination after the stick is
                // released.
                if (input.Value == Vector2() || IsStunned(hero)) return body.Stop();
                walk.Acceleration = 1 / std::max(Time().Delta, 1e-4f); // reach full speed within one frame
                body.SetDestination(place.Position + Vector3{input.Value.x, 0, input.Value.y});
            });
    }

    // A stun is an entity of its own that points at its target, so the effects are searched and
    // not the hero.
    bool IsStunned(Entity hero) {
        bool stunned = false;
        ForEach<With<StunComponent>>([&](const AffectedTargetComponent& target) { stunned |= target.Value == hero; });
        return stunned;
    }

    const Name dummy;
};

// Copies the stat "MovementSpeed" to navigation agents.
struct SyncMovementSpeedSystem final : System {
    static constexpr auto Order = In<WayfarPresentGroup>;

    void OnUpdate() override {
        ForEach<With<OnStatChangeTag>>([](const Buffer<StatChangeElement>& changes, AgentLocomotion& walk) {
            for (const StatChangeElement& change : changes) {
                // If the list holds several changes of this stat, the last one stays.
                if (change.Value.StatName == StatName::MovementSpeed) walk.Speed = change.Value.CurrentValue();
            }
        });
    }
};

// The hero walks faster while no enemy is in weapon range.
struct UpdateOutOfCombatMovementSpeedSystem final : System {
    // Runs after SyncMovementSpeedSystem, which may just have set the plain stat on the same
    // agent; the approach to the target speed then starts from that value.
    static constexpr auto Order = In<WayfarPresentGroup>.After<SyncMovementSpeedSystem>();

    void OnUpdate() override {
        ForEach<With<CharacterTag>, Without<ManualControlMovementTag, DeathTag>>(
            [&](Entity hero, const StatHashMap& stats, const CharacterCommonMisc& habits, AgentLocomotion& walk) {
                const StatDataElement* stat = stats.Find(StatName::MovementSpeed);
                if (!stat) return;
                const float base = stat->CurrentValue();
                // Checked before the faster speed comes in: the maximum below would otherwise let
                // a hero walk whose speed has been brought down to 0.
                if (base <= 0) {
                    walk.Speed = 0;
                    return;
                }
                const bool fights = world.IsOn<EnemyInWeaponRangeTag>(hero);
                const float target = fights ? base : std::max(base, habits.OutOfCombatMovementSpeed);
                const float rate = target > walk.Speed ? habits.OutOfCombatMovementAcceleration
                                                       : habits.OutOfCombatMovementDeceleration;
                // A rate of 0 or less means no limit, so the target is reached at once. With base
                // 4, OutOfCombatMovementSpeed 6, a rate of 10 and a frame of 0.02 seconds the step
                // is 0.2, and the speed goes from 4 to 4.2.
                const float step = rate > 0 ? rate * Time().Delta : std::numeric_limits<float>::max();
                walk.Speed += std::clamp(target - walk.Speed, -step, step);
            });
    }
};

} // namespace

void RegisterMovement(SystemList& systems) {
    systems.Add<ProcessMoveInputSystem, SyncMovementSpeedSystem, UpdateOutOfCombatMovementSpeedSystem>();
}

} // namespace Game
