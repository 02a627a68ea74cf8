#pragma once
// Paints smooth shapes into pixels. Every picture that the game makes itself begins here: icons, panels, stand-ins.

#include "Engine/Base/Math.h"

namespace Engine {

struct Pixels {
    int Width = 0, Height = 0;
    std::vector<uint32_t> Data; // 0xAARRGGBB; the colours are not darkened by their opacity

    Pixels() = default;
    Pixels(int width, int height) : Width(width), Height(height), Data(static_cast<size_t>(width) * height) {}
    uint32_t* Row(int y) { return Data.data() + static_cast<size_t>(y) * Width; }
    const uint32_t* Row(int y) const { return Data.data() + static_cast<size_t>(y) * Width; }
};

uint32_t Pack(Color color);
Color Unpack(uint32_t pixel);
// Every new pixel is the mean of what it covers.
Pixels Resize(const Pixels& source, int width, int height);
void MakeGray(Pixels& pixels);

// An area is the sum of outlines; Fill paints it and begins the next one. Pixels at the rim get as much of the colour
// as the area covers of them. Points are in pixels from the top left corner.
class Painter {
public:
    explicit Painter(Pixels& target);

    void Add(std::span<const Vector2> outline, bool isHole = false);
    void AddLine(std::span<const Vector2> points, float width, bool closed = false);
    void AddCircle(Vector2 center, float radius, bool isHole = false);
    void Fill(Color top, Color bottom); // from the top of the area to its bottom
    void Fill(Color color) { Fill(color, color); }

private:
    void AddEdge(Vector2 from, Vector2 to);

    Pixels& target;
    std::vector<float> cover; // what each pixel adds to the covering of all to the right of it
    int top, bottom;          // rows that hold something
    float highest, lowest;
};

std::vector<Vector2> RoundedBox(Rect box, float radius);

} // namespace Engine
