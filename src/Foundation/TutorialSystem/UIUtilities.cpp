#include "Foundation/TutorialSystem/UIUtilities.h"

#include "Engine/Base/Error.h"

namespace Foundation {

RectTransform& UIUtilities::SetAnchor(RectTransform& rect, AnchorPreset anchorPreset) {
    struct Anchors {
        Vector2 Min, Max;
    };
    static constexpr Anchors All[] = {
        {{0, 1}, {0, 1}},       {{0.5f, 1}, {0.5f, 1}},       {{1, 1}, {1, 1}},       {{0, 1}, {1, 1}},
        {{0, 0.5f}, {0, 0.5f}}, {{0.5f, 0.5f}, {0.5f, 0.5f}}, {{1, 0.5f}, {1, 0.5f}}, {{0, 0.5f}, {1, 0.5f}},
        {{0, 0}, {0, 0}},       {{0.5f, 0}, {0.5f, 0}},       {{1, 0}, {1, 0}},       {{0, 0}, {1, 0}},
        {{0, 0}, {0, 1}},       {{0.5f, 0}, {0.5f, 1}},       {{1, 0}, {1, 1}},       {{0, 0}, {1, 1}}};
    const auto at = static_cast<size_t>(anchorPreset);
    if (at >= std::size(All)) throw Error("anchorPreset: there is no preset {0}", at);
    rect.AnchorMin = All[at].Min;
    rect.AnchorMax = All[at].Max;
    return rect;
}

RectTransform& UIUtilities::SetAnchoredDistanceTop(RectTransform& rect, float distance) {
    rect.SizeDelta.y = -distance;
    rect.AnchoredPosition.y = -0.5f * distance;
    return rect;
}
RectTransform& UIUtilities::SetAnchoredDistanceLeft(RectTransform& rect, float distance) {
    rect.SizeDelta.x = -distance;
    rect.AnchoredPosition.x = (1 - rect.Pivot.x) * distance;
    return rect;
}
RectTransform& UIUtilities::SetAnchoredDistanceRight(RectTransform& rect, float distance) {
    rect.SizeDelta.x = -distance;
    rect.AnchoredPosition.x = -rect.Pivot.x * distance;
    return rect;
}
RectTransform& UIUtilities::SetAnchoredDistanceHorizontal(RectTransform& rect, float left, float right) {
    rect.SizeDelta.x = -left - right;
    rect.AnchoredPosition.x = (left - right) * 0.5f;
    return rect;
}

} // namespace Foundation
