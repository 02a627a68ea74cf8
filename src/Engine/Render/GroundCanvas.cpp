/*
 * Keeps a picture of the ground that is larger than the view and shows a section of it. Show
 * decides how much of it still holds and calls MoveTo when the view leaves `painted`. MoveTo lays
 * a new area around the view, copies the overlap to the other page and has the rest painted. An
 * empty `painted` means that nothing can be kept.
 */
#include "Engine/Render/GroundCanvas.h"

#include "Engine/Render/WorldPainter.h"

namespace Engine {

void GroundCanvas::Show(WorldPainter& eye, uint64_t newVersion, const PaintGround& paint) {
    const Rect view = eye.View();
    if (Vector2 wanted{view.width + 2 * Margin, view.height + 2 * Margin}; size != wanted) {
        size = wanted;
        painted = {};
        for (int* page : {&shown, &spare}) {
            pages.RemovePage(*page);
            *page = pages.AddCanvas(static_cast<int>(size.x), static_cast<int>(size.y));
        }
    }
    // Not cached when the camera sees the horizon, or without render targets.
    if (!eye.IsFlat() || shown < 0 || spare < 0) return paint(eye);
    // `exchange` must be the left operand: on the right, a changed look would skip it and leave
    // the old version stored.
    if (std::exchange(version, newVersion) != newVersion || look != eye.Look()) painted = {};
    look = eye.Look();
    if (view.Intersect(painted) != view) MoveTo({view.x - Margin, view.y - Margin, size.x, size.y}, eye, paint);
    eye.AddNet(shown,
               {(view.x - area.x) / size.x, (view.y - area.y) / size.y, view.width / size.x, view.height / size.y});
}

void GroundCanvas::MoveTo(const Rect& next, WorldPainter& eye, const PaintGround& paint) {
    const Rect kept = painted.Intersect(next);
    const bool any = kept.width > 0 && kept.height > 0;
    if (any) {
        pages.Copy(shown, {kept.x - area.x, kept.y - area.y, kept.width, kept.height}, spare,
                   {kept.x - next.x, kept.y - next.y});
    }
    // The copy above needs the old `area`, the fills below the new one.
    std::swap(shown, spare);
    area = next;
    Batch batch;
    bool isWhole = true;
    auto fill = [&](float left, float top, float right, float bottom) {
        if (right <= left || bottom <= top) return;
        batch.Clear();
        WorldPainter part(eye, {left, top, right - left, bottom - top}, batch);
        paint(part);
        // Painted again when its pictures are there: an exact frame does so at once, others in one of the next frames.
        isWhole = isWhole && !eye.textures.IsWaiting() && !eye.textures.IsStretched();
        if (!isWhole && eye.textures.IsExact()) return;
        pages.DrawInto(shown, {left - area.x, top - area.y, right - left, bottom - top}, batch);
    };
    if (any) {
        // The upper and lower strips take the full width, the side strips only the height of
        // `kept`, so no corner is painted twice.
        fill(area.x, area.y, area.Right(), kept.y);
        fill(area.x, kept.Bottom(), area.Right(), area.Bottom());
        fill(area.x, kept.y, kept.x, kept.Bottom());
        fill(kept.Right(), kept.y, area.Right(), kept.Bottom());
    } else {
        fill(area.x, area.y, area.Right(), area.Bottom());
    }
    // While pictures are missing, only the copied part counts as finished, so that a later Show
    // fills the strips again.
    painted = isWhole ? area : kept;
}

} // namespace Engine
