#pragma once
// Weighted random choice for loot, rarities and gacha. Negative weights count as 0; elements with weight 0 are never
// drawn.

#include "Foundation/EntityCore/GlobalRandom.h"

namespace Game {

// Random numbers of all random rewards; tests can replace it.
class IRandomSource {
public:
    virtual ~IRandomSource() = default;
    virtual int Range(int min, int max) = 0; // excludes max; returns min for an empty range
    virtual float Range(float min, float max) = 0;
};

class GlobalRandomSource : public IRandomSource {
public:
    int Range(int min, int max) override { return GlobalRandom::Range(min, max); }
    float Range(float min, float max) override { return GlobalRandom::Range(min, max); }
};

// Weighted random choice in constant time (guide table): the range of the draw is divided into one cell per element,
// and each cell stores the first element that it touches.
class Lottery {
public:
    Lottery() = default;
    template<class List, class Weigh> Lottery(const List& list, Weigh weigh) {
        for (const auto& element : list) sums.push_back(Total() + std::max<float>(weigh(element), 0));
        if (!(Total() > 0)) return;
        cellsPerWeight = static_cast<float>(sums.size()) / Total();
        for (uint32_t i = 0; i < sums.size(); ++i) {
            while (firsts.size() <= CellOf(sums[i])) firsts.push_back(i);
        }
    }
    float Total() const { return sums.empty() ? 0 : sums.back(); }
    size_t Draw(IRandomSource& random) const { // only if the total is above 0
        float drawn = random.Range(0.f, Total());
        size_t place = firsts[CellOf(drawn)];
        while (sums[place] <= drawn) ++place;
        return place;
    }

private:
    size_t CellOf(float sum) const { return static_cast<size_t>(sum * cellsPerWeight); }

    std::vector<float> sums; // cumulative weights
    std::vector<uint32_t> firsts;
    float cellsPerWeight = 0;
};

// Draws once, with the weights that `weigh` returns. Null when all are 0.
template<class List, class Weigh> auto* DrawOne(IRandomSource& random, List& list, Weigh weigh) {
    float total = 0;
    for (auto& element : list) total += std::max<float>(weigh(element), 0);
    decltype(&*list.begin()) drawn = nullptr;
    if (!(total > 0)) return drawn;
    float rest = random.Range(0.f, total);
    for (auto& element : list) {
        float weight = weigh(element);
        if (!(weight > 0)) continue;
        drawn = &element; // fallback for rounding errors
        if ((rest -= weight) < 0) break;
    }
    return drawn;
}

} // namespace Game
