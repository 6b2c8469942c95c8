#include "fight/ai/Habits.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr std::size_t FewMoves = 4;             // moves that are too few to tell
constexpr float Fades = 0.1f, MostAgainst = 1;  // bits that each move takes off, and one surprising move at most
constexpr float UntilSure = 3, Most = 12;       // bits by which `Sure()` rises from 0 to 1; most evidence
}  // namespace

void Habits::Note(int move, bool isAnswer) {
    if (move == Guard && past_[0] == Guard) return;
    if (!isAnswer && count_ >= FewMoves) {
        float bits = std::log2(ChanceAfter(2, move) / std::min(ChanceAfter(0, move), favourite_));
        evidence_ = std::clamp(evidence_ + std::max(bits, -MostAgainst) - Fades, 0.0f, Most);
    }
    std::ranges::rotate(past_, past_.end() - 1);
    past_[0] = move, count_ = std::min(count_ + 1, past_.size());
}

float Habits::Sure(float more) const { return std::clamp((evidence_ + more - suspects_) / UntilSure, 0.0f, 1.0f); }

// How likely the move is after the latest moves, as many as `latest` says; with 0, at any time.
float Habits::ChanceAfter(std::size_t latest, int move) const {
    const auto past = past_.begin();
    int seen = 0, followed = 0;
    for (std::size_t i = 1; i + latest <= count_; ++i) {
        if (!std::equal(past, past + std::ptrdiff_t(latest), past + std::ptrdiff_t(i))) continue;
        ++seen, followed += past[std::ptrdiff_t(i - 1)] == move;
    }
    // Even a move that never came has a small chance.
    if (latest == 0) return (float(followed) + 0.5f) / (float(seen) + 3);
    return (float(followed) + ChanceAfter(latest - 1, move)) / float(seen + 1);
}
