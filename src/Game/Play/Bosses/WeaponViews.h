/*
 * Declares the components that show boss weapons, with their configuration in the reflected public
 * fields and their run-time state in the private ones. Whip and stick pick a StrikeVariant by
 * direction from a table, so that one animation serves both left and right. The views derived from
 * IEntityViewMono receive their entity through BindEntity; meteor and thorn only react to being
 * enabled. Tweens kept in fields are killed in OnDisable.
 */
#pragma once
// Views of boss weapons. Abilities control them through WeaponTriggers.cpp.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Tween.h"
#include "Foundation/EntityCore/ViewEvents.h"

namespace Game {

// Directions of a strike, seen from the caster. A caster facing x 1 and z 1 has a slope of 1,
// above tan 30° (about 0.58), and so gets TopRight; x -1 and z 0 give Left.
enum class WhipVariantType { TopRight, TopLeft, Right, Left, BottomRight, BottomLeft };
REFLECT_ENUM(WhipVariantType, TopRight, TopLeft, Right, Left, BottomRight, BottomLeft)
using WukongStickVariantType = WhipVariantType;

// Animation, mirroring and rotation of a weapon for one direction of its strike.
struct StrikeVariant {
    WhipVariantType Type = WhipVariantType::TopRight;
    std::string Animation;
    float Scale = 1; // -1: mirrored
    float RotationOffsetY = 0;
    REFLECT(StrikeVariant, Type, Animation, Scale, RotationOffsetY)
};

// Choosing the direction and striking are one step here: SetType does both.
class BloomQueenWhip final : public Component, public IEntityViewMono {
public:
    // Needs an entry for each direction in use. Left and right share an animation: both upper ones
    // play "down_left", the right one with scale 1 and 45 degrees, the left one with -1 and -45.
    std::vector<StrikeVariant> whipVariants{
        {WhipVariantType::TopRight, "down_left", 1, 45},  {WhipVariantType::TopLeft, "down_left", -1, -45},
        {WhipVariantType::Right, "left", 1, 0},           {WhipVariantType::Left, "left", -1, 0},
        {WhipVariantType::BottomRight, "top_left", 1, 0}, {WhipVariantType::BottomLeft, "top_left", -1, 0}};
    float animationSpeedScale = 1;
    Ref<SkeletonView> skeletonAnimation;
    REFLECT(BloomQueenWhip, whipVariants, animationSpeedScale, skeletonAnimation)

    void SetType(WhipVariantType type); // plays the strike; throws an Error when the type is not configured
    // Must run before the first SetType, which relies on the stored placement.
    void Awake() override;
    void BindEntity(World& world, Entity entity) override;

private:
    // Placement of the skeleton before any strike, read once. Strikes start from it and never
    // write it.
    Vector3 originalScale, originalRotation;
};

// Keeps its direction between calls: SetType stores it, and later hits use it until the next
// SetType.
class WukongStickWhip final : public Component, public IEntityViewMono {
public:
    // Here the left variants are the unmirrored ones, the reverse of the whip. The offset is added
    // to the skeleton's own y rotation: with 10 degrees there, Right ends at -170.
    std::vector<StrikeVariant> variants{
        {WhipVariantType::TopRight, "phase 4", -1, -135},   {WhipVariantType::TopLeft, "phase 4", 1, -45},
        {WhipVariantType::Right, "phase 2", -1, -180},      {WhipVariantType::Left, "phase 2", 1, 0},
        {WhipVariantType::BottomRight, "phase 3", -1, 135}, {WhipVariantType::BottomLeft, "phase 3", 1, 45}};
    // In effect from Awake until the first SetType.
    WukongStickVariantType defaultVariantType = WukongStickVariantType::Right;
    Ref<SkeletonView> skeletonAnimation;
    std::string moveAnimationName = "animation";
    float moveAnimationSpeedScale = 1, hitAnimationSpeedScale = 1;
    // resetPoseOnHit counts for configured hits only. The move animation always resets the pose,
    // and callers of PlayAnimation decide for themselves.
    bool loopMoveAnimation = false, loopHitAnimation = false, resetPoseOnHit = true;
    REFLECT(WukongStickWhip, variants, defaultVariantType, skeletonAnimation, moveAnimationName,
            moveAnimationSpeedScale, hitAnimationSpeedScale, loopMoveAnimation, loopHitAnimation, resetPoseOnHit)

    WukongStickVariantType CurrentVariantType() const { return currentVariantType; }
    void SetType(WukongStickVariantType type);
    void PlayHitAnimation(float timeScaleMultiplier); // for the type that was set
    // Does nothing without a skeleton or with an empty name. Keeps the current placement, so after
    // a hit the skeleton stays mirrored or turned.
    void PlayAnimation(const std::string& animation, float timeScale, bool loop, bool resetPose);
    void PlayMoveAnimation();
    void Awake() override;
    void OnEnable() override { PlayMoveAnimation(); }
    void BindEntity(World& world, Entity entity) override;

private:
    void RestorePlace();
    Vector3 originalScale, originalRotation;
    // Awake replaces this value with defaultVariantType.
    WukongStickVariantType currentVariantType = WukongStickVariantType::Right;
};

// A thrown trap. Once activated it follows its target.
class BountyHunterTrapAnimation final : public Component, public IEntityViewMono {
public:
    // Runs from Throwing over Landing to Idle. Activated can follow each of them and is left only
    // when the view is enabled again.
    enum class TrapVisualState { Throwing, Landing, Idle, Activated };

    Ref<SkeletonView> skeletonAnimation;
    std::string throwingAnimationName = "static", landingAnimationName = "trap_show", idleAnimationName = "trap_idle",
                activatedAnimationName = "trap_active";
    // Seconds from the activation to the request that destroys the entity.
    float activatedDuration = 3;
    REFLECT(BountyHunterTrapAnimation, skeletonAnimation, throwingAnimationName, landingAnimationName,
            idleAnimationName, activatedAnimationName, activatedDuration)

    void PlayLanding();
    // May be called in each frame and with a null target.
    void PlayActivated(Object* target);
    TrapVisualState State() const { return state; }
    void BindEntity(World& world, Entity entity) override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    void Play(const std::string& animation, bool loop);
    World* world = nullptr;
    // Emptied in OnDisable, so a view that is used again needs a new BindEntity.
    Entity boundEntity;
    Ref<Object> followTarget;
    TrapVisualState state = TrapVisualState::Throwing;
    // Handler for the end of the current animation. There is at most one, and Play ends it before
    // the next animation starts.
    Subscription ended;
    Tween removal;
};

// Has no state of its own: the name of the current animation tells whether it already explodes.
class ShurikenAnimation final : public Component, public IEntityViewMono {
public:
    Ref<SkeletonView> skeletonAnimation;
    // The two names must differ. With equal names the explosion would count as already playing and
    // not start.
    std::string explosionAnimationName, moveAnimationName;
    REFLECT(ShurikenAnimation, skeletonAnimation, explosionAnimationName, moveAnimationName)

    void ChangeToExplosion();
    void OnEnable() override;
    void BindEntity(World& world, Entity entity) override;
};

// Spins from OnEnable until it is stopped or disabled. The stop may be requested again in each
// frame.
class GolemRockVisualController final : public Component, public IEntityViewMono {
public:
    // Must be assigned, since OnEnable uses it unchecked.
    Ref<Object> rockVisual;
    float duration = 1.5f; // seconds of a full turn
    REFLECT(GolemRockVisualController, rockVisual, duration)

    void StopSpinning() { spin.Kill(); }
    void OnEnable() override;
    void OnDisable() override { StopSpinning(); }
    void BindEntity(World& world, Entity entity) override;

private:
    Tween spin;
};

// Falls when it is enabled, then shows its impact.
class MeteorEmulator final : public Component {
public:
    Ref<Object> meteor, meteorImpact;
    // Local positions, so the path of the fall moves along with the parent.
    Vector3 meteorStartPosition, meteorEndPosition;
    float meteorSpeed = 10; // duration of the fall in seconds
    Ease meteorEase = Ease::InExpo;
    REFLECT(MeteorEmulator, meteor, meteorImpact, meteorStartPosition, meteorEndPosition, meteorSpeed, meteorEase)

    void OnEnable() override;
    // Hides both parts, also when only one of them is assigned.
    void OnDisable() override;

private:
    Tween fall;
};

// A bush of the thorn wall. Grows when it is enabled.
class BloomQueenThorn final : public Component {
public:
    // Without it nothing grows.
    Ref<Object> bush;
    REFLECT(BloomQueenThorn, bush)
    void OnEnable() override;
};

} // namespace Game
