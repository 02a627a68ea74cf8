#pragma once
// An answer from outside that may come late or never.
//
//     Json answer = co_await WithTimeout(server.Ask(question), 10);      // throws TimedOut after ten seconds
//
// The seconds are the player's. What was asked goes on; only the wait ends.

#include "Engine/Async/Loop.h"

namespace Engine {

struct TimedOut : Error {
    TimedOut() : Error("There was no answer in time") {}
};

template<class T> Task<T> WithTimeout(Task<T> task, double seconds, CancelToken token = {}) {
    if (!task.IsDone()) {
        Task<> late = RunTask([seconds, token]() -> Task<> { co_await DelayReal(seconds, token); });
        const size_t first = co_await WhenAny(task, late);
        token.ThrowIfCancelled();
        if (first == 1 && !task.IsDone()) throw TimedOut();
    }
    co_return co_await task;
}

} // namespace Engine
