#pragma once
// Benchmarks as ratios: the time of some work, divided by that of a reference in the same run, is comparable on every
// machine.
//
//     RATIO("Walk 100,000 entities", 1.2, [] {
//         auto world = std::make_shared<World>("Bench"); …           // set up once
//         return Ratio{[=] { Walk(*world); }, [=] { PlainLoop(); }}; // what is measured, and what it is compared with
//     });
//
// `./test --bench` runs them all and prints a row for each: name, ratio, limit, "ok" or "short". `./test --bench --quick`
// only runs both sides of each once, to see that they still work.

namespace Bench {

extern bool IsQuick; // nothing is measured

struct Ratio {
    std::function<void()> Measured, Baseline;
};

struct Registration {
    Registration(std::string_view name, double limit, std::function<Ratio()> make);
};

// Keeps the compiler from removing an unused result.
template<class T> void Use(const T& value) { asm volatile("" : : "r,m"(value) : "memory"); }

} // namespace Bench

#define RATIO_JOIN2(A, B) A##B
#define RATIO_JOIN(A, B) RATIO_JOIN2(A, B)
#define RATIO(Name, Limit, ...)                                                                                        \
    static const Bench::Registration RATIO_JOIN(registration, __COUNTER__)(Name, Limit, __VA_ARGS__)
using Bench::Ratio;
