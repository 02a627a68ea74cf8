/*
 * Sizes an area along one axis at a time from the length of its content. Arrange asks the
 * subclass's Measure for that length and clamps it to the limits; an empty answer leaves the size
 * as it is.
 */
#include "Kit/UIModule/Effects/FittingSizes.h"

namespace Kit {

void FittingSize::Arrange(int axis) {
    if (!(axis == 0 ? fitWidth : fitHeight)) return;
    std::optional<float> wanted = Measure(axis);
    if (!wanted) return;
    float least = axis == 0 ? minValue.x : minValue.y, most = axis == 0 ? maxValue.x : maxValue.y;
    float size = std::max(*wanted, least);
    // Applied after the minimum, so a set maximum wins when the two conflict.
    if (most > 0) size = std::min(size, most);
    axis == 0 ? Transform().SetWidth(size) : Transform().SetHeight(size);
}

std::optional<float> TextLayoutElement::Measure(int axis) {
    if (!text) return {};
    return axis == 0 ? text->PreferredWidth() : text->PreferredHeight(std::max(text->Transform().Width(), 0.0f));
}

std::optional<float> FollowLayoutElementPreferredSize::Measure(int axis) {
    if (!target) return {};
    auto along = [axis](Vector2 size) { return axis == 0 ? size.x : size.y; };
    // Taken once per axis, at the first measurement: an area of 120 around a group of 100 keeps
    // 20, so a preferred 150 later gives 170.
    if (!room[axis]) room[axis] = along(Transform().Size()) - along(target->Transform().Size());
    return *room[axis] + (axis == 0 ? target->PreferredWidth() : target->PreferredHeight());
}

} // namespace Kit
