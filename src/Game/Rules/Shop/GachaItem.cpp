/*
 * Keeps the pity counters in step with the table and decides whether a guaranteed row replaces the
 * rolled one. A counter belongs to the row with the same rarity and drop pool, and only rows with
 * a positive PityCount have one. UpdateInitialPityCount must run before draws are checked, since
 * it creates the counters and sets HasPity. The two info queries share Nearest and differ only in
 * the counters they accept.
 */
#include "Game/Rules/Shop/GachaItem.h"

namespace Game {

namespace {

// The result points into the given rows and is null if the counter's guarantee is no longer there.
const GachaRarityRecord* RowOf(const std::vector<GachaRarityRecord>& rows, const GachaPityData& counter) {
    auto row = std::ranges::find_if(
        rows, [&](const GachaRarityRecord& one) { return one.PityCount > 0 && counter.Matches(one); });
    return row == rows.end() ? nullptr : &*row;
}

// Of two rows with the same rarity, the unique one wins.
bool ShouldUsePityRecord(const GachaRarityRecord& due, const GachaRarityRecord& result, const GachaRecord& gacha) {
    // The row may be a copy, so its original is looked up in the table first; IsUniqueRecord is
    // asked about that one.
    auto isUnique = [&](const GachaRarityRecord& row) {
        auto place = std::ranges::find_if(gacha.RarityRecords, [&](auto& one) { return one.IsSame(row); });
        return place != gacha.RarityRecords.end() && gacha.IsUniqueRecord(&*place);
    };
    if (due.Rarity != result.Rarity) return due.Rarity > result.Rarity;
    return isUnique(due) && !isUnique(result);
}

} // namespace

GachaPityData* GachaItemData::CounterOf(const GachaRarityRecord& row) {
    auto counter = std::ranges::find_if(PityCounters, [&](const GachaPityData& one) { return one.Matches(row); });
    return counter == PityCounters.end() ? nullptr : &*counter;
}

void GachaItemData::UpdateInitialPityCount(const std::vector<GachaRarityRecord>& rows) {
    // Counters without a row go first, so the rest of the method deals only with valid ones.
    std::erase_if(PityCounters, [&](const GachaPityData& counter) { return !RowOf(rows, counter); });
    for (const GachaRarityRecord& row : rows) {
        if (row.PityCount < 1) continue;
        GachaPityData* counter = CounterOf(row);
        // A counter still running keeps its progress, even if the table's PityCount has changed;
        // only a spent one is refilled.
        if (!counter)
            PityCounters.push_back({row.Rarity, row.DropPoolId, row.PityCount});
        else if (counter->RemainPityCount < 1)
            counter->RemainPityCount = row.PityCount;
    }
    HasPity = !PityCounters.empty();
}

GachaRarityRecord GachaItemData::CheckPullResult(const GachaRarityRecord& rolled, const GachaRecord& gacha) {
    if (!HasPity) return rolled;
    GachaRarityRecord result = rolled;
    for (GachaPityData& counter : PityCounters) {
        // Each draw lowers every counter, whatever was rolled. With 1 left it reaches 0 and is due
        // on this draw.
        if (--counter.RemainPityCount > 0) continue;
        const GachaRarityRecord* due = RowOf(gacha.RarityRecords, counter);
        if (!due) continue;
        // Restarts the counter even if its row loses the comparison below. From 0 with a PityCount
        // of 10 it goes back to 10.
        counter.RemainPityCount += due->PityCount;
        // Compares with the best row so far, so among several due guarantees the highest rarity
        // wins.
        if (ShouldUsePityRecord(*due, result, gacha)) result = *due;
    }
    // A lucky draw resets its own pity counter, too.
    GachaPityData* own = CounterOf(result);
    const bool isUnique = std::ranges::any_of(gacha.GetUniqueRarityRecords(),
                                              [&](const GachaRarityRecord* row) { return row->IsSame(result); });
    // With 7 of 10 draws left, rolling this row naturally sets the counter back to 10.
    if (own && own->RemainPityCount > 0 && result.PityCount > 0 && (isUnique || result.IsSame(rolled)))
        own->RemainPityCount = result.PityCount;
    return result;
}

void GachaItemData::ResetUniquePityForDropPool(const std::string& poolId, const GachaRecord& gacha) {
    // An empty pool id resets nothing.
    if (poolId.empty()) return;
    for (const GachaRarityRecord* row : gacha.GetUniqueRarityRecords()) {
        if (row->DropPoolId != poolId || row->PityCount < 1) continue;
        if (GachaPityData* counter = CounterOf(*row)) counter->RemainPityCount = row->PityCount;
    }
}

template<class Counts> RarityToDraws GachaItemData::Nearest(Counts counts) const {
    RarityToDraws nearest;
    for (const GachaPityData& counter : PityCounters) {
        if (!counts(counter)) continue;
        auto [place, isNew] = nearest.emplace(counter.Rarity, counter.RemainPityCount);
        // Several pools can share a rarity, and the closest guarantee counts: 9 and 4 draws left
        // give 4.
        if (!isNew) place->second = std::min(place->second, counter.RemainPityCount);
    }
    return nearest;
}

RarityToDraws GachaItemData::GetRarityPityInfo(const GachaRecord& gacha) const {
    return Nearest([&](const GachaPityData& counter) { return RowOf(gacha.RarityRecords, counter) != nullptr; });
}

RarityToDraws GachaItemData::GetUniqueRarityPityInfo(const GachaRecord& gacha) const {
    // The unique rows are fetched once, in the capture, and not for each counter.
    return Nearest([&, unique = gacha.GetUniqueRarityRecords()](const GachaPityData& counter) {
        return std::ranges::any_of(unique, [&](const GachaRarityRecord* row) { return counter.Matches(*row); });
    });
}

} // namespace Game
