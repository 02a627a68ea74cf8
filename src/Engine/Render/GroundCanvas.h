#pragma once
// The ground under the eye, painted once and kept. While the eye moves over it, only what comes into view is painted,
// a strip now and then; when the eye comes nearer or something on the ground changes, all of it is painted anew.

#include "Engine/Base/Math.h"

namespace Engine {

class Atlas;
class WorldPainter;

class GroundCanvas {
public:
    explicit GroundCanvas(Atlas& pages) : pages(pages) {}

    // Lays the ground under the picture. `paint` paints all that the painter sees of it; a new `version` means that it
    // would paint something else than before.
    using PaintGround = std::function<void(WorldPainter&)>;
    void Show(WorldPainter& eye, uint64_t version, const PaintGround& paint);

private:
    static constexpr float Margin = 192; // pixels that are painted beyond each edge of the screen
    void MoveTo(const Rect& next, WorldPainter& eye, const PaintGround& paint);

    Atlas& pages;
    int shown = -1, spare = -1; // pages; what stays in view is copied from one to the other
    Vector2 size;
    Rect area, painted; // of the page that is shown, and what is there already; as WorldPainter::View
    Matrix4 look;
    uint64_t version = 0;
};

} // namespace Engine
