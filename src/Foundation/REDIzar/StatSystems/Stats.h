#pragma once
// Stats of a unit, such as health, armour and speed. A stat has layers that change independently: base value, bonuses
// of equipment, and temporary modifiers of effects.

#include "Engine/Base/Name.h"
#include "Engine/Entities/World.h"
#include "Foundation/EntityCore/DynamicHashMap.h"

namespace Foundation {

struct StatDataElement {
    Name StatName;
    float BaseValue = 0;
    float BonusFlat = 0, BonusRunTimeFlat = 0; // from equipment; from running effects
    float Percent = 1, BonusRunTimePercent = 1;
    int RunTimeZeroFactors = 0;         // number of running effects that multiply by 0 (roots, silences)
    std::optional<float> OverrideValue; // replaces the computed value unless negative
    bool IsDirty = false;               // changed since the last report
    float OldCurrentValue = 0;          // value before the first of these changes

    StatDataElement() = default;
    StatDataElement(Name name, float value) : StatName(name), BaseValue(value), OldCurrentValue(value) {}
    REFLECT(StatDataElement, StatName, BaseValue, BonusFlat, BonusRunTimeFlat, Percent, BonusRunTimePercent,
            RunTimeZeroFactors, OverrideValue, IsDirty, OldCurrentValue)

    float CurrentValue() const {
        if (OverrideValue && *OverrideValue >= 0) return *OverrideValue;
        return RunTimeZeroFactors ? 0 : (BaseValue + (BonusFlat + BonusRunTimeFlat)) * (Percent * BonusRunTimePercent);
    }
    float CurrentValueWithoutRuntimeBonus() const {
        if (OverrideValue && *OverrideValue >= 0) return *OverrideValue;
        return (BaseValue + BonusFlat) * Percent;
    }
    float BonusValue() const { return CurrentValue() - BaseValue; }

    // The setters below report all changes of a frame as one, with the value before the first.
    // Only the silent setter reports nothing.
    void MarkDirty() {
        if (!IsDirty) OldCurrentValue = CurrentValue();
        IsDirty = true;
    }
    void SetBaseValue(float value) { MarkDirty(), BaseValue = value; }
    void SetBaseValueWithoutNotify(float value) { BaseValue = value; }
    void AddBaseFlatValue(float value) { MarkDirty(), BaseValue += value; }
    void AddBonusFlatValue(float value) { MarkDirty(), BonusFlat += value; }
    void AddBonusRunTimeFlatValue(float value) { MarkDirty(), BonusRunTimeFlat += value; }
    void AddBonusPercentValue(float factor) { MarkDirty(), Percent *= factor; }
    // Multiplying by 0 can't be undone by a division, so zero factors are counted.
    void AddBonusRunTimePercentValue(float factor) {
        MarkDirty();
        factor == 0 ? void(++RunTimeZeroFactors) : void(BonusRunTimePercent *= factor);
    }
    void RemoveBonusRunTimePercentValue(float factor) {
        MarkDirty();
        factor == 0 ? void(--RunTimeZeroFactors) : void(BonusRunTimePercent /= factor);
    }
    void ResetBonusValue() { MarkDirty(), BonusFlat = 0, Percent = 1; }
    void SetOverrideValue(float value) { // a negative value removes the override
        MarkDirty();
        OverrideValue = value >= 0 ? std::optional(value) : std::nullopt;
    }
};

// Stats of an entity by name.
struct StatHashMap {
    DynamicHashMap<Name, StatDataElement> Value;

    StatHashMap() = default;
    StatHashMap(std::initializer_list<std::pair<Name, float>> stats) {
        for (auto [name, value] : stats) Add(name, value);
    }
    void Add(Name name, float value) { Value.Set(name, StatDataElement(name, value)); }
    StatDataElement* Find(Name name) { return Value.Find(name); }
    const StatDataElement* Find(Name name) const { return Value.Find(name); }
    // Returns 0 if the entity doesn't have the stat.
    float Current(Name name) const {
        const StatDataElement* stat = Find(name);
        return stat ? stat->CurrentValue() : 0;
    }
    // Does nothing if the entity doesn't have the stat.
    void SetStatValue(Name name, float value) {
        if (StatDataElement* stat = Find(name)) stat->SetBaseValue(value);
    }
};

// A change of a stat, with the values after it.
struct StatChangeElement {
    using Kind = BufferElement;
    StatDataElement Value;
};
struct OnStatChangeTag {
    using Kind = Enableable;
}; // enabled while the buffer holds changes of this frame
struct ChangeStatEvent {
    StatDataElement ChangedStat;
}; // enabled while views have yet to be told of changes

// Names of the stats. Other modules declare theirs in their own headers, in this namespace:
//     namespace Foundation::StatName { inline const Name Mercy = "Mercy"; }
namespace StatName {
// clang-format off
#define STAT(Key) inline const Name Key = #Key;
STAT(AttackDamage) STAT(AttackSpeed) STAT(CriticalStrikeChance) STAT(CriticalStrikeDamage) STAT(Accuracy)
STAT(Damage) STAT(Armor) STAT(Health) STAT(HealthRegeneration) STAT(Evasion) STAT(MaxHealth) STAT(MovementSpeed)
STAT(RotateSpeed) STAT(AttackRange) STAT(Omnivamp) STAT(DamageReflection) STAT(Gem)
inline const Name Exp = "ExpToLevelUp"; STAT(Coin) STAT(Life) STAT(Gold) STAT(Stamina) STAT(StaminaRegen)
STAT(MaxStamina) STAT(OutRangeThreshold) STAT(RePositionThreshold) STAT(CoolDownMultiplier)
STAT(BuffDurationMultiplier) STAT(DebuffDurationMultiplier) STAT(MeleeDamageBonus) STAT(RangedDamageBonus)
STAT(CalculateDamage) // not a stat of units: sums up an effect's damage
STAT(Force) STAT(LifeSteal) STAT(Area) STAT(LifeTime) STAT(Regen) STAT(Speed) STAT(Range) STAT(Detect)
inline const Name Weight = "EnemyWeight"; STAT(ExpDrop) STAT(GoldDrop) STAT(GoldDropRate) STAT(ShieldBonus)
STAT(Shield) STAT(ExpGain) STAT(Luck) STAT(MaxArmor) STAT(MaxEvasion) STAT(VisionRange) STAT(Projectile)
STAT(SkillDuration) STAT(DamageOverTime) STAT(DoubleDamageChance) STAT(ExplodeEnemyChance) STAT(Effectiveness)
STAT(SpawnScale) STAT(BarrierRadius) STAT(BarrierDuration) STAT(LastDamageTaken) STAT(RetaliateCooldown)
STAT(RetaliateDamageMultiplier) STAT(RetaliateProjectileSpeed) STAT(RetaliateProjectileLifeTime)
STAT(ReflectCounterType) STAT(ReflectDamageMultiplier) STAT(UndyingDuration) STAT(UndyingDamageMultiplier)
STAT(UndyingAttackSpeedMultiplier) STAT(UndyingMovementSpeedMultiplier)
#undef STAT
// clang-format on
} // namespace StatName

} // namespace Foundation
