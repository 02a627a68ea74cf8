#pragma once
// Tweens: values that change over time with easing. A panel slides in, a counter runs up, a unit flashes.
//
//     Tween::Float(0, 1, 0.3f, [view](float alpha) { view->Alpha = alpha; }).SetEase(Ease::OutBack).OnComplete(done);
//     Sequence::Create().Append(rise).Join(fade).AppendInterval(0.5f).AppendCallback(land).SetLoops(-1, ELoop::Yoyo);
//     co_await tween;                       // or tween.Wait(lifetime.Token())
//
// A Tween is a handle that may be copied or dropped; the animation runs until it ends or is killed. The handle of an
// ended tween does nothing. Set it up in the frame that creates it: it moves with the next Tweens::Update.

#include "Engine/Animation/Ease.h"
#include "Engine/Async/Cancel.h"
#include <coroutine>

namespace Engine {

class Object;

// Incremental continues from the last end value: an endless rotation, a growing number.
enum class ELoop : uint8_t { Restart, Yoyo, Incremental };
REFLECT_ENUM(ELoop, Restart, Yoyo, Incremental)

// Shortest: the shorter way round. Full: by the difference of the angles, including whole turns.
enum class ETurn : uint8_t { Shortest, Full };

namespace Detail {
// Applies a tween's value. The start value is read when the tween first moves.
struct TweenDriver {
    virtual ~TweenDriver() = default;
    virtual void Begin() {}
    virtual void Flip() {}
    virtual void Apply(float t) = 0;
};
struct TweenNode;
class TweenWait;
} // namespace Detail

class Tween {
public:
    Tween() = default;

    // From one value to another: float, int, Vector2, Vector3, Color or Quaternion (the shorter way round).
    template<class T> static Tween Value(T from, std::type_identity_t<T> to, float seconds,
                                         std::function<void(std::type_identity_t<T>)> set);
    // From the value that `get` reads when the tween starts.
    template<class T> static Tween To(std::function<std::type_identity_t<T>()> get, T to, float seconds,
                                      std::function<void(std::type_identity_t<T>)> set);
    static Tween Float(float from, float to, float seconds, std::function<void(float)> set);
    static Tween Int(int from, int to, float seconds, std::function<void(int)> set);
    // Along straight lines through the points, at constant speed.
    static Tween Path(std::vector<Vector3> points, float seconds, std::function<void(Vector3)> set);
    // Oscillates along `strength` with decreasing amplitude; `set` receives the offset from the resting value.
    static Tween Punch(Vector3 strength, float seconds, std::function<void(Vector3)> set, int vibrations = 10,
                       float elasticity = 1);
    // Random jumps around the resting value, up to `randomness` degrees off the straight line; `fadeOut` decreases
    // them.
    static Tween Shake(Vector3 strength, float seconds, std::function<void(Vector3)> set, int vibrations = 10,
                       float randomness = 90, bool fadeOut = true);
    static Tween Timer(float seconds, std::function<void()> done = {});

    // Tweens of an object. They end with it, and Tweens::Kill(&object) finds them.
    static Tween Move(Object& object, Vector3 to, float seconds);
    static Tween LocalMove(Object& object, Vector3 to, float seconds);
    static Tween Scale(Object& object, Vector3 to, float seconds);
    static Tween Fade(Object& object, float to, float seconds); // the opacity that OpacityOf finds
    static Tween Rotate(Object& object, Vector3 toLocalDegrees, float seconds, ETurn way = ETurn::Shortest);
    static Tween PunchScale(Object& object, Vector3 strength, float seconds, int vibrations = 10, float elasticity = 1);
    static Tween ShakePosition(Object& object, Vector3 strength, float seconds, int vibrations = 10,
                               float randomness = 90, bool fadeOut = true);

    Tween SetEase(Ease ease, float strength = 0) const; // OutQuad by default
    Tween SetEase(Curve curve) const;
    Tween SetLoops(int count, ELoop kind = ELoop::Restart) const; // -1: endless
    Tween SetDelay(float seconds) const;                          // before the first loop only
    Tween SetUnscaled(bool unscaled = true) const;                // ignores pauses and slow motion
    Tween SetKeep(bool keep = true) const;                        // survives its end, so that Restart can play it again
    Tween SetTarget(const void* target) const;                    // for Tweens::Kill
    // Ends without callbacks as soon as `alive` returns false. `SetOwner(ref)`: when an object or component is
    // destroyed.
    Tween SetAlive(std::function<bool()> alive) const;
    template<class Handle> Tween SetOwner(Handle owner) const {
        return SetAlive([owner] { return static_cast<bool>(owner); });
    }
    // Runs from the end value, which is applied at once, to the current one.
    Tween From() const;

    Tween OnPlay(std::function<void()> action) const;     // after the delay, and again after a restart
    Tween OnUpdate(std::function<void()> action) const;   // after each change
    Tween OnStep(std::function<void()> action) const;     // at the end of each loop
    Tween OnComplete(std::function<void()> action) const; // after the last loop
    Tween OnKill(std::function<void()> action) const;     // when it is removed, completed or not

    void Kill(bool complete = false) const; // `complete` jumps to the end first, unless the tween is endless
    void Complete() const;                  // jumps to the end, with all callbacks on the way
    void Pause() const;
    void Play() const;
    void Rewind(bool withDelay = true) const; // back to the start, paused
    void Restart(bool withDelay = true) const;

    bool IsActive() const;
    bool IsPlaying() const; // active, not paused, not at its end
    bool IsComplete() const;
    // Seconds from start to end, with all loops and without the delay; INFINITY for an endless tween.
    float Duration() const;
    float Elapsed() const;
    explicit operator bool() const { return IsActive(); }
    bool operator==(const Tween&) const = default;

    // Continues when the tween has completed or was killed. Throws Cancelled when its owner is destroyed, or by the
    // token.
    Detail::TweenWait Wait(const CancelToken& token) const;
    Detail::TweenWait operator co_await() const;

protected:
    friend class Detail::TweenWait;
    friend struct Tweens;
    friend class Sequence;
    static Tween Create(float seconds, std::unique_ptr<Detail::TweenDriver> driver);
    Detail::TweenNode* Node() const;
    template<class F> Tween With(F&& change) const;

    uint32_t index = 0, version = 0;
};

namespace Detail {
// Stored in the frame of the waiting coroutine.
class [[nodiscard]] TweenWait final : CancelListener {
public:
    TweenWait(Tween tween, const CancelToken& token) : CancelListener(token), tween(tween) {}
    ~TweenWait();

    bool await_ready();
    void await_suspend(std::coroutine_handle<> waiting);
    void await_resume() const {
        if (cancelled) throw Cancelled();
    }
    void GoOn(bool cancel);

private:
    void OnCancel() override;
    bool Leave();

    Tween tween;
    std::coroutine_handle<> task;
    bool cancelled = false;
};
} // namespace Detail

inline Detail::TweenWait Tween::Wait(const CancelToken& token) const { return {*this, token}; }
inline Detail::TweenWait Tween::operator co_await() const { return {*this, {}}; }

// Several tweens as one. A tween that is added belongs to the sequence and follows its time; set its delay and loops
// before.
class Sequence : public Tween {
public:
    static Sequence Create();

    Sequence Append(Tween tween) const;
    Sequence Join(Tween tween) const; // starts together with the last appended one
    Sequence Insert(float at, Tween tween) const;
    Sequence AppendInterval(float seconds) const;
    Sequence AppendCallback(std::function<void()> action) const;
    Sequence InsertCallback(float at, std::function<void()> action) const;
};

struct Tweens {
    // Called once a frame by the application.
    static void Update(float delta, float unscaledDelta);
    static int Kill(const void* target, bool complete = false); // returns the number of killed tweens
    static void KillAll(); // call it also at the end of the program, before the animated objects are destroyed
    static int Count();
};

} // namespace Engine
