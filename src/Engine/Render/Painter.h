#pragma once
// Anti-aliased polygon rasteriser. All vector art is drawn with it: pictures, figures and panels.

#include "Engine/Base/Math.h"

namespace Engine {

struct Pixels {
    int Width = 0, Height = 0;
    std::vector<uint32_t> Data; // 0xAARRGGBB, not premultiplied

    Pixels() = default;
    Pixels(int width, int height) : Width(width), Height(height), Data(static_cast<size_t>(width) * height) {}
    uint32_t* Row(int y) { return Data.data() + static_cast<size_t>(y) * Width; }
    const uint32_t* Row(int y) const { return Data.data() + static_cast<size_t>(y) * Width; }
};

uint32_t Pack(Color color);
Color Unpack(uint32_t pixel);
// Box filter: every new pixel is the mean of the area that it covers.
Pixels Resize(const Pixels& source, int width, int height);
void MakeGray(Pixels& pixels);

// Add outlines, then call Fill, which draws their sum and begins a new area. Points are in pixels from the top left
// corner. Pixels at the edge are blended by the share that the area covers.
class Painter {
public:
    explicit Painter(Pixels& target);

    void Add(std::span<const Vector2> outline, bool isHole = false);
    void AddLine(std::span<const Vector2> points, float width, bool closed = false);
    void AddCircle(Vector2 center, float radius, bool isHole = false);
    void Fill(Color top, Color bottom); // vertical gradient over the area
    void Fill(Color color) { Fill(color, color); }

private:
    void AddEdge(Vector2 from, Vector2 to);

    Pixels& target;
    std::vector<float> cover; // signed coverage that each pixel adds to all pixels to the right of it
    int top, bottom;          // range of the rows in `cover` that aren't empty
    float highest, lowest;
};

std::vector<Vector2> RoundedBox(Rect box, float radius);

} // namespace Engine
