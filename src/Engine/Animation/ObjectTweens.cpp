// Tweens of scene objects: move, scale, fade, rotate, punch, shake.
#include "Engine/Animation/Motion.h"
#include "Engine/Animation/TweenAnimation.h"

namespace Engine {

namespace {

// The getters and setters below hold the object by plain reference, so each tween made here passes
// through this function to get a Ref to the object as its owner.
Tween Of(Object& object, Tween tween) { return tween.SetTarget(&object).SetOwner(Ref<Object>(object)); }

// Adds an offset to the value that the object has when the tween starts.
std::function<void(Vector3)> Around(Object& object, Vector3 (Object::*get)() const, void (Object::*set)(Vector3)) {
    return [&object, get, set, rest = std::optional<Vector3>()](Vector3 offset) mutable {
        // Read at the first offset, not when the tween is made, and then kept. Each offset is
        // added to this value and not to the last result: with a scale of 1, offsets of 0.2 and
        // then -0.1 give 1.2 and 0.9.
        if (!rest) rest = (object.*get)();
        (object.*set)(*rest + offset);
    };
}

} // namespace

Tween Tween::Move(Object& object, Vector3 to, float seconds) {
    return Of(object, To<Vector3>([&object] { return object.Position(); }, to, seconds,
                                  [&object](Vector3 place) { object.SetPosition(place); }));
}

Tween Tween::LocalMove(Object& object, Vector3 to, float seconds) {
    return Of(object, To<Vector3>([&object] { return object.LocalPosition(); }, to, seconds,
                                  [&object](Vector3 place) { object.SetLocalPosition(place); }));
}

Tween Tween::Scale(Object& object, Vector3 to, float seconds) {
    return Of(object, To<Vector3>([&object] { return object.LocalScale(); }, to, seconds,
                                  [&object](Vector3 scale) { object.SetLocalScale(scale); }));
}

Tween Tween::Fade(Object& object, float to, float seconds) {
    // The opacity is looked up anew at each call, so no pointer into a component is held between
    // steps. On an object without one the tween reads 1 and writes nothing.
    auto get = [&object] {
        float* opacity = OpacityOf(object);
        return opacity ? *opacity : 1;
    };
    return Of(object, To<float>(get, to, seconds, [&object](float value) {
                  if (float* opacity = OpacityOf(object)) *opacity = value;
              }));
}

Tween Tween::Rotate(Object& object, Vector3 to, float seconds, ETurn way) {
    // Full blends the angles themselves, so going from 0 to 360 is a whole turn. As a quaternion,
    // 360 degrees is the same orientation as 0 and the turn would be lost.
    if (way == ETurn::Full) {
        return Of(object, To<Vector3>([&object] { return object.LocalEuler(); }, to, seconds,
                                      [&object](Vector3 degrees) { object.SetLocalEuler(degrees); }));
    }
    return Of(object, To<Quaternion>([&object] { return object.LocalRotation(); }, Quaternion::Euler(to), seconds,
                                     [&object](Quaternion turn) { object.SetLocalRotation(turn); }));
}

Tween Tween::PunchScale(Object& object, Vector3 strength, float seconds, int vibrations, float elasticity) {
    auto set = Around(object, &Object::LocalScale, &Object::SetLocalScale);
    return Of(object, Punch(strength, seconds, std::move(set), vibrations, elasticity));
}

Tween Tween::ShakePosition(Object& object, Vector3 strength, float seconds, int vibrations, float randomness,
                           bool fadeOut) {
    auto set = Around(object, &Object::LocalPosition, &Object::SetLocalPosition);
    return Of(object, Shake(strength, seconds, std::move(set), vibrations, randomness, fadeOut));
}

Tween TweenAnimation::Get() {
    // Once built, the tween is handed out again as it is: later changes to the fields don't reach
    // it, and a relative target counts from where the object stood at the first call.
    if (tween) return tween;
    switch (Kind) {
    case ETweenKind::Fade: tween = Tween::Fade(Owner(), To.x, Duration); break;
    case ETweenKind::Move:
        tween = Tween::LocalMove(Owner(), IsRelative ? Owner().LocalPosition() + To : To, Duration);
        break;
    // Relative is a factor here but a sum for Move and Rotate: at a scale of 2, a To of 1.5 ends
    // at 3.
    case ETweenKind::Scale: tween = Tween::Scale(Owner(), IsRelative ? Owner().LocalScale() * To : To, Duration); break;
    case ETweenKind::Rotate:
        tween = Tween::Rotate(Owner(), IsRelative ? Owner().LocalEuler() + To : To, Duration, ETurn::Full);
        break;
    case ETweenKind::PunchScale: tween = Tween::PunchScale(Owner(), To, Duration); break;
    case ETweenKind::ShakePosition: tween = Tween::ShakePosition(Owner(), To, Duration); break;
    }
    tween.SetDelay(Delay).SetEase(Ease).SetLoops(Loops, LoopKind).SetUnscaled(Unscaled).SetKeep(Keeps);
    if (IsFrom) tween.From();
    // Handed out paused, so the caller decides when it runs; OnEnable does so with Restart.
    tween.Pause();
    return tween;
}

void TweenAnimation::OnEnable() {
    if (PlaysOnEnable) Get().Restart();
}

void TweenAnimation::OnDisable() {
    // Uses the field and not Get(), so that disabling never builds a tween.
    if (PlaysOnEnable) tween.Pause();
}

} // namespace Engine
