#pragma once
// Stands where a later version of the game will have something; until then a tap says so.

#include "Engine/UI/Pointer.h"

namespace Game {

class ComingSoonButton final : public Component, public IPointerClick {
public:
    REFLECT(ComingSoonButton)
    void OnPointerClick(PointerEvent&) override;
};

} // namespace Game
