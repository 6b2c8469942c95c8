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
    // If the clock was ahead when the income was last counted, moves the time window back by as much.
    start_ -= ahead, counted_ -= ahead, end_ -= ahead;
    const bool comes = GameVariables::Instance().VersusSquad.CoinGenerationRateSec > 0;
    const std::int64_t periods = comes ? (std::min(now, end_) - counted_) / Period() : 0;
    if (periods > 0) {
        counted_ += periods * Period();
        coinsCollected_ += coins_ * double(periods);
    }
    if (now >= end_) state_ = State::Claim;
}

std::string SquadIncome::Pack() const { return TextRecord::Pack(*this, "b;"); }
void SquadIncome::Load(std::string_view text) {
    Clear();
    TextRecord::Load(text, *this, "b;");
}
void SquadIncome::Saved(TextRecord::Fields& text) {
    std::int64_t left = TimeRemaining();
    std::string tag = IncomeTag;
    TextRecord::Part coins = TextRecord::Pack(*this, "c;", &SquadIncome::Coins);
    text(end_, left, start_, state_, tag, coins);
    if (text.reads) TextRecord::Load(coins, *this, "c;", &SquadIncome::Coins);
}
void SquadIncome::Coins(TextRecord::Fields& text) {
    std::int64_t next = counted_ + Period();
    std::string tag = IncomeTag;
    text(next, coins_, coinsCollected_, start_, counted_, state_, tag);
    if (text.reads && counted_ < 1) counted_ = start_;  // no income has been counted yet
}
