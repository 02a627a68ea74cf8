#include "Engine/Animation/Tween.h"
#include "Engine/Scene/Object.h"

namespace Engine {

namespace {

Tween Of(Object& object, Tween tween) { return tween.SetTarget(&object).SetOwner(Ref<Object>(object)); }

// Adds a swing to the value that it finds when it begins.
std::function<void(Vector3)> Around(Object& object, Vector3 (Object::*get)() const, void (Object::*set)(Vector3)) {
    return [&object, get, set, rest = std::optional<Vector3>()](Vector3 offset) mutable {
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

Tween Tween::Rotate(Object& object, Vector3 to, float seconds, ETurn way) {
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

Tween Tween::PunchPosition(Object& object, Vector3 strength, float seconds, int vibrations, float elasticity) {
    auto set = Around(object, &Object::LocalPosition, &Object::SetLocalPosition);
    return Of(object, Punch(strength, seconds, std::move(set), vibrations, elasticity));
}

Tween Tween::ShakePosition(Object& object, Vector3 strength, float seconds, int vibrations, float randomness,
                           bool fadeOut) {
    auto set = Around(object, &Object::LocalPosition, &Object::SetLocalPosition);
    return Of(object, Shake(strength, seconds, std::move(set), vibrations, randomness, fadeOut));
}

} // namespace Engine
