/*
 * Packs pictures into a few large textures, so that many of them can be drawn without changing the
 * texture. A page is divided into columns of shelves, and a shelf takes pictures from left to
 * right until it is full. Reserve finds the place and returns a patch; Write then uploads the
 * pixels, which AddBorder has framed. BeginFrame advances the frame counter by which shelves and
 * pages count as recently used, and space that wasn't used for a while is given up first. Canvases
 * are pages too, but they are drawn into and are removed only by RemovePage.
 */
#include "Engine/Render/Atlas.h"

#include "Engine/Base/Error.h"
#include "Engine/Render/Batch.h"
#include "Engine/Render/Painter.h"

#include <SDL2/SDL_render.h>

namespace Engine {

// Opens page 0 at once, since White falls back to it.
Atlas::Atlas(SDL_Renderer* renderer) : renderer(renderer) {
    if (Open(Small, PageSize, PageSize) < 0) throw Error("There are no textures: {0}", SDL_GetError());
}
// Must run before the renderer is destroyed, because SDL frees a renderer's textures along with
// it.
Atlas::~Atlas() {
    for (Page& page : pages) SDL_DestroyTexture(page.Texture);
}

// Reuses the index of a page that was removed.
int Atlas::Open(EUse use, int width, int height) {
    SDL_Texture* texture =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888,
                          use == Canvas ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC, width, height);
    if (!texture) {
        // Sets the budget just below what is in use, so that MakeRoom prefers clearing shelves and
        // BeginFrame starts to remove old pages.
        if (use != Canvas) budget = CountPixels() - 1; // a canvas may also be too large, or not supported
        return -1;
    }
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    // A renderer that supersamples needs no texture filtering.
    float samples = 1;
    SDL_RenderGetScale(renderer, &samples, nullptr);
    SDL_SetTextureScaleMode(texture, samples > 1 ? SDL_ScaleModeNearest : SDL_ScaleModeLinear);
    auto page = std::ranges::find(pages, Free, &Page::For);
    if (page == pages.end()) page = pages.emplace(page);
    *page = {use, texture, width, height, use == Small || use == Large ? PageSize / Columns : width, {}};
    if (use >= Small) {
        // A white block of 8 x 8 pixels, 32 bytes per row, for shapes without a picture; White
        // points into it.
        const std::vector<uint32_t> white(64, 0xFFFFFFFF);
        const SDL_Rect corner{0, 0, 8, 8};
        SDL_UpdateTexture(texture, &corner, white.data(), 32);
        // A shelf's index is its column times Rows plus its top row, and its Rows lead to the next
        // one. The heights in a column must add up to Rows, or the loops over shelves go astray.
        // Here each column starts as a single free shelf.
        for (int column = 0; column < width / page->ShelfWidth; ++column)
            page->Shelves[static_cast<size_t>(column * Rows)].Rows = Rows;
        // The white block gets a shelf that counts as full, so no picture is put over it. Used
        // keeps a new page from looking old at once.
        page->Shelves[0] = {.Rows = 1, .Right = PageSize, .Used = frame};
        page->Shelves[1].Rows = Rows - 1;
    }
    return static_cast<int>(page - pages.begin());
}

int Atlas::AddCanvas(int width, int height) { return Open(Canvas, width, height); }

void Atlas::RemovePage(int page) {
    // Canvases that couldn't be made and a search without result both give -1.
    if (page < 0) return;
    SDL_DestroyTexture(pages[static_cast<size_t>(page)].Texture);
    // The slot stays in the list as a free one, so the indices of the other pages remain valid.
    pages[static_cast<size_t>(page)] = {};
}

void Atlas::DrawInto(int canvas, const Rect& place, const Batch& batch) {
    SDL_Texture* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, TextureFor(canvas));
    SDL_Rect view{static_cast<int>(place.x), static_cast<int>(place.y), static_cast<int>(place.width),
                  static_cast<int>(place.height)};
    // Set after the target, since SDL gives a texture target a viewport of its own. What the batch
    // draws is placed relative to the corner of `place`.
    SDL_RenderSetViewport(renderer, &view);
    batch.Draw(renderer, *this);
    SDL_SetRenderTarget(renderer, before);
}

// Copies without scaling. The two canvases must differ, as SDL can't read from the texture it
// draws into.
void Atlas::Copy(int canvas, const Rect& part, int toCanvas, Vector2 to) const {
    SDL_Texture* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, pages[static_cast<size_t>(toCanvas)].Texture);
    SDL_Rect from{static_cast<int>(part.x), static_cast<int>(part.y), static_cast<int>(part.width),
                  static_cast<int>(part.height)};
    SDL_Rect there{static_cast<int>(to.x), static_cast<int>(to.y), from.w, from.h};
    SDL_RenderCopy(renderer, pages[static_cast<size_t>(canvas)].Texture, &from, &there);
    SDL_SetRenderTarget(renderer, before);
}

Patch Atlas::White(int page) const {
    const bool hasWhite =
        page >= 0 && page < static_cast<int>(pages.size()) && pages[static_cast<size_t>(page)].For >= Small;
    // Three pixels into the white block and without extent, so filtering doesn't reach the pixels
    // around it.
    constexpr float at = 3.f / PageSize;
    return {hasWhite ? page : 0, {at, at, 0, 0}, 8, 8};
}

int Atlas::CountPixels() const {
    int pixels = 0;
    // Canvases count as well and so reduce what is left for pictures.
    for (const Page& page : pages) pixels += page.Width * page.Height;
    return pixels;
}

int Atlas::Page::LastUse() const {
    int last = 0;
    for (size_t top = 0; top < Shelves.size() && Shelves[top].Rows; top += static_cast<size_t>(Shelves[top].Rows))
        last = std::max(last, Shelves[top].Used);
    return last;
}

// Above the budget, removes the least recently used page.
void Atlas::BeginFrame() {
    ++frame;
    if (CountPixels() <= budget) return;
    // Pages used within the last Recent frames are kept, even above the budget. At most one page
    // goes per frame.
    int unused = -1, oldest = frame - Recent;
    for (int i = 1; i < static_cast<int>(pages.size()); ++i) { // not the first one, since White falls back to it
        const Page& page = pages[static_cast<size_t>(i)];
        if (page.For == Free || page.For == Canvas || page.LastUse() >= oldest) continue;
        unused = i;
        oldest = page.LastUse();
    }
    RemovePage(unused);
}

// The shelf that takes the picture: one that is not much higher, or a new one.
int Atlas::FindShelf(Page& page, int width, int rows) {
    Shelf* const shelves = page.Shelves.data();
    int free = -1;
    for (int top = 0; top < Rows * Columns && shelves[top].Rows; top += shelves[top].Rows) {
        const Shelf& shelf = shelves[top];
        if (shelf.Rows < rows || shelf.Right + width > page.ShelfWidth) continue;
        // Up to a quarter higher is accepted, rounded down: 8 rows fit a shelf of 10, but 3 rows
        // only one of 3.
        if (shelf.Filling && shelf.Rows <= rows * 5 / 4) return top;
        if (!shelf.Filling && free < 0) free = top;
    }
    if (free < 0) return -1;
    // Splits off the rest before the height is overwritten: 3 rows from a free shelf of 10 at row
    // 5 leave a free one of 7 at row 8.
    if (shelves[free].Rows > rows) shelves[free + rows] = {.Rows = shelves[free].Rows - rows};
    // The new number tells this filling from earlier ones; patches carry it.
    shelves[free] = {rows, 0, ++fillings};
    return free;
}

int Atlas::FindPage(EUse use, int width, int rows, int& shelf) {
    // Not a mere search: FindShelf claims the shelf it returns. The search stops at the first
    // success, so `shelf` belongs to the page found.
    const auto found = std::ranges::find_if(
        pages, [&](Page& page) { return page.For == use && (shelf = FindShelf(page, width, rows)) >= 0; });
    return found == pages.end() ? -1 : static_cast<int>(found - pages.begin());
}

// Adds a page within the budget. Otherwise clears the least recently used shelves that are next to each other and high
// enough; adds a page when all are in use. False without memory for it.
bool Atlas::MakeRoom(EUse use, int rows) {
    if (CountPixels() + PageSize * PageSize <= budget && Open(use, PageSize, PageSize) >= 0) return true;
    Shelf* first = nullptr;
    int cleared = 0, oldest = frame - Recent;
    for (Page& page : pages) {
        if (page.For != use) continue;
        Shelf* const shelves = page.Shelves.data();
        // Starts at 1 to spare the white block.
        for (int top = 1; top < Rows * Columns && shelves[top].Rows; top += shelves[top].Rows) {
            if (top % Rows + rows > Rows) continue; // it would cross the column's end
            int used = 0, end = top;
            // Joins shelves from `top` downwards until they are high enough. The latest use among
            // them counts, so one recent picture protects the whole group.
            for (; end < top + rows; end += shelves[end].Rows) used = std::max(used, shelves[end].Used);
            if (used < oldest) first = shelves + top, cleared = end - top, oldest = used;
        }
    }
    if (!first) return Open(use, PageSize, PageSize) >= 0;
    // One entry stands for one row, so the number of entries is also the height of the merged
    // shelf. It is free again, and FindShelf splits off what isn't needed.
    std::fill_n(first, cleared, Shelf{});
    first->Rows = cleared;
    return true;
}

Pixels Atlas::AddBorder(const Pixels& picture, bool repeatsEdge) {
    Pixels framed(picture.Width + 2, picture.Height + 2);
    const int width = framed.Width, height = framed.Height;
    for (int y = 0; y < height; ++y) {
        if (!repeatsEdge && (y == 0 || y == height - 1)) continue;
        // Clamping makes the first and last row of the frame repeat the picture's edge rows.
        const uint32_t* from = picture.Row(std::clamp(y - 1, 0, picture.Height - 1));
        uint32_t* to = framed.Row(y);
        std::copy_n(from, picture.Width, to + 1);
        if (!repeatsEdge) continue;
        to[0] = from[0];
        to[width - 1] = from[picture.Width - 1];
    }
    if (repeatsEdge) return framed;
    // Bleeds the edge colour into transparent pixels, so that filtering shows no dark fringe.
    Pixels across(width, height); // the most opaque of three neighbours, first in rows, then in columns
    for (int y = 0; y < height; ++y) {
        const uint32_t* from = framed.Row(y);
        uint32_t* to = across.Row(y);
        // Alpha is the top byte, so the largest number is the most opaque pixel: 0xFF0000FF beats
        // 0x80FF0000.
        for (int x = 1; x < width - 1; ++x) to[x] = std::max({from[x - 1], from[x], from[x + 1]});
        to[0] = from[1];
        to[width - 1] = from[width - 2];
    }
    for (int y = 0; y < height; ++y) {
        const uint32_t *above = across.Row(std::max(y - 1, 0)), *here = across.Row(y),
                       *below = across.Row(std::min(y + 1, height - 1));
        uint32_t* to = framed.Row(y);
        for (int x = 0; x < width; ++x) {
            uint32_t most = std::max({above[x], here[x], below[x]}) & 0xFFFFFF;
            // Only fully transparent pixels take the colour, and their alpha stays 0. Since
            // `across` is complete by now, new colours don't spread further.
            to[x] = to[x] >> 24 ? to[x] : most;
        }
    }
    return framed;
}

// Width and height include the border of one pixel on each side. Returns an empty patch if no
// texture can be had.
Patch Atlas::Reserve(int width, int height, bool isLand) {
    const int rows = (height + RowHeight - 1) / RowHeight;
    int page = -1, top = 0;
    // A picture longer than a quarter of a page gets a texture of its own; if that fails, it is
    // tried on the shelves below.
    if (!isLand && std::max(width, height) > PageSize / 4 && (page = Open(Single, width, height)) >= 0)
        pages[static_cast<size_t>(page)].Shelves[0] = {rows, 0, ++fillings};
    for (EUse use : {isLand ? Land : height > 64 ? Large : Small, Large, Small, Land}) { // the others without memory
        if (page >= 0 || (use != Land && width > PageSize / Columns)) continue;
        page = FindPage(use, width, rows, top);
        // MakeRoom only frees a shelf, so a second search has to claim it.
        if (page < 0 && MakeRoom(use, rows)) page = FindPage(use, width, rows, top);
    }
    if (page < 0) return {};
    Page& on = pages[static_cast<size_t>(page)];
    Shelf& shelf = on.Shelves[static_cast<size_t>(top)];
    shelf.Used = frame;
    // The picture starts where the last one on the shelf ended, and Right moves on by its width.
    const int left = top / Rows * on.ShelfWidth + std::exchange(shelf.Right, shelf.Right + width);
    // Converts pixels to fractions of the page. The patch covers the picture without its border,
    // hence the offset of 1 and the size less 2.
    const float across = 1 / static_cast<float>(on.Width), down = 1 / static_cast<float>(on.Height);
    return {page,
            {(left + 1) * across, (top % Rows * RowHeight + 1) * down, (width - 2) * across, (height - 2) * down},
            width - 2,
            height - 2,
            shelf.Filling,
            top};
}

// Uploads only the given rows, so a large picture can be spread over several calls. `bordered`
// must have the size given to Reserve, and the shelf must not have been refilled since, or other
// pictures are overwritten.
void Atlas::Write(const Patch& patch, const Pixels& bordered, int firstRow, int rows) {
    const Page& page = pages[static_cast<size_t>(patch.Page)];
    // Uv starts after the border, so 1 is subtracted. Rounding makes up for the inexact division
    // in Reserve.
    const SDL_Rect place{static_cast<int>(std::lround(patch.Uv.x * static_cast<float>(page.Width))) - 1,
                         patch.Shelf % Rows * RowHeight + firstRow, bordered.Width, rows};
    SDL_UpdateTexture(page.Texture, &place, bordered.Row(firstRow), bordered.Width * 4);
}

} // namespace Engine
