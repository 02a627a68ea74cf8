#pragma once
// Shared tweens: counting numbers, colour fades, jumps.
//
//     counting = DoCounting(*View->txtGold, 120, 150, View->countAnimationParameter);
//     DOColor(figure, Color{1, 1, 1, 0}, 0.5f);
//     DOJumpZ(coin, place, 1.5f, 2, 0.6f);

#include "Engine/Animation/Tween.h"

namespace Engine {
class SkeletonView;
class Text;
} // namespace Engine

namespace Game {

// Animation of a counter from one value to the next.
struct CountAnimationParameter {
    std::string TextFormat = "{0}";
    float Duration = 0.25f; // seconds
    Engine::Ease Ease = Engine::Ease::OutExpo;
    Vector3 Punch{0.5f, 0.5f, 0.5f}; // by which the text grows for a moment
    int Vibrato = 10;
    float Elasticity = 0;
    REFLECT(CountAnimationParameter, TextFormat, Duration, Ease, Punch, Vibrato, Elasticity)
};
Sequence DoCounting(Text& text, int from, int to, const CountAnimationParameter& how,
                    std::function<void()> onUpdate = {});

Tween DOColor(SkeletonView& figure, Color to, float seconds);

// Moves straight to the target, with jumps along z.
Tween DOJumpZ(Object& object, Vector3 to, float power, int jumps, float seconds, bool snapping = false);

} // namespace Game
