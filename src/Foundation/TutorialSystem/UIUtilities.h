#pragma once
// Anchor presets for UI objects, by the names that tutorial steps use. For other layout see Engine/UI/RectTransform.h.

#include "Engine/UI/RectTransform.h"

namespace Foundation {

enum class AnchorPreset {
    TopLeft,
    TopCenter,
    TopRight,
    TopStretch,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    MiddleStretch,
    BottomLeft,
    BottomCenter,
    BottomRight,
    BottomStretch,
    StretchLeft,
    StretchCenter,
    StretchRight,
    StretchFull
};
REFLECT_ENUM(AnchorPreset, TopLeft, TopCenter, TopRight, TopStretch, MiddleLeft, MiddleCenter, MiddleRight,
             MiddleStretch, BottomLeft, BottomCenter, BottomRight, BottomStretch, StretchLeft, StretchCenter,
             StretchRight, StretchFull)

struct UIUtilities {
    // Keeps pivot, position and size. Throws an Error for an unknown preset.
    static RectTransform& SetAnchor(RectTransform& rect, AnchorPreset anchorPreset);

    // Distances to the parent's edges when the rectangle is stretched; the pivot is in the middle.
    static RectTransform& SetAnchoredDistanceTop(RectTransform& rect, float distance);
    static RectTransform& SetAnchoredDistanceLeft(RectTransform& rect, float distance);
    static RectTransform& SetAnchoredDistanceRight(RectTransform& rect, float distance);
    static RectTransform& SetAnchoredDistanceHorizontal(RectTransform& rect, float left, float right);

    // True if something that is drawn later lies over the middle of the object: a popup, or a panel of its own screen.
    static bool IsCovered(const Object& object);
};

} // namespace Foundation
