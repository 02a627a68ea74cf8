/*
 * Wakes the coroutines that wait for a task and combines several tasks into one. A finished task
 * resumes its linked waiters in order, and its state is destroyed once the last owner has released
 * it. Races and cancellable waits share a CompletionSource, which keeps the first answer.
 */
#include "Engine/Async/Task.h"

#include "Engine/Base/Log.h"

namespace Engine {

namespace Detail {

void TaskState::Add(TaskWaiter& waiter) {
    (Last ? Last->Next : First) = &waiter;
    Last = &waiter;
}

std::coroutine_handle<> TaskState::Complete() {
    // Set first, so that a resumed coroutine that awaits this task again doesn't suspend. Of
    // waiters A, B and C, A and B resume here and C is returned. A and B are unlinked before they
    // resume, which may destroy their nodes.
    Done = true;
    while (First && First->Next) std::exchange(First, First->Next)->Handle.resume();
    return First ? First->Handle : std::noop_coroutine();
}

void TaskState::Rethrow() {
    FailureSeen = true;
    std::rethrow_exception(Failure);
}

void TaskState::End() {
    if (Failure && !FailureSeen) {
        try {
            std::rethrow_exception(Failure);
        } catch (const Cancelled&) {
        } catch (const std::exception& error) {
            Log::Failure(error, "A task that nobody awaits has failed: {0}");
        } catch (...) { Log::Error("A task that nobody awaits has failed"); }
    }
    Destroy(this);
}

} // namespace Detail

Task<> WhenAll(std::vector<Task<>> tasks) {
    std::exception_ptr first;
    for (auto& task : tasks) {
        try {
            co_await task;
        } catch (...) {
            if (!first) first = std::current_exception();
        }
    }
    if (first) std::rethrow_exception(first);
}

namespace {
// Answers `first` with the result of `task` unless another task was faster; a failure after that is logged, like that
// of any task that nobody awaits.
template<class Source, class... Answer> Task<> Race(Task<> task, Source first, Answer... answer) {
    try {
        co_await task;
    } catch (...) {
        if (!first.Fail(std::current_exception())) throw;
    }
    first.Set(answer...);
}
} // namespace

// With an empty list no race holds the source, so it dies unanswered and the returned task throws
// Cancelled.
Task<size_t> WhenAny(std::vector<Task<>> tasks) {
    CompletionSource<size_t> first;
    for (size_t i = 0; i < tasks.size(); ++i) Race(tasks[i], first, i).Forget();
    return first.AsTask();
}

Task<> DoneOrCancelled(Task<> task, CancelToken token) {
    struct Listener final : CancelListener {
        Listener(const CancelToken& token, CompletionSource<> first) : CancelListener(token), first(std::move(first)) {
            Listen();
        }
        // Ends the wait below with Cancelled; the race goes on and its late result is ignored.
        void OnCancel() override { first.Cancel(); }
        CompletionSource<> first;
    };
    token.ThrowIfCancelled();
    CompletionSource<> first;
    Listener listener(token, first);
    Race(std::move(task), first).Forget();
    co_await first.AsTask();
}

} // namespace Engine
