#pragma once
// Converts the interface's draw list, and the world's sprites, into triangles.

#include "Engine/Render/TextureCache.h"
#include "Engine/UI/DrawList.h"

namespace Engine {

class ItemPainter {
public:
    // By default areas are aligned to whole pixels, so that neighbours share their edges. `keepsSizes`, for sprites of
    // the moving world, keeps their size from jittering.
    ItemPainter(TextureCache& textures, Batch& batch, bool keepsSizes = false)
        : textures(textures), batch(batch), keepsSizes(keepsSizes) {}

    void Paint(const DrawItem& item);

private:
    // An area on the screen and its transform; local pixels start at its top left corner, x to the right, y down.
    struct Frame {
        Placement Place;
        Vector2 Size;
        bool Upright = true;
    };
    // The visible sector of a radial fill, in degrees, counter-clockwise from the right.
    struct Sector {
        float From = 0, To = 360;
        bool IsWhole() const { return To - From >= 360; }
    };

    Frame FrameOf(const DrawItem& item) const;
    void PaintArea(const DrawItem& item);
    void PaintPicture(const DrawItem& item);
    void PaintText(const DrawItem& item);
    // Nine-slice: `edges` are the widths of the border in pixels, `cuts` the same borders as shares of the picture.
    void AddSliced(const Frame& frame, const Patch& patch, Vector4 edges, Vector4 cuts, const DrawItem& item);
    void Add(const Frame& frame, const Patch& patch, const Rect& area, Vector2 uvFrom, Vector2 uvTo,
             const DrawItem& item);
    void AddPart(const Frame& frame, int page, std::vector<Corner>& corners, const Sector& sector, const Rect& clip);
    static Sector SectorOf(const DrawItem& item);

    TextureCache& textures;
    Batch& batch;
    bool keepsSizes;
    Color color;
    Sector sector;
    std::vector<Corner> corners, part;
};

} // namespace Engine
