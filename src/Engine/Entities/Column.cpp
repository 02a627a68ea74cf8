/*
 * Provides page memory for components, ends their lives and records when they were written. Pages
 * are cut from larger runs, which own the memory, while `pages` holds plain pointers into them.
 * Versions are kept per entity, with the maximum of each 64 beside them, so that ChangedSince can
 * dismiss a whole word with one comparison.
 */
#include "Engine/Entities/Column.h"

namespace Engine {

Column::~Column() {
    if (Type.Size == 0 || Type.IsTrivial) return;
    while (auto index = present.First()) Remove(*index);
}

void Column::MakePage(size_t page) {
    // Runs grow with their number: the first two hold one page, the next two 2, the next four 4,
    // up to 64.
    size_t length = std::clamp<size_t>(std::bit_floor(runs.size()), 1, 64);
    if (page + length > pages.size()) pages.resize(std::bit_ceil(page + length));
    // The run ends before the next page that exists; replacing that pointer would lose its
    // components.
    size_t free = 1;
    while (free < length && !pages[page + free]) ++free;
    const size_t pageBytes = size_t(PageSize) * Type.Size;
    // Components of one entity have the same offset in many pages. Each type starts at a cache line of its own;
    // otherwise they would all compete for the same few cache sets.
    const size_t shift = Type.Id % 64 * 64;
    auto* run = static_cast<std::byte*>(::operator new(shift + free * pageBytes, std::align_val_t(4096)));
    runs.emplace_back(run);
    for (size_t i = 0; i < free; ++i) pages[page + i] = run + shift + i * pageBytes;
}

void Column::Remove(uint32_t index) {
    if (!Has(index)) return;
    Free(index);
    if (Type.Size == 0 || Type.IsTrivial) return;

    // The value is moved out and its place vacated before the moved value is destroyed, so that
    // destructor may lead to the same component being added again.
    void* value = At(index);
    constexpr size_t Small = 256;
    if (Type.Size <= Small) {
        alignas(16) std::byte last[Small];
        Type.Move(last, value);
        Type.Destroy(value);
        Type.Destroy(last);
    } else {
        void* last = Allocate(Type.Size);
        Type.Move(last, value);
        Type.Destroy(value);
        Type.Destroy(last);
        Engine::Free(last, Type.Size);
    }
}

void Column::Stamp(uint32_t index, uint32_t version) {
    uint32_t word = index / 64;
    if (word >= newest.size()) {
        newest.resize(std::bit_ceil(size_t(word) + 1));
        versions.resize(newest.size() * 64);
    }
    versions[index] = version;
    newest[word] = std::max(newest[word], version);
}

void Column::StampWord(uint32_t word, uint64_t bits, uint32_t version) {
    // `bits & (bits - 1)` clears the lowest set bit, so 0b1010 stamps bits 1 and 3.
    for (; bits; bits &= bits - 1) Stamp(word * 64 + std::countr_zero(bits), version);
}

uint64_t Column::ChangedSince(uint32_t word, uint64_t bits, uint32_t version) const {
    if (word >= newest.size() || newest[word] <= version) return 0;
    uint64_t changed = 0;
    for (uint64_t rest = bits; rest; rest &= rest - 1) {
        int bit = std::countr_zero(rest);
        // With `version` 5, bits 0b101 and stored versions 7 and 4, the result is 0b001.
        if (versions[word * 64 + bit] > version) changed |= uint64_t(1) << bit;
    }
    return changed;
}

} // namespace Engine
