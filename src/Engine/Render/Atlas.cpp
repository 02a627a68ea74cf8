#include "Engine/Render/Atlas.h"

#include "Engine/Base/Error.h"
#include "Engine/Render/Batch.h"
#include "Engine/Render/Painter.h"

#include <SDL2/SDL_render.h>

namespace Engine {

Atlas::Atlas(SDL_Renderer* renderer) : renderer(renderer) {
    if (Open(Shared, PageSize, PageSize) < 0) throw Error("There are no textures: {0}", SDL_GetError());
}
Atlas::~Atlas() {
    for (Page& page : pages) SDL_DestroyTexture(page.Texture);
}

// Reuses the index of a page that was removed.
int Atlas::Open(EUse use, int width, int height) {
    SDL_Texture* texture =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888,
                          use == Canvas ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC, width, height);
    if (!texture) return -1;
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    // A renderer that supersamples needs no texture filtering.
    float samples = 1;
    SDL_RenderGetScale(renderer, &samples, nullptr);
    SDL_SetTextureScaleMode(texture, samples > 1 ? SDL_ScaleModeNearest : SDL_ScaleModeLinear);
    auto page = std::ranges::find(pages, Free, &Page::For);
    if (page == pages.end()) page = pages.emplace(page);
    *page = {use, texture, {}, 0, frame};
    if (use != Canvas) {
        const std::vector<uint32_t> white(64, 0xFFFFFFFF);
        const SDL_Rect corner{0, 0, 8, 8};
        SDL_UpdateTexture(texture, &corner, white.data(), 32);
        Clear(*page);
    }
    return static_cast<int>(page - pages.begin());
}

void Atlas::Clear(Page& page) {
    page.Shelves = {{0, 8, 8}}; // the white corner stays
    page.Filling = ++fillings;
}

int Atlas::AddPage() { return Open(Album, PageSize, PageSize); }
int Atlas::AddCanvas(int width, int height) { return Open(Canvas, width, height); }

void Atlas::RemovePage(int page) {
    if (page < 0) return;
    SDL_DestroyTexture(pages[static_cast<size_t>(page)].Texture);
    pages[static_cast<size_t>(page)] = {};
    ++fillings;
}

void Atlas::DrawInto(int canvas, const Rect& place, const Batch& batch) {
    SDL_Texture* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, TextureFor(canvas));
    SDL_Rect view{static_cast<int>(place.x), static_cast<int>(place.y), static_cast<int>(place.width),
                  static_cast<int>(place.height)};
    SDL_RenderSetViewport(renderer, &view);
    batch.Draw(renderer, *this);
    SDL_SetRenderTarget(renderer, before);
}

void Atlas::Copy(int canvas, const Rect& part, int toCanvas, Vector2 to) const {
    SDL_Texture* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, pages[static_cast<size_t>(toCanvas)].Texture);
    SDL_Rect from{static_cast<int>(part.x), static_cast<int>(part.y), static_cast<int>(part.width),
                  static_cast<int>(part.height)};
    SDL_Rect there{static_cast<int>(to.x), static_cast<int>(to.y), from.w, from.h};
    SDL_RenderCopy(renderer, pages[static_cast<size_t>(canvas)].Texture, &from, &there);
    SDL_SetRenderTarget(renderer, before);
}

SDL_Texture* Atlas::TextureFor(int page) {
    Page& drawn = pages[static_cast<size_t>(page)];
    drawn.Used = frame;
    return drawn.Texture;
}

Patch Atlas::White(int page) const {
    const bool hasWhite =
        page >= 0 && page < static_cast<int>(pages.size()) &&
        (pages[static_cast<size_t>(page)].For == Shared || pages[static_cast<size_t>(page)].For == Album);
    constexpr float at = 3.f / PageSize;
    return {hasWhite ? page : 0, {at, at, 0, 0}, 8, 8};
}

// Packs the atlas in shelves. A shelf takes pictures up to its height that are not much lower; when there is no room
// for another shelf, anything that fits.
bool Atlas::FindPlace(Page& page, int width, int height, int& x, int& y) {
    const int top = page.Shelves.back().Top + page.Shelves.back().Height;
    const bool isFull = top + height > PageSize;
    for (Shelf& shelf : page.Shelves) {
        if (shelf.Height < height || shelf.Right + width > PageSize) continue;
        if (shelf.Height > height * 5 / 4 + 4 && !isFull) continue;
        x = std::exchange(shelf.Right, shelf.Right + width);
        y = shelf.Top;
        return true;
    }
    if (isFull) return false;
    page.Shelves.push_back({top, height, width});
    x = 0;
    y = top;
    return true;
}

void Atlas::BeginFrame() {
    ++frame;
    const auto count = std::ranges::count(pages, Shared, &Page::For);
    // The first page is never removed, since White falls back to it.
    for (size_t i = 1; i < pages.size() && count > FewPages; ++i) {
        if (pages[i].For == Shared && UnusedFrames(static_cast<int>(i)) > LongUnused)
            return RemovePage(static_cast<int>(i));
    }
}

// An empty shared page: the least recently used one, or another one while all are needed. -1 without memory for it.
int Atlas::MakeRoom() {
    constexpr int recently = 60; // frames
    int count = 0, oldest = -1;
    for (size_t i = 0; i < pages.size(); ++i) {
        if (pages[i].For != Shared) continue;
        ++count;
        if (oldest < 0 || pages[i].Used < pages[static_cast<size_t>(oldest)].Used) oldest = static_cast<int>(i);
    }
    const int unused = oldest < 0 ? 0 : UnusedFrames(oldest);
    if (count < FewPages || unused <= 1 || (unused <= recently && count < ManyPages)) {
        const int added = Open(Shared, PageSize, PageSize);
        if (added >= 0) return added;
        if (unused <= 1) return -1;
    }
    Clear(pages[static_cast<size_t>(oldest)]);
    return oldest;
}

Pixels Atlas::AddBorder(const Pixels& picture, bool repeatsEdge) {
    Pixels framed(picture.Width + 2, picture.Height + 2);
    const int width = framed.Width, height = framed.Height;
    for (int y = 0; y < height; ++y) {
        if (!repeatsEdge && (y == 0 || y == height - 1)) continue;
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
            to[x] = to[x] >> 24 ? to[x] : most;
        }
    }
    return framed;
}

Patch Atlas::Reserve(int width, int height, int wanted) {
    int x = 0, y = 0, page = wanted;
    if (wanted < 0 || !FindPlace(pages[static_cast<size_t>(wanted)], width, height, x, y)) {
        auto found = std::ranges::find_if(
            pages, [&](Page& one) { return one.For == Shared && FindPlace(one, width, height, x, y); });
        page = static_cast<int>(found - pages.begin());
        if (found == pages.end()) {
            page = MakeRoom();
            if (page < 0) return {};
            FindPlace(pages[static_cast<size_t>(page)], width, height, x, y);
        }
    }
    constexpr float size = PageSize;
    return {page,
            {(x + 1) / size, (y + 1) / size, (width - 2) / size, (height - 2) / size},
            width - 2,
            height - 2,
            pages[static_cast<size_t>(page)].Filling};
}

void Atlas::Write(const Patch& patch, const Pixels& bordered, int firstRow, int rows) {
    const SDL_Rect place{static_cast<int>(std::lround(patch.Uv.x * PageSize)) - 1,
                         static_cast<int>(std::lround(patch.Uv.y * PageSize)) - 1 + firstRow, bordered.Width, rows};
    SDL_UpdateTexture(TextureFor(patch.Page), &place, bordered.Row(firstRow), bordered.Width * 4);
}

} // namespace Engine
