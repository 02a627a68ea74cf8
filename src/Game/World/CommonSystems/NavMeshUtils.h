#pragma once
// Random reachable positions on the navigation mesh.

#include "Engine/Navigation/Navigation.h"

namespace Game::NavMeshUtils {

struct Search {
    int MaxTries = 15;
    float SampleRadius = 0.5f;     // maximum distance of a random point from the mesh
    float MinEdgeDistance = 0.25f; // distance to the mesh's edges
};

// A random position within `range` of the origin. If none is found: the point on the mesh nearest to the fallback.
Vector3 GetValidPositionInRange(World& world, Vector3 origin, float range, Vector3 fallback, const Search& search = {});
std::optional<Vector3> TryGetValidPositionInRange(World& world, Vector3 origin, float range, Vector3 fallback,
                                                  const Search& search = {});
// A random position between both distances. If none is found: the point on the mesh nearest to the origin.
Vector3 GetValidPositionAround(World& world, Vector3 origin, float minDistance, float maxDistance,
                               const Search& search = {});
std::optional<Vector3> TryGetValidPositionAround(World& world, Vector3 origin, float minDistance, float maxDistance,
                                                 const Search& search = {});
Vector3 GetNearestPositionOrDefault(World& world, Vector3 point);

} // namespace Game::NavMeshUtils
