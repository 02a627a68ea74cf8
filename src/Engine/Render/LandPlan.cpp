/*
 * Answers where things are on a land: how far a point is from its strokes, what a footstep sounds
 * like there, and which grid cell holds which things. LandField prepares short lists of nearby
 * segments per cell for many queries, while LandPlan::Distance measures every matching stroke
 * directly. Both use the same segment formula, negative inside a stroke. SortThings builds the
 * index that ForEachThing reads, so it has to run again after `Things` or `Size` changes. The hash
 * and noise functions depend only on their arguments, which makes placement repeatable.
 */
#include "Engine/Render/LandPlan.h"

namespace Engine {

float HashAt(int x, int y, int salt) {
    // Unsigned arithmetic wraps on overflow, so negative cells are fine too.
    uint32_t h = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(y) * 0x85EBCA77u ^
                 static_cast<uint32_t>(salt) * 0xC2B2AE3Du;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    h = (h ^ h >> 12) * 0x297A2D39u;
    // The 24 bits that remain fit a float exactly, so the result is at most 16777215 / 16777216
    // and never 1. Callers rely on this when they scale it to an index.
    return static_cast<float>((h ^ h >> 15) >> 8) / 16777216.f;
}

float Noise(Vector2 at) {
    // Rounds down instead of towards zero, so that cells continue evenly below 0: -0.3 is in cell
    // -1 at 0.7.
    float fx = std::floor(at.x), fy = std::floor(at.y), u = at.x - fx, v = at.y - fy;
    int x = static_cast<int>(fx), y = static_cast<int>(fy);
    u = u * u * (3 - 2 * u);
    v = v * v * (3 - 2 * v);
    return Lerp(Lerp(HashAt(x, y, 7), HashAt(x + 1, y, 7), u), Lerp(HashAt(x, y + 1, 7), HashAt(x + 1, y + 1, 7), u),
                v);
}

namespace {

// Distance to a segment whose half width changes linearly.
float DistanceToPiece(Vector2 point, Vector2 from, Vector2 way, float share, float half, float widens) {
    Vector2 off = point - from;
    // The nearest place on the segment, from 0 to 1. On a segment 4 m long, a point 1 m along it
    // has 4 / 16 = 0.25; if the half width goes from 1 to 3, it is 1.5 there.
    float t = Clamp01(Dot(off, way) * share);
    return Length(off - way * t) - half - widens * t;
}

// The lower limit avoids a division by zero where two knots coincide; such a segment acts as a
// circle.
float ShareOf(Vector2 way) { return 1 / std::max(LengthSquared(way), 1e-6f); }

} // namespace

bool LandStroke::IsCalled(std::string_view name) const {
    if ((Kind == Path && name == "paths") || (Kind == Water && name == "waters")) return true;
    // `brook` matches `brook` and `brook_2`, but not `brookside`.
    return Name.starts_with(name) && (Name.size() == name.size() || Name[name.size()] == '_');
}

float LandStroke::Distance(Vector2 point) const {
    float least = INFINITY;
    for (size_t i = 0; i + 1 < Way.size(); ++i) {
        Vector2 way = Way[i + 1].At - Way[i].At;
        least = std::min(
            least, DistanceToPiece(point, Way[i].At, way, ShareOf(way), Way[i].Half, Way[i + 1].Half - Way[i].Half));
    }
    return least;
}

float LandField::Piece::Distance(Vector2 point) const { return DistanceToPiece(point, At, Way, Share, Half, Widens); }

// Every cell stores the segments that can be the nearest one for any point in it. Candidates are found for blocks of
// cells first.
LandField::LandField(Rect area, std::vector<const LandStroke*> strokes)
    : area(area), across(static_cast<int>(std::ceil(area.width / Cell))),
      down(static_cast<int>(std::ceil(area.height / Cell))) {
    std::vector<Piece> all;
    for (const LandStroke* stroke : strokes) {
        for (size_t i = 0; i + 1 < stroke->Way.size(); ++i) {
            const LandStroke::Knot &from = stroke->Way[i], &to = stroke->Way[i + 1];
            Vector2 way = to.At - from.At;
            all.push_back({from.At, way, from.Half, to.Half - from.Half, ShareOf(way)});
        }
    }
    // Copies the segments that can be the nearest one within `reach` of the middle.
    auto choose = [](const std::vector<Piece>& from, Vector2 middle, float reach, std::vector<Piece>& into) {
        // Reused by all calls on a thread, which saves an allocation for each cell.
        static thread_local std::vector<float> distances;
        distances.clear();
        float least = INFINITY;
        for (const Piece& piece : from) {
            distances.push_back(piece.Distance(middle));
            least = std::min(least, distances.back());
        }
        // The distance to a segment that widens changes a little faster than the point moves.
        for (size_t i = 0; i < from.size(); ++i) {
            // Within `reach` the nearest segment can get 1.2 * reach farther and another one as
            // much nearer, hence twice that. Dropping more would give wrong distances near the
            // corners of a cell.
            if (distances[i] <= least + 2.4f * reach) into.push_back(from[i]);
        }
        return least;
    };
    constexpr int block = 4;
    constexpr float corner = 0.7072f * Cell;
    cells.resize(static_cast<size_t>(across * down));
    std::vector<Piece> near;
    for (int top = 0; top < down; top += block) {
        for (int left = 0; left < across; left += block) {
            near.clear();
            Vector2 middle = Vector2{left + block / 2.f, top + block / 2.f} * Cell + Vector2{area.x, area.y};
            float least = choose(all, middle, corner * block, near);
            for (int z = top; z < std::min(top + block, down); ++z) {
                for (int x = left; x < std::min(left + block, across); ++x) {
                    Cells& cell = cells[static_cast<size_t>(z * across + x)];
                    cell.First = cell.End = static_cast<uint32_t>(pieces.size());
                    // True from about 35 m. The cells then get the distance less 11.3 m, which is
                    // still well beyond `Far`, and keep an empty list. Without strokes `least` is
                    // infinite and so is every distance.
                    if (least > Far + 2.4f * corner * block) {
                        cell.Middle = least - corner * block; // beyond `Far` an approximate value is enough
                        continue;
                    }
                    Vector2 at = Vector2{x + 0.5f, z + 0.5f} * Cell + Vector2{area.x, area.y};
                    cell.Middle = choose(near, at, corner, pieces);
                    // No point of this cell is within `Far`, so the segments just added are taken
                    // off again and Distance returns `Middle`.
                    if (cell.Middle > Far + 1.2f * corner) pieces.resize(cell.First);
                    cell.End = static_cast<uint32_t>(pieces.size());
                }
            }
        }
    }
}

float LandField::Distance(Vector2 point) const {
    // Points outside the area use the nearest edge cell. Sow asks for such points when it looks
    // behind a tall thing at the northern edge.
    int x = std::clamp(static_cast<int>((point.x - area.x) / Cell), 0, across - 1);
    int z = std::clamp(static_cast<int>((point.y - area.y) / Cell), 0, down - 1);
    const Cells& cell = cells[static_cast<size_t>(z * across + x)];
    if (cell.First == cell.End) return cell.Middle;
    float least = INFINITY;
    for (uint32_t i = cell.First; i < cell.End; ++i) least = std::min(least, pieces[i].Distance(point));
    return least;
}

float LandPlan::Distance(std::string_view name, Vector2 point) const {
    float least = INFINITY;
    for (const LandStroke& stroke : Strokes) {
        if (stroke.IsCalled(name)) least = std::min(least, stroke.Distance(point));
    }
    return least;
}

Name LandPlan::FootingAt(Vector2 point) const {
    // The first match in the list wins, ahead of the kinds of strokes. Paths come before water, so
    // a bridge sounds like a path.
    for (const Footing& footing : Footings) {
        if (Distance(footing.Stroke, point) < 0) return footing.Sound;
    }
    constexpr float shore = 0.7f; // metres; a little more than the distance to which a unit can approach the water
    if (Distance("paths", point) < 0) return "path";
    return Distance("waters", point) < shore ? Name("water") : OpenFooting;
}

int LandPlan::Across() const { return static_cast<int>(std::ceil(Size.x / LandField::Cell)); }

std::pair<LandPlan::Place, LandPlan::Place> LandPlan::CellsOf(const Rect& area) const {
    int down = static_cast<int>(std::ceil(Size.y / LandField::Cell));
    auto cell = [](float at, float size, int count) {
        // SortThings and ForEachThing both come through here, so a thing outside the land is filed
        // in an edge cell and found there again.
        return std::clamp(static_cast<int>(std::floor((at + size / 2) / LandField::Cell)), 0, count - 1);
    };
    return {{cell(area.x, Size.x, Across()), cell(area.y, Size.y, down)},
            {cell(area.Right(), Size.x, Across()), cell(area.Bottom(), Size.y, down)}};
}

void LandPlan::SortThings(std::vector<LandThing>& room) {
    const size_t count = static_cast<size_t>(Across()) * static_cast<size_t>(std::ceil(Size.y / LandField::Cell));
    std::vector<uint32_t> cells;
    cells.reserve(Things.size());
    firstThings.assign(count + 1, 0);
    for (const LandThing& thing : Things) {
        Place at = CellsOf({thing.At.x, thing.At.y, 0, 0}).first;
        cells.push_back(static_cast<uint32_t>(at.y * Across() + at.x));
        // Counted one place further on, so that the sums below turn counts into starts: 2, 0 and 3
        // things give 0, 2, 2, 5. A cell's things end where those of the next begin.
        ++firstThings[cells.back() + 1];
        Largest = {std::max(Largest.x, thing.Size.x), std::max(Largest.y, thing.Size.y + thing.Up)};
    }
    for (size_t i = 1; i <= count; ++i) firstThings[i] += firstThings[i - 1];
    // A copy to advance while placing, since `firstThings` must keep the starts. Things of one
    // cell stay in their previous order.
    std::vector<uint32_t> next(firstThings.begin(), firstThings.end() - 1);
    std::vector<LandThing> sorted(Things.size());
    for (size_t i = 0; i < Things.size(); ++i) sorted[next[cells[i]]++] = Things[i];
    // Hands the old list and its memory to the caller.
    room.swap(Things);
    Things = std::move(sorted);
}

} // namespace Engine
