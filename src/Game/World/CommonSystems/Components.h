#pragma once
// Components and tags that most systems use: player and hero, enemies and their AI states, weapons and their owners.

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// ---- Player and hero

struct PlayerTag {};    // the player: parent of the hero, stays when the hero changes
struct CharacterTag {}; // the hero
struct CameraTag {};

// Joystick input.
struct MoveInputComponent {
    Vector2 Value;
    bool IsJoystickTouched = false;
    float UnusedTime = 0; // seconds since the joystick was released
    REFLECT(MoveInputComponent, Value, IsJoystickTouched, UnusedTime)
};

struct CharacterCommonMisc {
    float DistanceToNearEnemySq = 0;
    float OutOfCombatMovementSpeed = 0, OutOfCombatMovementAcceleration = 0, OutOfCombatMovementDeceleration = 0;
    float EnemyInWeaponRangePadding = 0;
    REFLECT(CharacterCommonMisc, DistanceToNearEnemySq, OutOfCombatMovementSpeed, OutOfCombatMovementAcceleration,
            OutOfCombatMovementDeceleration, EnemyInWeaponRangePadding)
};

// ---- States of the hero: each tag is enabled while it applies
struct EnemyNearCharacterTag {
    using Kind = Enableable;
};
struct EnemyTargetingCharacterTag {
    using Kind = Enableable;
};
struct EnemyInWeaponRangeTag {
    using Kind = Enableable;
};
struct InitAccessingZoneTag { // entering a gate or a room
    using Kind = Enableable;
};
struct InitInteractingTag { // being teleported
    using Kind = Enableable;
};
struct PlayerInTownTag {
    using Kind = Enableable;
};

// Auto-play (AFK mode). Enabled while the hero fights by himself.
struct PlayerInIdleModeTag {
    using Kind = Enableable;
    Entity TrackingEnemy;
    float JoyStickWaitToIdleTime = 0, IdleVisionRangeSq = 0, IdleAttackRangeSq = 0;
    REFLECT(PlayerInIdleModeTag, TrackingEnemy, JoyStickWaitToIdleTime, IdleVisionRangeSq, IdleAttackRangeSq)
};
struct DisableIdleModeTag { // enabled: no auto-play
    using Kind = Enableable;
};

// Requests for a floating number above the hero.
struct ShowExpTextComponent {
    using Kind = Enableable;
    float ExpAmount = 0;
    REFLECT(ShowExpTextComponent, ExpAmount)
};
struct ShowGoldTextComponent {
    using Kind = Enableable;
    int GoldAmount = 0;
    REFLECT(ShowGoldTextComponent, GoldAmount)
};

// Enabled while something other than AI or joystick moves the unit, such as a boss introduction.
struct ManualControlMovementTag {
    using Kind = Enableable;
};
// On an effect: its target is stunned.
struct StunComponent {};

// ---- Enemies

struct EnemyTag {
    Name Id;
    int Level = 0;
    Name Type; // "Fleshy", "Armored", "Ethereal"
    REFLECT(EnemyTag, Id, Level, Type)
};
struct BossTag {};
struct EnemyScaleComponent {
    float Value = 1;
    REFLECT(EnemyScaleComponent, Value)
};

struct AggroableTag {};    // enemies may attack it
struct DisableAggroTag {}; // it never attacks
struct NeutralUnitTag {};

// AI data of an enemy: home position and target. Disabled while something else controls the enemy.
struct EnemyAggroComponent {
    using Kind = Enableable;
    Name SpawnPointId, PoiId;
    Vector3 SpawnPosition, CurrentPosition;
    float SpawnRange = 0;
    int EnemyLevel = 0;
    float OutRangeThreshold = 0, CurrentOutRangeTime = 0; // seconds out of range; it returns home at the threshold
    float RePositionThreshold = 0, CurrentRePositionTime = 0;
    float GuardThreshold = 0, CurrentGuardTime = 0;
    REFLECT(EnemyAggroComponent, SpawnPointId, PoiId, SpawnPosition, CurrentPosition, SpawnRange, EnemyLevel,
            OutRangeThreshold, CurrentOutRangeTime, RePositionThreshold, CurrentRePositionTime, GuardThreshold,
            CurrentGuardTime)
};
// Enabled until the other enemies of its spawner have been alerted.
struct AggroAlertSourceTag {
    using Kind = Enableable;
    Name SpawnPointId;
    REFLECT(AggroAlertSourceTag, SpawnPointId)
};
// AI state of an enemy: exactly one is enabled.
struct GuardStateTag {
    using Kind = Enableable;
};
struct ReturnGuardStateTag {
    using Kind = Enableable;
};
struct AggroStateTag {
    using Kind = Enableable;
};
struct RepositionStateTag {
    using Kind = Enableable;
};
struct NoticingStateTag {
    using Kind = Enableable;
};

// On triggers of an enemy's abilities: they wait until it attacks, or guards again. The last two are the conditions.
struct TriggerEnterCasterAggro {};
struct TriggerEnterCasterGuard {};
struct TriggerOnCasterAggro {};
struct TriggerOnCasterGuard {};

// Requests that the enemy's strength is computed again from the hero's level.
struct ApplyEnemyPowerModifier {
    using Kind = Enableable;
};

// The pool of monster modifiers, and those drawn for this enemy.
struct MonsterModifierPoolId {
    Name Value;
    REFLECT(MonsterModifierPoolId, Value)
};
struct MonsterModifierElement {
    using Kind = BufferElement;
    Name ModifierId, AbilityId;
    int ConfiguredLevel = 0;
    REFLECT(MonsterModifierElement, ModifierId, AbilityId, ConfiguredLevel)
};

// Sequential casting: while `RemainCastingTime` is above 0, no other ability starts.
struct CasterStopActivateAbilityTag {
    float RemainCastingTime = 0;
    REFLECT(CasterStopActivateAbilityTag, RemainCastingTime)
};
struct ForceCancelQueuedAbility {}; // the caster neither chooses nor starts abilities

// Remaining life of a summon in seconds.
struct TimedSummonLifetime {
    float RemainingTime = 0;
    REFLECT(TimedSummonLifetime, RemainingTime)
};

// ---- Weapons. They are children of a holder that follows their owner, and are destroyed with him.

struct WeaponHolderComponent { // on the unit
    Entity Value;
};
struct WeaponRootComponent { // on the holder: the unit
    Entity Value;
};
struct WeaponOwner { // on the weapon: the unit
    Entity Value;
};
// On the weapon: its holder. A clean-up component: it outlives the weapon until the others have been rearranged.
struct WeaponHolderOwner {
    using Kind = Cleanup;
    Entity Value;
};
struct AttachWeaponHolder {}; // requests a holder for a unit that has none
struct WeaponInit {};         // the weapon has no position around its owner yet
struct WeaponAimToTarget {};
struct StopAimComponentTag {}; // something else rotates and moves the weapon

struct WeaponInfo {
    Name WeaponId;       // id in the table "Weapon"
    Name WeaponUniqueId; // id of the player's item
    Vector3 WeaponLocalPosition;
    Game::CounterType CounterType = Game::CounterType::Slash;
    REFLECT(WeaponInfo, WeaponId, WeaponUniqueId, WeaponLocalPosition, CounterType)
};
// Damage multiplier against a type of enemy.
struct WeaponCounterInfo {
    using Kind = BufferElement;
    Name EnemyType;
    float Multiplier = 1;
    REFLECT(WeaponCounterInfo, EnemyType, Multiplier)
};

// ---- Positions and sizes

// Sets the entity's scale when it is added or written. Other systems may change the scale afterwards.
struct SetScaleComponent {
    float scale = 0;
    REFLECT(SetScaleComponent, scale)
};

// Marks objectives: while one is off-screen, an arrow at the screen's edge points to it.
enum class PointerTargetType { Default, Boss, DungeonEnemyPoi, DungeonPortal };
REFLECT_ENUM(PointerTargetType, Default, Boss, DungeonEnemyPoi, DungeonPortal)
struct PointerTargetTag {};
struct PointerTargetTypeComponent {
    PointerTargetType Type = PointerTargetType::Default;
    REFLECT(PointerTargetTypeComponent, Type)
};

// ---- Towns and NPCs

struct TownComponent {
    Name Id; // id in the table "Town"
    int Region = 0;
    Vector3 Position;
    REFLECT(TownComponent, Id, Region, Position)
};

struct ResecureWorkerTag {};
struct TeleportPortalTag {};
struct SpawnPointInitedTag {
    using Kind = Enableable;
};

} // namespace Game
