#pragma once
// Dims all direct children with a `CanvasGroup` to 30 % while enemies are near. They stay clickable.
//
//     safe inset=0  SafeArea  QuietInFights
//         BtnMail < RoundButton  CanvasGroup

#include "Engine/Scene/Component.h"

namespace Game {

class QuietInFights final : public Component {
public:
    void Update() override;
    REFLECT(QuietInFights)

private:
    float shown = 1;
};

} // namespace Game
