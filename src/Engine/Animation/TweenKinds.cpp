// The drivers of all kinds of tweens: each applies a value between the start (0) and the end (1).
#include "Engine/Animation/Tween.h"

namespace Engine {

namespace {

using Detail::TweenDriver;

// Progress may lie outside 0 to 1, by easing that overshoots or by incremental loops.
template<class T> T Between(T a, T b, float t) {
    if constexpr (std::is_same_v<T, int>) {
        // In double, because the difference of two ints may overflow. Rounding gives 3 for 0 to 10
        // at 0.26, where a cast would give 2.
        return ToInt(std::round(a + (static_cast<double>(b) - a) * t));
    } else if constexpr (std::is_same_v<T, Quaternion>) {
        return Slerp(a, b, t);
    } else {
        return Lerp(a, b, t);
    }
}

template<class T> struct ValueDriver final : TweenDriver {
    std::function<T()> get;
    std::function<void(T)> set;
    T from{}, to{};

    void Begin() override {
        if (get) from = get();
    }
    void Flip() override {
        // Reads the current value now, since it becomes the end. Without `get`, the later Begin
        // can't overwrite the swapped start. For a current value of 5 and a target of 0 the tween
        // then runs from 0 to 5.
        Begin();
        get = nullptr;
        std::swap(from, to);
    }
    // The end value is set exactly, without the rounding of an interpolation.
    void Apply(float t) override { set(t == 1 ? to : Between(from, to, t)); }
};

// Maps progress to distance along the path, which makes the speed independent of how far apart the
// points are.
struct PathDriver final : TweenDriver {
    std::vector<Vector3> points;
    std::vector<float> lengths; // from the start to each point
    std::function<void(Vector3)> set;

    void Flip() override {
        std::reverse(points.begin(), points.end());
        Measure();
    }
    // Has to run after each change of the points, since Apply relies on one length per point. Even
    // an empty path gets the single entry 0.
    void Measure() {
        lengths.assign(1, 0);
        for (size_t i = 1; i < points.size(); ++i)
            lengths.push_back(lengths.back() + Distance(points[i - 1], points[i]));
    }
    void Apply(float t) override {
        if (points.empty()) return;
        // For lengths 0, 3 and 4, progress 0.875 gives distance 3.5, halfway along the second
        // segment.
        float at = lengths.back() * t;
        size_t next = 1;
        while (next + 1 < points.size() && lengths[next] < at) ++next;
        // A single point has no segment, so it is the value at all times.
        if (next >= points.size()) return set(points[0]);
        float length = lengths[next] - lengths[next - 1];
        set(Lerp(points[next - 1], points[next], length > 0 ? (at - lengths[next - 1]) / length : 1));
    }
};

// A sine whose amplitude falls linearly to 0 at the end. `elasticity` scales only the swings
// against `strength`: with 0 the value never goes to the other side.
struct PunchDriver final : TweenDriver {
    Vector3 strength;
    float swings = 5, elasticity = 1;
    std::function<void(Vector3)> set;

    void Apply(float t) override {
        float swing = std::sin(t * swings * 2 * Pi) * (1 - t);
        set(strength * (swing < 0 ? swing * elasticity : swing));
    }
};

// Stateless: each jump is a hash of its index, so the same shake always looks the same.
struct ShakeDriver final : TweenDriver {
    Vector3 strength;
    int jumps = 10;
    float randomness = 90;
    bool fadeOut = true;
    std::function<void(Vector3)> set;

    // Mixes the bits of the seed and maps the low 16 of them to -1 to 1.
    static float Noise(uint32_t seed) {
        seed = (seed ^ 61) ^ (seed >> 16);
        seed *= 9;
        seed = (seed ^ (seed >> 4)) * 0x27d4eb2du;
        return static_cast<float>((seed ^ (seed >> 15)) & 0xffff) / 32767.5f - 1;
    }
    Vector3 Jump(int number) const {
        // The first and last positions are at rest, so the shake begins and ends without an
        // offset.
        if (number <= 0 || number >= jumps) return {};
        // Jumps change sides each time. `wild` blends from this straight line (0 degrees) to fully
        // random offsets (90 and more).
        float side = number % 2 ? 1.0f : -1.0f, wild = Clamp01(randomness / 90);
        // Three seeds per jump, one for each axis, so that neighbouring jumps share none.
        uint32_t seed = static_cast<uint32_t>(number) * 3;
        Vector3 way{Lerp(side, Noise(seed), wild), Lerp(side, Noise(seed + 1), wild),
                    Lerp(side, Noise(seed + 2), wild)};
        return way * strength * (fadeOut ? 1 - static_cast<float>(number) / static_cast<float>(jumps) : 1);
    }
    void Apply(float t) override {
        // With 10 jumps, progress 0.25 gives 2.5, halfway between jumps 2 and 3.
        float at = t * static_cast<float>(jumps);
        int number = static_cast<int>(at);
        set(Lerp(Jump(number), Jump(number + 1), at - static_cast<float>(number)));
    }
};

// Show calls the driver of a plain tween without a null check, so a timer needs one as well.
struct EmptyDriver final : TweenDriver {
    void Apply(float) override {}
};

} // namespace

template<class T> Tween Tween::Value(T from, std::type_identity_t<T> to, float seconds,
                                     std::function<void(std::type_identity_t<T>)> set) {
    auto driver = std::make_unique<ValueDriver<T>>();
    driver->from = from;
    driver->to = to;
    driver->set = std::move(set);
    return Create(seconds, std::move(driver));
}

template<class T> Tween Tween::To(std::function<std::type_identity_t<T>()> get, T to, float seconds,
                                  std::function<void(std::type_identity_t<T>)> set) {
    auto driver = std::make_unique<ValueDriver<T>>();
    // `from` stays unset until Begin calls this at the first move, so the tween starts from the
    // value of that moment, after any delay.
    driver->get = std::move(get);
    driver->to = to;
    driver->set = std::move(set);
    return Create(seconds, std::move(driver));
}

// The templates are defined only here, so other files can link just the types listed below. A new
// type also has to work in Between.
#define TWEEN_VALUES(T)                                                                                                \
    template Tween Tween::Value<T>(T, T, float, std::function<void(T)>);                                               \
    template Tween Tween::To<T>(std::function<T()>, T, float, std::function<void(T)>);
TWEEN_VALUES(float)
TWEEN_VALUES(int)
TWEEN_VALUES(Vector2)
TWEEN_VALUES(Vector3)
TWEEN_VALUES(Color)
TWEEN_VALUES(Quaternion)

Tween Tween::Float(float from, float to, float seconds, std::function<void(float)> set) {
    return Value(from, to, seconds, std::move(set));
}
Tween Tween::Int(int from, int to, float seconds, std::function<void(int)> set) {
    return Value(from, to, seconds, std::move(set));
}

Tween Tween::Path(std::vector<Vector3> points, float seconds, std::function<void(Vector3)> set) {
    auto driver = std::make_unique<PathDriver>();
    driver->points = std::move(points);
    driver->set = std::move(set);
    driver->Measure();
    return Create(seconds, std::move(driver));
}

Tween Tween::Punch(Vector3 strength, float seconds, std::function<void(Vector3)> set, int vibrations,
                   float elasticity) {
    // 10 vibrations per second over 0.3 seconds make 1.5 swings, rounded to 2.
    auto driver = std::make_unique<PunchDriver>();
    driver->strength = strength;
    // An integer number of oscillations, so that it ends at rest.
    driver->swings = std::max(1.0f, std::round(static_cast<float>(vibrations) * seconds / 2));
    driver->elasticity = elasticity;
    driver->set = std::move(set);
    return Create(seconds, std::move(driver));
}

Tween Tween::Shake(Vector3 strength, float seconds, std::function<void(Vector3)> set, int vibrations, float randomness,
                   bool fadeOut) {
    auto driver = std::make_unique<ShakeDriver>();
    driver->strength = strength;
    // With a single jump both ends would be at rest and nothing would move; two leave one position
    // in between.
    driver->jumps = std::max(2, ToInt(std::round(static_cast<float>(vibrations) * seconds)));
    driver->randomness = randomness;
    driver->fadeOut = fadeOut;
    driver->set = std::move(set);
    // Linear keeps the jumps evenly spaced in time.
    return Create(seconds, std::move(driver)).SetEase(Ease::Linear);
}

Tween Tween::Timer(float seconds, std::function<void()> done) {
    // `done` is an ordinary OnComplete: Complete calls it early, a plain Kill drops it, and a
    // later OnComplete replaces it.
    return Create(seconds, std::make_unique<EmptyDriver>()).OnComplete(std::move(done));
}

} // namespace Engine
