#pragma once
// Pool allocator: thread-local free lists of blocks in power-of-two sizes. Steady frames take no memory from the
// system.

namespace Engine {

// Blocks have 16, 32, 64 … bytes; larger ones than 64 KiB come from the system.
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
