#pragma once
#include <algorithm>

#include "engine/base/Ptr.h"

class Contender;
struct DryRates;
enum class eMatchType : int;

// What pays for cards. Blows given and taken, guards and dodges fill it, time a little. In a melee it runs dry by
// itself, so that only who goes on hitting can pay. `otherHealth`: the opponent's, from 0 to 1.
class EnergySystem {
public:
    void Init(bool isPlayer, const Ptr<Contender>& own, const Ptr<Contender>& other, eMatchType match);

    void RestAbilities(bool rest);                // nothing is earned in a hold: their time stands, too
    void Step(float seconds, float otherHealth);  // fills three to four times as fast once the opponent is beaten
    void AddEnergyOnHit(float otherHealth);
    void AddEnergyGotHit(float otherHealth);
    void AddEnergyOnBlock(float otherHealth);
    void AddEnergyOnDodge();
    void ConsumeEnergyOnMiss();
    void ConsumeEnergyOnBlock();  // by whom a guard has stopped
    void ConsumeEnergy(float price) { value_ = price < value_ ? value_ - price : 0; }
    void GiveBack(float price) { value_ = std::min(value_ + price, max_); }
    void fillEnergy() { value_ = max_; }
    void SetEnergy(float points) { value_ = points; }
    // So much doesn't run dry for a moment: who sees a card light up has time to press it.
    void Keep(float points, float seconds = KeptSeconds) { kept_ = points, keptFor_ = seconds; }

    bool CanPay(float price) const { return value_ >= price; }
    float Value() const { return value_; }
    float EnergyMax() const { return max_; }
    bool IsFull() const { return value_ >= max_; }

private:
    static constexpr float KeptSeconds = 0.75f;
    void AssignEnergySystemMax(eMatchType match);
    void IncrementEnergyValue(float points);
    float RatingFactor() const;
    float AbilityRate();
    float EndlessRate() const;
    float UsualRate(float otherHealth) const;  // where no ability acts

    Ptr<Contender> own_, other_;
    const DryRates* dry_ = nullptr;  // null where it doesn't run dry
    float value_ = 0, max_ = 10, kept_ = 0, keptFor_ = 0;
    bool isPlayer_ = false;
    bool isExhausted_ = false;  // the opponent's ability drains it: blows earn nothing meanwhile
};
