/*
 * Keeps the listeners of a token in a linked list inside shared state, so that its source can
 * cancel them from first to last.
 */
#include "Engine/Async/Cancel.h"

namespace Engine {

namespace Detail {
struct CancelState {
    bool cancelled = false;
    CancelListener *first = nullptr, *last = nullptr;
};
} // namespace Detail

bool CancelToken::IsCancelled() const { return state && state->cancelled; }
bool CancelListener::IsCancelled() const { return state && state->cancelled; }

void CancelListener::Join() {
    previous = state->last;
    (previous ? previous->next : state->first) = this;
    state->last = this;
    listening = true;
}

void CancelListener::Leave() {
    (previous ? previous->next : state->first) = next;
    (next ? next->previous : state->last) = previous;
    previous = next = nullptr;
    listening = false;
}

CancelSource::CancelSource() { token.state = std::make_shared<Detail::CancelState>(); }

CancelSource& CancelSource::operator=(CancelSource&& other) noexcept {
    if (this != &other) {
        // The waits on the old token end before its state is replaced; afterwards this source
        // could no longer reach them.
        Cancel();
        token.state = std::move(other.token.state);
    }
    return *this;
}

void CancelSource::Cancel() {
    auto state = token.state; // a listener may destroy this source
    if (!state) return;
    state->cancelled = true;
    // Reads the first listener anew each round, since OnCancel may destroy it or others. Leave
    // comes first, so that its destructor doesn't unlink it again.
    while (CancelListener* listener = state->first) {
        listener->Leave();
        listener->OnCancel();
    }
}

} // namespace Engine
