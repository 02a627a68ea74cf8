#pragma once
// Turns what the interface wants to show into triangles. The world's pictures go the same way.

#include "Engine/Render/TextureCache.h"
#include "Engine/UI/DrawList.h"

namespace Engine {

class ItemPainter {
public:
    // Neighbours on a screen share their edges; what moves through the world keeps its size instead.
    ItemPainter(TextureCache& textures, Batch& batch, bool keepsSizes = false)
        : textures(textures), batch(batch), keepsSizes(keepsSizes) {}

    void Paint(const DrawItem& item);

private:
    // An area on the screen with its own measure in pixels, from its top left corner, x to the right and y down.
    struct Frame {
        Placement Place;
        Vector2 Size;
        bool Upright = true;
    };
    // What is shown of a round whole: from one angle to another one, counter-clockwise from the right.
    struct Sector {
        float From = 0, To = 360;
        bool IsWhole() const { return To - From >= 360; }
    };

    Frame FrameOf(const DrawItem& item) const;
    void PaintArea(const DrawItem& item);
    void PaintPicture(const DrawItem& item);
    void PaintText(const DrawItem& item);
    // Nine parts, the outer ones as wide as `edges` says; `cuts` are the same borders in shares of the picture.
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
