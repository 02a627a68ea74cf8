// Generates the walkable floor of a land from its strokes and things.
#include "Engine/Render/Art.h"
#include "Engine/Render/LandAhead.h"

#include <mutex>

namespace Engine {

namespace {

constexpr float NetStep = 0.25f; // resolution of the floor grid, in metres
constexpr float Bank = 0.25f;    // metres between the floor and the water

// Half the width of a picture's foot, as a share of the picture's width. Measured when it is first needed.
struct FootOfPicture {
    float Reach = 0;
    std::function<Pixels()> Paint; // empty once `Reach` is known
};
struct {
    std::mutex Mutex; // several lands are generated in parallel
    std::unordered_map<Name, FootOfPicture> Known;
} feet;
constexpr int FootPicture = 48;

float FootOf(Name picture) {
    std::scoped_lock lock(feet.Mutex);
    FootOfPicture& foot = feet.Known.at(picture);
    if (!foot.Paint) return foot.Reach;
    constexpr int size = FootPicture;
    const Pixels pixels = std::exchange(foot.Paint, nullptr)();
    int most = 0;
    // From the point where it stands, 4 % above its lower edge, up to a tenth of its height.
    for (int y = size * 86 / 100; y < size * 96 / 100; ++y) {
        for (int x = 0; x < size; ++x) {
            if (pixels.Row(y)[x] >> 24 > 127) most = std::max(most, std::abs(2 * x + 1 - size));
        }
    }
    return foot.Reach = most / 2.f / size;
}

// Grass and bushes don't block; trunks, rocks, posts and walls do.
bool IsSolid(const LandThing& thing) {
    return !thing.Lies && thing.Up == 0 && thing.Size.y > (thing.Sway > 0 ? 1.6f : 0.5f);
}

// Traces the contours between walkable and blocked cells (marching squares). Above 0 is walkable.
class ContourTracer {
public:
    ContourTracer(std::vector<float> xs, std::vector<float> zs, std::vector<float> free)
        : xs(std::move(xs)), zs(std::move(zs)), free(std::move(free)),
          seen((this->xs.size() + 1) * (this->zs.size() + 1) * 2) {}

    std::vector<std::vector<Vector2>> Follow() {
        std::vector<std::vector<Vector2>> all;
        for (int z = 0; z + 1 < Down(); ++z) {
            for (int x = 0; x + 1 < Across(); ++x) {
                // Every contour crosses a side that runs from west to east.
                if (IsFree(x, z) != IsFree(x + 1, z) && !Seen({x, z, false}))
                    all.push_back(Simplify(Run({x, z, false})));
            }
        }
        std::erase_if(all, [](auto& outline) { return outline.size() < 3; });
        return all;
    }

private:
    // A grid side: from a corner to the next one to the east, or to the north.
    struct Side {
        int x, z;
        bool North;
        bool operator==(const Side&) const = default;
    };
    int Across() const { return static_cast<int>(xs.size()); }
    int Down() const { return static_cast<int>(zs.size()); }
    float At(int x, int z) const { return free[static_cast<size_t>(z * Across() + x)]; }
    bool IsFree(int x, int z) const { return At(x, z) > 0; }
    std::vector<bool>::reference Seen(Side side) {
        return seen[static_cast<size_t>((side.z * Across() + side.x) * 2 + side.North)];
    }
    bool IsCrossed(Side side) const {
        return IsFree(side.x, side.z) != IsFree(side.x + !side.North, side.z + side.North);
    }
    Vector2 Cross(Side side) const {
        size_t x = static_cast<size_t>(side.x), z = static_cast<size_t>(side.z);
        float from = At(side.x, side.z), to = At(side.x + !side.North, side.z + side.North), t = from / (from - to);
        return side.North ? Vector2{xs[x], Lerp(zs[z], zs[z + 1], t)} : Vector2{Lerp(xs[x], xs[x + 1], t), zs[z]};
    }

    std::vector<Vector2> Run(Side side) {
        std::vector<Vector2> outline;
        // The cell that the contour enters through this side; the one on the other side when it returns to it.
        int x = side.x, z = side.z;
        for (;;) {
            Seen(side) = true;
            outline.push_back(Cross(side));
            const Side sides[] = {{x, z, false}, {x, z + 1, false}, {x, z, true}, {x + 1, z, true}};
            int crossed = 0;
            const Side* next = nullptr;
            for (const Side& one : sides) crossed += IsCrossed(one);
            for (const Side& one : sides) {
                if (one == side || !IsCrossed(one)) continue;
                // Where two contours touch, each turns around its own walkable corner.
                if (crossed == 4 && !SharesFreeCorner(side, one)) continue;
                next = &one;
                break;
            }
            if (!next) return outline;
            side = *next;
            if (Seen(side)) return outline;
            // Into the cell on the other side of `side`.
            if (side.North)
                x = side.x == x ? x - 1 : side.x;
            else
                z = side.z == z ? z - 1 : side.z;
            if (x < 0 || z < 0 || x + 1 >= Across() || z + 1 >= Down()) return outline;
        }
    }
    bool SharesFreeCorner(Side a, Side b) const {
        auto freeEnd = [&](Side side) {
            return IsFree(side.x, side.z) ? std::pair(side.x, side.z)
                                          : std::pair(side.x + !side.North, side.z + side.North);
        };
        return freeEnd(a) == freeEnd(b);
    }

    // Simplifies the contour: drops points within 4 cm of a straight line.
    static std::vector<Vector2> Simplify(const std::vector<Vector2>& outline) {
        std::vector<Vector2> kept;
        size_t from = 0;
        for (size_t i = 0; i < outline.size(); ++i) {
            Vector2 next = outline[(i + 1) % outline.size()], way = next - outline[from];
            bool straight = i > from;
            for (size_t k = from + 1; k <= i && straight; ++k) {
                Vector2 off = outline[k] - outline[from];
                straight = std::abs(way.x * off.y - way.y * off.x) <= 0.04f * Length(way) && Dot(way, off) >= 0;
            }
            if (straight) continue;
            kept.push_back(outline[i]);
            from = i;
        }
        return kept;
    }

    std::vector<float> xs, zs, free;
    std::vector<bool> seen;
};

// Distance grid of a land: metres from each corner to the nearest obstacle, below 0 inside one.
class FloorNet {
public:
    // Everything outside of the land is blocked, so the floor ends exactly at its border.
    explicit FloorNet(const Rect& area)
        : area(area), xs(Lines(area.x, area.width)), zs(Lines(area.y, area.height)),
          free(xs.size() * zs.size(), -1e6f) {
        for (size_t z = 1; z + 1 < zs.size(); ++z) {
            for (size_t x = 1; x + 1 < xs.size(); ++x) At(x, z) = 1;
        }
    }

    // Paths are walkable across water (bridges).
    void BlockWaterAndWalls(const LandPlan& plan) {
        const LandField wet(area, StrokesOf(plan, LandStroke::Water)), wall(area, StrokesOf(plan, LandStroke::Wall)),
            path(area, StrokesOf(plan, LandStroke::Path));
        constexpr int stepsInCell = static_cast<int>(LandField::Cell / NetStep);
        constexpr float reach = LandField::Cell; // more than the distance from the middle of a cell to its corners
        for (size_t z = 1; z + 1 < zs.size(); ++z) {
            for (size_t x = 1; x + 1 < xs.size(); ++x) {
                const int column = static_cast<int>(x - 1) / stepsInCell, row = static_cast<int>(z - 1) / stepsInCell;
                const Vector2 at{xs[x], zs[z]};
                if (wet.InMiddle(column, row) < reach)
                    Block(x, z, std::max(wet.Distance(at) - Bank, -path.Distance(at)));
                if (wall.InMiddle(column, row) < reach) Block(x, z, wall.Distance(at));
            }
        }
    }

    // Stairs make a ledge passable: anything flat that was put there.
    void BlockLedges(const LandPlan& plan) {
        const std::vector<const LandStroke*> ledges = StrokesOf(plan, LandStroke::Ledge);
        if (ledges.empty()) return;
        std::vector<const LandThing*> laid;
        for (const LandThing& thing : plan.Things) {
            if (thing.Lies && !thing.Sown) laid.push_back(&thing);
        }
        auto withinLaid = [&](Vector2 at) { // metres to the edge of the nearest such thing; below 0 inside
            float most = -INFINITY;
            for (const LandThing* one : laid) {
                const Vector2 off = at - one->At;
                most = std::max(most, std::min(one->Size.x / 2 - std::abs(off.x), one->Size.y / 2 - std::abs(off.y)));
            }
            return most;
        };
        const LandField steps(area, ledges);
        for (const LandStroke* ledge : ledges) {
            const Rect bounds = ledge->Bounds;
            BlockAround(bounds.Center(), {bounds.width / 2, bounds.height / 2 + ledge->Height}, [&](Vector2 at) {
                float least = INFINITY;
                for (float up = 0; up <= ledge->Height; up += 0.25f)
                    least = std::min(least, steps.Distance(at + Vector2{0, up}));
                return std::max(least, withinLaid(at));
            });
        }
    }

    void BlockFeet(const LandPlan& plan) {
        for (const LandThing& thing : plan.Things) {
            if (!IsSolid(thing)) continue;
            // As deep as it is wide, but at most as deep as a house's wall is behind its door.
            const float wide = FootOf(thing.Picture) * thing.Size.x, deep = std::min(wide, 0.6f);
            if (wide < 0.1f) continue;
            const Vector2 middle = thing.At + Vector2{0, deep};
            BlockAround(middle, {wide, deep}, [&](Vector2 at) {
                const Vector2 off{std::max(std::abs(at.x - middle.x) - (wide - deep), 0.f), at.y - middle.y};
                return Length(off) - deep;
            });
        }
    }

    std::vector<std::vector<Vector2>> Outlines() && {
        return ContourTracer(std::move(xs), std::move(zs), std::move(free)).Follow();
    }

private:
    static std::vector<float> Lines(float from, float size) {
        std::vector<float> lines{from};
        for (int i = 0; i * NetStep <= size; ++i) lines.push_back(from + i * NetStep);
        lines.push_back(lines.back());
        return lines;
    }
    static std::vector<const LandStroke*> StrokesOf(const LandPlan& plan, LandStroke::EKind kind) {
        std::vector<const LandStroke*> strokes;
        for (const LandStroke& stroke : plan.Strokes) {
            if (stroke.Kind == kind) strokes.push_back(&stroke);
        }
        return strokes;
    }

    float& At(size_t x, size_t z) { return free[z * xs.size() + x]; }
    void Block(size_t x, size_t z, float distance) { At(x, z) = std::min(At(x, z), distance); }

    // Blocks the cells around `middle`, at most `half` away on each axis; distance(place) gives metres to the obstacle.
    template<class F> void BlockAround(Vector2 middle, Vector2 half, F&& distance) {
        auto lineAt = [](float at, float from, size_t count) {
            return static_cast<size_t>(
                std::clamp(static_cast<int>((at - from) / NetStep) + 1, 1, static_cast<int>(count) - 2));
        };
        const Vector2 edge{2 * NetStep, 2 * NetStep}, low = middle - half - edge, high = middle + half + edge;
        for (size_t z = lineAt(low.y, area.y, zs.size()); z <= lineAt(high.y, area.y, zs.size()); ++z) {
            for (size_t x = lineAt(low.x, area.x, xs.size()); x <= lineAt(high.x, area.x, xs.size()); ++x)
                Block(x, z, distance(Vector2{xs[x], zs[z]}));
        }
    }

    Rect area;
    std::vector<float> xs, zs, free; // free: metres to the nearest obstacle, row by row
};

} // namespace

void LearnFoot(Name picture) {
    std::scoped_lock lock(feet.Mutex);
    auto [foot, isNew] = feet.Known.try_emplace(picture);
    if (isNew || foot->second.Paint) foot->second.Paint = Art::PainterOf(picture, FootPicture, FootPicture);
}

std::vector<Vector2> LandPlan::FindFloor() const {
    FloorNet net(Area());
    net.BlockWaterAndWalls(*this);
    net.BlockLedges(*this);
    net.BlockFeet(*this);
    std::vector<Vector2> joined;
    for (const auto& outline : std::move(net).Outlines()) {
        joined.insert(joined.end(), outline.begin(), outline.end());
        joined.push_back(outline[0]);
        joined.push_back(joined[0]);
    }
    return joined;
}

} // namespace Engine
