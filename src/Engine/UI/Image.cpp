/*
 * Reports the picture's size as a layout wish and turns the control's settings into at most one
 * DrawItem per Draw call.
 */
#include "Engine/UI/Image.h"

namespace Engine {

SizeWish Image::Wish(int axis) {
    // Plain areas and sliced pictures stretch to whatever size they get, so they wish for none.
    if (Sprite.Empty() || Sliced) return {};
    Vector2 size = SizeOfPicture(Sprite);
    return {-1, axis == 0 ? size.x : size.y, -1};
}

void Image::Draw(DrawList& list, const DrawState& state) {
    DrawItem item;
    item.Color = Color * state.Tint;
    item.Color.a *= state.Alpha;
    if (item.Color.a <= 0 || !state.IsVisible(state.Area)) return;
    item.Place = state.Place;
    item.Area = state.Area;
    item.Clip = state.Clip;
    item.Picture = Sprite;
    item.Sliced = Sliced;
    item.Border = Border;
    item.Radius = Radius;
    item.Softness = Softness;
    item.GrayScale = GrayScale || state.GrayScale;
    item.Fill = Fill;
    item.FillAmount = Fill == EFill::None ? 1 : Clamp01(FillAmount);
    item.FillReversed = FillReversed;
    item.Material = Material.get();
    // Reached only with a fill mode, as EFill::None sets the amount to 1.
    if (item.FillAmount == 0) return;
    if (PreserveAspect && !Sprite.Empty()) {
        Vector2 size = SizeOfPicture(Sprite);
        // The tighter axis decides: a 200 by 100 picture in a 100 by 100 area becomes 100 by 50,
        // centred.
        float scale = std::min(item.Area.width / std::max(size.x, 1.f), item.Area.height / std::max(size.y, 1.f));
        Vector2 middle = item.Area.Center();
        size *= scale;
        item.Area = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
    }
    list.Add(item, Material);
}

} // namespace Engine
