#pragma once
// Broad phase of collision detection: a hierarchical hashed grid finds pairs of overlapping boxes. Steady frames
// allocate nothing.

#include "Engine/Base/Math.h"

namespace Engine {

class BroadPhase {
public:
    struct Item {
        Bounds Box;
        uint32_t BelongsTo = ~0u, CollidesWith = ~0u;
        bool Moves = true;   // pairs of static items are skipped
        bool Reports = true; // pairs without a reporting item are skipped
    };
    struct Pair {
        uint32_t A = 0, B = 0; // A < B
        constexpr auto operator<=>(const Pair&) const = default;
    };

    // Candidate pairs in ascending order. Valid until the next call.
    const std::vector<Pair>& Find(std::span<const Item> items);

private:
    static constexpr int Levels = 24; // cell sizes 1, 2, 4 … units

    // An item in one cell that it touches.
    struct Entry {
        uint64_t Cell;
        float MinX, MinZ, MaxX, MaxZ;
        uint32_t Item;
    };

    void MarkReports(std::span<const Item> items);
    bool MeetsReport(const Item& item) const;
    void SortEntries();
    void SortPairs(size_t items);

    // A bit for each square of 4 × 4 units, in a map that repeats every 256 units: set if a reporting item touches it.
    std::array<uint64_t, 64> reports;
    std::vector<uint8_t> levels; // grid level of each item
    std::vector<Entry> entries, sorted;
    std::vector<uint32_t> begins; // first entry of each bucket
    std::vector<Pair> found, pairs;
};

} // namespace Engine
