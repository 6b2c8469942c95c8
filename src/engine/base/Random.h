#pragma once
#include <cstdint>
#include <random>
#include <vector>

namespace engine {

// Visuals and sounds draw from `Random::Show`, so that a fight runs the same way with and without them.
class Random {
public:
    static Random Game, Show;

    explicit Random(std::uint32_t seed) { Seed(seed); }
    void Seed(std::uint32_t seed) { engine_.seed(seed); }

    int Range(int min, int maxExclusive);  // returns `min` if the range is empty
    float Range(float min, float max);     // both ends included
    float Value() { return Range(0.0f, 1.0f); }
    // 0 means never, 1 always, although Value() can be 1.
    bool Chance(float probability) { return Value() < probability || probability >= 1; }
    template <class List>
    auto& Pick(List& list) {
        return list.at(std::size_t(Range(0, int(list.size()))));
    }
    template <class T>
    void Shuffle(std::vector<T>& list) {
        for (int i = int(list.size()) - 1; i > 0; --i)
            std::swap(list[std::size_t(i)], list[std::size_t(Range(0, i + 1))]);
    }

private:
    std::mt19937 engine_;
};

}  // namespace engine

using engine::Random;
