#include "Engine/Render/TextureCache.h"

#include "Engine/Entities/Workers.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/FigurePainter.h"

namespace Engine {

bool TextureCache::BeginFrame() {
    ++frame;
    stretched = false;
    White(); // must be in the corner of the first page, where it serves triangles of any size (Batch::MostPlaces)
    std::erase_if(albums, [&](auto& album) {
        bool unused = album.second.Used < frame - 600;
        if (unused) atlas.RemovePage(album.second.Page);
        return unused;
    });
    if (!atlas.IsCrowded()) return false;
    atlas.Clear();
    albums.clear();
    white = {};
    pictures.clear();
    letters.clear();
    boxes.clear();
    parts.clear();
    letterSizes.clear();
    White();
    return true;
}

bool TextureCache::PaintOrders() {
    const bool awaited = std::exchange(isAwaited, false);
    if (orders.empty()) return false;
    std::vector<Pixels> painted(orders.size());
    Workers::Shared().Run(orders.size(), [&](size_t i) { painted[i] = orders[i].Paint(); });
    for (size_t i = 0; i < orders.size(); ++i) orders[i].Finish(painted[i]);
    orders.clear();
    return awaited;
}

Patch TextureCache::White() {
    if (!white) {
        Pixels pixels(8, 8);
        std::fill(pixels.Data.begin(), pixels.Data.end(), 0xFFFFFFFF);
        white = atlas.Add(pixels, true);
        Vector2 middle = white.At(0.5f, 0.5f);
        white.Uv = {middle.x, middle.y, 0, 0};
    }
    return white;
}

// True when this size was requested in an earlier frame, too.
bool TextureCache::IsWorthIt(std::vector<Wish>& asked, int width, int height) {
    for (Wish& wish : asked) {
        if (wish.Width == width && wish.Height == height) return wish.Frame != frame;
    }
    if (asked.size() >= 16) asked.erase(asked.begin());
    asked.push_back({width, height, frame});
    return false;
}

Patch TextureCache::Picture(Name address, Vector2 size, bool gray, bool repeatsEdge) {
    float most = std::max({size.x, size.y, 1.f}), fit = std::min(1.f, Atlas::MaxPicture / most);
    int width = std::max(1, static_cast<int>(std::lround(size.x * fit)));
    int height = std::max(1, static_cast<int>(std::lround(size.y * fit)));
    const uint64_t key = static_cast<uint64_t>(address.Id()) << 2 | (gray ? 2 : 0) | (repeatsEdge ? 1 : 0);
    Sizes& sizes = pictures[key];
    const Painted* close = nullptr;
    float least = 1.5f;
    for (const Painted& there : sizes.There) {
        if (there.Width == width && there.Height == height) return there.Patch;
        if (!there.Patch) continue;
        float wide = static_cast<float>(there.Width) / width, high = static_cast<float>(there.Height) / height;
        float off = std::max({wide, 1 / wide, high, 1 / high});
        if (off < least) {
            least = off;
            close = &there;
        }
    }
    if (close && !IsWorthIt(sizes.Asked, width, height)) {
        stretched = true;
        return close->Patch;
    }
    sizes.There.push_back({width, height, {}});
    auto paint = [paint = Art::PainterOf(address, width, height), gray] {
        Pixels pixels = paint();
        if (gray) MakeGray(pixels);
        return pixels;
    };
    auto finish = [this, key, place = sizes.There.size() - 1, repeatsEdge](const Pixels& pixels) {
        pictures[key].There[place].Patch = atlas.Add(pixels, repeatsEdge);
    };
    orders.push_back({paint, finish});
    isAwaited = true;
    return {};
}

// The smallest octagon around all visible pixels.
static std::array<Vector2, 8> OutlineOf(const Pixels& pixels) {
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

const Cutout& TextureCache::PictureOf(Name album, Name address, Vector2 size) {
    Prepare(album, address, size);
    const Cutout& cutout = albums[album].Pictures[address];
    if (!cutout.Patch) isAwaited = true;
    return cutout;
}

void TextureCache::Prepare(Name album, Name address, Vector2 size) {
    Album& in = albums[album];
    in.Used = frame;
    Cutout& cutout = in.Pictures[address];
    if (size.x < cutout.Patch.Width * 1.3f) return;
    if (in.Page < 0) in.Page = atlas.AddPage();
    float fit = std::min(1.f, Atlas::MaxPicture / std::max({size.x, size.y, 1.f}));
    auto length = [fit](float pixels) { return std::max(1, static_cast<int>(std::lround(pixels * fit))); };
    cutout.Patch = {-1, {}, length(size.x), length(size.y)}; // ordered
    orders.push_back({Art::PainterOf(address, cutout.Patch.Width, cutout.Patch.Height),
                      [this, album, address](const Pixels& pixels) {
                          Album& in = albums[album];
                          in.Pictures[address] = {atlas.Add(pixels, false, in.Page), OutlineOf(pixels)};
                      }});
}

float TextureCache::ChooseSize(float size) {
    int wanted = std::clamp(static_cast<int>(std::lround(size * 4)), 4, 2000), close = 0;
    for (int there : letterSizes) {
        if (there == wanted) return wanted / 4.0f;
        if (std::abs(there - wanted) < std::abs(close - wanted)) close = there;
    }
    // Damage numbers pop up through many sizes; in large letters a difference of 6 % is invisible.
    if (wanted > 160 && std::abs(close - wanted) * 50 < wanted * 3) return close / 4.0f;
    if (close * 2 < wanted * 3 && close * 3 > wanted * 2 && !IsWorthIt(askedSizes, wanted, 0)) {
        stretched = true;
        return close / 4.0f;
    }
    letterSizes.push_back(wanted);
    return wanted / 4.0f;
}

LetterPatch TextureCache::Letter(char32_t code, const LetterStyle& wanted) {
    LetterStyle style = wanted;
    style.Size = ChooseSize(wanted.Size);
    float stretch = wanted.Size / style.Size;
    if (std::abs(stretch - 1) < 0.01f) stretch = 1;
    auto outline = static_cast<uint64_t>(std::clamp(style.Outline * 2, 0.f, 63.f));
    style.Outline = outline / 2.0f;
    if (stretch != 1) style.Phase = 0;
    uint64_t key = code | static_cast<uint64_t>(style.Size * 4) << 21 | outline << 33 |
                   static_cast<uint64_t>(style.Phase) << 39 | static_cast<uint64_t>(style.Bold) << 41 |
                   static_cast<uint64_t>(style.Italic) << 42 | static_cast<uint64_t>(style.Han) << 43;
    auto [known, isNew] = letters.try_emplace(key);
    if (isNew) {
        LetterPicture letter = PaintLetter(code, style);
        known->second = {atlas.Add(letter.Picture), static_cast<float>(letter.Left), static_cast<float>(letter.Top)};
    }
    LetterPatch patch = known->second;
    patch.Stretch = stretch;
    return patch;
}

TextureCache::PartPicture TextureCache::Part(const FigurePart& part, EPartLook look, float scale, bool gray) {
    if (!(scale > 0 && part.Area.width > 0)) return {};
    // Steps of √2. Stretching by up to a tenth is invisible.
    int step = std::clamp(static_cast<int>(std::ceil(std::log2(scale) * 2 - 0.25f)), -20, 20);
    uint64_t kind = static_cast<uint64_t>(step + 20) << 3 | static_cast<uint64_t>(look) << 1 | (gray ? 1 : 0);
    auto [known, isNew] = parts.try_emplace(part.Number ^ kind * 0x9E3779B97F4A7C15ull);
    if (!isNew) return known->second;
    constexpr float most = 1000;
    const float s = std::min(std::exp2(step / 2.f), most / std::max(part.Area.width, part.Area.height));
    const int width = static_cast<int>(std::ceil(part.Area.width * s)),
              height = static_cast<int>(std::ceil(part.Area.height * s));
    known->second.Area = {part.Area.x, part.Area.Bottom() - height / s, width / s, height / s};
    auto paint = [&part, look, gray, s, width, height] {
        Pixels pixels(width, height);
        Painter painter(pixels);
        const PosedPart alone{&part, look};
        PaintFigure(painter, {&alone, 1}, {{s, 0}, {0, -s}, {-part.Area.x * s, part.Area.Bottom() * s}});
        if (gray) MakeGray(pixels);
        return pixels;
    };
    orders.push_back(
        {paint, [this, key = known->first](const Pixels& pixels) { parts[key].Patch = atlas.Add(pixels); }});
    isAwaited = true;
    return known->second;
}

Patch TextureCache::RoundBox(float radius, float softness, int& edge) {
    // Large radii are rounded to whole pixels.
    auto steps = [](float size) {
        return static_cast<uint32_t>(std::lround(std::min(size, 900.f) * (size < 64 ? 4 : 1)) * (size < 64 ? 1 : 4));
    };
    uint32_t round = steps(radius), soft = steps(softness);
    radius = round / 4.0f;
    softness = soft / 4.0f;
    edge = static_cast<int>(std::ceil(std::max(radius, softness))) + 1;
    Patch& patch = boxes[static_cast<uint64_t>(round) << 32 | soft];
    if (patch) return patch;
    int size = edge * 2 + 1;
    Pixels pixels(size, size);
    Rect box{1, 1, static_cast<float>(size - 2), static_cast<float>(size - 2)};
    if (softness < 1) {
        Painter painter(pixels);
        painter.Add(RoundedBox(box, radius));
        painter.Fill(Color::White());
    } else {
        // The opacity of a pixel depends on its distance to the box's edge.
        float turn = std::max(radius, softness);
        for (int y = 0; y < size; ++y) {
            for (int x = 0; x < size; ++x) {
                Vector2 in{std::min(x, size - 1 - x) - 0.5f, std::min(y, size - 1 - y) - 0.5f};
                float depth = std::min(in.x, in.y);
                if (in.x < turn && in.y < turn) depth = turn - Length(Vector2{turn, turn} - in);
                float seen = Clamp01(depth / softness);
                pixels.Row(y)[x] = Pack({1, 1, 1, seen * seen * (3 - 2 * seen)});
            }
        }
    }
    return patch = atlas.Add(pixels);
}

} // namespace Engine
