#pragma once
// Runs listeners of payments and rewards. Their exceptions are logged and don't cancel the transaction.

#include "Engine/Base/Log.h"

namespace Foundation {

template<class F> void Announce(F tell) {
    try {
        tell();
    } catch (const std::exception& failure) { Log::Error("A listener of the economy failed: {0}", failure.what()); }
}

} // namespace Foundation
