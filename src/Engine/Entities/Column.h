#pragma once
// All components of one type in one world.
//
// Must do: adding, removing and switching in a few steps, whatever else the entity carries; a walk as fast as one over an
// array; an order that never varies.
// How: the entity's number is the place. Memory comes in pages of 1,024 places, made when the first entity of a page gets
// the component. Nothing ever moves, so a reference holds until its component is removed.
// Keeps: a bit for "has it", a bit for "is on" (the same bits when the type cannot be switched), and, for types that some
// query watches for changes, the version of the last write.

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

    // The place of an entity's value; only for one that has it.
    std::byte* At(uint32_t index) const { return pages[index / PageSize] + size_t(index % PageSize) * Type.Size; }
    // The first of the 64 places of a word, if any of them is taken.
    template<class Stored> Stored* WordBegin(uint32_t word) const {
        return reinterpret_cast<Stored*>(pages[word / WordsOfPage]) + size_t(word % WordsOfPage) * 64;
    }

    // Takes the place and gives its raw memory, where a value must be constructed at once.
    void* Take(uint32_t index) {
        if (present.Set(index)) ++count;
        if (Type.IsEnableable) enabled.Set(index);
        return Type.Size ? Place(index) : nullptr;
    }
    // The same in two steps, for a type that the compiler knows. False when the entity has it already.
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
    // Frees the place of a value that needs no ending.
    void Free(uint32_t index) {
        present.Clear(index);
        --count;
        if (on == &enabled) enabled.Clear(index);
    }
    // Ends the value. What its destructor does to the world finds the place already free.
    void Remove(uint32_t index);

    // Tells whether the bit changed. Without the component there is none.
    bool Switch(uint32_t index, bool value) { return enabled.Assign(index, value, present); }

    // Versions of writes, once some query asks for them.
    bool Tracked() const { return tracked; }
    void Track() { tracked = true; }
    void Stamp(uint32_t index, uint32_t version);
    void StampWord(uint32_t word, uint64_t bits, uint32_t version);
    // The bits of `bits` whose entities were written after `version`.
    uint64_t ChangedSince(uint32_t word, uint64_t bits, uint32_t version) const;

    const ComponentType& Type;
    const bool EndsSilently; // with its entity: nothing has to be done but to free the place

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
    std::vector<std::unique_ptr<std::byte, FreeRun>>
        runs;                               // the memory of the pages: the more there are, the longer the pieces
    std::vector<uint32_t> versions, newest; // for each entity; for each word the latest of its 64
};

} // namespace Engine
