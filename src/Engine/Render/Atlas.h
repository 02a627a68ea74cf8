#pragma once
// Texture atlas: all pictures and glyphs share a few large textures (pages), so that a frame takes a handful of draw
// calls. A page that hasn't been used for a while is cleared and filled again; its patches are void from then on.

#include "Engine/Base/Math.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace Engine {

class Batch;
struct Pixels;

// A region of a page.
struct Patch {
    int Page = -1;
    Rect Uv;                   // 0 to 1 across the texture
    int Width = 0, Height = 0; // in pixels
    uint32_t Filling = 0;      // of the page; differs after the page was cleared

    Vector2 At(float x, float y) const { return {Uv.x + Uv.width * x, Uv.y + Uv.height * y}; }
    explicit operator bool() const { return Page >= 0; }
};

class Atlas {
public:
    explicit Atlas(SDL_Renderer* renderer);
    ~Atlas();
    Atlas(const Atlas&) = delete;

    static constexpr int PageSize = 2048, MaxPicture = PageSize - 10;
    // Up to so many shared pages are kept although nothing on them is used, and so many while a screen needs them.
    static constexpr int FewPages = 6, ManyPages = 16;
    static constexpr int LongUnused = 600; // frames, after which pages and albums are removed

    void BeginFrame();
    // A place for a picture with its border: in this page if it has room, else in a shared one. None when all textures
    // are in use and there is no memory for another one.
    Patch Reserve(int width, int height, int page = -1);
    // Copies rows of such a picture to its place.
    void Write(const Patch& patch, const Pixels& bordered, int firstRow, int rows);
    // The picture with a border of one pixel. It is transparent, or repeats the picture's edge for pictures that are
    // drawn side by side. On any thread.
    static Pixels AddBorder(const Pixels& picture, bool repeatsEdge = false);
    bool Has(const Patch& patch) const { // false when its page was cleared
        return patch && pages[static_cast<size_t>(patch.Page)].Filling == patch.Filling;
    }
    // Keeps the patch's page for this frame.
    void Use(const Patch& patch) { pages[static_cast<size_t>(patch.Page)].Used = frame; }
    int UnusedFrames(int page) const { return frame - pages[static_cast<size_t>(page)].Used; }
    uint32_t Fillings() const { return fillings; } // changes when patches become void

    int AddPage(); // for pictures that are loaded and removed together
    // A render target, kept until it is removed. -1 when the renderer doesn't support them.
    int AddCanvas(int width, int height);
    void DrawInto(int canvas, const Rect& place, const Batch& batch);
    void Copy(int canvas, const Rect& part, int toCanvas, Vector2 to) const; // whole pixels only
    void RemovePage(int page);

    // A white area that every page has: plain areas need no change of texture.
    Patch White(int page) const;
    SDL_Texture* TextureFor(int page); // also keeps the page for this frame

private:
    struct Shelf {
        int Top, Height, Right;
    };
    enum EUse : uint8_t { Free, Shared, Album, Canvas };
    struct Page {
        EUse For = Free;
        SDL_Texture* Texture = nullptr;
        std::vector<Shelf> Shelves;
        uint32_t Filling = 0;
        int Used = 0; // the last frame that needed it
    };
    static bool FindPlace(Page& page, int width, int height, int& x, int& y);
    int Open(EUse use, int width, int height);
    int MakeRoom();
    void Clear(Page& page);

    SDL_Renderer* renderer;
    std::vector<Page> pages;
    uint32_t fillings = 0;
    int frame = 0;
};

} // namespace Engine
