/*
 * Turns the parts of the SkeletonView on the same object into draw items, scaled to the rectangle
 * and skipped where fully transparent.
 */
#include "Engine/UI/SkeletonGraphic.h"

namespace Engine {

void SkeletonGraphic::OnAdded() {
    Graphic::OnAdded();
    figure = Owner().Require<SkeletonView>();
}

void SkeletonGraphic::Draw(DrawList& list, const DrawState& state) {
    DrawItem item;
    item.Kind = DrawItem::Figure;
    item.Color = Color * state.Tint;
    item.Color.a *= state.Alpha;
    if (!figure || item.Color.a <= 0 || !state.IsVisible(state.Area)) return;
    const auto& data = figure->Animation().Data();
    const Rect& body = data->Body;
    const Rect& area = state.Area;
    float reach = std::max({-body.x, body.Right(), 0.01f}), height = std::max(body.height, 0.01f);
    // The figure's origin lies on the centre line, so the wider side counts twice: a body from -30
    // to 50, 100 high, in an area of 200 by 260 gets min(200 / 100, 260 / 100) = 2.
    float scale = std::min(area.width / (2 * reach), area.height / height);
    Placement feet{{scale, 0}, {0, scale}, {area.Center().x, area.y - body.y * scale}};
    const Placement place = state.Place * feet;
    item.Clip = state.Clip;
    item.GrayScale = GrayScale || state.GrayScale;
    const Engine::Color tint = item.Color;
    for (const PosedPart& part : figure->Parts()) {
        item.Place = place * part.Place;
        item.Color = part.Color * tint;
        item.Part = {data, part.Part};
        item.Look = part.Look;
        // The root of the determinant is the mean scale, even if rotated or mirrored.
        item.Scale = std::sqrt(std::abs(place.X.x * place.Y.y - place.X.y * place.Y.x)) * part.Unit;
        if (item.Color.a > 0) list.Add(item);
    }
}

} // namespace Engine
