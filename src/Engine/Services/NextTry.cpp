/*
 * Waits for whichever comes first: OnBackground reporting a return, or 60 seconds passing.
 */
#include "Engine/Services/NextTry.h"

#include "Engine/Async/Background.h"
#include "Engine/Async/Loop.h"

namespace Engine {

Task<> NextTry(CancelToken token) {
    constexpr double pause = 60; // seconds
    CompletionSource<> back;
    Subscription following = OnBackground.Subscribe([back](bool hasLeft) mutable {
        if (!hasLeft) back.Set();
    });
    Task<> isBack = back.AsTask();
    Task<> isTime = RunTask([token]() -> Task<> { co_await DelayReal(pause, token); });
    co_await WhenAny(isBack, isTime);
    // If cancellation ended the wait, this throws, so the caller's retry loop ends too.
    token.ThrowIfCancelled();
}

} // namespace Engine
