#pragma once
#include <array>
#include <cstddef>

// Learns whether a fighter's latest moves follow a pattern. To prefer some moves is no pattern.
class Habits {
public:
    void Note(int move);
    int LastMove() const { return past_[0]; }  // 0 if there was none
    // From 0 to 1: how sure the AI may be that the fighter follows a pattern.
    float Sure() const;

private:
    float ForetoldBetter(int move, std::size_t by) const;

    std::array<int, 24> past_{};  // the last moves, newest first
    std::size_t count_ = 0;
    float foretold_ = 0;
};
