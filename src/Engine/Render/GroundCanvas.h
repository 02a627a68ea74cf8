#pragma once
// Cached render target of the static ground; scrolling draws only the new strips.
// Zooming, or a change of the ground, redraws all of it.

#include "Engine/Base/Math.h"

namespace Engine {

class Atlas;
class WorldPainter;

class GroundCanvas {
public:
    explicit GroundCanvas(Atlas& pages) : pages(pages) {}

    // Draws the ground below everything else. `paint` draws all ground that its painter sees; a new `version` discards
    // what is cached.
    using PaintGround = std::function<void(WorldPainter&)>;
    void Show(WorldPainter& eye, uint64_t version, const PaintGround& paint);

private:
    static constexpr float Margin = 192; // pixels drawn in advance beyond each edge of the screen
    void MoveTo(const Rect& next, WorldPainter& eye, const PaintGround& paint);

    Atlas& pages;
    int shown = -1, spare = -1; // pages of the atlas; scrolling copies what stays visible to the spare one
    Vector2 size;
    Rect area, painted; // the shown page, and its finished part, in coordinates of WorldPainter::View
    Matrix4 look;
    uint64_t version = 0;
};

} // namespace Engine
