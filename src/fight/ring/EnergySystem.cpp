#include "fight/ring/EnergySystem.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/Contender.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/RingTuning.h"
#include "robots/CharacterDetails.h"

using N = GAMEPLAY_VARIABLES;

// Balancing values of a match in which energy falls by itself: for an opponent with full health, and without any.
struct DryRates {
    struct Pair {
        float N::*full, N::*none;
        float At(float health) const;
    } fill, onHit, gotHit, onBlock;
    float N::*fillBeaten, N::*taunt;
};

namespace {

// Without `DryRates`, taking hits gives energy only up to this share of the maximum.
constexpr float NothingAbove = 0.85f;

constexpr DryRates MeleePlayer{{&N::energyMeleeFillRatePlayerMin, &N::energyMeleeFillRatePlayerMax},
                               {&N::energyMeleeOnHitMultiplierMin, &N::energyMeleeOnHitMultiplierMax},
                               {&N::energyMeleeGotHitMultiplierMin, &N::energyMeleeGotHitMultiplierMax},
                               {&N::energyMeleeOnBlockMultiplierMin, &N::energyMeleeOnBlockMultiplierMax},
                               &N::energyMeleeFillRateFinishHimPlayer,
                               &N::energyMeleeTauntMultiplier};
constexpr DryRates MeleeOpponent{{&N::energyMeleeFillRateOppMin, &N::energyMeleeFillRateOppMax},
                                 {&N::energyMeleeOnHitMultiplierMinOpp, &N::energyMeleeOnHitMultiplierMaxOpp},
                                 {&N::energyMeleeGotHitMultiplierMinOpp, &N::energyMeleeGotHitMultiplierMaxOpp},
                                 {&N::energyMeleeOnBlockMultiplierMinOpp, &N::energyMeleeOnBlockMultiplierMaxOpp},
                                 &N::energyMeleeFillRateFinishHimOpp,
                                 &N::energyMeleeTauntMultiplier};
constexpr DryRates CagePlayer{{&N::energyCageFillRatePlayerMin, &N::energyCageFillRatePlayerMax},
                              {&N::energyCageOnHitMultiplierMin, &N::energyCageOnHitMultiplierMax},
                              {&N::energyCageGotHitMultiplierMin, &N::energyCageGotHitMultiplierMax},
                              {&N::energyCageOnBlockMultiplierMin, &N::energyCageOnBlockMultiplierMax},
                              &N::energyCageFillRateFinishHimPlayer,
                              &N::energyCageTauntMultiplier};
constexpr DryRates CageOpponent{{&N::energyCageFillRateOppMin, &N::energyCageFillRateOppMax},
                                {&N::energyCageOnHitMultiplierMinOpp, &N::energyCageOnHitMultiplierMaxOpp},
                                {&N::energyCageGotHitMultiplierMinOpp, &N::energyCageGotHitMultiplierMaxOpp},
                                {&N::energyCageOnBlockMultiplierMinOpp, &N::energyCageOnBlockMultiplierMaxOpp},
                                &N::energyCageFillRateFinishHimOpp,
                                &N::energyCageTauntMultiplier};

const DryRates* RatesOf(eMatchType match, bool isPlayer) {
    if (match == eMatchType::MELEE) return isPlayer ? &MeleePlayer : &MeleeOpponent;
    if (match == eMatchType::SPECIAL_8) return isPlayer ? &CagePlayer : &CageOpponent;
    return nullptr;
}

float Get(float N::*number) { return RingNumbers().*number; }

float Part(float from, float to, float value) { return std::clamp((value - from) / (to - from), 0.0f, 1.0f); }

// The share of the maximum that abilities move in a second. `ofEndless`: counts those without an end, else the others.
float RateOf(const Contender& robot, eAbilityCategoryType kind, bool ofEndless) {
    float rate = 0;
    for (const auto& ability : robot.getActiveAbilities(kind))
        if ((ability->Duration() <= 0) == ofEndless) rate += ability->ShareInASecond();
    return rate;
}

}  // namespace

float DryRates::Pair::At(float health) const { return std::lerp(Get(none), Get(full), std::clamp(health, 0.0f, 1.0f)); }

void EnergySystem::Init(bool isPlayer, const Ptr<Contender>& own, const Ptr<Contender>& other, eMatchType match) {
    isPlayer_ = isPlayer, own_ = own, other_ = other;
    dry_ = RatesOf(match, isPlayer);
    AssignEnergySystemMax(match);
}

void EnergySystem::AssignEnergySystemMax(eMatchType match) {
    bool isStrong =
        own_->robot->m_characterRarity == eRarity::STAR_4 || own_->robot->m_characterRarity == eRarity::STAR_5;
    max_ = match == eMatchType::SUBMISSION ? RingNumbers().m_MaxEnergySubmission
           : isStrong                      ? RingNumbers().m_MaxEnergySuper
                                           : RingNumbers().m_MaxEnergy;
    value_ = std::min(value_, max_);
}

// A robot that is rated much higher than its opponent earns more energy, and a much weaker one earns less.
float EnergySystem::RatingFactor() const {
    const N& n = RingNumbers();
    float own = own_->rating, other = other_->rating;
    float more = own > 0 ? (own - other) / own : 0;
    if (more <= n.energyRatingDecreaseMin)
        return std::lerp(1.0f, n.energyRatingDecreaseAmt,
                         Part(n.energyRatingDecreaseMin, n.energyRatingDecreaseMax, more));
    if (more >= n.energyRatingGainMin)
        return std::lerp(1.0f, n.energyRatingGainAmt, Part(n.energyRatingGainMin, n.energyRatingGainMax, more));
    return 1;
}

void EnergySystem::IncrementEnergyValue(float points) {
    float factor = points > 0 ? RatingFactor() * own_->m_enhanceEnergy : 1;
    value_ = std::clamp(value_ + points * factor, 0.0f, max_);
}

float EnergySystem::AbilityRate() {
    using C = eAbilityCategoryType;
    float taken = RateOf(*other_, C::ENERGY_BLEED, false) + RateOf(*other_, C::ENERGY_STEAL, false);
    isExhausted_ = taken > 0;
    const auto& taunt = own_->m_TauntAbility;
    float given = taunt && taunt->IsActive() ? taunt->ShareInASecond() * (dry_ ? Get(dry_->taunt) : 1) : 0;
    given += RateOf(*own_, C::ENERGY_GAIN, false) + RateOf(*own_, C::ENERGY_STEAL, false);
    return max_ * (given - taken);
}

// Abilities that never end are added to the usual rate. Others replace it.
float EnergySystem::EndlessRate() const {
    using C = eAbilityCategoryType;
    float given = RateOf(*own_, C::ENERGY_GAIN, true) + RateOf(*own_, C::ENERGY_STEAL, true);
    return max_ * (given - RateOf(*other_, C::ENERGY_BLEED, true) - RateOf(*other_, C::ENERGY_STEAL, true));
}

float EnergySystem::UsualRate(float otherHealth) const {
    const N& n = RingNumbers();
    bool isBeaten = otherHealth <= 0.01f;
    if (dry_) return isBeaten ? Get(dry_->fillBeaten) : dry_->fill.At(otherHealth);
    if (isBeaten) return isPlayer_ ? n.m_fillRatePlayerFinishHim : n.m_fillRateOppFinishHim;
    return isPlayer_ ? n.m_fillRatePlayer : n.m_fillRateOpponent;
}

void EnergySystem::RestAbilities(bool rest) {
    using C = eAbilityCategoryType;
    if (own_->m_TauntAbility) own_->m_TauntAbility->SetResting(rest);
    for (C kind : {C::ENERGY_GAIN, C::ENERGY_STEAL, C::ENERGY_BLEED})
        for (const auto& ability : own_->getActiveAbilities(kind)) ability->SetResting(rest);
}

void EnergySystem::Step(float seconds, float otherHealth) {
    float rate = AbilityRate();
    // If `isExhausted_`, a rate of 0 means that abilities give as much as they take.
    bool isUsual = rate == 0 && !isExhausted_;
    if (isUsual) rate = UsualRate(otherHealth);
    rate += EndlessRate();
    if (isUsual && rate < 0 && (keptFor_ -= seconds) > 0 && value_ >= kept_)
        rate = std::max(rate, (kept_ - value_) / seconds);
    IncrementEnergyValue(rate * seconds);
}

namespace {
float Bonus(const Contender& robot) { return std::clamp(robot.energyGain, 0.0f, 1.0f); }
}  // namespace

void EnergySystem::AddEnergyOnHit(float otherHealth) {
    float points = std::lerp(RingNumbers().energyOnHitMin, RingNumbers().energyOnHitMax, Bonus(*own_));
    if (dry_) IncrementEnergyValue(points * dry_->onHit.At(otherHealth));
    else if (!isExhausted_) IncrementEnergyValue(points);
}
void EnergySystem::AddEnergyGotHit(float otherHealth) {
    float points = std::lerp(RingNumbers().energyGotHitMin, RingNumbers().energyGotHitMax, Bonus(*own_));
    if (dry_) IncrementEnergyValue(points * dry_->gotHit.At(otherHealth));
    else if (!isExhausted_ && value_ + points <= NothingAbove * max_) IncrementEnergyValue(points);
}
void EnergySystem::AddEnergyOnBlock(float otherHealth) {
    float points = std::lerp(RingNumbers().energyGainOnBlockMin, RingNumbers().energyGainOnBlockMax, Bonus(*own_));
    if (dry_) IncrementEnergyValue(points * dry_->onBlock.At(otherHealth));
    else if (!isExhausted_) IncrementEnergyValue(points);
}
void EnergySystem::AddEnergyOnDodge() {
    if (!isExhausted_) IncrementEnergyValue(RingNumbers().energyOnDodge);
}
void EnergySystem::ConsumeEnergyOnMiss() {
    IncrementEnergyValue(-std::lerp(RingNumbers().energyOnMissMin, RingNumbers().energyOnMissMax, Bonus(*own_)));
}
void EnergySystem::ConsumeEnergyOnBlock() {
    IncrementEnergyValue(
        -std::lerp(RingNumbers().energyLossOnBlockMin, RingNumbers().energyLossOnBlockMax, Bonus(*own_)));
}
