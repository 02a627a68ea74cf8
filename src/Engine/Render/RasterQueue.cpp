/*
 * Runs painting jobs in order of arrival on a few background threads and hands each result back
 * through a future. One mutex guards the job list, the count of running jobs and the end flag. Add
 * and Free push jobs; the threads take them in Loop, and a caller of Help takes them through the
 * same RunNext.
 */
#include "Engine/Render/RasterQueue.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <SDL2/SDL_thread.h>
#include <thread>

namespace Engine {

namespace {

// SDL keeps an error state per thread that has called it; this frees it when the thread ends.
struct SdlThreadState {
    ~SdlThreadState() { SDL_TLSCleanup(); }
};

} // namespace

struct RasterQueue::State {
    std::mutex mutex;
    std::condition_variable wake;
    std::deque<std::packaged_task<Raster()>> tasks;
    std::vector<std::thread> threads;
    int running = 0;
    bool isEnding = false;

    void Push(std::packaged_task<Raster()> task) {
        {
            std::lock_guard lock(mutex);
            tasks.push_back(std::move(task));
        }
        wake.notify_one();
    }
    // False when there was nothing to do.
    bool RunNext(std::unique_lock<std::mutex>& lock) {
        if (tasks.empty()) return false;
        std::packaged_task<Raster()> task = std::move(tasks.front());
        tasks.pop_front();
        // Counted before the lock is released, so that IsIdle never sees an empty queue while this
        // task is still unfinished. An exception from the task ends up in its future, so the count
        // goes down again.
        ++running;
        lock.unlock();
        task();
        lock.lock();
        --running;
        return true;
    }
    void Loop() {
        static thread_local SdlThreadState sdl; // outlives the thread's fonts
        std::unique_lock lock(mutex);
        while (!isEnding) {
            // The queue and `isEnding` are checked under the lock that wait releases, so no
            // wake-up is lost; a spurious one just repeats the check.
            if (!RunNext(lock)) wake.wait(lock);
        }
    }
};

RasterQueue& RasterQueue::Shared() {
    static RasterQueue queue;
    return queue;
}

RasterQueue::RasterQueue() : state(std::make_unique<State>()) {
    // Two threads, or three from four cores up; an unknown core count is reported as 0 and gives
    // two.
    const unsigned count = std::clamp(std::thread::hardware_concurrency(), 3u, 4u) - 1;
    for (unsigned i = 0; i < count; ++i) state->threads.emplace_back([this] { state->Loop(); });
}

RasterQueue::~RasterQueue() {
    {
        std::lock_guard lock(state->mutex);
        state->isEnding = true;
        // Futures of dropped tasks throw broken_promise on get.
        state->tasks.clear();
    }
    state->wake.notify_all();
    for (std::thread& thread : state->threads) thread.join();
}

std::future<Raster> RasterQueue::Add(std::function<Raster()> paint) {
    std::packaged_task<Raster()> task(std::move(paint));
    std::future<Raster> result = task.get_future();
    state->Push(std::move(task));
    return result;
}

void RasterQueue::Free(Raster raster) {
    state->Push(std::packaged_task<Raster()>([raster = std::move(raster)]() mutable {
        // Emptied while RunNext holds no lock; the task itself is destroyed only after the mutex
        // is taken again.
        raster = {};
        return Raster{};
    }));
}

bool RasterQueue::IsIdle() const {
    std::lock_guard lock(state->mutex);
    return state->tasks.empty() && state->running == 0;
}

// On return, other threads may still be painting tasks they took earlier.
void RasterQueue::Help() {
    std::unique_lock lock(state->mutex);
    while (state->RunNext(lock)) {}
}

} // namespace Engine
