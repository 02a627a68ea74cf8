/*
 * Finds random positions by rejection sampling: the public functions supply a random offset, and
 * `Try` moves each point onto the mesh and tests its distance, edge clearance and path. When no
 * try succeeds, the fallbacks skip these tests, so their result may be unreachable. If even the
 * fallback has no mesh nearby, the Get functions return the given point unchanged.
 */
#include "Game/World/CommonSystems/NavMeshUtils.h"

#include "Foundation/EntityCore/GlobalRandom.h"

namespace Game::NavMeshUtils {

namespace {

constexpr float farthestSample = 8, nearly = 0.01f;

std::optional<Vector3> Sample(const Navigation& ground, Vector3 point, float radius) {
    // The radius is only where the search starts: 0.5 is followed by 1, 2, 4 and finally 8. The
    // lower limit is needed because doubling 0 would never end the loop.
    for (radius = std::max(radius, 0.01f); radius < farthestSample; radius *= 2) {
        if (auto place = ground.Nearest(point, radius)) return place;
    }
    return ground.Nearest(point, farthestSample);
}

bool IsFit(const Navigation& ground, Vector3 start, Vector3 place, float minEdgeDistance) {
    if (minEdgeDistance > 0) {
        // No answer about the edge counts as unfit.
        auto edge = ground.DistanceToEdge(place, minEdgeDistance);
        if (!edge || *edge < minEdgeDistance) return false;
    }
    Buffer<Vector3> corners;
    // A partial path is not enough: the place must be fully reachable from the start.
    return ground.FindPath(start, place, corners) == PathStatus::Complete;
}

float FlatDistanceSquared(Vector3 a, Vector3 b) { return (a.x - b.x) * (a.x - b.x) + (a.z - b.z) * (a.z - b.z); }

// Rejection sampling: tries random points until one fits.
template<class Draw>
std::optional<Vector3> Try(World& world, Vector3 origin, float min, float max, const Search& search, Draw draw) {
    const Navigation ground(world);
    // Paths start at the mesh point nearest to the origin, since the origin itself may lie off the
    // mesh.
    auto start = Sample(ground, origin, farthestSample);
    if (!start) return std::nullopt;
    for (int i = 0; i < search.MaxTries; ++i) {
        auto place = Sample(ground, origin + draw(), search.SampleRadius);
        if (!place) continue;
        // Measured again because moving the point onto the mesh can carry it out of the range.
        // Height is ignored. With limits 3 and 5, distances from 2.99 to 5.01 pass.
        const float distance = std::sqrt(FlatDistanceSquared(*place, origin));
        if (distance >= min - nearly && distance <= max + nearly &&
            IsFit(ground, *start, *place, search.MinEdgeDistance))
            return place;
    }
    return std::nullopt;
}

Vector3 Flat(Vector2 way) { return {way.x, 0, way.y}; }

} // namespace

std::optional<Vector3> TryGetValidPositionInRange(World& world, Vector3 origin, float range, Vector3 fallback,
                                                  const Search& search) {
    auto draw = [range] {
        RandomStream& random = GlobalRandom::Thread();
        // The root spreads points evenly over the disc: a quarter of its area lies within half the
        // radius, and a random 0.25 gives exactly half the range.
        return Flat(random.NextFloat2Direction() * (range * std::sqrt(random.NextFloat())));
    };
    if (range > 0) {
        if (auto place = Try(world, origin, 0, range, search, draw)) return place;
    }
    return Sample(Navigation(world), fallback, farthestSample);
}

Vector3 GetValidPositionInRange(World& world, Vector3 origin, float range, Vector3 fallback, const Search& search) {
    return TryGetValidPositionInRange(world, origin, range, fallback, search).value_or(fallback);
}

std::optional<Vector3> TryGetValidPositionAround(World& world, Vector3 origin, float minDistance, float maxDistance,
                                                 const Search& search) {
    if (maxDistance <= 0) return std::nullopt;
    // The order of arguments matters, as std::max returns the first one when a comparison with NaN
    // fails. Limits of 6 and 4 become 6 and 6.
    const float min = std::max(0.f, minDistance), max = std::max(min, maxDistance); // also turns NaN into 0
    return Try(world, origin, min, max, search, [=] {
        RandomStream& random = GlobalRandom::Thread();
        return Flat(random.NextFloat2Direction() * random.Range(min, max));
    });
}

Vector3 GetValidPositionAround(World& world, Vector3 origin, float minDistance, float maxDistance,
                               const Search& search) {
    auto place = TryGetValidPositionAround(world, origin, minDistance, maxDistance, search);
    return place ? *place : GetNearestPositionOrDefault(world, origin);
}

Vector3 GetNearestPositionOrDefault(World& world, Vector3 point) {
    return Navigation(world).Nearest(point, farthestSample).value_or(point);
}

} // namespace Game::NavMeshUtils
