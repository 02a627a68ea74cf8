#include "Engine/UI/SkeletonGraphic.h"

namespace Engine {

void SkeletonGraphic::OnAdded() {
    Graphic::OnAdded();
    figure = Owner().Require<SkeletonView>();
}

void SkeletonGraphic::Draw(DrawList& list, const DrawState& state) {
    DrawItem item;
    item.Kind = DrawItem::Shape;
    item.Color = Color * state.Tint;
    item.Color.a *= state.Alpha;
    if (!figure || item.Color.a <= 0 || !state.IsVisible(state.Area)) return;
    if (const auto& data = figure->Animation().Data(); data != measured) {
        measured = data;
        SkeletonAnimation still;
        still.SetData(data);
        SkeletonPose pose;
        pose.Update(still);
        body = pose.Area();
    }
    const Rect& area = state.Area;
    float reach = std::max({-body.x, body.Right(), 0.01f}), height = std::max(body.height, 0.01f);
    float scale = std::min(area.width / (2 * reach), area.height / height);
    Placement feet{{scale, 0}, {0, scale}, {area.Center().x, area.y - body.y * scale}};
    item.Place = state.Place * feet;
    item.Clip = state.Clip;
    item.GrayScale = GrayScale || state.GrayScale;
    const Engine::Color tint = item.Color;
    for (const PosedShape& shape : figure->Shapes()) {
        item.Color = shape.Color * tint;
        item.Points = shape.Points;
        item.Triangles = shape.Triangles;
        if (item.Color.a > 0) list.Add(item);
    }
}

} // namespace Engine
