/*
 * Walks loot pools in three ways: Sample draws at random, SampleAll lists the largest amounts, and
 * Preview works out the chances. All three go down into nested pools through Visit, which lets
 * each pool in once per call, so pools that contain each other cannot recurse for ever. A negative
 * weight marks an element that always comes; the others compete in the draws. Sample and Preview
 * have to follow the same rules, or the rates shown would not fit what is drawn.
 */
#include "Game/Services/PoolSampler.h"

namespace Game {

namespace {

constexpr char PoolType[] = "Pool", NoneType[] = "None";

bool Contains(const auto& list, const auto& value) { return std::find(list.begin(), list.end(), value) != list.end(); }

// Makes the upper end part of the range: 1 to 3 asks for Range(1, 4). At the largest int, adding
// one would overflow, so the limit is passed unchanged.
int RangeWithEnd(IRandomSource& random, int min, int max) {
    return random.Range(min, max < std::numeric_limits<int>::max() ? max + 1 : max);
}

// How likely each element of the lottery comes at least once, over all numbers of draws that the pool may make.
class AppearanceRates {
public:
    explicit AppearanceRates(const DropPoolTables& pool) : fewest(pool.MinDropCount), most(pool.MaxDropCount) {
        if (fewest > most) std::swap(fewest, most);
        double total = 0, orders = 1;
        int left = 0;
        for (const DropTableElement& element : pool.DropPoolItems) {
            rates.push_back(0);
            // Guaranteed elements get weight 0 but keep their place, so that rates[i] belongs to
            // DropPoolItems[i].
            weights.push_back(std::max(element.Weight, 0.f));
            total += weights.back();
            left += weights.back() > 0;
        }
        // Counts the orders in which things may be drawn: 5 elements and 3 draws give 5 * 4 * 3 =
        // 60. From a million on, following them all would take too long, and the formula for draws
        // with replacement serves as an approximation.
        for (int draw = 0; draw < most && draw < left; ++draw) orders *= left - draw;
        if (pool.ExcludeSelected && orders < 1e6) {
            Follow(1, total, 1);
            return;
        }
        for (size_t i = 0; i < weights.size() && total > 0; ++i) {
            double missed = 1 - weights[i] / total;
            // Sums the chance of at least one hit over each possible number of draws, then takes
            // the mean. For weight 1 of 4 and 1 to 2 draws: (0.25 + 0.4375) / 2 = 0.34375. The
            // 64-bit counter can pass the largest int without overflow.
            for (int64_t draws = std::max(fewest, 1); draws <= most; ++draws) rates[i] += 1 - std::pow(missed, draws);
            rates[i] /= double(most) - fewest + 1;
        }
    }
    float operator[](size_t place) const { return static_cast<float>(rates[place]); }

private:
    // What has been drawn is gone: every order in which things may come is followed to its end.
    void Follow(int draw, double total, double probability) {
        if (draw > most) return;
        // The chance that this draw takes place at all: with 1 to 3 draws, the second is made in 2
        // of 3 cases. Draws up to the smallest number are certain.
        double isMade = std::min(1.0, (double(most) - draw + 1) / (double(most) - fewest + 1));
        for (size_t i = 0; i < weights.size(); ++i) {
            if (weights[i] <= 0) continue;
            // The element is taken out for the deeper draws and put back after them, so the next
            // branch finds all weights as they were.
            double weight = std::exchange(weights[i], 0), here = probability * weight / total;
            rates[i] += here * isMade;
            Follow(draw + 1, total - weight, here);
            weights[i] = weight;
        }
    }

    int fewest, most;
    std::vector<double> weights, rates;
};

} // namespace

// Null means an unknown pool or one already visited in this call; callers then simply give nothing
// for it.
const DropPoolTables* PoolSampler::Visit(const std::string& poolId, Visited& visited) const {
    const DropPoolTables* pool = pools.TryGetValue(poolId);
    if (!pool || Contains(visited, pool)) return nullptr;
    visited.push_back(pool);
    return pool;
}

AssetList PoolSampler::Sample(const std::string& poolId, const std::vector<std::string>& exclusions) {
    Sampling sampling{exclusions, {}, {}};
    Sample(poolId, sampling);
    // The move is needed because a member of a local variable would otherwise be copied.
    return std::move(sampling.Assets);
}

void PoolSampler::Sample(const std::string& poolId, Sampling& sampling) {
    const DropPoolTables* pool = Visit(poolId, sampling.Pools);
    if (!pool) return;
    const auto& elements = pool->DropPoolItems;
    for (const DropTableElement& element : elements) {
        if (element.Weight < 0 && !Contains(sampling.Exclusions, element.ElementId)) Emit(element, sampling);
    }

    int draws = RangeWithEnd(random, pool->MinDropCount, pool->MaxDropCount);
    if (draws <= 0) return;
    // The stored lottery holds the whole pool, so it serves only when nothing is excluded and
    // nothing is removed after a draw.
    if (!pool->ExcludeSelected && sampling.Exclusions.empty()) {
        Lottery& lottery = lotteries[pool];
        if (lottery.Total() == 0) {
            // Every element is added, guaranteed ones too, because the drawn index is used
            // directly on elements.
            for (const DropTableElement& element : elements) lottery.Add(element.Weight);
        }
        if (!(lottery.Total() > 0)) return;
        // Emit may come back to Sample for a nested pool and add to lotteries; the reference stays
        // valid, as unordered_map does not move its elements when it grows.
        for (; draws > 0; --draws) Emit(elements[lottery.Draw(random)], sampling);
        return;
    }
    std::vector<const DropTableElement*> left;
    for (const DropTableElement& element : elements) {
        if (!Contains(sampling.Exclusions, element.ElementId)) left.push_back(&element);
    }
    for (; draws > 0; --draws) {
        auto* drawn = DrawOne(random, left, [](auto* element) { return element->Weight; });
        if (!drawn) return;
        const DropTableElement& element = **drawn;
        // The pointer drawn points into left, so the element is fetched before erase shifts the
        // entries behind it.
        if (pool->ExcludeSelected) left.erase(left.begin() + (drawn - left.data()));
        Emit(element, sampling);
    }
}

void PoolSampler::Emit(const DropTableElement& element, Sampling& sampling) {
    if (element.AssetType == NoneType) return;
    if (element.AssetType == PoolType) return Sample(element.ElementId, sampling);
    float amount = element.IsInteger
                       ? static_cast<float>(RangeWithEnd(random, ToInt(element.MinValue), ToInt(element.MaxValue)))
                       : random.Range(element.MinValue, element.MaxValue);
    sampling.Assets.push_back(std::make_shared<Asset>(element.ElementId, amount, element.AssetType));
}

AssetList PoolSampler::SampleAllMaxValues(const std::string& poolId, float multiplier) const {
    Visited visited;
    AssetList assets;
    SampleAll(poolId, multiplier, visited, assets);
    return assets;
}

void PoolSampler::SampleAll(const std::string& poolId, float multiplier, Visited& visited, AssetList& assets) const {
    const DropPoolTables* pool = Visit(poolId, visited);
    if (!pool) return;
    for (const DropTableElement& element : pool->DropPoolItems) {
        if (element.AssetType == NoneType) continue;
        if (element.AssetType == PoolType) {
            SampleAll(element.ElementId, multiplier, visited, assets);
            continue;
        }
        // The fraction goes before the multiplier is applied: an integer element with a limit of
        // 3.7 and a multiplier of 2 gives 6.
        float most = element.IsInteger ? std::trunc(element.MaxValue) : element.MaxValue;
        assets.push_back(std::make_shared<Asset>(element.ElementId, most * multiplier, element.AssetType));
    }
}

std::vector<PoolDropRatePreview> PoolSampler::PreviewDropRates(const std::string& poolId) const {
    Visited visited;
    std::vector<PoolDropRatePreview> lines;
    Preview(poolId, 1, false, visited, lines);
    return lines;
}

void PoolSampler::Preview(const std::string& poolId, float poolRate, bool isPoolGuaranteed, Visited& visited,
                          std::vector<PoolDropRatePreview>& lines) const {
    const DropPoolTables* pool = Visit(poolId, visited);
    if (!pool) return;
    auto add = [&](const DropTableElement& element, float rate, bool isGuaranteed) {
        if (element.AssetType == NoneType) return;
        if (element.AssetType == PoolType) return Preview(element.ElementId, rate, isGuaranteed, visited, lines);
        auto asset = std::make_shared<Asset>(element.ElementId, element.MaxValue, element.AssetType);
        lines.push_back({asset, rate, isGuaranteed});
    };
    for (const DropTableElement& element : pool->DropPoolItems) {
        if (element.Weight < 0) add(element, poolRate, true);
    }
    AppearanceRates rates(*pool);
    for (size_t i = 0; i < pool->DropPoolItems.size(); ++i) {
        const DropTableElement& element = pool->DropPoolItems[i];
        if (element.Weight >= 0) add(element, rates[i] * poolRate, isPoolGuaranteed && rates[i] >= 1);
    }
}

} // namespace Game
