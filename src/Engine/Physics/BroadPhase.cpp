// Each level is a grid with twice the cell size of the one before. A box is entered into the up to four cells of its
// own level that it touches, and compared with the boxes in them and in the cells of all coarser levels. A pair with
// several common cells counts in the one with the corner of the overlap. Entries of a cell are stored contiguously,
// since memory access dominates.

#include "Engine/Physics/BroadPhase.h"

#include <bit>

namespace Engine {

namespace {

constexpr uint8_t Nowhere = 255;
// Boxes beyond this distance belong to the outermost cells, so that a huge box touches few cells of its level.
constexpr float WorldEdge = 1 << 24;

struct CellRange {
    int32_t MinX, MinZ, MaxX, MaxZ;
};
int32_t CellOf(float value, float perCell) {
    const float cell = std::min(std::max(value, -WorldEdge), WorldEdge) * perCell;
    const auto whole = static_cast<int32_t>(cell);
    return whole - (static_cast<float>(whole) > cell);
}
float PerCell(int level) { return 1.f / static_cast<float>(1 << level); }
CellRange CellsOf(const Bounds& box, int level) {
    const float perCell = PerCell(level);
    return {CellOf(box.Min.x, perCell), CellOf(box.Min.z, perCell), CellOf(box.Max.x, perCell),
            CellOf(box.Max.z, perCell)};
}
uint64_t CellId(int32_t x, int32_t z, int level) {
    return uint64_t(level) << 56 | uint64_t(uint32_t(x + (1 << 26))) << 28 | uint32_t(z + (1 << 26));
}
size_t BucketOf(uint64_t cell, size_t buckets) { return (cell * 0x9E3779B97F4A7C15ull >> 32) & (buckets - 1); }
template<class F> void ForEachCell(const CellRange& range, F&& f) {
    for (int32_t x = range.MinX; x <= range.MaxX; ++x) {
        for (int32_t z = range.MinZ; z <= range.MaxZ; ++z) f(x, z);
    }
}

// Calls f(row, mask of columns) for the squares of `reports` that the box touches, until f returns false.
template<class F> void ForEachRow(const Bounds& box, F&& f) {
    constexpr int squares = 64;
    constexpr float perSquare = 0.25f;
    const int32_t x = CellOf(box.Min.x, perSquare), wide = CellOf(box.Max.x, perSquare) - x + 1;
    const int32_t z = CellOf(box.Min.z, perSquare), deep = CellOf(box.Max.z, perSquare) - z + 1;
    const uint64_t columns = wide >= squares ? ~0ull : std::rotl((1ull << wide) - 1, x & (squares - 1));
    for (int32_t i = 0; i < std::min(deep, squares); ++i) {
        if (!f((z + i) & (squares - 1), columns)) return;
    }
}

bool Sound(const Bounds& box) {
    return box.Min.x <= box.Max.x && box.Min.y <= box.Max.y && box.Min.z <= box.Max.z &&
           std::isfinite(box.Min.x + box.Max.x) && std::isfinite(box.Min.z + box.Max.z);
}

bool Accept(const BroadPhase::Item& a, const BroadPhase::Item& b) {
    return (a.BelongsTo & b.CollidesWith) && (b.BelongsTo & a.CollidesWith) && (a.Moves || b.Moves) &&
           (a.Reports || b.Reports) && a.Box.Min.y <= b.Box.Max.y && b.Box.Min.y <= a.Box.Max.y;
}

} // namespace

void BroadPhase::MarkReports(std::span<const Item> items) {
    reports.fill(0);
    for (const Item& item : items) {
        if (!item.Reports || !Sound(item.Box)) continue;
        ForEachRow(item.Box, [&](int32_t row, uint64_t columns) {
            reports[static_cast<size_t>(row)] |= columns;
            return true;
        });
    }
}

// False only if the item surely touches none that reports.
bool BroadPhase::MeetsReport(const Item& item) const {
    bool meets = item.Reports;
    if (!meets)
        ForEachRow(item.Box, [&](int32_t row, uint64_t columns) {
            return !(meets = reports[static_cast<size_t>(row)] & columns);
        });
    return meets;
}

const std::vector<BroadPhase::Pair>& BroadPhase::Find(std::span<const Item> items) {
    MarkReports(items);
    levels.resize(items.size());
    entries.clear();
    found.clear();
    uint32_t used = 0; // bit mask of the levels in use
    for (uint32_t i = 0; i < items.size(); ++i) {
        const Bounds& box = items[i].Box;
        levels[i] = Nowhere;
        if (!Sound(box) || !MeetsReport(items[i])) continue;
        const float size = std::min(std::max(box.Max.x - box.Min.x, box.Max.z - box.Min.z), WorldEdge);
        const int level = size > 1 ? std::min(std::ilogb(size) + 1, Levels - 1) : 0;
        levels[i] = static_cast<uint8_t>(level);
        used |= 1u << level;
        ForEachCell(CellsOf(box, level), [&](int32_t x, int32_t z) {
            entries.push_back({CellId(x, z, level), box.Min.x, box.Min.z, box.Max.x, box.Max.z, i});
        });
    }
    SortEntries();

    auto compare = [&](const Entry& a, const Entry& b, int level) {
        if ((a.MinX > b.MaxX) | (b.MinX > a.MaxX) | (a.MinZ > b.MaxZ) | (b.MinZ > a.MaxZ)) return;
        const float perCell = PerCell(level);
        const int32_t x = CellOf(std::max(a.MinX, b.MinX), perCell), z = CellOf(std::max(a.MinZ, b.MinZ), perCell);
        if (CellId(x, z, level) != b.Cell || !Accept(items[a.Item], items[b.Item])) return;
        found.push_back({std::min(a.Item, b.Item), std::max(a.Item, b.Item)});
    };
    const size_t buckets = begins.size() - 1;
    for (size_t bucket = 0; bucket < buckets; ++bucket) {
        for (uint32_t i = begins[bucket]; i < begins[bucket + 1]; ++i) {
            for (uint32_t j = i + 1; j < begins[bucket + 1]; ++j) {
                if (sorted[i].Cell == sorted[j].Cell)
                    compare(sorted[i], sorted[j], static_cast<int>(sorted[i].Cell >> 56));
            }
        }
    }
    for (uint32_t i = 0; i < items.size(); ++i) {
        if (levels[i] == Nowhere) continue;
        const Bounds& box = items[i].Box;
        for (uint32_t rest = used >> levels[i] >> 1 << levels[i] << 1; rest; rest &= rest - 1) {
            const int level = std::countr_zero(rest);
            ForEachCell(CellsOf(box, level), [&](int32_t x, int32_t z) {
                const uint64_t cell = CellId(x, z, level);
                const size_t bucket = BucketOf(cell, buckets);
                const Entry entry{cell, box.Min.x, box.Min.z, box.Max.x, box.Max.z, i};
                for (uint32_t at = begins[bucket]; at < begins[bucket + 1]; ++at) {
                    if (sorted[at].Cell == cell) compare(entry, sorted[at], level);
                }
            });
        }
    }
    SortPairs(items.size());
    return pairs;
}

// Groups the entries by cell.
void BroadPhase::SortEntries() {
    const size_t buckets = std::bit_ceil(entries.size() + 1);
    begins.assign(buckets + 1, 0);
    for (const Entry& entry : entries) ++begins[BucketOf(entry.Cell, buckets)];
    for (size_t i = 0; i < buckets; ++i) begins[i + 1] += begins[i];
    // Counting sort, filled from the back, which turns the end of each bucket into its begin.
    sorted.resize(entries.size());
    for (size_t i = entries.size(); i-- > 0;) sorted[--begins[BucketOf(entries[i].Cell, buckets)]] = entries[i];
}

void BroadPhase::SortPairs(size_t items) {
    begins.assign(items + 1, 0);
    for (Pair pair : found) ++begins[pair.A];
    for (size_t i = 0; i < items; ++i) begins[i + 1] += begins[i];
    pairs.resize(found.size());
    for (Pair pair : found) pairs[--begins[pair.A]] = pair;
    for (size_t i = 0; i < items; ++i) {
        if (begins[i + 1] - begins[i] > 1) std::sort(pairs.begin() + begins[i], pairs.begin() + begins[i + 1]);
    }
}

} // namespace Engine
