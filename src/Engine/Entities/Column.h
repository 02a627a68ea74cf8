#pragma once
// Storage of one component type: a paged array indexed by entity number, with presence bits.
//
// Requirements: adding, removing and switching take constant time, whatever else the entity has; iterating is as fast
// as over an array; the order is always the same.
// Memory comes in pages of 1,024 entities, allocated when the first entity of a page gets the component. Components
// never move, so a reference is valid until its component is removed.
// Besides the values: a bit "present" and a bit "on" for each entity (the same bits if the type can't be switched), and
// the version of the last write for types with change detection.

#include "Engine/Entities/BitTree.h"
#include "Engine/Entities/ComponentType.h"

namespace Engine {

class Column {
public:
    static constexpr uint32_t PageSize = 1024, WordsOfPage = PageSize / 64;

    explicit Column(const ComponentType& type)
        : Type(type), EndsSilently(type.IsTrivial && !type.IsCleanup), on(type.IsEnableable ? &enabled : &present) {}
    ~Column();
    Column(const Column&) = delete;

    bool Has(uint32_t index) const { return present.Test(index); }
    bool IsOn(uint32_t index) const { return on->Test(index); }
    const BitTree& Present() const { return present; }
    const BitTree& On() const { return *on; }
    uint32_t Count() const { return count; }

    // Address of an entity's component, which must be present.
    std::byte* At(uint32_t index) const { return pages[index / PageSize] + size_t(index % PageSize) * Type.Size; }
    // Address of the first of the 64 components of a word. One of them must be present.
    template<class Stored> Stored* WordBegin(uint32_t word) const {
        return reinterpret_cast<Stored*>(pages[word / WordsOfPage]) + size_t(word % WordsOfPage) * 64;
    }

    // Marks the component as present and returns its uninitialised memory; the caller constructs a value there at once.
    void* Take(uint32_t index) {
        if (present.Set(index)) ++count;
        if (Type.IsEnableable) enabled.Set(index);
        return Type.Size ? Place(index) : nullptr;
    }
    // Take() in two steps, for types known at compile time. False if the entity already has the component.
    template<bool IsEnableable> [[gnu::always_inline]] bool Claim(uint32_t index) {
        if (!present.Set(index)) return false;
        ++count;
        if constexpr (IsEnableable) enabled.Set(index);
        return true;
    }
    template<size_t Size> [[gnu::always_inline]] void* PlaceOf(uint32_t index) {
        const size_t page = index / PageSize;
        if (page >= pages.size() || !pages[page]) [[unlikely]]
            MakePage(page);
        return pages[page] + size_t(index % PageSize) * Size;
    }
    // Marks the component as absent without calling its destructor.
    void Free(uint32_t index) {
        present.Clear(index);
        --count;
        if (on == &enabled) enabled.Clear(index);
    }
    // Destroys the component. It counts as absent before its destructor runs.
    void Remove(uint32_t index);

    // True if the on/off bit changed. Does nothing if the component is absent.
    bool Switch(uint32_t index, bool value) { return enabled.Assign(index, value, present); }

    // Change detection: versions of writes, recorded once a query asks for them.
    bool Tracked() const { return tracked; }
    void Track() { tracked = true; }
    void Stamp(uint32_t index, uint32_t version);
    void StampWord(uint32_t word, uint64_t bits, uint32_t version);
    // The subset of `bits` whose components were written after `version`.
    uint64_t ChangedSince(uint32_t word, uint64_t bits, uint32_t version) const;

    const ComponentType& Type;
    const bool EndsSilently; // destroying the entity needs no destructor call

private:
    struct FreeRun {
        void operator()(std::byte* run) const { ::operator delete(run, std::align_val_t(4096)); }
    };
    void* Place(uint32_t index) {
        size_t page = index / PageSize;
        if (page >= pages.size() || !pages[page]) MakePage(page);
        return At(index);
    }
    void MakePage(size_t page);

    bool tracked = false;
    uint32_t count = 0;
    const BitTree* on;
    BitTree present, enabled;
    std::vector<std::byte*> pages;
    std::vector<std::unique_ptr<std::byte, FreeRun>> runs; // owns the memory of the pages, allocated in growing blocks
    std::vector<uint32_t> versions, newest;                // per entity; and the latest of each 64
};

} // namespace Engine
