#pragma once
// How a task is told that nobody needs it any more. An object that may go while its tasks wait has a CancelSource as
// its LAST member and gives its token to every wait: when the object goes, the waits end at once by throwing Cancelled,
// and the tasks unwind while all other members are still there.
//
//     Task<> ShopView::Refresh() {
//         co_await Delay(1, lifetime.Token());
//         text->SetText(…);   // never reached once the view has gone
//     }

namespace Engine {

// Thrown out of waits whose answer will not come. It is no failure: a task that ends by it is silent.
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

// Cancels when it goes.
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

// Something that waits and wants to hear of it. It hears once.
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
