#include "Engine/Physics/BroadPhase.h"

#include <bit>

namespace Engine {

namespace {

constexpr uint8_t Nowhere = 255;

struct CellRange {
    int32_t MinX, MinZ, MaxX, MaxZ;
};
int32_t CellOf(float value, int level) {
    // Beyond the known world everything lies in the outermost cells.
    return static_cast<int32_t>(std::floor(std::clamp(std::ldexp(value, -level), -1e6f, 1e6f)));
}
CellRange CellsOf(const Bounds& box, int level) {
    return {CellOf(box.Min.x, level), CellOf(box.Min.z, level), CellOf(box.Max.x, level), CellOf(box.Max.z, level)};
}
uint64_t CellId(int32_t x, int32_t z, int level) {
    return uint64_t(level) << 56 | uint64_t(uint32_t(x + (1 << 26))) << 28 | uint32_t(z + (1 << 26));
}
template<class F> void ForEachCell(const CellRange& range, F&& f) {
    for (int32_t x = range.MinX; x <= range.MaxX; ++x) {
        for (int32_t z = range.MinZ; z <= range.MaxZ; ++z) f(x, z);
    }
}

bool Sound(const Bounds& box) {
    return box.Min.x <= box.Max.x && box.Min.y <= box.Max.y && box.Min.z <= box.Max.z &&
           std::isfinite(box.Min.x + box.Max.x) && std::isfinite(box.Min.z + box.Max.z);
}

bool Accept(const BroadPhase::Item& a, const BroadPhase::Item& b) {
    return (a.BelongsTo & b.CollidesWith) && (b.BelongsTo & a.CollidesWith) && (a.Moves || b.Moves) &&
           (a.Reports || b.Reports);
}

} // namespace

// A box lies in the up to four cells of its own level that it touches, and looks for others in the cells of its own and
// of all coarser levels. A pair with several common cells counts in the one that holds the corner of its common area.
const std::vector<BroadPhase::Pair>& BroadPhase::Find(std::span<const Item> items) {
    levels.resize(items.size());
    entries.clear();
    pairs.clear();
    uint32_t used = 0; // levels, as bits
    for (uint32_t i = 0; i < items.size(); ++i) {
        const Bounds& box = items[i].Box;
        levels[i] = Nowhere;
        if (!Sound(box)) continue;
        float size = std::max(box.Max.x - box.Min.x, box.Max.z - box.Min.z);
        int level = size > 1 ? std::min(std::ilogb(size) + 1, Levels - 1) : 0;
        levels[i] = static_cast<uint8_t>(level);
        used |= 1u << level;
        ForEachCell(CellsOf(box, level), [&](int32_t x, int32_t z) { entries.push_back({CellId(x, z, level), i}); });
    }

    const size_t buckets = std::bit_ceil(entries.size() * 2 + 1);
    auto bucketOf = [&](uint64_t cell) { return (cell * 0x9E3779B97F4A7C15ull >> 32) & (buckets - 1); };
    begins.assign(buckets + 1, 0);
    for (const Entry& entry : entries) ++begins[bucketOf(entry.Cell) + 1];
    for (size_t i = 0; i < buckets; ++i) begins[i + 1] += begins[i];
    sorted.resize(entries.size());
    // Filled from the back, which leaves in `begins` where each bucket starts.
    for (size_t i = entries.size(); i-- > 0;) sorted[--begins[bucketOf(entries[i].Cell) + 1]] = entries[i];

    for (uint32_t i = 0; i < items.size(); ++i) {
        if (levels[i] == Nowhere) continue;
        const Item& item = items[i];
        for (uint32_t rest = used >> levels[i] << levels[i]; rest; rest &= rest - 1) {
            const int level = std::countr_zero(rest);
            ForEachCell(CellsOf(item.Box, level), [&](int32_t x, int32_t z) {
                const uint64_t cell = CellId(x, z, level);
                const size_t bucket = bucketOf(cell) + 1;
                const uint32_t end = bucket == buckets ? static_cast<uint32_t>(sorted.size()) : begins[bucket + 1];
                for (uint32_t at = begins[bucket]; at < end; ++at) {
                    const uint32_t other = sorted[at].Item;
                    if (sorted[at].Cell != cell || (level == levels[i] && other <= i)) continue;
                    const Bounds& box = items[other].Box;
                    if (!item.Box.Overlaps(box) || !Accept(item, items[other])) continue;
                    if (CellOf(std::max(item.Box.Min.x, box.Min.x), level) != x) continue;
                    if (CellOf(std::max(item.Box.Min.z, box.Min.z), level) != z) continue;
                    pairs.push_back({std::min(i, other), std::max(i, other)});
                }
            });
        }
    }
    std::sort(pairs.begin(), pairs.end());
    return pairs;
}

} // namespace Engine
