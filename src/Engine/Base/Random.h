#pragma once
// Random numbers for effects. Game rules use `GlobalRandom`, which is reproducible.

namespace Engine {

class Random {
public:
    explicit Random(uint64_t seed = 1) { Seed(seed); }
    static Random& Shared(); // one generator for the whole program; tests seed it

    void Seed(uint64_t seed);
    uint64_t Next();
    double NextDouble();                   // [0, 1)
    float NextFloat(float min, float max); // both ends included
    int NextInt(int min, int max);         // excludes max; returns min if the range is empty
    template<class List> auto& Pick(List& list) { return list[NextInt(0, static_cast<int>(list.size()))]; }

private:
    uint64_t state[2];
};

} // namespace Engine
