#pragma once
// What a frame shows, as coloured triangles in the order in which they cover each other, ready for the graphics card in
// a handful of calls: all pictures and letters share a few large textures.

#include "Engine/Render/Painter.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace Engine {

// A painted picture within one of the large textures.
struct Patch {
    int Page = -1;
    Rect Uv;                   // in shares of the texture
    int Width = 0, Height = 0; // in pixels

    Vector2 At(float x, float y) const { return {Uv.x + Uv.width * x, Uv.y + Uv.height * y}; }
    explicit operator bool() const { return Page >= 0; }
};

class Batch;

class Atlas {
public:
    explicit Atlas(SDL_Renderer* renderer);
    ~Atlas();
    Atlas(const Atlas&) = delete;

    static constexpr int PageSize = 2048, MaxPicture = PageSize - 2;

    // Around it stays a clear pixel, or one that repeats its edge for pictures that lie side by side. On this page, if
    // it has room, or else on one that is for everybody.
    Patch Add(const Pixels& pixels, bool repeatsEdge = false, int page = -1);
    bool IsCrowded() const;
    void Clear(); // all patches are void then

    int AddPage(); // for pictures that come and go together
    // One to draw into; it lasts until it is removed. -1 when the graphics card cannot do it.
    int AddCanvas(int width, int height);
    void DrawInto(int canvas, const Rect& place, const Batch& batch) const;
    void Copy(int canvas, const Rect& part, int toCanvas, Vector2 to) const; // in whole pixels
    void RemovePage(int page);

    // A plain white place that every texture has, so that areas in one colour never change the texture.
    Patch White(int page) const {
        if (page < 0 || page >= static_cast<int>(pages.size()) || pages[static_cast<size_t>(page)].Shelves.empty())
            page = 0;
        constexpr float at = 3.f / PageSize;
        return {page, {at, at, 0, 0}, 8, 8};
    }
    SDL_Texture* Texture(int page) const { return pages[static_cast<size_t>(page)].Texture; }

private:
    struct Shelf {
        int Top, Height, Right;
    };
    enum EUse : uint8_t { Nobody, Everybody, One, Canvas };
    struct Page {
        EUse For = Nobody;
        SDL_Texture* Texture = nullptr;
        std::vector<Shelf> Shelves;
    };
    static bool FindPlace(Page& page, int width, int height, int& x, int& y);
    int Open(EUse use, int width, int height);

    SDL_Renderer* renderer;
    std::vector<Page> pages;
};

// A corner of a triangle, as the graphics library wants it.
struct Corner {
    Vector2 Position; // in pixels from the top left
    uint8_t Red, Green, Blue, Alpha;
    Vector2 Uv;
};
Corner MakeCorner(Vector2 position, Color color, Vector2 uv);

// How a plain area without a picture changes what is under it.
enum class EBlend : int { Over = -1, Multiply = -2, Add = -3 };

class Batch {
public:
    void Clear();
    void Draw(SDL_Renderer* renderer, const Atlas& atlas) const;
    // Without a graphics card the library counts places of the texture times the size of a triangle, and fails when that
    // is too much; then large areas come in parts.
    float MostPlaces = INFINITY;

    size_t Calls() const { return runs.size(); }
    int LastPage() const { return runs.empty() ? -1 : runs.back().Page; }
    std::span<const Corner> Corners() const { return corners; }
    std::span<const int> Order() const { return order; } // three places in Corners for each triangle

    // An upright part of the screen; what lies outside of `clip` is left out.
    void AddRect(const Patch& patch, Rect area, Vector2 uvFrom, Vector2 uvTo, Color color, const Rect& clip);
    // Any convex area.
    void AddPolygon(int page, std::span<const Corner> corners, const Rect& clip);
    // Many triangles at once, without clipping: three places in `corners` for each.
    void AddTriangles(int page, std::span<const Corner> corners, std::span<const uint16_t> triangles);
    // What has been added from that corner on keeps its colours in every light.
    void Shine(size_t firstCorner);
    // Colours all the rest from that corner on by f(pixel). Triangles with sides longer than `longest` are split, so that
    // colours can change within large pictures.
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
        size_t First, Corner; // in order and corners
    };
    struct Range {
        size_t First, Last; // corners
    };
    Run EndOf(size_t run) const;
    void Split(size_t firstCorner, float longest);
    void AddParts(int page, std::span<const Corner> polygon);
    int Begin(int page); // gives the number of the next corner

    std::vector<Corner> corners;
    std::vector<int> order;
    std::vector<Run> runs;
    std::vector<Range> shining;
};

// Leaves of a convex area what lies on that side of a line: where Dot(normal, point) >= distance.
void CutPolygon(std::vector<Corner>& corners, Vector2 normal, float distance);

} // namespace Engine
