#pragma once
// Finds out of thousands of boxes those that overlap, without comparing each with all: a grid lies over the ground,
// with larger cells for larger boxes. A frame like the last one allocates nothing.

#include "Engine/Base/Math.h"

namespace Engine {

class BroadPhase {
public:
    struct Item {
        Bounds Box;
        uint32_t BelongsTo = ~0u, CollidesWith = ~0u;
        bool Moves = true;   // two that stand still never meet
        bool Reports = true; // somebody must want to know
    };
    struct Pair {
        uint32_t A = 0, B = 0; // A < B
        constexpr auto operator<=>(const Pair&) const = default;
    };

    // The pairs that may touch, in order. Valid until the next call.
    const std::vector<Pair>& Find(std::span<const Item> items);

private:
    static constexpr int Levels = 24; // cells of 1, 2, 4 … units

    // A box in one of its cells.
    struct Entry {
        uint64_t Cell;
        float MinX, MinZ, MaxX, MaxZ;
        uint32_t Item;
    };

    void SortEntries();
    void SortPairs(size_t items);

    std::vector<uint8_t> levels; // of each item
    std::vector<Entry> entries, sorted;
    std::vector<uint32_t> begins; // of the entries of each bucket
    std::vector<Pair> found, pairs;
};

} // namespace Engine
