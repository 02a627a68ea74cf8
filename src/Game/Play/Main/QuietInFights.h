#pragma once
// While enemies are near, whatever has nothing to do with the fight steps back: all that lies directly below this and has a
// CanvasGroup. It can still be pressed.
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
