#pragma once
// Entity: an index with a version, so a stale handle never reaches the entity that reuses the index. Its data are
// components: plain structs that name their kind.
//
//     struct Health { float Value = 0; };                              data
//     struct EnemyTag {};                                              tag: a struct without members
//     struct Duration { using Kind = Enableable; float Value = 0; };   has an on/off bit and keeps its data while off
//     struct HitElement { using Kind = BufferElement; Entity Who; };   an entity carries a Buffer<HitElement>
//     struct ViewLink { using Kind = Cleanup; int Id = 0; };           stays when the entity is destroyed, until removed
//     class UnitView { using Kind = SharedObject; … };                 a C++ object, shared with others

#include "Engine/Base/Pool.h"

namespace Engine {

struct Entity {
    uint32_t Index = 0, Version = 0;

    explicit constexpr operator bool() const { return Index != 0; }
    constexpr bool operator==(const Entity&) const = default;
    constexpr auto operator<=>(const Entity&) const = default;
};
inline constexpr Entity NoEntity{};

struct Data {};
struct Enableable {};
struct BufferElement {};
struct Cleanup {};
struct CleanupBuffer {};
struct SharedObject {};
struct CleanupObject {};

// Dynamic buffer: an ordered list of elements on one entity. Its memory is pooled.
template<class T> class Buffer : public std::vector<T, PoolAllocator<T>> {
public:
    using std::vector<T, PoolAllocator<T>>::vector;
    Buffer() = default;

    bool Contains(const T& value) const { return std::find(this->begin(), this->end(), value) != this->end(); }
    // Keeps the order of the others.
    template<class Predicate> size_t RemoveIf(Predicate predicate) { return std::erase_if(*this, predicate); }
};

} // namespace Engine

template<> struct std::hash<Engine::Entity> {
    size_t operator()(Engine::Entity entity) const noexcept {
        return (uint64_t(entity.Version) << 32 | entity.Index) * 0x9E3779B97F4A7C15ull >> 8;
    }
};
