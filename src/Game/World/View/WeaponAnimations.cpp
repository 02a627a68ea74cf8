// Weapon animations for `WeaponSlotView`, one for each state.

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Animation/Timeline.h"
#include "Engine/Animation/Tween.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Entities/Transform.h"
#include "Engine/Entities/Worlds.h"
#include "Foundation/EntityCore/EntityViews.h"
#include "Foundation/REDIzar/StatSystems/Stats.h"
#include "Game/World/CommonSystems/Components.h"
#include "Game/World/View/WeaponIdleTweenController.h"
#include "Game/World/View/WeaponSlotView.h"
#include "Kit/Utilities/InjectionUtils.h"

namespace Game {

// Plays the motion of a weapon for whichever state its slot view enters, and runs the one tween by
// which idle weapons bob. Attack animations raise `isTriggeringAnimation` when they start and drop
// it later from a completion callback, a timer or a resumed coroutine, so callers can poll whether
// a strike is still going on. An animation reacts to a plain trigger, to one with a duration, or
// to both; the other entry point is left empty. Idle is the one that takes and gives back a pose,
// so its enter and exit must come in pairs.
Subscription WeaponIdleTweenController::Register(std::function<void(float)> callback, float duration) {
    Subscription subscription = moved.Subscribe(std::move(callback));
    // A running tween is reused, so a newcomer joins at the current share instead of at 0; a tween
    // of its own would put it out of phase.
    if (tweener.IsActive()) return subscription;
    // The tween stops itself on the first tick that finds no listener. The next `Register` then
    // sees an inactive tween and starts a new one with its own duration.
    tweener =
        Tween::Float(0, 1, duration, [this](float share) { moved.HasListeners() ? moved(share) : tweener.Kill(); })
            .SetEase(Ease::InOutSine)
            .SetLoops(-1, ELoop::Yoyo);
    return subscription;
}

namespace {

// Restarts an animation of a figure; null without a figure.
std::shared_ptr<TrackEntry> Play(SkeletonView* figure, std::string_view name, bool loop, float timeScale) {
    if (!figure) {
        Log::Error("SkeletonAnimation is not assigned.");
        return nullptr;
    }
    SkeletonAnimation& animation = figure->Animation();
    // The old tracks and pose go first, so that bones which the new animation doesn't move can't
    // keep their place from the old one.
    animation.ClearAll();
    animation.ResetPose();
    auto entry = animation.Set(0, name, loop);
    entry->TimeScale = timeScale;
    return entry;
}

// ---- Idle and aim

class WeaponAimAnimation : public BaseWeaponAnimation {
public:
    // Aiming has no motion here, but `WeaponSlotView` requires an animation for Aim, so this class
    // can fill that slot.
    void TriggerAnimation() override {}
    void TriggerAnimationByDuration(float) override {}
    void ExitAnimation() override {}
    REFLECT_DERIVED(WeaponAimAnimation, BaseWeaponAnimation)
};

// Inherits the empty exit and duration trigger, so it acts on a plain trigger alone. It never
// raises `isTriggeringAnimation`.
class WeaponCancelAnimation final : public WeaponAimAnimation {
public:
    Ref<SkeletonView> skeletonAnimation;
    std::string setAnimationName = "Idle";
    bool loop = true;
    float animationScale = 1;
    REFLECT_DERIVED(WeaponCancelAnimation, WeaponAimAnimation, skeletonAnimation, setAnimationName, loop,
                    animationScale)

    void TriggerAnimation() override { Play(skeletonAnimation, setAnimationName, loop, animationScale); }
};

// Idle: the weapon hovers and bobs, in sync with all other idle weapons.
class WeaponIdleAnimation final : public BaseWeaponAnimation {
public:
    float travelDistance = 0, duration = 1;
    Vector3 idleAngle; // degrees
    Ref<Object> weaponObject;
    REFLECT_DERIVED(WeaponIdleAnimation, BaseWeaponAnimation, travelDistance, duration, idleAngle, weaponObject)

    void TriggerAnimation() override {
        // Gives back the pose of an earlier trigger before the pose is recorded again. Otherwise a
        // weapon caught in mid-bob would take that place as its start and drift forward with each
        // trigger.
        ExitAnimation();
        weaponObject->SetActive(true);
        initialPosition = weaponObject->LocalPosition();
        initialAngle = weaponObject->LocalEuler();
        weaponObject->SetLocalEuler(idleAngle);
        // Without a container the weapon still takes its idle angle but stays still.
        if (Container* services = InjectionUtils::FindCurrentContainer()) {
            bobbing = services->Resolve<WeaponIdleTweenController>().Register(
                [this](float share) {
                    // The tween is shared and can tick after this weapon's object is gone. With a
                    // `travelDistance` of 0.2, a share of 0.5 puts the weapon 0.1 forward of its
                    // start.
                    if (weaponObject)
                        weaponObject->SetLocalPosition(initialPosition +
                                                       Vector3::Forward() * (Clamp01(share) * travelDistance));
                },
                duration);
        }
        resting = true;
    }
    void TriggerAnimationByDuration(float) override {}
    void ExitAnimation() override {
        // Makes a second exit, or one before any trigger, do nothing; it would otherwise write a
        // stale or zero pose.
        if (!std::exchange(resting, false)) return;
        // Ends before the object check, so the callback is dropped even if the object is gone, and
        // before the pose is restored, so no tick moves the weapon afterwards.
        bobbing.End();
        if (!weaponObject) return;
        weaponObject->SetLocalPosition(initialPosition);
        weaponObject->SetLocalEuler(initialAngle);
    }
    // Pooled weapons don't bob.
    void OnDisable() override { ExitAnimation(); }

private:
    Subscription bobbing;
    // Valid only while `resting` is true.
    Vector3 initialPosition, initialAngle;
    bool resting = false;
};

// ---- Attacks by movement

// Attack defined by a timeline: draws back, strikes, returns.
class WeaponTween final : public BaseWeaponAnimation {
public:
    Ref<TimelinePlayer> tweenAnimation;
    REFLECT_DERIVED(WeaponTween, BaseWeaponAnimation, tweenAnimation)

    void TriggerAnimation() override {
        // The strike counts as running until the timeline reports that it stopped. The assignment
        // replaces the handler of the previous strike.
        ended = tweenAnimation->Stopped.Subscribe([this] { isTriggeringAnimation = false; });
        // Rewinds, so a repeated attack starts from the beginning and not from where the timeline
        // stood.
        tweenAnimation->SetTime(0);
        tweenAnimation->Play();
        isTriggeringAnimation = true;
    }
    void TriggerAnimationByDuration(float) override {}
    void ExitAnimation() override {}

private:
    Subscription ended;
};

// Swings from side to side, with sparks.
class WeaponAxeSequence final : public BaseWeaponAnimation {
public:
    Ref<Object> tweenAnimation, particleSystem;
    REFLECT_DERIVED(WeaponAxeSequence, BaseWeaponAnimation, tweenAnimation, particleSystem)

    void TriggerAnimation() override {
        Object& axe = *tweenAnimation;
        // Two sequences would pull the same object to different places.
        swing.Kill();
        // Each rotation is joined to the move before it, which leaves three steps of 0.2, 0.33 and
        // 0.2 seconds, 0.73 in all. The sparks show from 0.2 until the end.
        swing = Sequence::Create()
                    .Append(Tween::LocalMove(axe, {-1, 0, 2}, 0.2f))
                    .Join(Tween::Rotate(axe, {90, -90, 90}, 0.2f))
                    .AppendCallback([this] { ShowSparks(true); })
                    .Append(Tween::LocalMove(axe, {1, 0, 2}, 0.33f))
                    .Join(Tween::Rotate(axe, {90, -90, -90}, 0.33f))
                    .Append(Tween::LocalMove(axe, {}, 0.2f))
                    .Join(Tween::Rotate(axe, {90, -90, 0}, 0.2f))
                    .SetOwner(Ref(this))
                    .OnComplete([this] {
                        isTriggeringAnimation = false;
                        ShowSparks(false);
                    });
        isTriggeringAnimation = true;
    }
    void TriggerAnimationByDuration(float) override {}
    void ExitAnimation() override {}

private:
    void ShowSparks(bool isShown) {
        if (particleSystem) particleSystem->SetActive(isShown);
    }
    Tween swing;
};

// Hides the weapon for the duration of the attack, while a projectile flies instead.
class WeaponHideAnimation final : public BaseWeaponAnimation {
public:
    Ref<Object> weaponObject;
    REFLECT_DERIVED(WeaponHideAnimation, BaseWeaponAnimation, weaponObject)

    void OnEnable() override { Show(true); }
    void TriggerAnimation() override {}
    void TriggerAnimationByDuration(float cooldown) override {
        // A timer left from the previous attack would show the weapon too early: with attacks at 0
        // and 1 second and a cooldown of 1.5, it would return at 1.5 instead of 2.5.
        away.Kill();
        Show(false);
        away = Tween::Timer(cooldown, [this] { Show(true); }).SetOwner(Ref(this));
    }
    void ExitAnimation() override {}

private:
    void Show(bool isShown) {
        // The flag is the opposite of visibility, so `OnEnable`, which shows the weapon, also
        // clears a flag left by an interrupted attack.
        isTriggeringAnimation = !isShown;
        if (weaponObject) weaponObject->SetActive(isShown);
    }
    Tween away;
};

// Strikes at the hero's position, scaled to the weapon's range.
class WeaponMoveToPlayerThenAttackAnimation final : public BaseWeaponAnimation {
public:
    Ref<Object> weaponObject;
    Ref<SkeletonView> skeletonAnimation;
    REFLECT_DERIVED(WeaponMoveToPlayerThenAttackAnimation, BaseWeaponAnimation, weaponObject, skeletonAnimation)

    void TriggerAnimation() override {}
    void TriggerAnimationByDuration(float cooldown) override { Strike(cooldown).Forget(); }
    void ExitAnimation() override {}

private:
    // Looks up everything it needs before it changes anything: without a linked hero object or the
    // stats of the slot's entity it returns with the flag still down.
    Task<> Strike(float cooldown) {
        World* world = DefaultWorld();
        const Entity hero = world ? world->SingleOrNone<With<CharacterTag>>() : NoEntity;
        const GameObjectHybridLink* link = world ? world->Find<GameObjectHybridLink>(hero) : nullptr;
        const WeaponSlotView* slot = Owner().GetInParents<WeaponSlotView>(true);
        const StatHashMap* stats = world && slot ? world->Find<StatHashMap>(slot->LinkedEntity()) : nullptr;
        if (!link || !link->Value || !stats) co_return;
        isTriggeringAnimation = true;
        weaponObject->SetPosition(link->Value->Position());
        // The check prevents a division by zero. A `Range` of 6 and an `AttackRange` of 4 give the
        // linked parts a scale of 1.5; parts without a `LocalTransform` are passed over.
        if (const float reach = stats->Current(StatName::AttackRange); reach > 0) {
            for (auto* part : weaponObject->GetAllInChildren<EntityBehaviour>(true)) {
                if (auto* place = world->TryEdit<LocalTransform>(part->LinkedEntity))
                    place->Scale = stats->Current(StatName::Range) / reach;
            }
        }
        skeletonAnimation->Animation().Set(0, "Attack", false);
        // The component can be destroyed during the wait, so its members may be used afterwards
        // only if this reference still holds.
        const Ref self(this);
        co_await Delay(cooldown);
        if (!self) co_return;
        // Returns to the local origin, not to a recorded place, so the weapon has to rest at zero
        // under its parent.
        weaponObject->SetLocalPosition({});
        skeletonAnimation->Animation().Set(0, "Idle", false);
        isTriggeringAnimation = false;
    }
};

// ---- Attacks by skeleton animation

class WeaponTriggerSpine : public BaseWeaponAnimation {
public:
    Ref<SkeletonView> skeletonAnimation;
    std::string animationName = "Attack";
    float animationScale = 1;
    bool loopAnimation = false;
    bool isSetRotation = false, isResetPositionOnAnimationComplete = false;
    Vector3 initialRotation; // degrees, during the attack
    REFLECT_DERIVED(WeaponTriggerSpine, BaseWeaponAnimation, skeletonAnimation, animationName, animationScale,
                    loopAnimation, isSetRotation, isResetPositionOnAnimationComplete, initialRotation)

    void Awake() override {
        // Recorded once, before any attack turns the figure; both ways of restoring the rotation
        // use this value.
        if (skeletonAnimation) localRotation = skeletonAnimation->Owner().LocalEuler();
    }
    void TriggerAnimation() override {
        // Leaves before the flag is raised, since without a figure no completion would ever lower
        // it.
        if (!Play(skeletonAnimation, animationName, loopAnimation, animationScale)) return;
        isTriggeringAnimation = true;
        // The first completion ends the attack even if the animation loops, because the handler
        // ends this subscription together with the flag.
        completed = skeletonAnimation->Animation().Completed.Subscribe([this] { OnAnimationComplete(); });
        if (isSetRotation) Turn();
    }
    void TriggerAnimationByDuration(float) override {}
    void ExitAnimation() override {
        if (skeletonAnimation) skeletonAnimation->Owner().SetLocalEuler(localRotation);
    }

protected:
    // Called only if `isSetRotation` is on; subclasses replace it to turn the figure in another
    // way.
    virtual void Turn() { skeletonAnimation->Owner().SetLocalEuler(initialRotation); }
    virtual void OnAnimationComplete() {
        isTriggeringAnimation = false;
        completed.End();
        // Restores the rotation, not the position. `WeaponSlotView` calls `ExitAnimation` only on
        // leaving Idle or Aim, so after an attack this is what turns the figure back.
        if (isResetPositionOnAnimationComplete) skeletonAnimation->Owner().SetLocalEuler(localRotation);
    }

private:
    Subscription completed;
    Vector3 localRotation;
};

// Strikes upright, mirrored by the parent's direction.
class WeaponTriggerSpineForceRotation final : public WeaponTriggerSpine {
public:
    Ref<Object> parentObject;
    REFLECT_DERIVED(WeaponTriggerSpineForceRotation, WeaponTriggerSpine, parentObject)

protected:
    void Turn() override {
        // The small margin keeps a yaw of 180.005 on the right, while 270 counts as left.
        const bool isRight = parentObject->Euler().y < 180.01f;
        Object& figure = skeletonAnimation->Owner();
        figure.SetEuler({90, isRight ? 0.f : 180.f, 0});
        Vector3 scale = figure.LocalScale();
        // Takes the absolute value first, so repeated strikes to the left stay at -1 instead of
        // switching sides each time.
        scale.y = std::abs(scale.y) * (isRight ? 1 : -1);
        figure.SetLocalScale(scale);
    }
};

// Hides the weapon after the attack, until its cooldown ends.
class WeaponTriggerSpineThenHide final : public WeaponTriggerSpine {
public:
    std::string defaultAnimationName = "Idle";
    REFLECT_DERIVED(WeaponTriggerSpineThenHide, WeaponTriggerSpine, defaultAnimationName)

    void OnEnable() override {
        // Shows the figure again if the component was disabled while the weapon was hidden.
        if (skeletonAnimation) skeletonAnimation->Owner().SetActive(true);
    }
    void TriggerAnimationByDuration(float seconds) override {
        TriggerAnimation();
        if (!skeletonAnimation) return;
        const auto* blow = skeletonAnimation->Data().Find(animationName);
        // With 2 seconds and an animation of 0.8, the weapon stays hidden for 1.2. If the
        // animation isn't found, the whole time counts.
        cooldown = seconds - (blow ? blow->Duration : 0);
    }

protected:
    void OnAnimationComplete() override {
        WeaponTriggerSpine::OnAnimationComplete();
        skeletonAnimation->Owner().SetActive(false);
        // The base class has just lowered the flag; it goes up again because the hidden time still
        // belongs to the attack.
        isTriggeringAnimation = true;
        away.Kill();
        // An attack longer than its cooldown leaves a negative rest, such as 0.5 - 0.8, which
        // becomes 0 here.
        away = Tween::Timer(std::max(cooldown, 0.f), [this] {
                   skeletonAnimation->Owner().SetActive(true);
                   Play(skeletonAnimation, defaultAnimationName, true, 1);
                   isTriggeringAnimation = false;
               }).SetOwner(Ref(this));
    }

private:
    // The initial value serves attacks triggered without a duration.
    float cooldown = 0.1f; // left after the attack
    Tween away;
};

} // namespace

// The classes above are local to this source file, so a new animation has to be added to this list
// before templates can use it.
void RegisterWeaponAnimations() {
    RegisterComponents<WeaponAimAnimation, WeaponAxeSequence, WeaponCancelAnimation, WeaponHideAnimation,
                       WeaponIdleAnimation, WeaponMoveToPlayerThenAttackAnimation, WeaponTriggerSpine,
                       WeaponTriggerSpineForceRotation, WeaponTriggerSpineThenHide, WeaponTween>();
}

} // namespace Game
