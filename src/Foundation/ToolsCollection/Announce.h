#pragma once
// News of what has been paid or granted. Whoever fails on hearing them cannot undo it: his failure is logged, and the
// payment goes on.

#include "Engine/Base/Log.h"

namespace Foundation {

template<class F> void Announce(F tell) {
    try {
        tell();
    } catch (const std::exception& failure) { Log::Error("A listener of the economy failed: {0}", failure.what()); }
}

} // namespace Foundation
