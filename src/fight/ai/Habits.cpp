#include "fight/ai/Habits.h"

#include <algorithm>

namespace {
constexpr float Learns = 0.05f;  // weight of each new move in the moving average `foretold_`
// Values of `foretold_` up to which `Sure()` is 0, and from which it is 1.
constexpr float ByChance = 0.05f, Surely = 0.1f;
}  // namespace

void Habits::Note(int move) {
    foretold_ += (ForetoldBetter(move, 2) - foretold_) * Learns;
    std::ranges::rotate(past_, past_.end() - 1);
    past_[0] = move, count_ = std::min(count_ + 1, past_.size());
}

float Habits::Sure() const { return std::clamp((foretold_ - ByChance) / (Surely - ByChance), 0.0f, 1.0f); }

// How much likelier the move was after the latest `by` moves than at any time. For random moves, this is 0 on average.
float Habits::ForetoldBetter(int move, std::size_t by) const {
    const auto past = past_.begin(), end = past + std::ptrdiff_t(count_);
    int seen = 0, followed = 0;
    for (std::size_t i = 1; i + by <= count_; ++i) {
        if (!std::equal(past, past + std::ptrdiff_t(by), past + std::ptrdiff_t(i))) continue;
        ++seen, followed += past_[i - 1] == move;
    }
    if (seen < 2) return by > 1 ? ForetoldBetter(move, by - 1) : 0;
    return float(followed) / float(seen) - float(std::count(past, end, move)) / float(count_);
}
