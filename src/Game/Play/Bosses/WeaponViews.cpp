/*
 * Plays the animations of boss weapons and moves their parts with tweens. A view with an entity
 * links itself to it in BindEntity, and through that link the systems in WeaponTriggers.cpp find
 * it. Whip and stick store the placement of their skeleton in Awake and compute each strike from
 * it, so that mirroring and rotation do not add up from strike to strike. The trap is a state
 * machine that advances on requests and at the end of an animation. Meteor and thorn have no
 * entity and run from OnEnable alone.
 */
#include "Game/Play/Bosses/WeaponViews.h"

#include "Engine/Base/Log.h"
#include "Foundation/EntityCore/DeferredDestroy.h"
#include "Foundation/EntityCore/ViewLink.h"
#include "Foundation/REDIzar/LogicEffectSystems/Components.h"

namespace Game {

namespace {

// The first entry of the type wins. The result points into the table, so it must not outlive a
// change of the vector.
const StrikeVariant& Find(const std::vector<StrikeVariant>& variants, WhipVariantType type, const char* table) {
    auto found = std::ranges::find(variants, type, &StrikeVariant::Type);
    if (found == variants.end()) throw Error("Type {0} not found in {1}", EnumText(type), table);
    return *found;
}

// Mirrors through the sign of x only: with an x scale of 2, a variant scale of -1 gives -2. Both
// base values must be the stored originals, not the object's current ones.
void Place(Object& object, Vector3 scale, Vector3 euler, const StrikeVariant& variant) {
    object.SetLocalScale({scale.x * variant.Scale, scale.y, scale.z});
    object.SetLocalEuler({euler.x, euler.y + variant.RotationOffsetY, euler.z});
}

} // namespace

// ---- Whip

void BloomQueenWhip::Awake() {
    originalScale = skeletonAnimation->Owner().LocalScale();
    originalRotation = skeletonAnimation->Owner().Euler();
}

void BloomQueenWhip::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

void BloomQueenWhip::SetType(WhipVariantType type) {
    // Looked up before anything changes: if the type is missing, the running animation goes on.
    const StrikeVariant& variant = Find(whipVariants, type, "MappingWhipVariantDict");
    SkeletonAnimation& animation = skeletonAnimation->Animation();
    animation.ClearAll();
    // The speed belongs to the new track entry, so it must be set again for each strike.
    animation.Set(0, variant.Animation, false)->TimeScale = animationSpeedScale;
    Place(skeletonAnimation->Owner(), originalScale, originalRotation, variant);
}

// ---- Stick

void WukongStickWhip::Awake() {
    // Set before the check of the skeleton, so that CurrentVariantType is right without one, too.
    currentVariantType = defaultVariantType;
    if (!skeletonAnimation) return;
    originalScale = skeletonAnimation->Owner().LocalScale();
    originalRotation = skeletonAnimation->Owner().LocalEuler();
}

void WukongStickWhip::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }

// Undoes what Place did for a hit.
void WukongStickWhip::RestorePlace() {
    if (!skeletonAnimation) return;
    skeletonAnimation->Owner().SetLocalScale(originalScale);
    skeletonAnimation->Owner().SetLocalEuler(originalRotation);
}

// Only remembers the direction. Unlike the whip, the stick strikes in a separate call of
// PlayHitAnimation.
void WukongStickWhip::SetType(WukongStickVariantType type) {
    currentVariantType = type;
    RestorePlace();
}

// Throws before it changes anything if the current type has no variant. The multiplier comes on
// top of the configured speed: 1.5 configured and 2 requested play at 3.
void WukongStickWhip::PlayHitAnimation(float timeScaleMultiplier) {
    if (!skeletonAnimation) return;
    const StrikeVariant& variant = Find(variants, currentVariantType, "WukongStickVariantInfo");
    Place(skeletonAnimation->Owner(), originalScale, originalRotation, variant);
    PlayAnimation(variant.Animation, hitAnimationSpeedScale * timeScaleMultiplier, loopHitAnimation, resetPoseOnHit);
}

void WukongStickWhip::PlayAnimation(const std::string& name, float timeScale, bool loop, bool resetPose) {
    // An empty name leaves the running animation alone.
    if (!skeletonAnimation || name.empty()) return;
    SkeletonAnimation& animation = skeletonAnimation->Animation();
    animation.ClearAll();
    if (resetPose) animation.ResetPose();
    animation.Set(0, name, loop)->TimeScale = timeScale;
}

void WukongStickWhip::PlayMoveAnimation() {
    // The last hit may have left the skeleton mirrored and turned. This needs the values from
    // Awake.
    RestorePlace();
    PlayAnimation(moveAnimationName, moveAnimationSpeedScale, loopMoveAnimation, true);
}

// ---- Trap

void BountyHunterTrapAnimation::BindEntity(World& world, Entity entity) {
    this->world = &world;
    boundEntity = entity;
    LinkView(world, entity, *this);
}

void BountyHunterTrapAnimation::Play(const std::string& name, bool loop) {
    // Otherwise the end of the former animation could still change the state or replace the new
    // animation.
    ended.End();
    skeletonAnimation->Animation().Set(0, name, loop);
}

// Each enabling begins a new throw, whatever state the view was left in.
void BountyHunterTrapAnimation::OnEnable() {
    state = TrapVisualState::Throwing;
    followTarget = {};
    Play(throwingAnimationName, true);
}

void BountyHunterTrapAnimation::OnDisable() {
    ended.End();
    // The timer must not fire for an entity that the view no longer shows.
    removal.Kill();
    followTarget = {};
    boundEntity = {};
    skeletonAnimation->Animation().ClearAll();
}

void BountyHunterTrapAnimation::PlayLanding() {
    // The request comes again in each frame. Only the first one, during the throw, may start the
    // landing; later ones would restart it.
    if (state != TrapVisualState::Throwing) return;
    state = TrapVisualState::Landing;
    Play(landingAnimationName, false);
    ended = skeletonAnimation->Animation().Current(0)->Completed.Subscribe([this](TrackEntry&) {
        state = TrapVisualState::Idle;
        // Set directly, since Play would end the subscription whose handler is running here.
        skeletonAnimation->Animation().Set(0, idleAnimationName, true);
    });
}

// Takes effect once, from any other state. Repeated requests only supply a target if there was
// none before; until then the trap stays where it is.
void BountyHunterTrapAnimation::PlayActivated(Object* target) {
    if (state == TrapVisualState::Activated) {
        if (!followTarget) followTarget = target;
        return;
    }
    state = TrapVisualState::Activated;
    followTarget = target;
    // Moves the trap to its target at once instead of at the next regular LateUpdate.
    LateUpdate();
    // With a duration of 3 the end time becomes 3.5, so the timer below comes first. An entity
    // without an end time gets none.
    if (world && world->Has<EndTimeComponent>(boundEntity)) // keeps the entity alive until `removal`
        world->AddSwitched(boundEntity, EndTimeComponent{activatedDuration + 0.5f}, true);
    skeletonAnimation->Animation().ResetPose();
    Play(activatedAnimationName, false);
    // The state stays Activated when the animation changes, so the trap goes on following and does
    // not snap shut again.
    ended = skeletonAnimation->Animation().Current(0)->Completed.Subscribe(
        [this](TrackEntry&) { skeletonAnimation->Animation().Set(0, throwingAnimationName, true); });
    // The entity may be gone before the time is up, hence the check. The destruction itself is
    // left to the commands of EndSimulation.
    removal = Tween::Timer(activatedDuration, [this] {
                  if (world && world->Exists(boundEntity))
                      RequestDeferredDestroy(world->CommandsAt<EndSimulation>(), boundEntity);
              }).SetOwner(Ref(this));
}

void BountyHunterTrapAnimation::LateUpdate() {
    if (state == TrapVisualState::Activated && followTarget) Owner().SetPosition(followTarget->Position());
}

// ---- Projectiles, meteor and thorn

void ShurikenAnimation::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }
void ShurikenAnimation::OnEnable() { skeletonAnimation->Animation().Set(0, moveAnimationName, true); }
void ShurikenAnimation::ChangeToExplosion() {
    // The request repeats in each frame, so an explosion that is already on the track must not
    // start over.
    const auto now = skeletonAnimation->Animation().Current(0);
    if (!now || now->Name != explosionAnimationName)
        skeletonAnimation->Animation().Set(0, explosionAnimationName, false);
}

void GolemRockVisualController::BindEntity(World& world, Entity entity) { LinkView(world, entity, *this); }
void GolemRockVisualController::OnEnable() {
    // Linear easing keeps the speed even from one loop to the next: 360 degrees in 1.5 seconds are
    // 240 per second.
    spin = Tween::Rotate(*rockVisual, {90, 0, 360}, duration, ETurn::Full).SetEase(Ease::Linear).SetLoops(-1);
}

void MeteorEmulator::OnEnable() {
    if (!meteor || !meteorImpact) return Log::Error("Meteor or Meteor Impact GameObject is not assigned.");
    meteor->SetLocalPosition(meteorStartPosition);
    meteor->SetActive(true);
    meteorImpact->SetActive(false);
    // The end of the fall swaps the two objects, so meteor and impact are not shown together.
    fall = Tween::LocalMove(*meteor, meteorEndPosition, meteorSpeed).SetEase(meteorEase).OnComplete([this] {
        meteor->SetActive(false);
        meteorImpact->SetActive(true);
    });
}
void MeteorEmulator::OnDisable() {
    // Stopped first, so that the fall does not go on moving a hidden meteor.
    fall.Kill();
    for (Object* part : {meteor.Get(), meteorImpact.Get()}) {
        if (part) part->SetActive(false);
    }
}

void BloomQueenThorn::OnEnable() {
    if (!bush) return;
    // The growth tween is not kept in a field, so one left from an earlier enabling is found by
    // its object.
    Tweens::Kill(bush.Get());
    bush->SetLocalScale({1, 0, 1});
    // OutBack overshoots the full height briefly before it settles at 1.
    Tween::Scale(*bush, {1, 1, 1}, 0.3f).SetEase(Ease::OutBack);
}

} // namespace Game
