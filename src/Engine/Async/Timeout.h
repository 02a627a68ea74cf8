#pragma once
// Timeout for tasks whose answer may come late or never, such as requests to a server.
//
//     Json answer = co_await WithTimeout(server.Ask(question), 10);      // throws TimedOut after ten seconds
//
// The seconds are real time. Only the wait ends; the task itself runs on.

#include "Engine/Async/Loop.h"

namespace Engine {

struct TimedOut : Unavailable {
    TimedOut() : Unavailable("There was no answer in time") {}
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
