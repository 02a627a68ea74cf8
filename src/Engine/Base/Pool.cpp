#include "Engine/Base/Pool.h"

#include <bit>

namespace Engine {

#ifdef __SANITIZE_ADDRESS__
// With the address sanitizer, every block is a real allocation.
void* Allocate(size_t bytes) { return ::operator new(bytes); }
void Free(void* block, size_t) noexcept { ::operator delete(block); }
#else

namespace {
constexpr size_t LargestClass = 16; // 16 << 12 = 64 KiB

struct FreeBlock {
    FreeBlock* next;
};
struct FreeLists {
    FreeBlock* lists[LargestClass + 1] = {};
    ~FreeLists() {
        for (FreeBlock* block : lists) {
            while (block) ::operator delete(std::exchange(block, block->next));
        }
        gone = true;
    }
    static thread_local bool gone; // the thread is ending: its free lists are destroyed, but blocks may still come back
};
thread_local bool FreeLists::gone = false;
thread_local FreeLists freeLists;

// Power of two that fits the size: 16 bytes are class 4, 64 KiB class 16.
size_t ClassOf(size_t bytes) { return bytes <= 16 ? 4 : std::bit_width(bytes - 1); }
} // namespace

void* Allocate(size_t bytes) {
    size_t size = ClassOf(bytes);
    if (size > LargestClass) return ::operator new(bytes);
    FreeBlock*& head = freeLists.lists[size];
    if (!head) return ::operator new(size_t(1) << size);
    return std::exchange(head, head->next);
}

void Free(void* block, size_t bytes) noexcept {
    size_t size = ClassOf(bytes);
    if (size > LargestClass || FreeLists::gone) return ::operator delete(block);
    auto* free = static_cast<FreeBlock*>(block);
    free->next = freeLists.lists[size];
    freeLists.lists[size] = free;
}
#endif

} // namespace Engine
