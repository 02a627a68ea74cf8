#pragma once
// Triangle batch: collects the triangles of a frame, in the order in which they are drawn. Consecutive ones with the same
// page of the texture atlas take one draw call.

#include "Engine/Render/Atlas.h"
#include "Engine/Render/Painter.h"

namespace Engine {

// A vertex, in the layout of SDL_Vertex.
struct Corner {
    Vector2 Position; // pixels from the top left corner of the screen
    uint8_t Red, Green, Blue, Alpha;
    Vector2 Uv;
};
inline Corner MakeCorner(Vector2 position, Color color, Vector2 uv) {
    auto byte = [](float value) { return static_cast<uint8_t>(Clamp01(value) * 255 + 0.5f); };
    return {position, byte(color.r), byte(color.g), byte(color.b), byte(color.a), uv};
}

// How a plain area without a picture is blended with what is below it.
enum class EBlend : int { Over = -1, Multiply = -2, Add = -3 };

class Batch {
public:
    void Clear();
    void Draw(SDL_Renderer* renderer, const Atlas& atlas) const;
    // SDL's software renderer multiplies texture coordinates with the size of a triangle and fails when the product
    // overflows. Larger areas are therefore split. Infinite when a graphics card draws.
    float MostPlaces = INFINITY;

    size_t Calls() const { return runs.size(); }
    int LastPage() const { return runs.empty() ? -1 : runs.back().Page; }
    std::span<const Corner> Corners() const { return corners; }
    std::span<const int> Order() const { return order; } // three indices into Corners() for each triangle

    // An axis-aligned rectangle of the screen, clipped to `clip`.
    void AddRect(const Patch& patch, Rect area, Vector2 uvFrom, Vector2 uvTo, Color color, const Rect& clip);
    // Any convex polygon, clipped to `clip`.
    void AddPolygon(int page, std::span<const Corner> corners, const Rect& clip);
    // Indexed triangles, not clipped.
    void AddTriangles(int page, std::span<const Corner> corners, std::span<const uint16_t> triangles);
    // Excludes all vertices from this one on from `Light`.
    void Shine(size_t firstCorner);
    // Multiplies the colour of all vertices from `firstCorner` on with f(pixel). Triangles with sides longer than
    // `longest` are split first, so that the light can change within large pictures.
    template<class F> void Light(size_t firstCorner, float longest, F&& f) {
        Split(firstCorner, longest);
        auto next = shining.begin();
        for (size_t i = firstCorner; i < corners.size(); ++i) {
            while (next != shining.end() && next->Last <= i) ++next;
            if (next != shining.end() && next->First <= i) continue;
            const Color light = f(corners[i].Position);
            auto dim = [](uint8_t& byte, float by) { byte = static_cast<uint8_t>(byte * by + 0.5f); };
            dim(corners[i].Red, light.r);
            dim(corners[i].Green, light.g);
            dim(corners[i].Blue, light.b);
        }
    }

private:
    struct Run {
        int Page;
        size_t First, Corner; // indices into `order` and `corners`
    };
    struct Range {
        size_t First, Last; // range of `corners`
    };
    Run EndOf(size_t run) const;
    void Split(size_t firstCorner, float longest);
    void AddParts(int page, std::span<const Corner> polygon);
    int Begin(int page); // returns the index of the next vertex

    std::vector<Corner> corners;
    std::vector<int> order;
    std::vector<Run> runs;
    std::vector<Range> shining;
};

// Clips a convex polygon to the half-plane where Dot(normal, point) >= distance.
void CutPolygon(std::vector<Corner>& corners, Vector2 normal, float distance);

} // namespace Engine
