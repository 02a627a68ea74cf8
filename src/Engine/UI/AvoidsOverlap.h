#pragma once
// Numbers over a head that make room for newer ones. Whoever shows and moves a number need not know of the others:
//
//     FloatingHealthText  Canvas mode=World
//         jump inset=0  AvoidsOverlap  CanvasGroup
//             tmpText  Text value=25
//
// The newest keeps its place; older ones rise until they no longer overlap, and those that were pushed far up fade.

#include "Engine/Scene/Object.h"

namespace Engine {

class AvoidsOverlap final : public Component {
public:
    float Aside = 0.3f;    // metres; one steps to the left, the next one to the right
    float MostLift = 1.3f; // metres; who would rise further leaves
    REFLECT(AvoidsOverlap, Aside, MostLift)

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    struct Box {
        Vector2 Middle, Half; // in metres, as the eye sees it
    };
    Box Measure() const;
    void Show();

    float side = 0, lift = 0, age = 0;
};

} // namespace Engine
