// Memory freed by one thread is reused by others.

#include "Engine/Application/Application.h"

#include <barrier>
#include <cstdio>
#include <gtest/gtest.h>
#include <malloc.h>
#include <thread>

namespace Engine {
namespace {

#ifdef __GLIBC__
// Counts the arenas of glibc's malloc by their `<heap nr=` elements in the XML that malloc_info
// writes.
size_t Heaps() {
    char* text = nullptr;
    size_t size = 0, count = 0;
    FILE* file = ::open_memstream(&text, &size);
    ::malloc_info(0, file);
    // Closing the stream makes `text` and `size` valid; the buffer then belongs to the caller, who
    // frees it.
    std::fclose(file);
    const std::string_view all(text, size);
    for (size_t at = 0; (at = all.find("<heap nr=", at)) != all.npos; ++at) ++count;
    std::free(text);
    return count;
}

TEST(Memory, IsSharedBetweenThreads) {
    Options options;
    options.Headless = true;
    Application game(options);
    // Taken after the application was made, so its settings for memory already apply.
    const size_t before = Heaps();
    constexpr int count = 8;
    std::barrier all(count); // makes the threads work at the same time
    std::vector<std::thread> threads;
    for (int i = 0; i < count; ++i) {
        threads.emplace_back([&] {
            all.arrive_and_wait();
            std::vector<std::string> pieces;
            for (int piece = 0; piece < 1000; ++piece) pieces.emplace_back(100, 'x');
            // Keeps the pieces of a thread alive until all eight have allocated theirs, so the
            // threads really compete for memory.
            all.arrive_and_wait();
        });
    }
    for (std::thread& thread : threads) thread.join();
    EXPECT_LE(Heaps(), std::max<size_t>(before, 2));
}
#endif

} // namespace
} // namespace Engine
