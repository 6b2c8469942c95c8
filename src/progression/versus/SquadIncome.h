#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/Saved.h"
#include "engine/base/Enum.h"

ENUM(eCoinGenerationStates, None = -1, Active, Wait, Claim)

// The income of a squad that defends. It earns coins in each period, until a time window ends. Then the player may
// claim all of them.
class SquadIncome {
public:
    eCoinGenerationStates State() const { return state_; }
    std::int64_t TotalIncome() const { return std::int64_t(coinsCollected_); }
    std::int64_t TimeRemaining() const;  // seconds until the income can be claimed

    void Intiate(double coins);
    void SetCoins(double coins) { coins_ = coins; }  // what the defending squad earns in an hour, from now on
    void Synchronize();  // adds the coins of all periods that have passed, even while the game was closed
    void Clear() { *this = {}; }

    std::string Pack() const;  // fields followed by "b;"; the last one holds others, each followed by "c;"
    void Load(std::string_view text);
    void Saved(TextRecord::Fields& text);

private:
    void Coins(TextRecord::Fields& text);
    eCoinGenerationStates state_ = eCoinGenerationStates::None;
    std::int64_t start_ = -1, end_ = -1;
    std::int64_t counted_ = -1;  // time until which the income has been counted
    double coins_ = 0, coinsCollected_ = 0;
};
