#pragma once
// Hit reaction of a figure: 0.2 s of white flash, squash and stretch, and push back. Visual only: the unit itself does
// not move.
//
//     figure.Strike(Blow::Critical(away));           // `away`: unit vector from the attacker

#include "Engine/Base/Math.h"

namespace Engine {

struct Blow {
    Vector3 Push;       // metres
    float Strength = 1; // of squash and stretch
    float White = 0.9f; // opacity of the flash in the first moment

    static Blow Plain(Vector3 away) { return {away * 0.14f}; }
    static Blow Critical(Vector3 away) { return {away * 0.3f, 1.7f}; }
    static Blow Weak(Vector3 away) { return {away * 0.04f, 0.4f, 0.35f}; } // an unsuitable weapon type
    static Blow OnHero(Vector3 away) { return {away * 0.14f, 1, 0}; }      // only units hit by the player flash

    // `age`: seconds since the hit.
    static constexpr float Length = 0.2f;
    float WhiteAt(float age) const;
    Vector2 ScaleAt(float age) const;
    Vector3 ShiftAt(float age) const;
};

} // namespace Engine
