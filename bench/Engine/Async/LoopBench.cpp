/*
 * Measures what it costs to resume many coroutines that wait for the next frame. One loop update
 * wakes each task for a single addition, and the other side makes the same additions through a
 * list of `std::function`.
 */
#include "Engine/Async/Loop.h"

#include "Ratio.h"

namespace Engine {
namespace {

constexpr int Count = 10'000;

// Never returns: each frame resumes it for one addition. The coroutine stores `sum` as a
// reference, so the number must outlive the task.
Task<> AddEachFrame(int64_t& sum, int value) {
    for (;;) {
        co_await NextFrame();
        sum += value;
    }
}

RATIO("10,000 waiting tasks go on in a frame, against calling 10,000 std::function", 5, [] {
    struct Tasks {
        Loop loop;
        int64_t sum = 0;
    };
    struct Functions {
        std::vector<std::function<void()>> list;
        int64_t sum = 0;
    };
    auto tasks = std::make_shared<Tasks>();
    auto functions = std::make_shared<Functions>();
    for (int i = 0; i < Count; ++i) {
        // Started after the loop in `Tasks` has been built, and detached, because nobody awaits
        // its end.
        AddEachFrame(tasks->sum, i).Forget();
        functions->list.push_back([&sum = functions->sum, i] { sum += i; });
    }
    return Ratio{[tasks] { tasks->loop.Update(0.01f); },
                 [functions] {
                     for (auto& function : functions->list) function();
                 }};
});

} // namespace
} // namespace Engine
