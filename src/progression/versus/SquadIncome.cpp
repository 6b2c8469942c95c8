#include "progression/versus/SquadIncome.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/GameClock.h"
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
    start_ -= ahead, counted_ -= ahead, end_ -= ahead;  // the clock was ahead when the coins began to come
    const std::int64_t periods = (std::min(now, end_) - counted_) / Period();
    if (periods > 0) {
        counted_ += periods * Period();
        coinsCollected_ += coins_ * double(periods);
    }
    if (now >= end_) state_ = State::Claim;
}

std::string SquadIncome::Pack() const {
    std::string coins =
        TextRecord::JoinEnded("c;", counted_ + Period(), coins_, coinsCollected_, start_, counted_, state_, IncomeTag);
    return TextRecord::JoinEnded("b;", end_, TimeRemaining(), start_, state_, IncomeTag, coins);
}

void SquadIncome::Load(std::string_view text) {
    std::int64_t left = 0, next = 0;
    std::string tag, coins;
    TextRecord::Load(text, "b;", end_, left, start_, state_, tag, coins);
    TextRecord::Load(coins, "c;", next, coins_, coinsCollected_, start_, counted_);
}
