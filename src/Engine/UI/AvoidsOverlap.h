#pragma once
// Pushes overlapping damage numbers apart. Code that shows and moves a number needn't know about the others:
//
//     FloatingHealthText  Canvas mode=World
//         jump inset=0  AvoidsOverlap  CanvasGroup
//             tmpText  Text value=25
//
// The newest stays in place; older ones rise until they no longer overlap, and fade when they were lifted too far.

#include "Engine/Scene/Object.h"

namespace Engine {

class AvoidsOverlap final : public Component {
public:
    float Aside = 0.3f;    // metres; alternates between left and right
    float MostLift = 1.3f; // metres; a number that would rise further disappears
    REFLECT(AvoidsOverlap, Aside, MostLift)

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    struct Box {
        Vector2 Middle, Half; // in metres, in the camera's plane
    };
    Box Measure() const;
    void Show();

    float side = 0, lift = 0, age = 0;
};

} // namespace Engine
