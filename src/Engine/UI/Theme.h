#pragma once
// Colours, sizes and distances of generated screens, in one place.

#include "Engine/Base/Math.h"

namespace Engine {

struct Theme {
    // From back to front: blue slate, warm text, gold for the most important things.
    Color Backdrop{0.075f, 0.09f, 0.13f, 1}, Panel{0.125f, 0.15f, 0.21f, 1}, Card{0.175f, 0.21f, 0.29f, 1};
    Color Raised{0.235f, 0.285f, 0.39f, 1}, Button{0.33f, 0.43f, 0.64f, 1}, Line{1, 1, 1, 0.08f}, Shade{0, 0, 0, 0.45f};
    Color Text{0.96f, 0.95f, 0.91f, 1}, TextSoft{0.66f, 0.71f, 0.8f, 1};
    Color Accent{0.97f, 0.72f, 0.27f, 1}, TextOnAccent{0.2f, 0.12f, 0.02f, 1};
    Color Good{0.36f, 0.73f, 0.46f, 1}, Danger{0.84f, 0.34f, 0.31f, 1}, Calm{0.33f, 0.55f, 0.86f, 1};

    // In units of the reference screen, 1080 wide.
    float Margin = 40, Gap = 20, Inset = 28, Radius = 24, ButtonHeight = 108, RowHeight = 88;
    float TitleSize = 54, TextSize = 36, SmallSize = 28;

    static const Theme& Current();
    static void Install(const Theme& theme);
};

} // namespace Engine
