#pragma once
// Places on the ground where somebody can stand, and can be reached.

#include "Engine/Navigation/Navigation.h"

namespace Game::NavMeshUtils {

struct Search {
    int MaxTries = 15;
    float SampleRadius = 0.5f;     // how far from the ground a try may be
    float MinEdgeDistance = 0.25f; // from walls and water
};

// Within the range around the origin, or the point of the ground that is nearest to the fallback.
Vector3 GetValidPositionInRange(World& world, Vector3 origin, float range, Vector3 fallback, const Search& search = {});
std::optional<Vector3> TryGetValidPositionInRange(World& world, Vector3 origin, float range, Vector3 fallback,
                                                  const Search& search = {});
// Neither nearer nor farther than that; else the point of the ground that is nearest to the origin.
Vector3 GetValidPositionAround(World& world, Vector3 origin, float minDistance, float maxDistance,
                               const Search& search = {});
std::optional<Vector3> TryGetValidPositionAround(World& world, Vector3 origin, float minDistance, float maxDistance,
                                                 const Search& search = {});
Vector3 GetNearestPositionOrDefault(World& world, Vector3 point);

} // namespace Game::NavMeshUtils
