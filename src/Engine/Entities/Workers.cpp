/*
 * Runs numbered jobs on a pool of threads that includes the caller. Run publishes the job under
 * the mutex and begins a new round, all threads draw chunks of numbers from a shared counter, and
 * Run returns when the pool threads have reported back. There is one set of fields, so a pool
 * handles one Run at a time.
 */
#include "Engine/Entities/Workers.h"

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace Engine {

struct Workers::State {
    std::vector<std::thread> threads;
    std::mutex mutex;
    std::condition_variable wake, done;
    const std::function<void(size_t)>* job = nullptr;
    size_t count = 0, chunk = 1;
    std::atomic<size_t> next = 0;
    unsigned round = 0, busy = 0;
    bool ending = false;
    std::exception_ptr failure;

    void Work() {
        try {
            // Each draw reserves a range of its own. 100 jobs on 8 threads give chunks of 100 / 32
            // = 3; the draw that starts at 99 is cut to one job.
            for (size_t begin; (begin = next.fetch_add(chunk)) < count;) {
                for (size_t i = begin; i < std::min(begin + chunk, count); ++i) (*job)(i);
            }
        } catch (...) {
            std::lock_guard lock(mutex);
            if (!failure) failure = std::current_exception();
        }
    }
    void Loop(unsigned seen) {
        for (;;) {
            {
                std::unique_lock lock(mutex);
                wake.wait(lock, [&] { return ending || round != seen; });
                if (ending) return;
                seen = round;
            }
            Work();
            std::lock_guard lock(mutex);
            if (--busy == 0) done.notify_one();
        }
    }
    void Start(unsigned count) {
        ending = false;
        // The caller is the first thread. The round is captured before the thread starts, so it
        // neither takes an old round for a new one nor misses the next.
        for (unsigned i = 1; i < count; ++i) threads.emplace_back([this, seen = round] { Loop(seen); });
    }
    void Stop() {
        {
            std::lock_guard lock(mutex);
            ending = true;
        }
        wake.notify_all();
        for (std::thread& thread : threads) thread.join();
        threads.clear();
    }
};

Workers& Workers::Shared() {
    static Workers workers(std::min(8u, std::max(1u, std::thread::hardware_concurrency())));
    return workers;
}

Workers::Workers(unsigned threads) : state(std::make_unique<State>()) { state->Start(threads); }
Workers::~Workers() { state->Stop(); }

void Workers::SetThreads(unsigned threads) {
    state->Stop();
    state->Start(threads);
}
unsigned Workers::Threads() const { return static_cast<unsigned>(state->threads.size()) + 1; }

void Workers::Run(size_t count, const std::function<void(size_t)>& job) {
    State& shared = *state;
    {
        std::lock_guard lock(shared.mutex);
        shared.job = &job;
        shared.count = count;
        shared.chunk = std::max<size_t>(1, count / (Threads() * 4));
        shared.next = 0;
        shared.failure = nullptr;
        shared.busy = static_cast<unsigned>(shared.threads.size());
        ++shared.round;
    }
    shared.wake.notify_all();
    shared.Work();
    std::unique_lock lock(shared.mutex);
    // The job belongs to the caller, who must not return while a pool thread could still use it.
    shared.done.wait(lock, [&] { return shared.busy == 0; });
    if (shared.failure) std::rethrow_exception(std::exchange(shared.failure, nullptr));
}

} // namespace Engine
