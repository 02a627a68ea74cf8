#pragma once
// Component that gives a control the theme's look, so that a template only says what the control does:
//
//     btnPlay size=600,140  Button Interactable=true  Dressed Label="Play" Tone=Accent

#include "Engine/Base/Reflect.h"
#include "Engine/Scene/Component.h"
#include "Engine/UI/Styled.h"

namespace Engine {

REFLECT_ENUM(ETone, Plain, Accent, Good, Danger, Quiet)

class Dressed final : public Component {
public:
    std::string Label;
    ETone Tone = ETone::Plain;
    REFLECT(Dressed, Label, Tone)

    void Awake() override;
};

} // namespace Engine
