#include "progression/versus/SquadIncome.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/Saved.h"
#include "core/TextRecord.h"

using State = eCoinGenerationStates;

constexpr const char* IncomeTag = "pvpSquadData";

static std::int64_t Period() {
    return std::max<std::int64_t>(1, GameVariables::Instance().VersusSquad.CoinGenerationRateSec);
}

std::int64_t SquadIncome::TimeRemaining() const {
    return state_ == State::Active ? std::max<std::int64_t>(0, end_ - GameClock::Seconds()) : 0;
}

void SquadIncome::Intiate(double coins) {
    Clear();
    state_ = State::Active;
    start_ = counted_ = GameClock::Seconds();
    end_ = start_ + GameVariables::Instance().VersusSquad.ClaimCoinsTimeSec;
    coins_ = coins;
}

void SquadIncome::Synchronize() {
    if (state_ != State::Active) return;
    const std::int64_t now = GameClock::Seconds(), ahead = std::max<std::int64_t>(counted_ - now, 0);
    start_ -= ahead, counted_ -= ahead, end_ -= ahead;  // the clock was wrong when the window began
    const bool comes = GameVariables::Instance().VersusSquad.CoinGenerationRateSec > 0;
    const std::int64_t periods = comes ? (std::min(now, end_) - counted_) / Period() : 0;
    if (periods > 0) {
        counted_ += periods * Period();
        coinsCollected_ += coins_ * double(periods);
    }
    if (now >= end_) state_ = State::Claim;
}

namespace {

// The window as it is saved. Its last field contains SavedCoins.
struct SavedIncome {
    std::int64_t end = -1, left = 0, start = -1;
    State state = State::None;
    std::string tag = IncomeTag, coins;
    SAVED(end, left, start, state, tag, coins)
};
struct SavedCoins {
    std::int64_t next = 0;  // end of the current period
    double each = 0, collected = 0;
    std::int64_t start = -1, counted = -1;
    State state = State::None;
    std::string tag = IncomeTag;
    SAVED(next, each, collected, start, counted, state, tag)
};

}  // namespace

std::string SquadIncome::Pack() const {
    const SavedCoins coins{.next = counted_ + Period(),
                           .each = coins_,
                           .collected = coinsCollected_,
                           .start = start_,
                           .counted = counted_,
                           .state = state_};
    const SavedIncome income{.end = end_,
                             .left = TimeRemaining(),
                             .start = start_,
                             .state = state_,
                             .coins = TextRecord::JoinEnded("c;", coins.Saved())};
    return TextRecord::JoinEnded("b;", income.Saved());
}

void SquadIncome::Load(std::string_view text) {
    SavedIncome income;
    TextRecord::Load(text, "b;", income.Saved());
    SavedCoins coins{.start = income.start};
    TextRecord::Load(income.coins, "c;", coins.Saved());
    end_ = income.end, state_ = income.state;
    start_ = coins.start, counted_ = coins.counted > 0 ? coins.counted : start_;  // nothing had been counted
    coins_ = coins.each, coinsCollected_ = coins.collected;
}
