/*
 * Writes anchors and offsets into UI rectangles and tests whether another object hides a given
 * one. The setters change the passed rectangle in place and return it, so calls can be chained.
 * Anchors and distances are set separately: a distance reads as an inset only once the anchors are
 * stretched along that axis.
 */
#include "Foundation/TutorialSystem/UIUtilities.h"

#include "Engine/Base/Error.h"
#include "Engine/UI/Interface.h"

namespace Foundation {

RectTransform& UIUtilities::SetAnchor(RectTransform& rect, AnchorPreset anchorPreset) {
    struct Anchors {
        Vector2 Min, Max;
    };
    // Indexed by the value of AnchorPreset, so the rows must keep the order of the enum. Y grows
    // upwards: TopStretch has value 3 and gives (0, 1) to (1, 1), the whole top edge.
    static constexpr Anchors All[] = {
        {{0, 1}, {0, 1}},       {{0.5f, 1}, {0.5f, 1}},       {{1, 1}, {1, 1}},       {{0, 1}, {1, 1}},
        {{0, 0.5f}, {0, 0.5f}}, {{0.5f, 0.5f}, {0.5f, 0.5f}}, {{1, 0.5f}, {1, 0.5f}}, {{0, 0.5f}, {1, 0.5f}},
        {{0, 0}, {0, 0}},       {{0.5f, 0}, {0.5f, 0}},       {{1, 0}, {1, 0}},       {{0, 0}, {1, 0}},
        {{0, 0}, {0, 1}},       {{0.5f, 0}, {0.5f, 1}},       {{1, 0}, {1, 1}},       {{0, 0}, {1, 1}}};
    // A negative value becomes a huge one in this cast, so the single check below covers both
    // ends.
    const auto at = static_cast<size_t>(anchorPreset);
    if (at >= std::size(All)) throw Error("anchorPreset: there is no preset {0}", at);
    rect.AnchorMin = All[at].Min;
    rect.AnchorMax = All[at].Max;
    return rect;
}

// With stretched anchors SizeDelta is the difference from the parent's size. A distance of 100
// makes the rectangle 100 lower and moves its middle down by 50, so the bottom edge stays on the
// parent's.
RectTransform& UIUtilities::SetAnchoredDistanceTop(RectTransform& rect, float distance) {
    rect.SizeDelta.y = -distance;
    rect.AnchoredPosition.y = -0.5f * distance;
    return rect;
}
// Works for any pivot: with Pivot.x 0.25 and a distance of 40, x becomes 30, which puts the left
// edge 40 inside the parent and the right edge on it. It overwrites both x values, so a later call
// for the right side replaces this one.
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
// Sets both insets at once: 30 and 10 give a width 40 below the parent's and a middle moved 10 to
// the right.
RectTransform& UIUtilities::SetAnchoredDistanceHorizontal(RectTransform& rect, float left, float right) {
    rect.SizeDelta.x = -left - right;
    rect.AnchoredPosition.x = (left - right) * 0.5f;
    return rect;
}

bool UIUtilities::IsCovered(const Object& object) {
    const auto* rect = object.Get<RectTransform>();
    std::vector<Ref<Object>> under;
    if (rect) Interface::FindUnder(rect->ScreenRect().Center(), under);
    // The first hit is taken as the topmost. Nothing under the middle, or a hit on a container of
    // the object, does not count as covered.
    if (under.empty() || object.IsInside(*under[0])) return false;
    // Climbs from the hit until the next parent also contains the object; `top` is then the hit's
    // branch below the nearest common ancestor.
    const Object* top = under[0].Get();
    while (top->Parent() && !object.IsInside(*top->Parent())) top = top->Parent();
    const Object* common = top->Parent();
    // Without a common ancestor there is no order to compare, and a hit on the object's own child
    // hides nothing.
    if (!common || common == &object) return false;
    auto isEither = [&](const Object* child) { return child == top || object.IsInside(*child); };
    // Later children are drawn over earlier ones, so the object is covered if its own branch is
    // found first. With the children Panel, Popup and the object in Panel, a hit in Popup gives
    // true. The search cannot fail, because `top` is one of the children.
    return *std::ranges::find_if(common->Children(), isEither) != top;
}

} // namespace Foundation
