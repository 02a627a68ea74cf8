// Runs the registered benchmarks. Both sides alternate, so that other load on the machine affects both; their best
// times are compared.

#include "Ratio.h"

#include <cstdio>

namespace Bench {

bool IsQuick = false;

namespace {
struct Item {
    std::string Name;
    double Limit;
    std::function<Ratio()> Make;
};
// Registrations are static objects in several files, and the order in which files initialize
// theirs isn't fixed. A static inside the function exists from the first call on, whoever comes
// first.
std::vector<Item>& Items() {
    static std::vector<Item> items;
    return items;
}

// Returns the average time of one call, so times has to be at least 1.
double Seconds(const std::function<void()>& work, int times) {
    auto begin = std::chrono::steady_clock::now();
    for (int i = 0; i < times; ++i) work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() / times;
}

// Repeats short work until the clock can measure it.
int TimesFor(const std::function<void()>& work) {
    // The first call isn't timed, as it may still fill caches. Work of 0.1 ms is then tried 1, 2,
    // 4 and 8 times, and 8 is kept as the first to reach 0.5 ms.
    work();
    int times = 1;
    while (times < 1'000'000 && Seconds(work, times) * times < 0.0005) times *= 2;
    return times;
}

double Measure(const Ratio& ratio) {
    const int measured = TimesFor(ratio.Measured), baseline = TimesFor(ratio.Baseline);
    double a = 1e9, b = 1e9;
    auto begin = std::chrono::steady_clock::now();
    for (int round = 0; round < 300; ++round) {
        a = std::min(a, Seconds(ratio.Measured, measured));
        b = std::min(b, Seconds(ratio.Baseline, baseline));
        // At least 11 rounds run, however slow the work is. After that it ends at two seconds or
        // 300 rounds.
        if (round >= 10 && std::chrono::steady_clock::now() - begin > std::chrono::seconds(2)) break;
    }
    return a / b;
}
} // namespace

// Only stores the function. The set-up runs in Run, after main has begun and only for benchmarks
// that match the filter.
Registration::Registration(std::string_view name, double limit, std::function<Ratio()> make) {
    Items().push_back({std::string(name), limit, std::move(make)});
}

int Run(std::string_view filter) {
    bool isShort = false;
    for (const Item& item : Items()) {
        // An empty filter is found in every name, so it selects all.
        if (item.Name.find(filter) == std::string::npos) continue;
        if (IsQuick) {
            const Ratio ratio = item.Make();
            ratio.Measured();
            ratio.Baseline();
            continue;
        }
        double ratio = Measure(item.Make());
        // One result over its limit decides the exit code, but the remaining benchmarks still run.
        isShort = isShort || ratio > item.Limit;
        std::printf("%-72s %7.2f  at most %6.2f  %s\n", item.Name.c_str(), ratio, item.Limit,
                    ratio <= item.Limit ? "ok" : "short");
        std::fflush(stdout);
    }
    return isShort ? 1 : 0;
}

} // namespace Bench

int main(int count, char** arguments) {
    // "--quick" counts only as the second argument; the first is taken as the filter, which may be
    // empty.
    Bench::IsQuick = count > 2 && std::string_view(arguments[2]) == "--quick";
    return Bench::Run(count > 1 ? arguments[1] : "");
}
