#pragma once
// Texture atlas: pictures and glyphs share a few large textures (pages), so that a frame takes a handful of draw calls.
// Pages are divided into shelves of pictures with similar heights. Above a memory budget, the least recently used shelves
// are cleared and filled again; their patches are void from then on.
//
// Pictures are separated by their lifetime. Glyphs and other small pictures are used again and again, so they would keep
// whole textures of larger ones, which come and go with their screen. Those longer than a quarter of a page have a texture
// of their own. Pictures of lands are drawn one after the other, so they are kept together.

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
    uint32_t Filling = 0;      // of the shelf; differs after the shelf was cleared
    int Shelf = 0;             // its first row

    Vector2 At(float x, float y) const { return {Uv.x + Uv.width * x, Uv.y + Uv.height * y}; }
    explicit operator bool() const { return Page >= 0; }
};

class Atlas {
public:
    explicit Atlas(SDL_Renderer* renderer);
    ~Atlas();
    Atlas(const Atlas&) = delete;

    static constexpr int PageSize = 2048, MaxPicture = PageSize - 10;
    static constexpr int Budget = 32'000'000; // pixels of all textures, as long as not more are on the screen
    // Whatever is on the screen must be used at least every `Refresh` frames. Shelves are kept for `Recent` frames, because
    // the last complete interface stays on the screen while the next one waits for pictures.
    static constexpr int Refresh = 30, Recent = 100;

    void BeginFrame();
    // A place for a picture with its border. None when all shelves are in use and there is no memory for another texture.
    Patch Reserve(int width, int height, bool isLand = false);
    // Copies rows of such a picture to its place.
    void Write(const Patch& patch, const Pixels& bordered, int firstRow, int rows);
    // The picture with a border of one pixel. It is transparent, or repeats the picture's edge for pictures that are
    // drawn side by side. On any thread.
    static Pixels AddBorder(const Pixels& picture, bool repeatsEdge = false);
    bool Has(const Patch& patch) const { // false when its shelf was cleared
        return patch && pages[static_cast<size_t>(patch.Page)].Shelves[static_cast<size_t>(patch.Shelf)].Filling ==
                            patch.Filling;
    }
    void Use(const Patch& patch) {
        pages[static_cast<size_t>(patch.Page)].Shelves[static_cast<size_t>(patch.Shelf)].Used = frame;
    }

    // A render target, kept until it is removed. -1 when the renderer doesn't support them.
    int AddCanvas(int width, int height);
    void DrawInto(int canvas, const Rect& place, const Batch& batch);
    void Copy(int canvas, const Rect& part, int toCanvas, Vector2 to) const; // whole pixels only
    void RemovePage(int page);

    // A white area that every page has: plain areas need no change of texture.
    Patch White(int page) const;
    SDL_Texture* TextureFor(int page) const { return pages[static_cast<size_t>(page)].Texture; }

private:
    static constexpr int RowHeight = 8, Rows = PageSize / RowHeight, Columns = 4;
    struct Shelf {
        int Rows = 0;         // 0: inside another shelf
        int Right = 0;        // the first free column
        uint32_t Filling = 0; // 0: the shelf is free
        int Used = 0;         // the last frame that needed it
    };
    enum EUse : uint8_t { Free, Single, Canvas, Small, Large, Land }; // from Small on: with shelves and a white corner
    struct Page {
        EUse For = Free;
        SDL_Texture* Texture = nullptr;
        int Width = 0, Height = 0;
        int ShelfWidth = 0;                        // narrow, since one picture in use keeps a whole shelf
        std::array<Shelf, Rows * Columns> Shelves; // each at its first row, column by column; ends with 0 rows

        int LastUse() const;
    };
    int Open(EUse use, int width, int height);
    int CountPixels() const;
    int FindShelf(Page& page, int width, int rows);
    int FindPage(EUse use, int width, int rows, int& shelf);
    bool MakeRoom(EUse use, int rows);

    SDL_Renderer* renderer;
    std::vector<Page> pages;
    uint32_t fillings = 0;
    int frame = 0;
    int budget = Budget; // less when the graphics card has less
};

} // namespace Engine
