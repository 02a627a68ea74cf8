#pragma once
// Thread pool for large `ForEach` loops. Idle threads sleep.

namespace Engine {

class Workers {
public:
    // Below this many words of 64 entities, one thread is faster than several.
    static constexpr size_t WorthSpreading = 64;

    static Workers& Shared();
    explicit Workers(unsigned threads); // including the calling thread
    ~Workers();

    // Calls job(0) … job(count - 1) on all threads and waits for them. An error thrown by a job reaches the caller.
    void Run(size_t count, const std::function<void(size_t)>& job);
    void SetThreads(unsigned threads);
    unsigned Threads() const;

private:
    struct State;
    std::unique_ptr<State> state;
};

} // namespace Engine
