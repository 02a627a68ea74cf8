#pragma once
// Places things of the interface by the names that steps use. What else a rectangle can do, it does itself
// (Engine/UI/RectTransform.h).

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
    // Pivot, position and size stay what they are. A preset that there is not throws an Error.
    static RectTransform& SetAnchor(RectTransform& rect, AnchorPreset anchorPreset);

    // Distances from the edges of a parent over which the rectangle is stretched; its pivot is in the middle.
    static RectTransform& SetAnchoredDistanceTop(RectTransform& rect, float distance);
    static RectTransform& SetAnchoredDistanceLeft(RectTransform& rect, float distance);
    static RectTransform& SetAnchoredDistanceRight(RectTransform& rect, float distance);
    static RectTransform& SetAnchoredDistanceHorizontal(RectTransform& rect, float left, float right);
};

} // namespace Foundation
