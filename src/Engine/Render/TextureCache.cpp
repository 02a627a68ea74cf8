/*
 * Turns requests for pictures, letters, figure parts and boxes into patches of one atlas. A
 * request looks up its entry by key, `Find` orders a raster from the shared queue if the atlas
 * lacks it, and `Choose` returns the picture or another size in its place. `TakeRasters` carries
 * finished rasters into the atlas, within a budget in `BeginFrame` and without one in `Finish`. On
 * the way, isAwaited and isStretched collect what the current triangles lack. `BeginFrame` has to
 * come first in a frame, because its counter times the wishes for new sizes.
 */
#include "Engine/Render/TextureCache.h"

#include "Engine/Base/Log.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/FigurePainter.h"

namespace Engine {

namespace {

constexpr int StableFrames = 15; // after so many the requested size is worth rasterising
constexpr int LongUnused = 600;  // frames
constexpr float MostStretch = 1.5f;
constexpr int MostPixels = 200'000; // copied into the atlas in one frame

// The smallest octagon around all visible pixels.
Octagon OutlineOf(const Pixels& pixels) {
    // Each range starts inside out, so the first visible row replaces both ends, and right <= left
    // afterwards means that nothing was visible.
    float left = 1, right = 0, top = 1, bottom = 0, falls[2]{2, 0}, rises[2]{1, -1}; // range of x, y, x + y, x - y
    for (int y = 0; y < pixels.Height; ++y) {
        const uint32_t* row = pixels.Row(y);
        // Alpha is the top byte; less than 8 of 255 counts as invisible. In an empty row `first`
        // runs up to `last`.
        int first = 0, last = pixels.Width;
        while (first < last && row[first] >> 24 < 8) ++first;
        while (last > first && row[last - 1] >> 24 < 8) --last;
        if (first == last) continue;
        float from = static_cast<float>(first) / pixels.Width, to = static_cast<float>(last) / pixels.Width;
        // Both the upper and the lower edge of the row count, so the octagon encloses whole pixels
        // and not just their centres.
        for (float v : {static_cast<float>(y) / pixels.Height, static_cast<float>(y + 1) / pixels.Height}) {
            left = std::min(left, from), right = std::max(right, to);
            top = std::min(top, v), bottom = std::max(bottom, v);
            falls[0] = std::min(falls[0], from + v), falls[1] = std::max(falls[1], to + v);
            rises[0] = std::min(rises[0], from - v), rises[1] = std::max(rises[1], to - v);
        }
    }
    if (right <= left) return {};
    // Each corner is where a slanted line meets a side of the bounding box: x + y = falls[0]
    // crosses y = top at x = falls[0] - top. For a fully opaque picture the eight points fall in
    // pairs on the four corners.
    return {Vector2{falls[0] - top, top}, {rises[1] + top, top},       {right, right - rises[1]},
            {right, falls[1] - right},    {falls[1] - bottom, bottom}, {rises[0] + bottom, bottom},
            {left, left - rises[0]},      {left, falls[0] - left}};
}

struct Size {
    int Width, Height;
};
// Shrinks both sides by one factor until the longer fits into the atlas, and doesn't enlarge. The
// 1 in the maximum prevents a division by zero; an empty size becomes 1 x 1.
Size Fit(Vector2 size) {
    const float fit = std::min(1.f, Atlas::MaxPicture / std::max({size.x, size.y, 1.f}));
    auto length = [fit](float pixels) { return std::max(1, static_cast<int>(std::lround(pixels * fit))); };
    return {length(size.x), length(size.y)};
}

} // namespace

TextureCache::TextureCache(SDL_Renderer* renderer) : atlas(renderer) {
    letters.reserve(20'000); // more than the game shows: a growing table would make a frame long
}

void TextureCache::BeginFrame(bool exact) {
    ++frame;
    isExact = exact;
    atlas.BeginFrame();
    if (frame % LongUnused == 0) DropVoidPictures();
    TakeRasters(MostPixels);
}

void TextureCache::DropVoidPictures() {
    // Ordered pictures stay, since their raster is still to come. Blank ones stay too: `IsThere`
    // accepts them, and dropping them would only cause a new order.
    auto isVoid = [&](const PictureRef& picture) { return picture && !picture->IsOrdered && !IsThere(*picture); };
    for (auto* all : {&letters, &boxes, &parts, &landPictures})
        std::erase_if(*all, [&](const auto& picture) { return isVoid(picture.second); });
    auto dropSizes = [&](auto& all) {
        for (auto& sizes : all) std::erase_if(sizes.second, [&](const auto& one) { return isVoid(one.Picture); });
        std::erase_if(all, [](const auto& sizes) { return sizes.second.empty(); });
    };
    dropSizes(pictures);
    // `letters` and this table share their pictures, so both must drop them in the same pass.
    // Otherwise `Letter` would list a size twice when it creates the entry again.
    dropSizes(sizesOfLetters);
}

// The result tells whether the last round of triangles lacked a picture, not whether all orders
// are done; `Complete` then builds them again. An order for which the atlas has no room stays in
// the list.
bool TextureCache::Finish() {
    if (orders.empty()) return false;
    RasterQueue::Shared().Help();
    for (Order& order : orders) {
        // A result that was already fetched, but is only partly copied, has no valid future any
        // more.
        if (order.Result.valid()) order.Result.wait();
    }
    TakeRasters(INT_MAX);
    return isAwaited;
}

// Copies finished pictures into the atlas, large ones in several frames.
void TextureCache::TakeRasters(int mostPixels) {
    // Returning true removes the order. The others keep their sequence, so the front has the
    // lowest number, on which `IsDone` relies.
    std::erase_if(orders, [&](Order& order) {
        if (mostPixels <= 0) return false;
        if (order.Result.valid()) {
            if (order.Result.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
            try {
                // `get` empties the future, so later calls skip this block and go on copying from
                // Finished.
                order.Finished = order.Result.get();
            } catch (const std::exception& error) { // no memory; the picture stays blank
                Log::Error("A picture can't be rasterised: {0}", error.what());
            }
        }
        const Pixels& pixels = order.Finished.Picture;
        CachedPicture& picture = *order.Picture;
        // After a failure Finished is empty, so the picture becomes blank here. As blank it counts
        // as being there and isn't ordered again.
        picture.IsBlank = pixels.Width <= 2 || pixels.Height <= 2;
        if (!picture.IsBlank) {
            if (!atlas.Has(order.Patch)) { // the first part, or its page was cleared
                order.Patch = atlas.Reserve(pixels.Width, pixels.Height, order.IsLand);
                order.Rows = 0;
                if (!order.Patch) return false; // until a texture is free
            }
            // With 200,000 pixels left, a picture of 1000 x 500 takes 200, 200 and 100 rows in
            // three frames. At least one row is copied even if it exceeds the budget, so each
            // visit makes progress.
            const int rows = std::clamp(mostPixels / pixels.Width, 1, pixels.Height - order.Rows);
            atlas.Write(order.Patch, pixels, order.Rows, rows);
            order.Rows += rows;
            mostPixels -= rows * pixels.Width;
            if (order.Rows < pixels.Height) return false;
        }
        // The patch is handed over only after the last row. Until then `IsThere` doesn't see the
        // new one, and a land that is being enlarged keeps its old patch.
        picture.Patch = order.Patch;
        picture.Left = order.Finished.Left;
        picture.Top = order.Finished.Top;
        picture.Outline = order.Finished.Outline;
        picture.IsOrdered = false;
        // `pixels` refers into Finished, so this move must stay the last use of it.
        if (pixels.Data.size() > 100'000) RasterQueue::Shared().Free(std::move(order.Finished));
        return true;
    });
}

// `paint` is called only when an order is placed, so a cache hit doesn't pay for preparing the
// job. The returned reference points into the shared object, not into the table, and outlives a
// rehash.
template<class F> CachedPicture& TextureCache::Find(PictureRef& picture, F&& paint, bool isLand, bool isTooSmall) {
    if (!picture) picture = std::make_shared<CachedPicture>();
    if (!IsThere(*picture)) picture->Patch = {};
    if (picture->Patch) atlas.Use(picture->Patch);
    // The exchange comes last in the condition: it marks the picture as ordered only if it is
    // needed, and keeps later requests from ordering it again while it is pending.
    if ((!IsThere(*picture) || isTooSmall) && !std::exchange(picture->IsOrdered, true))
        orders.push_back({.Picture = picture,
                          .IsLand = isLand,
                          .Result = RasterQueue::Shared().Add(paint()),
                          .Number = ++lastOrder});
    // The old patch can still be shown. An exact frame has to wait for the larger one, any other
    // just notes the stretching.
    if (isTooSmall) (isExact ? isAwaited : isStretched) = true;
    return *picture;
}

const CachedPicture& TextureCache::Choose(const CachedPicture& picture, const CachedPicture* standIn) {
    if (IsThere(picture)) return picture;
    if (isExact || !standIn) {
        isAwaited = true;
        return picture;
    }
    isStretched = true;
    if (standIn->Patch) atlas.Use(standIn->Patch);
    return *standIn;
}

// A frame without a request restarts the count. A size first requested in frame 100 and in each
// one since is stable in frame 115. Several requests within a frame count once.
bool TextureCache::IsStable(Wish& wish) const {
    if (wish.Last < frame - 1) wish.First = frame;
    wish.Last = frame;
    return isExact || frame - wish.First >= StableFrames;
}

Patch TextureCache::Picture(Name address, Vector2 size, bool gray, bool repeatsEdge) {
    const auto [width, height] = Fit(size);
    // Bit 0 of the key holds repeatsEdge and bit 1 gray, so the variants of an address don't stand
    // in for each other.
    std::vector<Sized>& sizes = pictures[static_cast<uint64_t>(address.Id()) << 2 | (gray ? 2 : 0) | repeatsEdge];
    Sized* wanted = nullptr;
    const CachedPicture* close = nullptr;
    float least = INFINITY, leastOrdered = INFINITY; // factors from the wanted size; 0: the size itself
    for (Sized& one : sizes) {
        const bool isWanted = one.Width == width && one.Height == height;
        if (isWanted) wanted = &one;
        if (!one.Picture || !(one.Picture->IsOrdered || IsThere(*one.Picture))) continue;
        // The larger mismatch of the two sides, in either direction: for a wanted 100 x 50, a
        // cached 80 x 50 is off by 1.25. Only the wanted size gives 0.
        const float wide = static_cast<float>(one.Width) / width, high = static_cast<float>(one.Height) / height,
                    off = isWanted ? 0 : std::max({wide, 1 / wide, high, 1 / high});
        // Sizes still being rasterised count here but not in `least`. Thus a pending close size
        // already holds back a further order, though it can't be shown yet.
        leastOrdered = std::min(leastOrdered, off);
        if (off < least && IsThere(*one.Picture)) least = off, close = one.Picture.get();
    }
    if (!wanted) {
        // Forgets abandoned wishes before adding one, so a growing picture leaves no trail of
        // entries. `close` points to the shared picture, not into this vector, and survives both
        // changes.
        std::erase_if(sizes, [&](const Sized& one) { return !one.Picture && one.Asked.Last < frame - 1; });
        wanted = &sizes.emplace_back(width, height);
    }
    // 0 means that the wanted size is ordered or there, and infinity that there is none at all;
    // both go on to `Find`, as does a factor of 1.5 or more. Only a size in between has to prove
    // stable first.
    if (leastOrdered > 0 && leastOrdered < MostStretch && !IsStable(wanted->Asked)) return Choose({}, close).Patch;
    auto paint = [&] {
        return [paint = Art::PainterOf(address, width, height), gray, repeatsEdge] {
            Pixels pixels = paint();
            if (gray) MakeGray(pixels);
            return Raster{Atlas::AddBorder(pixels, repeatsEdge)};
        };
    };
    return Choose(Find(wanted->Picture, paint), close).Patch;
}

// One entry serves all sizes of an address. It is only replaced by a larger one: with a patch 200
// wide, a request for 260 is stretched and one for 261 is ordered anew.
const CachedPicture& TextureCache::LandPicture(Name address, Vector2 size) {
    PictureRef& picture = landPictures[static_cast<uint64_t>(address.Id())];
    const auto [width, height] = Fit(size);
    auto paint = [&] {
        return [paint = Art::PainterOf(address, width, height)] {
            const Pixels pixels = paint();
            return Raster{Atlas::AddBorder(pixels), 0, 0, OutlineOf(pixels)};
        };
    };
    const bool isTooSmall = picture && atlas.Has(picture->Patch) && width > picture->Patch.Width * 1.3f;
    return Choose(Find(picture, paint, true, isTooSmall));
}

// Nothing is drawn with a preloaded picture, so its absence mustn't make the frame wait or be
// built again.
void TextureCache::Prepare(Name address, Vector2 size) {
    const bool wasAwaited = isAwaited;
    LandPicture(address, size);
    isAwaited = wasAwaited;
}

// Orders the looks under the same keys as `Part` without gray; a gray part has a key of its own
// and isn't preloaded.
void TextureCache::Prepare(const FigurePart& part, float scale) {
    const bool wasAwaited = isAwaited;
    Rect area;
    for (EPartLook look : {EPartLook::Line, EPartLook::Body}) {
        if (part.Has(look)) Part(part, look, scale, area);
    }
    isAwaited = wasAwaited;
}

// In quarters of a pixel.
int TextureCache::ChooseSize(float size) {
    // Limits letters to 1 to 500 pixels; a size of 12.3 becomes 49, which is 12.25 pixels.
    const int wanted = std::clamp(static_cast<int>(std::lround(size * 4)), 4, 2000);
    auto known = std::ranges::find(letterSizes, wanted, &LetterSize::Quarters);
    // 0 stands for no close size. It also takes part in the comparison, so a used size must be
    // less than twice the wanted one to replace it.
    int close = 0;
    if (known == letterSizes.end() || !known->IsUsed) {
        for (const LetterSize& one : letterSizes) {
            if (one.IsUsed && std::abs(one.Quarters - wanted) < std::abs(close - wanted)) close = one.Quarters;
        }
        // Damage numbers pop up through many sizes; in large letters a difference of 6 % is invisible.
        if (wanted > 160 && std::abs(close - wanted) * 50 < wanted * 3) return close;
    }
    if (known == letterSizes.end()) {
        // Erasing invalidates `known`, which is therefore set again by the insertion.
        std::erase_if(letterSizes, [&](const LetterSize& one) { return one.Asked.Last < frame - LongUnused; });
        known = letterSizes.insert(letterSizes.end(), {wanted});
    }
    const bool isStable = IsStable(known->Asked);
    // A close size stands in between two thirds and three halves of the wanted one: for 48
    // quarters, from 33 to 71. A close of 0 fails the last test, so the first size is used at
    // once.
    if (!known->IsUsed && !isStable && close * 2 < wanted * 3 && close * 3 > wanted * 2) {
        isStretched = true;
        return close;
    }
    known->IsUsed = true;
    return wanted;
}

const CachedPicture& TextureCache::Letter(char32_t code, LetterStyle style, float& stretch) {
    const float wanted = style.Size * 4;
    const int size = ChooseSize(style.Size);
    // Differences below 1 % become exactly 1, so that such letters aren't scaled.
    auto stretchOf = [wanted](int quarters) {
        const float factor = wanted / static_cast<float>(quarters);
        return std::abs(factor - 1) < 0.01f ? 1 : factor;
    };
    // The outline shrinks or grows with the letter. Outline 2 at size 24, shown from a picture of
    // size 16, needs 2 / 1.5 pixels there, stored as 2 halves. The limit of 63 fits the six bits
    // in the key.
    auto outlineAt = [&](int quarters) { // in half pixels
        return static_cast<uint64_t>(std::clamp(style.Outline * 2 / stretchOf(quarters), 0.f, 63.f));
    };
    const uint64_t face = code | static_cast<uint64_t>(style.Bold) << 41 | static_cast<uint64_t>(style.Italic) << 42 |
                          static_cast<uint64_t>(style.Han) << 43;
    stretch = stretchOf(size);
    // A stretched letter needs just one picture for all phases.
    if (stretch != 1) style.Phase = 0;
    PictureRef& known = letters[face | static_cast<uint64_t>(size) << 21 | outlineAt(size) << 33 |
                                static_cast<uint64_t>(style.Phase) << 39];
    if (!known) {
        known = std::make_shared<CachedPicture>();
        sizesOfLetters[face].push_back({size, outlineAt(size), known});
    }
    const CachedPicture& letter = Find(known, [&] {
        LetterStyle painted = style;
        painted.Size = static_cast<float>(size) / 4;
        painted.Outline = static_cast<float>(outlineAt(size)) / 2;
        return [=] {
            const LetterPicture letter = PaintLetter(code, painted);
            return Raster{Atlas::AddBorder(letter.Picture), static_cast<float>(letter.Left),
                          static_cast<float>(letter.Top)};
        };
    });
    if (isExact || IsThere(letter)) return Choose(letter);
    const CachedPicture* close = nullptr;
    int least = INT_MAX;
    for (const SizedLetter& one : sizesOfLetters[face]) {
        const int off = std::abs(one.Quarters - size);
        // The outline must be the one that this size needs to look right after stretching. The
        // phase isn't compared.
        if (off >= least || one.Outline != outlineAt(one.Quarters) || !IsThere(*one.Picture)) continue;
        close = one.Picture.get();
        least = off;
        // The caller scales by this factor, so it has to change together with the chosen picture.
        stretch = stretchOf(one.Quarters);
    }
    return Choose(letter, close);
}

Patch TextureCache::Part(const FigurePart& part, EPartLook look, float scale, Rect& area, bool gray) {
    // Written as a negation so that a scale that isn't a number is refused as well. `area` stays
    // untouched then.
    if (!(scale > 0 && part.Area.width > 0)) return {};
    constexpr int steps = 20; // half powers of two, in both directions
    // Scale 3 gives log2(3) * 2 - 0.25 = 2.92, hence step 3 with 2.83 pixels per unit. The 0.25
    // tolerates enlarging by up to 9 % before the next step is taken.
    const int wanted = std::clamp(static_cast<int>(std::ceil(std::log2(scale) * 2 - 0.25f)), -steps, steps);
    auto scaleOf = [&](int step) { // pixels per unit
        constexpr float most = 1000;
        return std::min(std::exp2(step / 2.f), most / std::max(part.Area.width, part.Area.height));
    };
    auto keyOf = [&](int step) {
        const uint64_t kind = static_cast<uint64_t>(step + steps) << 3 | static_cast<uint64_t>(look) << 1 | gray;
        // The multiplication spreads the few bits of `kind` over the whole key. The factor is odd,
        // so different kinds of one part can't collide.
        return part.Number ^ kind * 0x9E3779B97F4A7C15ull;
    };
    auto show = [&](const CachedPicture& picture, int step) {
        // Calculated from the patch, because the raster's sides were rounded up to whole pixels.
        // The left edge and Bottom() stay in place; the surplus goes to the other two sides.
        const float s = scaleOf(step), width = picture.Patch.Width / s, height = picture.Patch.Height / s;
        area = {part.Area.x, part.Area.Bottom() - height, width, height};
        return picture.Patch;
    };
    const CachedPicture& picture = Find(parts[keyOf(wanted)], [&] {
        // The job runs later, so it owns a copy of the part, to which `alone` points.
        return [part, look, gray, s = scaleOf(wanted)] {
            Pixels pixels(static_cast<int>(std::ceil(part.Area.width * s)),
                          static_cast<int>(std::ceil(part.Area.height * s)));
            Painter painter(pixels);
            const PosedPart alone{&part, look};
            // Moves the area's left edge to column 0 and its Bottom() to row 0; y is mirrored, as
            // rows count downwards.
            PaintFigure(painter, {&alone, 1}, {{s, 0}, {0, -s}, {-part.Area.x * s, part.Area.Bottom() * s}});
            if (gray) MakeGray(pixels);
            return Raster{Atlas::AddBorder(pixels)};
        };
    });
    // Searches outwards from the wanted step, the finer one first: for 3 it tries 4, 2, 5, 1.
    // `show` gets the step that was found, since the covered area depends on it.
    for (int off = 1; off <= 2 * steps && !isExact && !IsThere(picture); ++off) {
        for (int step : {wanted + off, wanted - off}) {
            const auto other = parts.find(keyOf(step));
            if (other != parts.end() && IsThere(*other->second))
                return show(Choose(picture, other->second.get()), step);
        }
    }
    return show(Choose(picture), wanted);
}

static Pixels PaintRoundBox(float radius, float softness) {
    // Radius 6 gives 15 pixels: on each side a transparent one and 6 for the corner, and a single
    // one in the middle that nine-slicing can stretch.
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
            // Distance of the pixel's centre from the nearest sides. The box begins one pixel
            // inwards, so the outermost pixels get -0.5 and end up transparent.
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
        // Both branches return quarters of a pixel: 10.3 becomes 41, and 100.4 becomes 400.
        // Coarser steps for large boxes keep the number of cached ones down.
        return static_cast<uint32_t>(std::lround(std::min(size, 900.f) * (size < 64 ? 4 : 1)) * (size < 64 ? 1 : 4));
    };
    const uint32_t round = steps(radius), soft = steps(softness);
    radius = round / 4.0f;
    softness = soft / 4.0f;
    // Uses the rounded values, like the key and the raster, but not `shrink`: the border is
    // measured on the screen, whatever the size of the patch.
    edge = static_cast<int>(std::ceil(std::max(radius, softness))) + 1;
    const float shrink = std::max(softness / 64, 1.f); // soft light looks the same when it is scaled up
    auto paint = [&] {
        return [=] { return Raster{Atlas::AddBorder(PaintRoundBox(radius / shrink, softness / shrink))}; };
    };
    const CachedPicture& box = Find(boxes[static_cast<uint64_t>(round) << 32 | soft], paint);
    if (isExact || IsThere(box)) return Choose(box).Patch;
    // Popups open through many sizes. A similar box stands in; the caller stretches its corners.
    const CachedPicture* close = nullptr;
    for (uint32_t off = 1; off <= 16 && !close; ++off) { // quarters of a pixel
        for (uint32_t other : {round - off, round + off}) {
            // Keeps the ratio of softness to radius: for 40 and 20, a radius of 44 is looked up
            // with 22. If round - off wraps below zero, the huge key matches no box.
            const uint64_t otherSoft = round ? static_cast<uint64_t>(other) * soft / round : soft;
            const auto found = boxes.find(static_cast<uint64_t>(other) << 32 | otherSoft);
            if (found != boxes.end() && IsThere(*found->second)) close = found->second.get();
        }
    }
    return Choose(box, close).Patch;
}

} // namespace Engine
