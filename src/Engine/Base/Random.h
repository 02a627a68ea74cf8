#pragma once
// The engine's own source of chance, for everything that is not a rule of play with a stream of its own.

namespace Engine {

class Random {
public:
    explicit Random(uint64_t seed = 1) { Seed(seed); }
    static Random& Shared(); // one for the whole program; tests seed it

    void Seed(uint64_t seed);
    uint64_t Next();
    double NextDouble();                   // [0, 1)
    float NextFloat(float min, float max); // both ends
    int NextInt(int min, int max);         // without the upper end; min when there is nothing between
    template<class List> auto& Pick(List& list) { return list[NextInt(0, static_cast<int>(list.size()))]; }

private:
    uint64_t state[2];
};

} // namespace Engine
