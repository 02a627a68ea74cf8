/*
 * Brings posed parts of figures to the screen in two ways: as outlines that a Painter fills one
 * after the other, or as one textured quad per part in a Batch, with a picture from the
 * TextureCache.
 */
#include "Engine/Render/FigurePainter.h"

#include "Engine/Render/TextureCache.h"

namespace Engine {

void PaintFigure(Painter& painter, std::span<const PosedPart> parts, const Placement& place) {
    std::vector<Vector2> points;
    for (const PosedPart& part : parts) {
        const Placement whole = place * part.Place;
        for (const FigurePart::Fill& fill : part.Part->Paint(part.Look)) {
            points.clear();
            for (Vector2 point : fill.Points) points.push_back(whole.Point(point));
            painter.Add(points);
            painter.Fill(fill.High * part.Color, fill.Low * part.Color);
        }
    }
}

void AddFigurePart(TextureCache& textures, Batch& batch, const PartOnScreen& part, const Rect& clip) {
    Rect area;
    const Patch patch = textures.Part(part.Part, part.Look, part.Scale, area, part.Gray);
    if (!patch) return;
    const Corner plain = MakeCorner({}, part.Color, {});
    auto corner = [&](float u, float v) {
        Corner result = plain;
        // The picture's v counts against the part's y: v = 0 lies at area.Bottom(), v = 1 at
        // area.y.
        result.Position = part.Place.Point({area.x + area.width * u, area.Bottom() - area.height * v});
        result.Uv = patch.At(u, v);
        return result;
    };
    const Corner quad[] = {corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)};
    batch.AddPolygon(patch.Page, quad, clip);
}

} // namespace Engine
