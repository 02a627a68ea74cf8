/*
 * Gathers triangles as vertices, indices and runs; a run is a stretch with one page and becomes
 * one draw call. The Add methods call Begin before they append, which opens a run when the page
 * changes. A run stores only its start: the next run, or the end of the arrays, closes it. Light
 * first goes through Split, which may rebuild the arrays with smaller triangles, so vertex indices
 * taken earlier can be stale afterwards.
 */
#include "Engine/Render/Batch.h"

#include <SDL2/SDL_render.h>

namespace Engine {

namespace {

// SDL's software renderer cuts texture areas down to whole pixels, and fills one of less than a pixel with a plain
// colour. So a clipped part of a stretched picture gets at least one pixel, and never ends just below the next one.
void CutPart(float& from, float& to, float begin, float end) {
    constexpr float pixel = 1.0f / Atlas::PageSize, bit = pixel / 64;
    const float all = to - from, side = all < 0 ? -1.f : 1.f;
    // When the second half of 0.25 to 0.5 is kept, the part is 0.125 plus a bit. It may begin at
    // 0.375 less a bit at the latest, and so ends at 0.5 and not past the picture.
    const float part = std::min(std::max(std::abs(all) * (end - begin), pixel) + bit, std::abs(all));
    const float last = std::abs(all) - part; // the last place where the part can begin
    from += side * std::min(std::abs(all) * begin + bit, last);
    to = from + side * part;
}

// The smallest and largest coordinates of the polygon.
struct Extremes {
    // An empty polygon keeps Low at infinity, so AddPolygon takes it for one outside the clip.
    Vector2 Low{INFINITY, INFINITY}, High{-INFINITY, -INFINITY};

    explicit Extremes(std::span<const Corner> polygon) {
        for (const Corner& corner : polygon) {
            Low = {std::min(Low.x, corner.Position.x), std::min(Low.y, corner.Position.y)};
            High = {std::max(High.x, corner.Position.x), std::max(High.y, corner.Position.y)};
        }
    }
};

} // namespace

// Draw passes the corners to SDL by a cast, so both layouts must agree.
static_assert(sizeof(Corner) == sizeof(SDL_Vertex) && offsetof(Corner, Red) == offsetof(SDL_Vertex, color) &&
              offsetof(Corner, Uv) == offsetof(SDL_Vertex, tex_coord));

void Batch::Clear() {
    corners.clear();
    order.clear();
    runs.clear();
    shining.clear();
}

// SDL processes every vertex that it is given, so each call gets only its own.
void Batch::Draw(SDL_Renderer* renderer, const Atlas& atlas) const {
    static std::vector<int> places;
    for (size_t i = 0; i < runs.size(); ++i) {
        const Run run = runs[i], end = EndOf(i);
        // Without a texture SDL blends with the renderer's draw mode; with one it uses the
        // texture's own mode.
        if (run.Page < 0) {
            SDL_SetRenderDrawBlendMode(renderer, run.Page == -1   ? SDL_BLENDMODE_BLEND
                                                 : run.Page == -2 ? SDL_BLENDMODE_MUL
                                                                  : SDL_BLENDMODE_ADD);
        }
        places.clear();
        // Indices count from the start of `corners`, but SDL gets a pointer to the run's first
        // corner. With run.Corner 100, index 104 becomes 4.
        for (size_t at = run.First; at < end.First; ++at) places.push_back(order[at] - static_cast<int>(run.Corner));
        SDL_RenderGeometry(renderer, run.Page < 0 ? nullptr : atlas.TextureFor(run.Page),
                           reinterpret_cast<const SDL_Vertex*>(corners.data() + run.Corner),
                           static_cast<int>(end.Corner - run.Corner), places.data(), static_cast<int>(places.size()));
    }
}

Batch::Run Batch::EndOf(size_t run) const {
    return run + 1 < runs.size() ? runs[run + 1] : Run{0, order.size(), corners.size()};
}

// Call it before appending vertices: the run's start and the returned index are both the current
// sizes.
int Batch::Begin(int page) {
    if (runs.empty() || runs.back().Page != page) runs.push_back({page, order.size(), corners.size()});
    return static_cast<int>(corners.size());
}

void Batch::AddRect(const Patch& patch, Rect area, Vector2 from, Vector2 to, Color color, const Rect& clip) {
    if (!patch || !(area.width > 0 && area.height > 0)) return;
    Rect seen = area.Intersect(clip);
    if (seen != area) {
        // Rounded, since two neighbours that are both cut at a half pixel would leave a gap.
        const float right = std::round(seen.Right()), bottom = std::round(seen.Bottom());
        seen.x = std::round(seen.x), seen.y = std::round(seen.y);
        seen.width = right - seen.x, seen.height = bottom - seen.y;
    }
    if (seen.width <= 0 || seen.height <= 0) return;
    if (seen != area) {
        // The visible fractions of the area: if 25 to 75 remain of 100 pixels, they are 0.25 and
        // 0.75.
        CutPart(from.x, to.x, (seen.x - area.x) / area.width, (seen.Right() - area.x) / area.width);
        CutPart(from.y, to.y, (seen.y - area.y) / area.height, (seen.Bottom() - area.y) / area.height);
    }
    int first = Begin(patch.Page);
    Corner corner = MakeCorner({seen.x, seen.y}, color, from);
    corners.push_back(corner);
    corner.Position.x = seen.Right(), corner.Uv.x = to.x;
    corners.push_back(corner);
    corner.Position.y = seen.Bottom(), corner.Uv.y = to.y;
    corners.push_back(corner);
    corner.Position.x = seen.x, corner.Uv.x = from.x;
    corners.push_back(corner);
    order.insert(order.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Batch::AddPolygon(int page, std::span<const Corner> polygon, const Rect& clip) {
    static std::vector<Corner> cut;
    const auto [low, high] = Extremes(polygon);
    if (low.x >= clip.Right() || low.y >= clip.Bottom() || high.x <= clip.x || high.y <= clip.y) return;
    if (low.x < clip.x || low.y < clip.y || high.x > clip.Right() || high.y > clip.Bottom()) {
        cut.assign(polygon.begin(), polygon.end());
        CutPolygon(cut, {1, 0}, clip.x);
        // CutPolygon keeps what is at or above the distance, so upper limits are negated: -x >=
        // -Right means x <= Right.
        CutPolygon(cut, {-1, 0}, -clip.Right());
        CutPolygon(cut, {0, 1}, clip.y);
        CutPolygon(cut, {0, -1}, -clip.Bottom());
        polygon = cut;
    }
    // A polygon cut to fewer than three corners has no area left.
    if (page >= 0 && polygon.size() >= 3) AddParts(page, polygon);
}

void Batch::AddParts(int page, std::span<const Corner> polygon) {
    if (MostPlaces == INFINITY) {
        // A fan around the first corner: five corners make the triangles 0 1 2, 0 2 3 and 0 3 4.
        const int first = Begin(page);
        corners.insert(corners.end(), polygon.begin(), polygon.end());
        for (int i = 2; i < static_cast<int>(polygon.size()); ++i)
            order.insert(order.end(), {first, first + i - 1, first + i});
        return;
    }
    const auto [low, high] = Extremes(polygon);
    float place = 0;
    for (const Corner& corner : polygon) place = std::max({place, corner.Uv.x, corner.Uv.y});
    Vector2 size = high - low;
    // For 1024 by 1024 pixels and a largest coordinate of 1, the product is 2 to the power of 31.
    // Each half is tested again in its own call.
    if (size.x * size.y * place * Atlas::PageSize > MostPlaces) {
        Vector2 across = size.x > size.y ? Vector2{1, 0} : Vector2{0, 1};
        float middle = std::round(Dot(across, low + size / 2));
        for (float side : {1.f, -1.f}) {
            std::vector<Corner> half(polygon.begin(), polygon.end());
            CutPolygon(half, across * side, middle * side);
            if (half.size() >= 3) AddParts(page, half);
        }
        return;
    }
    // Triangles share no vertices here: SDL's software renderer would take two that do for an upright rectangle.
    int next = Begin(page);
    for (size_t i = 2; i < polygon.size(); ++i) {
        for (const Corner& corner : {polygon[0], polygon[i - 1], polygon[i]}) {
            corners.push_back(corner);
            order.push_back(next++);
        }
    }
}

void Batch::AddTriangles(int page, std::span<const Corner> added, std::span<const uint16_t> triangles) {
    int first = Begin(page);
    corners.insert(corners.end(), added.begin(), added.end());
    for (uint16_t place : triangles) order.push_back(first + place);
}

// Call it after adding the vertices, since the range ends at the current last one. Ranges must
// come in ascending order, because Light and Split walk through them once.
void Batch::Shine(size_t firstCorner) {
    if (firstCorner < corners.size()) shining.push_back({firstCorner, corners.size()});
}

// Always splits at the middle of the longest side: neighbours that share it then match.
void Batch::Split(size_t firstCorner, float longest) {
    static std::vector<Corner> wholeCorners;
    static std::vector<int> whole;
    static std::vector<size_t> large; // triangles to split, as indices into `whole`
    const float limit = longest * longest;
    auto sideAfter = [&](const int* triangle, int i) {
        return LengthSquared(corners[triangle[i]].Position - corners[triangle[(i + 1) % 3]].Position);
    };
    auto isLarge = [&](const int* triangle) {
        return triangle[0] >= static_cast<int>(firstCorner) &&
               std::max({sideAfter(triangle, 0), sideAfter(triangle, 1), sideAfter(triangle, 2)}) > limit;
    };
    large.clear();
    for (size_t i = 0; i < order.size(); i += 3) {
        if (isLarge(&order[i])) large.push_back(i);
    }
    if (large.empty()) return;
    // The old arrays become the source, since vertices are inserted in the middle. From here on
    // isLarge reads the new `corners` and needs shifted indices.
    whole.swap(order);
    wholeCorners.swap(corners);
    order.clear();
    corners.clear();
    // With sides of 60, 80 and 100 and a limit of 60, the first cut gives 50, 50, 60, which stays,
    // and 50, 50, 80, which is cut once more.
    auto add = [&](auto&& self, std::array<int, 3> t) -> void {
        if (!isLarge(t.data())) {
            order.insert(order.end(), t.begin(), t.end());
            return;
        }
        int side = 0;
        for (int i : {1, 2}) {
            if (sideAfter(t.data(), i) > sideAfter(t.data(), side)) side = i;
        }
        int from = t[side], to = t[(side + 1) % 3], other = t[(side + 2) % 3];
        const Corner a = corners[from], b = corners[to];
        // The result doesn't depend on the order of the two, so triangles that walk a shared side
        // in opposite directions get the same colour: 10 and 13 give 12 either way.
        auto mean = [](uint8_t x, uint8_t y) { return static_cast<uint8_t>((x + y + 1) / 2); };
        int middle = static_cast<int>(corners.size());
        corners.push_back({(a.Position + b.Position) / 2, mean(a.Red, b.Red), mean(a.Green, b.Green),
                           mean(a.Blue, b.Blue), mean(a.Alpha, b.Alpha), (a.Uv + b.Uv) / 2});
        self(self, {from, middle, other});
        self(self, {middle, to, other});
    };
    // New vertices belong to the glowing range that they were split from.
    auto shines = shining.begin();
    auto nextLarge = large.begin();
    Run next = runs.front();
    for (size_t i = 0; i < runs.size(); ++i) {
        const Run run = next;
        next = i + 1 < runs.size() ? runs[i + 1] : Run{0, whole.size(), wholeCorners.size()};
        // The number of vertices that earlier runs have gained. This run's own vertices are all
        // copied before its first split, so one shift fits all its old indices, and new vertices
        // follow behind.
        const int moved = static_cast<int>(corners.size() - run.Corner);
        runs[i] = {run.Page, order.size(), corners.size()};
        for (; shines != shining.end() && shines->First < next.Corner; ++shines) {
            shines->First += static_cast<size_t>(moved);
            shines->Last += static_cast<size_t>(moved);
        }
        corners.insert(corners.end(), wholeCorners.begin() + static_cast<ptrdiff_t>(run.Corner),
                       wholeCorners.begin() + static_cast<ptrdiff_t>(next.Corner));
        for (size_t at = run.First; at < next.First;) {
            // Copies up to the next large triangle or the run's end, then puts the pieces of that
            // triangle in its place, which keeps the drawing order.
            const size_t stop = nextLarge == large.end() ? next.First : std::min(*nextLarge, next.First);
            const size_t to = order.size();
            order.resize(to + stop - at);
            for (size_t i = at; i < stop; ++i) order[to + i - at] = whole[i] + moved;
            at = stop;
            if (at == next.First) break;
            add(add, {whole[at] + moved, whole[at + 1] + moved, whole[at + 2] + moved});
            at += 3;
            ++nextLarge;
        }
    }
}

void CutPolygon(std::vector<Corner>& corners, Vector2 normal, float distance) {
    static std::vector<Corner> kept;
    kept.clear();
    for (size_t i = 0; i < corners.size(); ++i) {
        const Corner &a = corners[i], &b = corners[(i + 1) % corners.size()];
        float in = Dot(normal, a.Position) - distance, next = Dot(normal, b.Position) - distance;
        // A corner on the line is kept, while an edge that ends there adds no crossing, so the
        // point doesn't appear twice.
        if (in >= 0) kept.push_back(a);
        if ((in > 0 && next < 0) || (in < 0 && next > 0)) {
            // Distances of 3 inside and 1 outside give 0.75: the crossing is three quarters of the
            // way to b.
            float t = in / (in - next);
            auto mix = [t](uint8_t x, uint8_t y) { return static_cast<uint8_t>(x + (y - x) * t + 0.5f); };
            kept.push_back({Lerp(a.Position, b.Position, t), mix(a.Red, b.Red), mix(a.Green, b.Green),
                            mix(a.Blue, b.Blue), mix(a.Alpha, b.Alpha), Lerp(a.Uv, b.Uv, t)});
        }
    }
    corners = kept;
}

} // namespace Engine
