/*
 * Chooses the anchor by the screen's shape whenever it is fitted; a square screen counts as
 * portrait, where Aside has no effect.
 */
#include "Engine/UI/ThumbRest.h"

#include "Engine/UI/Interface.h"

namespace Engine {

void ThumbRest::Fit() {
    const Vector2 screen = Interface::ScreenSize();
    const bool isOnItsSide = screen.x > screen.y;
    Transform().Pin({isOnItsSide ? 0 : 0.5f, 0}, {isOnItsSide ? Aside : 0, Above}, {});
}

} // namespace Engine
