/*
 * Rolls loot from pools that can contain other pools, lists their maximum contents and computes
 * the drop rates to display. Each public call raises the call counter, then walks the pools
 * recursively through Visit, which hands out a pool at most once per call; this also ends the
 * recursion when pools contain each other. The sign of the weight decides the role in a draw:
 * negative is guaranteed, zero is never drawn, positive competes. Results gather in one list that
 * is passed down the recursion.
 */
#include "Game/Rules/Services/PoolSampler.h"
#include "Game/Data/Constants/Assets.h"

namespace Game {

namespace {

constexpr std::string_view PoolType = StaticValue::AssetDefaultType::Pool,
                           NoneType = StaticValue::AssetDefaultType::None;

bool Contains(const auto& list, const auto& value) { return std::find(list.begin(), list.end(), value) != list.end(); }

// Includes max, unlike Range: 1 and 3 give 1, 2 or 3. The largest int stays excluded as a bound,
// because max + 1 would overflow.
int RangeWithEnd(IRandomSource& random, int min, int max) {
    if (min >= max) return min;
    return random.Range(min, max < std::numeric_limits<int>::max() ? max + 1 : max);
}

// Probability of each element to be drawn at least once, averaged over the possible numbers of draws.
class AppearanceRates {
public:
    explicit AppearanceRates(const DropPoolTables& pool)
        : fewest(pool.MinDropCount), most(std::max(pool.MinDropCount, pool.MaxDropCount)) {
        double total = 0, orders = 1;
        int left = 0;
        for (const DropTableElement& element : pool.DropPoolItems) {
            rates.push_back(0);
            weights.push_back(std::max(element.Weight, 0.f));
            total += weights.back();
            left += weights.back() > 0;
        }
        // Counts the possible orders of draws without replacement: 5 drawable elements and 3 draws
        // give 5 * 4 * 3 = 60. Below a million they are all followed exactly; above, the formula
        // for draws with replacement serves as an approximation.
        for (int draw = 0; draw < most && draw < left; ++draw) orders *= left - draw;
        if (pool.ExcludeSelected && orders < 1e6) {
            Follow(1, total, 1);
            return;
        }
        // An element of probability p is missed in n draws with (1 - p)^n; the sum over n is a geometric series.
        const int first = std::max(fewest, 1);
        // Zero draws can't yield anything, so the sum starts at one draw, but they still count in
        // the divisor of the average. With 0 to 2 draws and a share of 0.5, missed is 0.5 + 0.25 =
        // 0.75, and the rate (2 - 0.75) / 3 = 0.417.
        const double numbers = std::max(0.0, double(most) - first + 1);
        for (size_t i = 0; i < weights.size() && total > 0; ++i) {
            const double share = weights[i] / total;
            if (share <= 0) continue;
            // expm1 and log1p keep the precision for tiny shares, where subtracting a power from 1
            // would lose most digits.
            double missed = std::pow(1 - share, first) * -std::expm1(numbers * std::log1p(-share)) / share;
            rates[i] = (numbers - missed) / (double(most) - fewest + 1);
        }
    }
    float operator[](size_t place) const { return static_cast<float>(rates[place]); }

private:
    // Draws without replacement: follows every possible order to its end.
    void Follow(int draw, double total, double probability) {
        if (draw > most) return;
        // Probability that this draw takes place at all: with 1 to 3 draws, the second happens in
        // 2 of 3 cases. Draws up to the minimum are certain.
        double isMade = std::min(1.0, (double(most) - draw + 1) / (double(most) - fewest + 1));
        for (size_t i = 0; i < weights.size(); ++i) {
            if (weights[i] <= 0) continue;
            // A weight of 0 hides the element from the deeper draws, and the total shrinks with
            // it. The weight must be restored after the recursion, since the other orders need it.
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

// The returned pointer stays valid while nested pools are added, because an unordered_map doesn't
// move its elements when it grows.
const PoolSampler::Pool* PoolSampler::Visit(const std::string& poolId) {
    auto [found, isNew] = known.try_emplace(poolId);
    Pool& pool = found->second;
    // Looked up on the first visit only; an unknown id stays cached with a null record.
    if (isNew && (pool.Record = pools.TryGetValue(poolId))) {
        pool.Elements = Lottery(pool.Record->DropPoolItems, [](auto& element) { return element.Weight; });
    }
    // Stores the current call number and compares the previous one. New pools hold 0, so the
    // counter has to be raised before the first visit.
    if (!pool.Record || std::exchange(pool.Call, call) == call) return nullptr;
    return &pool;
}

AssetList PoolSampler::Sample(const std::string& poolId, const std::vector<std::string>& exclusions) {
    ++call;
    AssetList assets;
    Sample(poolId, exclusions, assets);
    return assets;
}

void PoolSampler::Sample(const std::string& poolId, const std::vector<std::string>& exclusions, AssetList& assets) {
    const Pool* pool = Visit(poolId);
    if (!pool) return;
    const DropPoolTables& record = *pool->Record;
    for (const DropTableElement& element : record.DropPoolItems) {
        if (element.Weight < 0 && !Contains(exclusions, element.ElementId)) Emit(element, exclusions, assets);
    }

    int draws = RangeWithEnd(random, record.MinDropCount, record.MaxDropCount);
    if (draws <= 0 || !(pool->Elements.Total() > 0)) return;
    // The prepared lottery holds fixed weights, so it fits only if no element is excluded or used
    // up. Otherwise each draw weighs the remaining candidates anew.
    if (!record.ExcludeSelected && exclusions.empty()) {
        // The cap keeps a huge draw count from reserving memory for all of it in advance.
        assets.reserve(assets.size() + std::min(draws, 1000));
        for (; draws > 0; --draws) Emit(record.DropPoolItems[pool->Elements.Draw(random)], exclusions, assets);
        return;
    }
    std::vector<const DropTableElement*> left;
    for (const DropTableElement& element : record.DropPoolItems) {
        if (!Contains(exclusions, element.ElementId)) left.push_back(&element);
    }
    for (; draws > 0; --draws) {
        auto* drawn = DrawOne(random, left, [](auto* element) { return element->Weight; });
        // Nothing with a positive weight is left, so a pool can give fewer elements than the
        // rolled number of draws.
        if (!drawn) return;
        const DropTableElement& element = **drawn;
        // The pointer difference is the index in the list. The element itself belongs to the
        // record, so the reference survives the erasure.
        if (record.ExcludeSelected) left.erase(left.begin() + (drawn - left.data()));
        Emit(element, exclusions, assets);
    }
}

// Nested pools receive the same exclusions and write to the same list, so their loot appears
// beside that of the outer pool.
void PoolSampler::Emit(const DropTableElement& element, const std::vector<std::string>& exclusions, AssetList& assets) {
    if (element.AssetType == NoneType) return;
    if (element.AssetType == PoolType) return Sample(element.ElementId, exclusions, assets);
    float amount = element.IsInteger
                       ? static_cast<float>(RangeWithEnd(random, ToInt(element.MinValue), ToInt(element.MaxValue)))
                       : random.Range(element.MinValue, element.MaxValue);
    assets.push_back(std::make_shared<Asset>(element.ElementId, amount, element.AssetType));
}

AssetList PoolSampler::SampleAllMaxValues(const std::string& poolId, float multiplier) {
    ++call;
    AssetList assets;
    SampleAll(poolId, multiplier, assets);
    return assets;
}

void PoolSampler::SampleAll(const std::string& poolId, float multiplier, AssetList& assets) {
    const Pool* pool = Visit(poolId);
    if (!pool) return;
    // Weights are ignored here, so elements of weight 0 are listed too.
    for (const DropTableElement& element : pool->Record->DropPoolItems) {
        if (element.AssetType == NoneType) continue;
        if (element.AssetType == PoolType) {
            SampleAll(element.ElementId, multiplier, assets);
            continue;
        }
        // Truncated before the multiplication: a maximum of 2.9 counts as 2, and a multiplier of
        // 1.5 makes it 3.
        float most = element.IsInteger ? std::trunc(element.MaxValue) : element.MaxValue;
        assets.push_back(std::make_shared<Asset>(element.ElementId, most * multiplier, element.AssetType));
    }
}

std::vector<PoolDropRatePreview> PoolSampler::PreviewDropRates(const std::string& poolId) {
    ++call;
    std::vector<PoolDropRatePreview> lines;
    Preview(poolId, 1, false, lines);
    return lines;
}

// Rates multiply on the way down: a pool drawn with 0.5 whose element has a rate of 0.2 shows that
// element with 0.1.
void PoolSampler::Preview(const std::string& poolId, float poolRate, bool isPoolGuaranteed,
                          std::vector<PoolDropRatePreview>& lines) {
    const Pool* pool = Visit(poolId);
    if (!pool) return;
    const auto& elements = pool->Record->DropPoolItems;
    auto add = [&](const DropTableElement& element, float rate, bool isGuaranteed) {
        if (element.AssetType == NoneType) return;
        if (element.AssetType == PoolType) return Preview(element.ElementId, rate, isGuaranteed, lines);
        auto asset = std::make_shared<Asset>(element.ElementId, element.MaxValue, element.AssetType);
        lines.push_back({asset, rate, isGuaranteed});
    };
    for (const DropTableElement& element : elements) {
        if (element.Weight < 0) add(element, poolRate, true);
    }
    AppearanceRates rates(*pool->Record);
    for (size_t i = 0; i < elements.size(); ++i) {
        // A drawn element counts as guaranteed only if its own rate reaches 1 and its pool is
        // guaranteed as well, for example the sole drawable element of a pool with at least one
        // draw.
        if (elements[i].Weight >= 0) add(elements[i], rates[i] * poolRate, isPoolGuaranteed && rates[i] >= 1);
    }
}

} // namespace Game
