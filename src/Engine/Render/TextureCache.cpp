#include "Engine/Render/TextureCache.h"

#include "Engine/Entities/Workers.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/FigurePainter.h"

#include <SDL2/SDL_thread.h>

namespace Engine {

namespace {

// SDL keeps an error state per thread that has called it; this frees it when the thread ends.
struct SdlThreadState {
    ~SdlThreadState() { SDL_TLSCleanup(); }
};

constexpr int StableFrames = 15; // after so many the requested size is worth rasterising
constexpr float MostStretch = 1.5f;
constexpr int AlbumFrames = 600;

// The smallest octagon around all visible pixels.
Octagon OutlineOf(const Pixels& pixels) {
    float left = 1, right = 0, top = 1, bottom = 0, falls[2]{2, 0}, rises[2]{1, -1}; // range of x, y, x + y, x - y
    for (int y = 0; y < pixels.Height; ++y) {
        const uint32_t* row = pixels.Row(y);
        int first = 0, last = pixels.Width;
        while (first < last && row[first] >> 24 < 8) ++first;
        while (last > first && row[last - 1] >> 24 < 8) --last;
        if (first == last) continue;
        float from = static_cast<float>(first) / pixels.Width, to = static_cast<float>(last) / pixels.Width;
        for (float v : {static_cast<float>(y) / pixels.Height, static_cast<float>(y + 1) / pixels.Height}) {
            left = std::min(left, from), right = std::max(right, to);
            top = std::min(top, v), bottom = std::max(bottom, v);
            falls[0] = std::min(falls[0], from + v), falls[1] = std::max(falls[1], to + v);
            rises[0] = std::min(rises[0], from - v), rises[1] = std::max(rises[1], to - v);
        }
    }
    if (right <= left) return {};
    return {Vector2{falls[0] - top, top}, {rises[1] + top, top},       {right, right - rises[1]},
            {right, falls[1] - right},    {falls[1] - bottom, bottom}, {rises[0] + bottom, bottom},
            {left, left - rises[0]},      {left, falls[0] - left}};
}

struct Size {
    int Width, Height;
};
Size Fit(Vector2 size) {
    const float fit = std::min(1.f, Atlas::MaxPicture / std::max({size.x, size.y, 1.f}));
    auto length = [fit](float pixels) { return std::max(1, static_cast<int>(std::lround(pixels * fit))); };
    return {length(size.x), length(size.y)};
}

} // namespace

void TextureCache::BeginFrame(bool exact) {
    ++frame;
    isExact = exact;
    atlas.BeginFrame();
    std::erase_if(albums, [&](auto& album) {
        const bool isUnused = album.second.Used < frame - AlbumFrames;
        if (isUnused) atlas.RemovePage(album.second.Page);
        return isUnused;
    });
    if (std::exchange(fillings, atlas.Fillings()) != atlas.Fillings()) DropVoidPictures();
}

void TextureCache::DropVoidPictures() {
    auto isVoid = [&](const PictureRef& picture) {
        return picture && !picture->IsOrdered && !atlas.Has(picture->Patch);
    };
    for (auto* all : {&letters, &boxes, &parts})
        std::erase_if(*all, [&](const auto& picture) { return isVoid(picture.second); });
    for (auto& picture : pictures) std::erase_if(picture.second, [&](const Sized& one) { return isVoid(one.Picture); });
    std::erase_if(pictures, [](const auto& picture) { return picture.second.empty(); });
    for (auto& album : albums)
        std::erase_if(album.second.Pictures, [&](auto& picture) { return isVoid(picture.second); });
}

bool TextureCache::PaintOrders() {
    if (orders.empty()) return false;
    std::vector<Raster> rasters(orders.size());
    Workers::Shared().Run(orders.size(), [&](size_t i) {
        static thread_local SdlThreadState state;
        rasters[i] = orders[i].Paint();
    });
    for (size_t i = 0; i < orders.size(); ++i) {
        CachedPicture& picture = *orders[i].Picture;
        const auto album = albums.find(orders[i].Album);
        picture.Patch = atlas.Add(rasters[i].Picture, album == albums.end() ? -1 : album->second.Page);
        picture.Left = rasters[i].Left;
        picture.Top = rasters[i].Top;
        picture.Outline = rasters[i].Outline;
        picture.IsOrdered = false;
    }
    orders.clear();
    return isAwaited;
}

template<class F> const CachedPicture& TextureCache::Find(PictureRef& picture, F&& paint, Name album, bool isTooSmall) {
    if (!picture) picture = std::make_shared<CachedPicture>();
    const bool isThere = atlas.Has(picture->Patch);
    isThere ? atlas.Use(picture->Patch) : void(picture->Patch = {});
    if (isThere && !isTooSmall) return *picture;
    if (!std::exchange(picture->IsOrdered, true)) orders.push_back({picture, paint(), album});
    isAwaited = isAwaited || !isThere || isExact;
    return *picture;
}

bool TextureCache::IsStable(Wish& wish) const {
    if (wish.Last < frame - 1) wish.First = frame;
    wish.Last = frame;
    return isExact || frame - wish.First >= StableFrames;
}

Patch TextureCache::Picture(Name address, Vector2 size, bool gray, bool repeatsEdge) {
    const auto [width, height] = Fit(size);
    std::vector<Sized>& sizes = pictures[static_cast<uint64_t>(address.Id()) << 2 | (gray ? 2 : 0) | repeatsEdge];
    Sized* wanted = nullptr;
    const CachedPicture* close = nullptr;
    float least = MostStretch;
    for (Sized& one : sizes) {
        const bool isWanted = one.Width == width && one.Height == height;
        if (isWanted) wanted = &one;
        if (!one.Picture || !atlas.Has(one.Picture->Patch)) continue;
        const float wide = static_cast<float>(one.Width) / width, high = static_cast<float>(one.Height) / height,
                    off = isWanted ? 0 : std::max({wide, 1 / wide, high, 1 / high});
        if (off < least) least = off, close = one.Picture.get();
    }
    if (!wanted) {
        std::erase_if(sizes, [&](const Sized& one) { return !one.Picture && one.Asked.Last < frame - 1; });
        wanted = &sizes.emplace_back(width, height);
    }
    if (close && least > 0 && !IsStable(wanted->Asked)) {
        isStretched = true;
        atlas.Use(close->Patch);
        return close->Patch;
    }
    auto paint = [&] {
        return [paint = Art::PainterOf(address, width, height), gray, repeatsEdge] {
            Pixels pixels = paint();
            if (gray) MakeGray(pixels);
            return Raster{Atlas::AddBorder(pixels, repeatsEdge)};
        };
    };
    return Find(wanted->Picture, paint).Patch;
}

const CachedPicture& TextureCache::PictureOf(Name album, Name address, Vector2 size) {
    Album& in = albums[album];
    in.Used = frame;
    if (in.Page < 0) in.Page = atlas.AddPage();
    PictureRef& picture = in.Pictures[address];
    const auto [width, height] = Fit(size);
    auto paint = [&] {
        return [paint = Art::PainterOf(address, width, height)] {
            const Pixels pixels = paint();
            return Raster{Atlas::AddBorder(pixels), 0, 0, OutlineOf(pixels)};
        };
    };
    return Find(picture, paint, album, picture && width > picture->Patch.Width * 1.3f);
}

void TextureCache::Prepare(Name album, Name address, Vector2 size) {
    const bool wasAwaited = isAwaited;
    PictureOf(album, address, size);
    isAwaited = wasAwaited;
}

// In quarters of a pixel.
int TextureCache::ChooseSize(float size) {
    const int wanted = std::clamp(static_cast<int>(std::lround(size * 4)), 4, 2000);
    auto known = std::ranges::find(letterSizes, wanted, &LetterSize::Quarters);
    int close = 0;
    if (known == letterSizes.end() || !known->IsUsed) {
        for (const LetterSize& one : letterSizes) {
            if (one.IsUsed && std::abs(one.Quarters - wanted) < std::abs(close - wanted)) close = one.Quarters;
        }
        // Damage numbers pop up through many sizes; in large letters a difference of 6 % is invisible.
        if (wanted > 160 && std::abs(close - wanted) * 50 < wanted * 3) return close;
    }
    if (known == letterSizes.end()) {
        std::erase_if(letterSizes, [&](const LetterSize& one) { return one.Asked.Last < frame - AlbumFrames; });
        known = letterSizes.insert(letterSizes.end(), {wanted});
    }
    const bool isStable = IsStable(known->Asked);
    if (!known->IsUsed && !isStable && close * 2 < wanted * 3 && close * 3 > wanted * 2) {
        isStretched = true;
        return close;
    }
    known->IsUsed = true;
    return wanted;
}

const CachedPicture& TextureCache::Letter(char32_t code, LetterStyle style, float& stretch) {
    const int size = ChooseSize(style.Size);
    stretch = style.Size * 4 / static_cast<float>(size);
    if (std::abs(stretch - 1) < 0.01f) stretch = 1;
    const auto outline = static_cast<uint64_t>(std::clamp(style.Outline * 2, 0.f, 63.f));
    style.Size = static_cast<float>(size) / 4;
    style.Outline = static_cast<float>(outline) / 2;
    if (stretch != 1) style.Phase = 0;
    const uint64_t key = code | static_cast<uint64_t>(size) << 21 | outline << 33 |
                         static_cast<uint64_t>(style.Phase) << 39 | static_cast<uint64_t>(style.Bold) << 41 |
                         static_cast<uint64_t>(style.Italic) << 42 | static_cast<uint64_t>(style.Han) << 43;
    return Find(letters[key], [&] {
        return [=] {
            const LetterPicture letter = PaintLetter(code, style);
            return Raster{Atlas::AddBorder(letter.Picture), static_cast<float>(letter.Left),
                          static_cast<float>(letter.Top)};
        };
    });
}

Patch TextureCache::Part(const FigurePart& part, EPartLook look, float scale, Rect& area, bool gray) {
    if (!(scale > 0 && part.Area.width > 0)) return {};
    const int step = std::clamp(static_cast<int>(std::ceil(std::log2(scale) * 2 - 0.25f)), -20, 20);
    const uint64_t kind = static_cast<uint64_t>(step + 20) << 3 | static_cast<uint64_t>(look) << 1 | gray;
    constexpr float most = 1000;
    const float s = std::min(std::exp2(step / 2.f), most / std::max(part.Area.width, part.Area.height));
    const int width = static_cast<int>(std::ceil(part.Area.width * s)),
              height = static_cast<int>(std::ceil(part.Area.height * s));
    area = {part.Area.x, part.Area.Bottom() - height / s, width / s, height / s};
    auto paint = [&] {
        return [part, look, gray, s, width, height] {
            Pixels pixels(width, height);
            Painter painter(pixels);
            const PosedPart alone{&part, look};
            PaintFigure(painter, {&alone, 1}, {{s, 0}, {0, -s}, {-part.Area.x * s, part.Area.Bottom() * s}});
            if (gray) MakeGray(pixels);
            return Raster{Atlas::AddBorder(pixels)};
        };
    };
    return Find(parts[part.Number ^ kind * 0x9E3779B97F4A7C15ull], paint).Patch;
}

static Pixels PaintRoundBox(float radius, float softness) {
    const int size = 2 * (static_cast<int>(std::ceil(std::max(radius, softness))) + 1) + 1;
    Pixels pixels(size, size);
    if (softness < 1) {
        Painter painter(pixels);
        painter.Add(RoundedBox({1, 1, static_cast<float>(size - 2), static_cast<float>(size - 2)}, radius));
        painter.Fill(Color::White());
        return pixels;
    }
    // The opacity of a pixel depends on its distance to the box's edge.
    const float turn = std::max(radius, softness);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const Vector2 in{std::min(x, size - 1 - x) - 0.5f, std::min(y, size - 1 - y) - 0.5f};
            float depth = std::min(in.x, in.y);
            if (in.x < turn && in.y < turn) depth = turn - Length(Vector2{turn, turn} - in);
            const float seen = Clamp01(depth / softness);
            pixels.Row(y)[x] = Pack({1, 1, 1, seen * seen * (3 - 2 * seen)});
        }
    }
    return pixels;
}

Patch TextureCache::RoundBox(float radius, float softness, int& edge) {
    // Large radii are rounded to whole pixels.
    auto steps = [](float size) {
        return static_cast<uint32_t>(std::lround(std::min(size, 900.f) * (size < 64 ? 4 : 1)) * (size < 64 ? 1 : 4));
    };
    const uint32_t round = steps(radius), soft = steps(softness);
    radius = round / 4.0f;
    softness = soft / 4.0f;
    edge = static_cast<int>(std::ceil(std::max(radius, softness))) + 1;
    const float shrink = std::max(softness / 64, 1.f); // soft light looks the same when it is scaled up
    auto paint = [&] {
        return [=] { return Raster{Atlas::AddBorder(PaintRoundBox(radius / shrink, softness / shrink))}; };
    };
    return Find(boxes[static_cast<uint64_t>(round) << 32 | soft], paint).Patch;
}

} // namespace Engine
