#pragma once
// The threads that share the large walks. They sleep when there is nothing to do.

namespace Engine {

class Workers {
public:
    // Below this many words of 64 entities one thread is faster than waking the others.
    static constexpr size_t WorthSpreading = 16;

    static Workers& Shared();
    explicit Workers(unsigned threads); // including the one that calls Run
    ~Workers();

    // Calls job(0) … job(count - 1) spread over the threads, and returns when all are done.
    // An error thrown by a job reaches the caller.
    void Run(size_t count, const std::function<void(size_t)>& job);
    void SetThreads(unsigned threads);
    unsigned Threads() const;

private:
    struct State;
    std::unique_ptr<State> state;
};

} // namespace Engine
