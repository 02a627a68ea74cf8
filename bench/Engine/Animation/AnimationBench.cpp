// What a full battle asks of the animations in each frame. The counter "allocations" must stay 0: a steady frame takes
// no memory. Compare each benchmark with the plain loop above it.

#include "Engine/Animation/FigureBook.h"
#include "Engine/Animation/SkeletonPose.h"
#include "Engine/Animation/Tween.h"
#include <benchmark/benchmark.h>

static size_t allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace Engine {
namespace {

template<class F> void Frames(benchmark::State& state, F&& frame) {
    frame();
    size_t before = allocations;
    for (auto _ : state) frame();
    state.counters["allocations"] = static_cast<double>(allocations - before);
}

constexpr int count = 10000;

void TenThousandEases(benchmark::State& state) {
    std::vector<float> values(count), times(count);
    Frames(state, [&] {
        for (size_t i = 0; i < count; ++i) {
            times[i] = std::fmod(times[i] + 0.016f, 1.0f);
            values[i] = Evaluate(Ease::OutQuad, times[i]);
        }
        benchmark::DoNotOptimize(values.data());
    });
}
BENCHMARK(TenThousandEases);

void TenThousandTweens(benchmark::State& state) {
    std::vector<float> values(count);
    for (float& value : values) Tween::Float(0, 1, 1, [&value](float v) { value = v; }).SetLoops(-1);
    Frames(state, [&] {
        Tweens::Update(0.016f, 0.016f);
        benchmark::DoNotOptimize(values.data());
    });
    Tweens::KillAll();
}
BENCHMARK(TenThousandTweens);

struct Crowd {
    std::vector<SkeletonAnimation> Animations{200};
    std::vector<SkeletonPose> Poses{200};

    Crowd() {
        FigureBook book;
        std::shared_ptr<const SkeletonData> figures[] = {book.Make("Goblin"), book.Make("Wolf"), book.Make("Knight")};
        for (size_t i = 0; i < Animations.size(); ++i) {
            Animations[i].SetData(figures[i % 3]);
            Animations[i].Set(0, "Walk", true);
        }
    }
};

// The same corners as those of the figures below, turned and placed.
void CornersOfTwoHundredFigures(benchmark::State& state) {
    Crowd crowd;
    std::vector<Vector2> corners;
    for (size_t i = 0; i < crowd.Poses.size(); ++i) {
        crowd.Poses[i].Update(crowd.Animations[i]);
        for (const PosedShape& shape : crowd.Poses[i].Shapes())
            corners.insert(corners.end(), shape.Points.begin(), shape.Points.end());
    }
    std::vector<Vector2> placed(corners.size());
    Frames(state, [&] {
        Vector2 x{0.8f, 0.6f}, y{-0.6f, 0.8f}, t{1, 2};
        for (size_t i = 0; i < corners.size(); ++i) placed[i] = x * corners[i].x + y * corners[i].y + t;
        benchmark::DoNotOptimize(placed.data());
    });
    state.counters["corners"] = static_cast<double>(corners.size());
}
BENCHMARK(CornersOfTwoHundredFigures);

void TwoHundredFiguresSeen(benchmark::State& state) {
    Crowd crowd;
    Frames(state, [&] {
        for (size_t i = 0; i < crowd.Poses.size(); ++i) {
            crowd.Animations[i].Update(0.016f);
            crowd.Poses[i].Update(crowd.Animations[i]);
        }
    });
}
BENCHMARK(TwoHundredFiguresSeen);

void TwoHundredFiguresUnseen(benchmark::State& state) {
    Crowd crowd;
    Frames(state, [&] {
        for (SkeletonAnimation& animation : crowd.Animations) animation.Update(0.016f);
    });
}
BENCHMARK(TwoHundredFiguresUnseen);

} // namespace
} // namespace Engine

BENCHMARK_MAIN();
