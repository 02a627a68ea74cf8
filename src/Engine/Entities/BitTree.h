#pragma once
// Two-level bitset, one bit per entity; empty stretches are skipped 4,096 entities at a time. Both levels grow as bits
// are set.

#include <atomic>
#include <bit>

namespace Engine {

class BitTree {
public:
    BitTree() = default;
    BitTree(const BitTree&) = delete;

    bool Test(uint32_t index) const {
        uint32_t word = index >> 6;
        return word < wordCount && (data[word] >> (index & 63) & 1);
    }
    // Set and Clear return true if the bit changed.
    bool Set(uint32_t index) {
        uint32_t word = index >> 6;
        if (word >= wordCount) Grow(word);
        uint64_t old = data[word], bit = uint64_t(1) << (index & 63);
        data[word] = old | bit;
        if (!old) Mark(word);
        return !(old & bit);
    }
    bool Clear(uint32_t index) {
        uint32_t word = index >> 6;
        if (word >= wordCount) return false;
        uint64_t old = data[word], bit = uint64_t(1) << (index & 63);
        data[word] = old & ~bit;
        if (old == bit) Unmark(word);
        return old & bit;
    }
    // Sets or clears a bit; only bits that are also set in `allowed`, a tree of the same size, can be set.
    [[gnu::always_inline]] bool Assign(uint32_t index, bool value, const BitTree& allowed) {
        const uint32_t word = index >> 6;
        if (word >= wordCount) [[unlikely]]
            return false;
        const uint64_t old = data[word], bit = uint64_t(1) << (index & 63);
        if (value) {
            if (!(allowed.data[word] & ~old & bit)) return false;
            data[word] = old | bit;
            if (!old) [[unlikely]]
                Mark(word);
        } else {
            if (!(old & bit)) return false;
            data[word] = old & ~bit;
            if (old == bit) [[unlikely]]
                Unmark(word);
        }
        return true;
    }
    bool Empty() const {
        return std::all_of(summary.begin(), summary.end(), [](uint64_t block) { return block == 0; });
    }
    uint64_t Word(uint32_t word) const { return word < wordCount ? data[word] : 0; }
    uint64_t Summary(uint32_t block) const { return block < summary.size() ? summary[block] : 0; }
    uint32_t SummaryCount() const { return static_cast<uint32_t>(summary.size()); }

    // The lowest set bit, if any.
    std::optional<uint32_t> First() const {
        for (uint32_t block = 0; block < summary.size(); ++block) {
            if (!summary[block]) continue;
            uint32_t word = block * 64 + std::countr_zero(summary[block]);
            return word * 64 + std::countr_zero(words[word]);
        }
        return std::nullopt;
    }

private:
    void Grow(uint32_t word) {
        size_t size = std::bit_ceil(size_t(word) + 1);
        words.resize(size);
        data = words.data();
        wordCount = static_cast<uint32_t>(size);
        summary.resize((size + 63) / 64);
    }
    // Updates the second level for a word. Parallel jobs own whole words but share that level.
    void Mark(uint32_t word) {
        std::atomic_ref(summary[word >> 6]).fetch_or(uint64_t(1) << (word & 63), std::memory_order_relaxed);
    }
    void Unmark(uint32_t word) {
        std::atomic_ref(summary[word >> 6]).fetch_and(~(uint64_t(1) << (word & 63)), std::memory_order_relaxed);
    }

    uint64_t* data = nullptr; // points into `words`, because this is the most frequent access of all
    uint32_t wordCount = 0;
    std::vector<uint64_t> words, summary;
};

} // namespace Engine
