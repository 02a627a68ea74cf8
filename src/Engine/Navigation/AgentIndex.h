#pragma once
// Spatial hash of all agents, to find those near a point. Rebuilt in each frame in which agents moved.
//
//     world.GetSingle<AgentIndex>().Visit(center, radius, AllLayers, [&](const AgentIndex::Entry& agent) {
//         if (DistanceSquared(agent.Position, center) <= radius * radius) found.push_back(agent.Who); });

#include "Engine/Entities/World.h"
#include "Engine/Navigation/Agents.h"

namespace Engine {

inline constexpr uint32_t AllLayers = ~0u;

class AgentIndex {
public:
    using Kind = SharedObject;

    struct Entry {
        Entity Who;
        Vector3 Position;
        float Radius = 0; // 0 if the agent's shape is off
        uint32_t Layers = 0;
    };

    explicit AgentIndex(const World& world) : world(world) {}

    // Calls f for each agent in the grid cells that the sphere's bounding box touches, always in the same order.
    // Doesn't check distances. Skips agents that were destroyed since the index was built.
    template<class F> void Visit(Vector3 center, float radius, uint32_t layers, F&& f) const {
        const int32_t minX = std::max(CellOf(center.x - radius), first.x),
                      maxX = std::min(CellOf(center.x + radius), last.x);
        const int32_t minZ = std::max(CellOf(center.z - radius), first.z),
                      maxZ = std::min(CellOf(center.z + radius), last.z);
        for (int32_t z = minZ; z <= maxZ; ++z) {
            // Neighbouring cells of a row are neighbours in `entries`, too, up to where the hash grid wraps around.
            for (int32_t x = minX, end; x <= maxX; x = end + 1) {
                end = std::min(maxX, x | (side - 1));
                const uint32_t stop = begins[BucketOf({end, z}) + 1];
                for (uint32_t i = begins[BucketOf({x, z})]; i < stop; ++i) {
                    const Entry& entry = entries[i];
                    if (cells[i].z != z || cells[i].x < x || cells[i].x > end) continue;
                    if ((entry.Layers & layers) && world.Exists(entry.Who)) f(entry);
                }
            }
        }
    }
    float LargestRadius() const { return largestRadius; }

    void Rebuild(std::span<const Entry> agents);

private:
    static constexpr float CellSize = 4;
    struct Cell {
        int32_t x = 0, z = 0;
        bool operator==(const Cell&) const = default;
    };
    // Positions outside the limits belong to the outermost cells.
    static int32_t CellOf(float value) {
        return int32_t(std::floor(std::fmin(std::fmax(value / CellSize, -1e6f), 1e6f)));
    }
    // The hash grid wraps around (modulo `side`).
    size_t BucketOf(Cell cell) const { return size_t(cell.z & (side - 1)) * side + (cell.x & (side - 1)); }

    const World& world;
    std::vector<Entry> entries; // by bucket, then in the order they were added
    std::vector<Cell> cells;    // cell of each entry
    int32_t side = 1;           // of the hash grid; a power of two
    std::vector<uint32_t> begins{0, 0};
    Cell first, last{-1, -1}; // bounds of the occupied cells
    float largestRadius = 0;
};

} // namespace Engine
