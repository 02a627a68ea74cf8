#pragma once
// Changes over time: a panel slides in, a counter runs up, a unit flashes when it is hit.
//
//     Tween::Float(0, 1, 0.3f, [view](float alpha) { view->Alpha = alpha; }).SetEase(Ease::OutBack).OnComplete(done);
//     Sequence::Create().Append(rise).Join(fade).AppendInterval(0.5f).AppendCallback(land).SetLoops(-1, ELoop::Yoyo);
//     co_await tween;                       // or tween.Wait(lifetime.Token())
//
// A Tween is a handle: copy it, keep it, let it go; the change runs on until it has ended or is killed. A handle of an
// ended tween does nothing. Everything is set up in the frame that creates it, and moves with Tweens::Update.

#include "Engine/Animation/Ease.h"
#include "Engine/Async/Cancel.h"
#include <coroutine>

namespace Engine {

class Object;

// Incremental goes on from where the last loop ended: an endless turn, a number that keeps growing.
enum class ELoop : uint8_t { Restart, Yoyo, Incremental };
REFLECT_ENUM(ELoop, Restart, Yoyo, Incremental)

// The shorter way round, or through all degrees there are between the two, whole turns included.
enum class ETurn : uint8_t { Shortest, Full };

namespace Detail {
// What a tween changes, as values of one type. The start is read when the tween first moves.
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
    // Straight from point to point at an even speed, from the first to the last.
    static Tween Path(std::vector<Vector3> points, float seconds, std::function<void(Vector3)> set);
    // Swings along `strength` and back, ever less; `set` gets the distance from the resting value.
    static Tween Punch(Vector3 strength, float seconds, std::function<void(Vector3)> set, int vibrations = 10,
                       float elasticity = 1);
    // Jumps about the resting value, `randomness` degrees off the straight line; calms down if it fades out.
    static Tween Shake(Vector3 strength, float seconds, std::function<void(Vector3)> set, int vibrations = 10,
                       float randomness = 90, bool fadeOut = true);
    static Tween Timer(float seconds, std::function<void()> done = {});

    // Of an object. They end with it, and Tweens::Kill(&object) finds them.
    static Tween Move(Object& object, Vector3 to, float seconds);
    static Tween LocalMove(Object& object, Vector3 to, float seconds);
    static Tween Scale(Object& object, Vector3 to, float seconds);
    static Tween Fade(Object& object, float to, float seconds); // the "Alpha", or colour, of one of its components
    static Tween Rotate(Object& object, Vector3 toLocalDegrees, float seconds, ETurn way = ETurn::Shortest);
    static Tween PunchScale(Object& object, Vector3 strength, float seconds, int vibrations = 10, float elasticity = 1);
    static Tween ShakePosition(Object& object, Vector3 strength, float seconds, int vibrations = 10,
                               float randomness = 90, bool fadeOut = true);

    Tween SetEase(Ease ease, float strength = 0) const; // out-quad unless told otherwise
    Tween SetEase(Curve curve) const;
    Tween SetLoops(int count, ELoop kind = ELoop::Restart) const; // -1 = endless
    Tween SetDelay(float seconds) const;                          // before the first loop only
    Tween SetUnscaled(bool unscaled = true) const;                // runs on while the game's time is slowed
    Tween SetKeep(bool keep = true) const;                        // stays after its end, so that Restart plays it again
    Tween SetTarget(const void* target) const;                    // for Tweens::Kill
    // Ends silently as soon as this is false. `SetOwner(ref)`: together with an object or component.
    Tween SetAlive(std::function<bool()> alive) const;
    template<class Handle> Tween SetOwner(Handle owner) const {
        return SetAlive([owner] { return static_cast<bool>(owner); });
    }
    // Starts at the end value, which shows at once, and comes back to the present one.
    Tween From() const;

    Tween OnPlay(std::function<void()> action) const;     // when the delay is over, again after a restart
    Tween OnUpdate(std::function<void()> action) const;   // after each change
    Tween OnStep(std::function<void()> action) const;     // at the end of each loop
    Tween OnComplete(std::function<void()> action) const; // at the end of the last one
    Tween OnKill(std::function<void()> action) const;     // when it is gone, completed or not

    void Kill(bool complete = false) const; // an endless one has no end to jump to
    void Complete() const;                  // jumps to the end, with all that would have happened on the way
    void Pause() const;
    void Play() const;
    void Rewind(bool withDelay = true) const; // to the start, and waits there
    void Restart(bool withDelay = true) const;

    bool IsActive() const;
    bool IsPlaying() const; // active, not paused, not at its end
    bool IsComplete() const;
    // Seconds from start to end with all loops, the delay not counted; infinite for an endless one.
    float Duration() const;
    float Elapsed() const;
    explicit operator bool() const { return IsActive(); }
    bool operator==(const Tween&) const = default;

    // Goes on when the tween has completed or was killed. Throws Cancelled when its owner has gone, or by the token.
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
// Lives in the waiting task's memory.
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

// Several tweens as one. What is added belongs to the sequence from then on and follows its time; set its delay and
// loops before.
class Sequence : public Tween {
public:
    static Sequence Create();

    Sequence Append(Tween tween) const;
    Sequence Join(Tween tween) const; // together with the one appended last
    Sequence Insert(float at, Tween tween) const;
    Sequence AppendInterval(float seconds) const;
    Sequence AppendCallback(std::function<void()> action) const;
    Sequence InsertCallback(float at, std::function<void()> action) const;
};

struct Tweens {
    // Once a frame, by the application.
    static void Update(float delta, float unscaledDelta);
    static int Kill(const void* target, bool complete = false); // how many there were
    static void KillAll(); // also when the program ends, before what they move is gone
    static int Count();
};

} // namespace Engine
