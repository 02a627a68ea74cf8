#pragma once
// The marks and small data by which the whole game knows who is who: the player's hero, enemies and what they are up to,
// weapons and their owners. Nearly every system of the world asks for some of these.

#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Game/Data/Blueprints/Basics.h"

namespace Game {

// ---- The player and his hero

struct PlayerTag {};    // the one who plays; the hero is his child and changes, he stays
struct CharacterTag {}; // the hero himself
struct CameraTag {};

// What the thumb on the stick wants.
struct MoveInputComponent {
    Vector2 Value;
    bool IsJoystickTouched = false;
    float UnusedTime = 0; // seconds since it was let go
    REFLECT(MoveInputComponent, Value, IsJoystickTouched, UnusedTime)
};

struct CharacterCommonMisc {
    float DistanceToNearEnemySq = 0;
    float OutOfCombatMovementSpeed = 0, OutOfCombatMovementAcceleration = 0, OutOfCombatMovementDeceleration = 0;
    float EnemyInWeaponRangePadding = 0;
    REFLECT(CharacterCommonMisc, DistanceToNearEnemySq, OutOfCombatMovementSpeed, OutOfCombatMovementAcceleration,
            OutOfCombatMovementDeceleration, EnemyInWeaponRangePadding)
};

// On while it is so.
struct EnemyNearCharacterTag {
    using Kind = Enableable;
};
struct EnemyTargetingCharacterTag {
    using Kind = Enableable;
};
struct EnemyInWeaponRangeTag {
    using Kind = Enableable;
};
struct InitAccessingZoneTag { // he enters a gate or a room
    using Kind = Enableable;
};
struct InitInteractingTag { // a teleport carries him
    using Kind = Enableable;
};
struct PlayerInTownTag {
    using Kind = Enableable;
};

// On while the hero fights by himself.
struct PlayerInIdleModeTag {
    using Kind = Enableable;
    Entity TrackingEnemy;
    float JoyStickWaitToIdleTime = 0, IdleVisionRangeSq = 0, IdleAttackRangeSq = 0;
    REFLECT(PlayerInIdleModeTag, TrackingEnemy, JoyStickWaitToIdleTime, IdleVisionRangeSq, IdleAttackRangeSq)
};
struct DisableIdleModeTag { // on: he does not, whatever the mark above says
    using Kind = Enableable;
};

// Asks for a number that rises over the hero.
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

// Somebody else leads the unit for a while: a scene, a push, a leap.
struct ManualControlMovementTag {
    using Kind = Enableable;
};
// On an effect: its target can do nothing.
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

struct AggroableTag {};    // enemies may turn on it
struct DisableAggroTag {}; // it never turns on anybody
struct NeutralUnitTag {};

// What an enemy remembers of its place and its target. While it is off, the enemy has no mind of its own.
struct EnemyAggroComponent {
    using Kind = Enableable;
    Name SpawnPointId, PoiId;
    Vector3 SpawnPosition, CurrentPosition;
    float SpawnRange = 0;
    int EnemyLevel = 0;
    float OutRangeThreshold = 0, CurrentOutRangeTime = 0; // seconds out of reach until it gives up
    float RePositionThreshold = 0, CurrentRePositionTime = 0;
    float GuardThreshold = 0, CurrentGuardTime = 0;
    REFLECT(EnemyAggroComponent, SpawnPointId, PoiId, SpawnPosition, CurrentPosition, SpawnRange, EnemyLevel,
            OutRangeThreshold, CurrentOutRangeTime, RePositionThreshold, CurrentRePositionTime, GuardThreshold,
            CurrentGuardTime)
};
// On while the others of its place have yet to hear the alarm.
struct AggroAlertSourceTag {
    using Kind = Enableable;
    Name SpawnPointId;
    REFLECT(AggroAlertSourceTag, SpawnPointId)
};
// What it is up to; one of these is on.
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

// Triggers of an enemy's abilities that wait for it to turn on somebody, or to stand guard again; and what they wait for.
struct TriggerEnterCasterAggro {};
struct TriggerEnterCasterGuard {};
struct TriggerOnCasterAggro {};
struct TriggerOnCasterGuard {};

// Asks for its strength to be measured against the hero's level anew.
struct ApplyEnemyPowerModifier {
    using Kind = Enableable;
};

// The pool of special powers, and those that it was given.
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

// Works through its abilities one by one; the next one waits for the time that the last one takes.
struct CasterStopActivateAbilityTag {
    float RemainCastingTime = 0;
    REFLECT(CasterStopActivateAbilityTag, RemainCastingTime)
};
struct ForceCancelQueuedAbility {}; // neither chooses nor begins any of them

// A summon that lives only so long.
struct TimedSummonLifetime {
    float RemainingTime = 0;
    REFLECT(TimedSummonLifetime, RemainingTime)
};

// ---- Weapons. They hang on a holder that follows their owner, and are destroyed with him.

struct WeaponHolderComponent { // on the unit
    Entity Value;
};
struct WeaponRootComponent { // on the holder: the unit
    Entity Value;
};
struct WeaponOwner { // on the weapon: the unit
    Entity Value;
};
// On the weapon: the holder. It stays when the weapon has gone, until the others have closed the gap.
struct WeaponHolderOwner {
    using Kind = Cleanup;
    Entity Value;
};
struct AttachWeaponHolder {}; // a unit that has no holder yet asks for one
struct WeaponInit {};         // it has no place around its owner yet
struct WeaponAimToTarget {};
struct StopAimComponentTag {}; // something else turns and moves it for a while

struct WeaponInfo {
    Name WeaponId;       // the row of its item
    Name WeaponUniqueId; // the very item of the player
    Vector3 WeaponLocalPosition;
    Game::CounterType CounterType = Game::CounterType::Slash;
    REFLECT(WeaponInfo, WeaponId, WeaponUniqueId, WeaponLocalPosition, CounterType)
};
// How well it does against the kinds of enemies.
struct WeaponCounterInfo {
    using Kind = BufferElement;
    Name EnemyType;
    float Multiplier = 1;
    REFLECT(WeaponCounterInfo, EnemyType, Multiplier)
};

// ---- Places and sizes

// Sets the scale when it comes or is written; others may change it afterwards.
struct SetScaleComponent {
    float scale = 0;
    REFLECT(SetScaleComponent, scale)
};

// What the player must find: while it is out of sight, an arrow at the edge of the screen points to it.
enum class PointerTargetType { Default, Boss, DungeonEnemyPoi, DungeonPortal };
REFLECT_ENUM(PointerTargetType, Default, Boss, DungeonEnemyPoi, DungeonPortal)
struct PointerTargetTag {};
struct PointerTargetTypeComponent {
    PointerTargetType Type = PointerTargetType::Default;
    REFLECT(PointerTargetTypeComponent, Type)
};

// ---- People and places

struct TownComponent {
    Name Id; // a row of the table "Town"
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
