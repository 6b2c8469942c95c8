#pragma once
#include <algorithm>
#include <array>

// How long somebody waits between his blows. Those that follow each other quickly count as one.
class Beat {
public:
    void Note(double now) {
        double pause = now - last;
        if (pause < Together) return;
        last = now;
        if (pause < Longest) pauses[count++ % pauses.size()] = pause;
    }
    void StandStill(double seconds) { last += seconds; }  // while nobody can strike
    // Within so many seconds, or he is a little late.
    bool IsDue(double now, double within) const {
        auto end = pauses.begin() + std::ptrdiff_t(std::min(count, pauses.size()));
        auto [shortest, longest] = std::minmax_element(pauses.begin(), end);
        return count > 1 && now + within > last + *shortest && now < last + *longest + Late;
    }

private:
    static constexpr double Together = 0.7, Longest = 5, Late = 0.3;  // seconds
    std::array<double, 4> pauses{};                                   // the last ones
    std::size_t count = 0;
    double last = -1e9;
};
