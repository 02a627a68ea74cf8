/*
 * Builds a Detour navigation mesh from floor outlines with Recast, and answers path and position
 * queries on it. Grid chooses bounds and resolution, Fill rasterises each floor minus its holes
 * into a height field, and Build turns that field into polygons and then into Detour's data, which
 * the NavMesh constructor takes over. If nothing is walkable, no Detour object exists, and the
 * queries return an empty location, no path or the given limit. Queries take locations that Locate
 * or Slide returned earlier, so the polygon need not be searched again.
 */
#include "Engine/Navigation/NavMesh.h"

#include "Engine/Base/Error.h"

#include <atomic>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

namespace Engine {

namespace {

// Resolution of the grid on which the floors are rasterised. Borders at multiples of the cell size, and heights at
// multiples of a step, are exact. Very large regions get larger cells.
constexpr float SmallestCell = 0.25f, HeightStep = 0.125f, HeadRoom = 2;
// At the smallest cell size this allows 125,000 square units of ground, and at the smallest step
// 1000 units of height. 8000 steps stay below RC_SPAN_MAX_HEIGHT, the highest value a span can
// store.
constexpr int MostCells = 2'000'000, MostSteps = 8000;
constexpr float SecondsForCell = 3e-6f;               // on a slow phone; five times as long as on a desktop
constexpr int MostPolygons = 1024, MostCorners = 256; // limits of one path

// A deleter without state: the function is part of the type, so an Owned pointer is created from
// the raw pointer alone and frees it when Build returns early or throws.
template<class T, void (*Free)(T*)> struct Freed {
    void operator()(T* value) const { Free(value); }
};
template<class T, void (*Free)(T*)> using Owned = std::unique_ptr<T, Freed<T, Free>>;

// The default filter accepts polygons with any flag set and gives all areas the same cost, so area
// numbers do not influence paths.
const dtQueryFilter Everywhere;
// NavLocation keeps Detour's polygon reference in 32 bits; a Detour configured for 64-bit
// references must not compile here.
static_assert(sizeof(dtPolyRef) == sizeof(NavLocation::Polygon));

Vector3 ToVector(const float* v) { return {v[0], v[1], v[2]}; }

// Height = Level + SlopeX · x + SlopeZ · z
struct Plane {
    float Level = 0, SlopeX = 0, SlopeZ = 0;

    // Sums the cross products of a fan around the first corner, which also works for concave
    // outlines. The winding only flips the sign of the normal, and that cancels in the divisions.
    // For the corners (0,0,0), (0,0,2), (4,1,2), (4,1,0) the sum is (-4,16,0), so SlopeX is 0.25;
    // the middle (2,0.5,1) then gives Level 0.
    explicit Plane(std::span<const Vector3> outline) {
        Vector3 normal, middle;
        for (size_t i = 0; i < outline.size(); ++i) {
            Vector3 a = outline[i] - outline[0], b = outline[(i + 1) % outline.size()] - outline[0];
            normal += Cross(a, b);
            middle += a;
        }
        // A vertical or degenerate outline has no usable slope and is treated as level.
        if (std::abs(normal.y) > 1e-6f) {
            SlopeX = -normal.x / normal.y;
            SlopeZ = -normal.z / normal.y;
        }
        middle = outline[0] + middle / static_cast<float>(outline.size());
        Level = middle.y - SlopeX * middle.x - SlopeZ * middle.z;
        // Averaging could round differently for two floors at the same height. Taking a corner's
        // height keeps their planes exactly equal, which the comparison in Build relies on.
        if (SlopeX == 0 && SlopeZ == 0) Level = outline[0].y;
    }
    float At(float x, float z) const { return Level + SlopeX * x + SlopeZ * z; }
    bool operator==(const Plane&) const = default;
};

struct Grid {
    Vector3 Min, Max;
    // Both are doubled until the limits are met: 1000 × 500 units exceed what cells of 0.25 can
    // cover, and get cells of 0.5.
    float Cell = SmallestCell, Step = HeightStep;
    int Width = 0, Depth = 0;

    explicit Grid(std::span<const Floor> floors) {
        // Starts inverted, so that the first corner sets both bounds. Without corners it stays
        // inverted, and Width and Depth remain 0.
        Min = Vector3::One() * std::numeric_limits<float>::max();
        Max = -Min;
        for (const Floor& floor : floors) {
            for (Vector3 p : floor.Outline) {
                Min = {std::min(Min.x, p.x), std::min(Min.y, p.y), std::min(Min.z, p.z)};
                Max = {std::max(Max.x, p.x), std::max(Max.y, p.y), std::max(Max.z, p.z)};
            }
        }
        if (Max.x < Min.x) return; // there are no floors
        while ((Max.x - Min.x) * (Max.z - Min.z) > Cell * Cell * MostCells) Cell *= 2;
        while (Max.y - Min.y > Step * MostSteps) Step *= 2;
        // Snapping to multiples of the cell size makes the grid independent of where the floors
        // begin: -1.1 becomes -1.25. Width and Depth are computed afterwards, from the moved
        // minimum.
        Min.x = std::floor(Min.x / Cell) * Cell;
        Min.z = std::floor(Min.z / Cell) * Cell;
        Min.y -= Step; // a surface is the upper side of a step
        Width = static_cast<int>(std::ceil((Max.x - Min.x) / Cell));
        Depth = static_cast<int>(std::ceil((Max.z - Min.z) / Cell));
    }
    float RowMiddle(int row) const { return Min.z + (row + 0.5f) * Cell; }
    int RowOf(float z) const { return static_cast<int>((z - Min.z) / Cell); }
};

// An outline, rasterised row by row.
struct Area {
    // Only a reference: the outline must outlive the Area.
    const std::vector<Vector3>& Corners;
    float First, Last; // its extent in z

    explicit Area(const std::vector<Vector3>& corners) : Corners(corners), First(INFINITY), Last(-INFINITY) {
        for (Vector3 corner : corners) {
            First = std::min(First, corner.z);
            Last = std::max(Last, corner.z);
        }
    }
    // Calls f(first, end) for each run of cells whose centres are inside.
    template<class F> void InRow(const Grid& grid, int row, std::vector<float>& crossings, F&& f) const {
        const float z = grid.RowMiddle(row);
        if (z < First || z > Last) return;
        crossings.clear();
        for (size_t i = 0; i < Corners.size(); ++i) {
            Vector3 a = Corners[i], b = Corners[(i + 1) % Corners.size()];
            // Counting a corner on the line as below it gives an even number of crossings, even
            // where the line passes through corners. Edges parallel to the row are left out, so
            // the division is never by zero.
            if ((a.z <= z) != (b.z <= z)) crossings.push_back(a.x + (z - a.z) / (b.z - a.z) * (b.x - a.x));
        }
        std::sort(crossings.begin(), crossings.end());
        // The first cell whose centre is at or after x. With cells of 0.25, x = 1 from the minimum
        // gives cell 4, whose centre is at 1.125. Since the same rule gives both start and end,
        // floors sharing a border neither overlap nor leave a gap. Clamping is needed for holes
        // that extend beyond the grid.
        auto cellAfter = [&](float x) {
            return static_cast<int>(std::clamp(std::ceil((x - grid.Min.x) / grid.Cell - 0.5f), 0.f, float(grid.Width)));
        };
        for (size_t i = 0; i + 1 < crossings.size(); i += 2) f(cellAfter(crossings[i]), cellAfter(crossings[i + 1]));
    }
};

// Marks the cells whose centres are inside the outline but in no hole.
void Fill(rcContext& context, rcHeightfield& field, const Grid& grid, const Area& outline,
          const std::vector<Area>& holes, const Plane& plane, uint8_t area) {
    std::vector<float> crossings;
    // Shared by all rows. Reading a cell below also resets it, so the next row starts empty.
    std::vector<char> covered(grid.Width);
    for (int row = std::max(0, grid.RowOf(outline.First)); row < grid.Depth && grid.RowMiddle(row) <= outline.Last;
         ++row) {
        int first = grid.Width, end = 0;
        outline.InRow(grid, row, crossings, [&](int from, int to) {
            std::fill(covered.begin() + from, covered.begin() + to, 1);
            first = std::min(first, from);
            end = std::max(end, to);
        });
        if (first >= end) continue;
        for (const Area& hole : holes) {
            hole.InRow(grid, row, crossings,
                       [&](int from, int to) { std::fill(covered.begin() + from, covered.begin() + to, 0); });
        }
        for (int column = first; column < end; ++column) {
            if (!std::exchange(covered[column], 0)) continue;
            float height = plane.At(grid.Min.x + (column + 0.5f) * grid.Cell, grid.RowMiddle(row)) - grid.Min.y;
            // At least 1, because top - 1 would wrap around at 0. Grid put its minimum one step
            // below the lowest corner, so a surface there gets exactly 1.
            auto top = static_cast<uint16_t>(
                std::clamp(static_cast<int>(std::lround(height / grid.Step)), 1, RC_SPAN_MAX_HEIGHT));
            // Where floors overlap, Recast merges the spans; if their tops differ by at most one
            // step, the higher area number wins.
            rcAddSpan(&context, field, column, row, top - 1, top, area, 1);
        }
    }
}

// Builds the mesh data for Detour from floors; null if nothing is walkable.
std::pair<uint8_t*, int> Build(std::span<const Floor> floors, std::span<const std::vector<Vector3>> sharedHoles) {
    const Grid grid(floors);
    rcContext context(false);
    Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
    if (grid.Width <= 0 || grid.Depth <= 0 ||
        !rcCreateHeightfield(&context, *field, grid.Width, grid.Depth, &grid.Min.x, &grid.Max.x, grid.Cell,
                             grid.Step)) {
        return {};
    }
    // Polygons are flat, so each slope is an area of its own; floors in the same plane share one.
    std::vector<Plane> planes;
    for (const Floor& floor : floors) {
        if (floor.Outline.size() < 3) continue;
        Plane plane(floor.Outline);
        auto known = std::find(planes.begin(), planes.end(), plane);
        // Numbers run from 1 to 62, as 0 means not walkable in Recast; the 63rd plane gets 1
        // again. Computed before push_back, which may invalidate the iterator.
        auto area = static_cast<uint8_t>(1 + (known - planes.begin()) % (RC_WALKABLE_AREA - 1));
        if (known == planes.end()) planes.push_back(plane);
        std::vector<Area> holes(floor.Holes.begin(), floor.Holes.end());
        for (const auto& hole : sharedHoles) {
            // A shared hole cuts only floors whose plane passes within 1 unit of its first corner:
            // water at height 0 cuts a floor at 0.4, but not a bridge at 3.
            if (!hole.empty() && std::abs(plane.At(hole[0].x, hole[0].z) - hole[0].y) < HeadRoom / 2)
                holes.emplace_back(hole);
        }
        Fill(context, *field, grid, Area(floor.Outline), holes, plane, area);
    }

    // In steps of the grid, rounded up: usually 4 and 16. Neighbouring cells are connected if
    // their heights differ by no more than the first and the gap they share is at least as high as
    // the second.
    const int step = static_cast<int>(std::ceil(NavMesh::HighestStep / grid.Step)),
              room = static_cast<int>(std::ceil(HeadRoom / grid.Step));
    // Each stage reads the result of the previous one, so their order is fixed. None of them
    // shrinks the ground by an agent's radius, and the minimum region size of 0 keeps small
    // patches.
    Owned<rcCompactHeightfield, rcFreeCompactHeightfield> ground(rcAllocCompactHeightfield());
    Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    Owned<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
    if (!rcBuildCompactHeightfield(&context, room, step, *field, *ground) || !rcBuildDistanceField(&context, *ground) ||
        !rcBuildRegions(&context, *ground, 0, 0, 0) || !rcBuildContours(&context, *ground, 1, 0, *contours) ||
        !rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *mesh)) {
        throw Error("The ground of a region cannot be built: its floors span {0} × {1} cells", grid.Width, grid.Depth);
    }
    if (mesh->npolys == 0) return {};
    // Recast leaves the flags at 0, and the query filter would then reject every polygon.
    std::fill_n(mesh->flags, mesh->npolys, uint16_t(1));

    // Fields not set here stay zero. In particular there is no detail mesh, so heights on the mesh
    // come from the flat polygons alone.
    dtNavMeshCreateParams params{};
    params.verts = mesh->verts;
    params.vertCount = mesh->nverts;
    params.polys = mesh->polys;
    params.polyFlags = mesh->flags;
    params.polyAreas = mesh->areas;
    params.polyCount = mesh->npolys;
    params.nvp = mesh->nvp;
    params.walkableHeight = HeadRoom;
    params.walkableClimb = NavMesh::HighestStep;
    params.cs = grid.Cell;
    params.ch = grid.Step;
    params.buildBvTree = true;
    std::copy_n(mesh->bmin, 3, params.bmin);
    std::copy_n(mesh->bmax, 3, params.bmax);
    uint8_t* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&params, &data, &size))
        throw Error("The ground of a region has too many corners: {0}", mesh->nverts);
    // The caller owns the data, which Detour allocated.
    return {data, size};
}

// Atomic because BuildMeshesSystem constructs meshes on several threads. Incremented before use,
// so the first id is 1.
std::atomic<uint32_t> lastId = 0;

} // namespace

// Needs only the bounds, not the mesh: a floor of 40 × 40 units has 160 × 160 cells and takes
// about 0.08 s.
float RegionFloors::BuildTime() const {
    const Grid grid(Floors);
    return float(grid.Width) * float(grid.Depth) * SecondsForCell;
}

// Query points to Mesh and is therefore declared after it, to be destroyed first. It reuses its
// search nodes between calls, so even const methods of NavMesh must not run at the same time.
struct NavMesh::Detour {
    dtNavMesh Mesh;
    mutable dtNavMeshQuery Query;
};

NavMesh::NavMesh(std::span<const Floor> floors, std::span<const std::vector<Vector3>> holes) : Id(++lastId) {
    auto [data, size] = Build(floors, holes);
    if (!data) return;
    detour = std::make_unique<Detour>();
    // DT_TILE_FREE_DATA hands the data over to the mesh. The query gets 8192 search nodes; a
    // search that runs out of them gives a partial path.
    if (dtStatusFailed(detour->Mesh.init(data, size, DT_TILE_FREE_DATA)) ||
        dtStatusFailed(detour->Query.init(&detour->Mesh, 8192))) {
        throw Error("The ground of a region cannot be opened");
    }
}
// Defined here because Detour is an incomplete type in the header.
NavMesh::~NavMesh() = default;

NavLocation NavMesh::Locate(Vector3 point, Vector3 extents) const {
    dtPolyRef polygon = 0;
    float nearest[3];
    // The extents are half the size of the box. Finding nothing in it counts as success in Detour,
    // so the polygon has to be checked as well.
    if (!detour ||
        dtStatusFailed(detour->Query.findNearestPoly(&point.x, &extents.x, &Everywhere, &polygon, nearest)) || !polygon)
        return {};
    return {Id, polygon, ToVector(nearest)};
}

PathStatus NavMesh::FindPath(const NavLocation& from, const NavLocation& to, Buffer<Vector3>& corners) const {
    corners.clear();
    // Rejects empty locations, whose polygon is 0. NavLocation::Mesh is not compared, so both
    // locations must come from this mesh.
    if (!detour || !detour->Mesh.isValidPolyRef(from.Polygon) || !detour->Mesh.isValidPolyRef(to.Polygon))
        return PathStatus::None;
    const dtNavMeshQuery& query = detour->Query;
    dtPolyRef polygons[MostPolygons];
    int count = 0;

    // Fast path: most paths are short and straight.
    float reached = 0, normal[3];
    // The ray got through without hitting an edge if reached is above 1. It ignores height and may
    // end on a floor above or below the target, hence the comparison of the last polygon. Beyond
    // 64 polygons that comparison fails too, and the full search runs.
    if (dtStatusSucceed(query.raycast(from.Polygon, &from.Position.x, &to.Position.x, &Everywhere, &reached, normal,
                                      polygons, &count, 64)) &&
        reached > 1 && count > 0 && polygons[count - 1] == to.Polygon) {
        corners.push_back(to.Position);
        return PathStatus::Complete;
    }

    if (dtStatusFailed(query.findPath(from.Polygon, to.Polygon, &from.Position.x, &to.Position.x, &Everywhere, polygons,
                                      &count, MostPolygons)) ||
        count == 0) {
        return PathStatus::None;
    }
    // If the end cannot be reached, Detour returns the way to the nearest polygon it found. A path
    // cut off at MostPolygons also ends elsewhere, and both count as partial.
    const bool complete = polygons[count - 1] == to.Polygon;
    Vector3 end = to.Position;
    // The target lies outside the last polygon, so the path ends at the point of that polygon
    // closest to it.
    if (!complete) query.closestPointOnPoly(polygons[count - 1], &to.Position.x, &end.x, nullptr);
    float found[MostCorners][3];
    int cornerCount = 0;
    query.findStraightPath(&from.Position.x, &end.x, polygons, count, found[0], nullptr, nullptr, &cornerCount,
                           MostCorners);
    // Past this check there is at least one corner to write: if start and end coincide, the single
    // corner is kept.
    if (cornerCount == 0) return PathStatus::None;
    // The first corner is the start.
    for (int i = cornerCount > 1 ? 1 : 0; i < cornerCount; ++i) corners.push_back(ToVector(found[i]));
    return complete ? PathStatus::Complete : PathStatus::Partial;
}

NavLocation NavMesh::Slide(const NavLocation& from, Vector3 to) const {
    if (!detour || !detour->Mesh.isValidPolyRef(from.Polygon)) return {};
    dtPolyRef visited[16];
    int count = 0;
    Vector3 reached;
    if (dtStatusFailed(detour->Query.moveAlongSurface(from.Polygon, &from.Position.x, &to.x, &Everywhere, &reached.x,
                                                      visited, &count, 16)) ||
        count == 0) {
        return {};
    }
    // A long move can cross more polygons than fit into `visited`, and is continued from the last one.
    NavLocation location{Id, visited[count - 1], reached};
    if (count == 16) location = Locate(reached, {SmallestCell, HeadRoom / 2, SmallestCell});
    // moveAlongSurface does not put its result on the surface, so the height is read from the
    // polygon. If that fails, the previous height remains.
    if (location) detour->Query.getPolyHeight(location.Polygon, &reached.x, &location.Position.y);
    return location;
}

float NavMesh::DistanceToEdge(const NavLocation& from, float limit) const {
    // Starts at the limit, so an empty mesh or an invalid location gives the limit as well. Detour
    // requires position and normal, which are not used.
    float distance = limit, position[3], normal[3];
    if (detour)
        detour->Query.findDistanceToWall(from.Polygon, &from.Position.x, limit, &Everywhere, &distance, position,
                                         normal);
    return distance;
}

} // namespace Engine
