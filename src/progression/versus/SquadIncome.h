#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Enum.h"

ENUM(eCoinGenerationStates, None = -1, Active, Wait, Claim)

// What a squad on guard earns: so much for each period, until the window ends and the player may take it all.
class SquadIncome {
public:
    eCoinGenerationStates State() const { return state_; }
    std::int64_t TotalIncome() const { return std::int64_t(coinsCollected_); }
    std::int64_t TimeRemaining() const;  // seconds until it can be taken

    void Intiate(double coins);                      // a new window, from now on
    void SetCoins(double coins) { coins_ = coins; }  // of each period that ends from now on
    void Synchronize();                              // counts what has passed, while the program was closed too
    void Clear() { *this = {}; }

    std::string Pack() const;  // six fields, each followed by "b;"; the last holds seven, each followed by "c;"
    void Load(std::string_view text);

private:
    eCoinGenerationStates state_ = eCoinGenerationStates::None;
    std::int64_t start_ = -1, end_ = -1;  // of the window
    std::int64_t counted_ = -1;           // up to then
    double coins_ = 0, coinsCollected_ = 0;
};
