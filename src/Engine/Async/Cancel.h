#pragma once
// Cancellation tokens for tasks (coroutines). An object that may be destroyed while its tasks wait has a CancelSource
// as its LAST member and passes its token to every wait. Destroying the object ends those waits at once: they throw
// Cancelled, and the tasks unwind while all other members still exist.
//
//     Task<> ShopView::Refresh() {
//         co_await Delay(1, lifetime.Token());
//         text->Value = …;    // never reached once the view is destroyed
//     }

namespace Engine {

// Thrown by cancelled waits. It is not a failure: a task that ends with it logs nothing.
struct Cancelled : std::exception {
    const char* what() const noexcept override { return "Cancelled"; }
};

namespace Detail {
struct CancelState;
}

class CancelToken {
public:
    CancelToken() = default; // never cancelled
    bool IsCancelled() const;
    void ThrowIfCancelled() const {
        if (IsCancelled()) throw Cancelled();
    }

private:
    friend class CancelSource;
    friend class CancelListener;
    std::shared_ptr<Detail::CancelState> state;
};

// The writable end of a CancelToken. Cancels when it is destroyed.
class CancelSource {
public:
    CancelSource();
    CancelSource(CancelSource&&) = default;
    CancelSource& operator=(CancelSource&& other) noexcept;
    ~CancelSource() { Cancel(); }

    const CancelToken& Token() const { return token; }
    // All waits with its token end before this returns, in the order in which they began.
    void Cancel();

private:
    CancelToken token;
};

// Base class of cancellable waits. OnCancel is called at most once.
class CancelListener {
public:
    explicit CancelListener(const CancelToken& token) : state(token.state) {}
    CancelListener(const CancelListener&) = delete;

protected:
    ~CancelListener() {
        if (listening) Leave();
    }
    bool IsCancelled() const;
    void Listen() {
        if (state) Join();
    }
    virtual void OnCancel() = 0;

private:
    friend class CancelSource;
    friend struct Detail::CancelState;
    void Join();
    void Leave();

    std::shared_ptr<Detail::CancelState> state;
    CancelListener *previous = nullptr, *next = nullptr;
    bool listening = false;
};

} // namespace Engine
