#pragma once
// Memory that is asked for and given back in every frame: it comes from lists of free blocks, so that a steady frame
// never asks the system for any.

namespace Engine {

// Blocks of 16, 32, 64 … bytes. Each thread keeps its own lists.
void* Allocate(size_t bytes);
void Free(void* block, size_t bytes) noexcept;

template<class T> struct PoolAllocator {
    using value_type = T;

    PoolAllocator() = default;
    template<class Other> PoolAllocator(const PoolAllocator<Other>&) {}
    T* allocate(size_t count) {
        static_assert(alignof(T) <= 16);
        return static_cast<T*>(Allocate(count * sizeof(T)));
    }
    void deallocate(T* block, size_t count) noexcept { Free(block, count * sizeof(T)); }
    template<class Other> bool operator==(const PoolAllocator<Other>&) const { return true; }
};

} // namespace Engine
