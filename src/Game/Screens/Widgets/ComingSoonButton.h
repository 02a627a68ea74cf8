#pragma once
// Button for a feature of a later version. A tap shows a "coming soon" toast.

#include "Engine/UI/Pointer.h"

namespace Game {

class ComingSoonButton final : public Component, public IPointerClick {
public:
    REFLECT(ComingSoonButton)
    void OnPointerClick(PointerEvent&) override;
};

} // namespace Game
