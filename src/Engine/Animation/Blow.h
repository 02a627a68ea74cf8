#pragma once
// What a blow does to the picture of who takes it: for a fifth of a second it is white, pressed flat, then a little too
// tall, and pushed back. The unit itself does not move.
//
//     figure.Strike(Blow::Critical(away));           // `away` from whoever strikes, of length 1

#include "Engine/Base/Math.h"

namespace Engine {

struct Blow {
    Vector3 Push;       // how far it is pushed, in metres
    float Strength = 1; // of being pressed
    float White = 0.9f; // at the first moment

    static Blow Plain(Vector3 away) { return {away * 0.14f}; }
    static Blow Critical(Vector3 away) { return {away * 0.3f, 1.7f}; }
    static Blow Weak(Vector3 away) { return {away * 0.04f, 0.4f, 0.35f}; } // the wrong kind of damage
    static Blow OnHero(Vector3 away) { return {away * 0.14f, 1, 0}; }      // white are those whom the player strikes

    // At so many seconds after it.
    static constexpr float Length = 0.2f;
    float WhiteAt(float age) const;
    Vector2 ScaleAt(float age) const;
    Vector3 ShiftAt(float age) const;
};

} // namespace Engine
