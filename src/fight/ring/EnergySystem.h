#pragma once
#include <algorithm>

#include "engine/base/Ptr.h"

class Contender;
struct DryRates;
enum class eMatchType : int;

// The energy that pays for cards. `otherHealth` is the opponent's health, from 0 to 1.
class EnergySystem {
public:
    void Init(bool isPlayer, const Ptr<Contender>& own, const Ptr<Contender>& other, eMatchType match);

    void RestAbilities(bool rest);  // true: pauses the robot's abilities that give or take energy
    void Step(float seconds, float otherHealth);
    void AddEnergyOnHit(float otherHealth);
    void AddEnergyGotHit(float otherHealth);
    void AddEnergyOnBlock(float otherHealth);
    void AddEnergyOnDodge();
    void ConsumeEnergyOnMiss();
    void ConsumeEnergyOnBlock();
    void ConsumeEnergy(float price) { value_ = price < value_ ? value_ - price : 0; }
    void GiveBack(float price) { value_ = std::min(value_ + price, max_); }
    void fillEnergy() { value_ = max_; }
    void SetEnergy(float points) { value_ = points; }
    // For some seconds, energy that has reached `points` doesn't fall below them by itself.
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
    float UsualRate(float otherHealth) const;  // points a second, without abilities

    Ptr<Contender> own_, other_;
    const DryRates* dry_ = nullptr;  // null if energy doesn't fall by itself in this match
    float value_ = 0, max_ = 10, kept_ = 0, keptFor_ = 0;
    bool isPlayer_ = false;
    // An ability of the opponent drains the energy; in most matches, blows earn nothing then.
    bool isExhausted_ = false;
};
