#include "fight/ai/Smartness.h"

#include <algorithm>
#include <stdexcept>

#include "fight/ai/AIBalanceInfo.h"

Smartness::Smartness(Behavior behavior) : behavior_(behavior) { SetSmartnessBound(); }

void Smartness::SetSmartnessBound() {
    static constexpr int bounds[][2] = {{0, 0}, {0, 0}, {0, 2}, {0, 4}, {2, 4}, {1, 1}, {2, 2}, {3, 3}, {4, 4}};
    auto& [lowest, highest] = bounds[int(behavior_)];
    min_ = lowest;
    level_ = max_ = highest;
}

void Smartness::SetBounds(const AIBalanceInfo& row, float difficulty) {
    float d = std::clamp(difficulty, 0.0f, 1.0f);
    if (std::min(row.DecisionsToRemember.size(), row.MaxSuccessiveHits.size()) <= std::size_t(max_))
        throw std::invalid_argument("the AI's balance row has no entry for smartness level " + std::to_string(max_));
    if (smartnessImpactingMoves_.empty())
        smartnessImpactingMoves_ = {
            {std::lerp(row.OnAttackLPHitPointsEasy, row.OnAttackLPHitPointsHard, d),
             std::lerp(row.OnDamageByLPHitPointsEasy, row.OnDamageByLPHitPointsHard, d)},
            {std::lerp(row.OnAttackHPHitPointsEasy, row.OnAttackHPHitPointsHard, d),
             std::lerp(row.OnDamageByHPHitPointsEasy, row.OnDamageByHPHitPointsHard, d)},
            {std::lerp(row.OnAttackSPHitPointsEasy, row.OnAttackSPHitPointsHard, d),
             std::lerp(row.OnDamageBySPHitPointsEasy, row.OnDamageBySPHitPointsHard, d)},
        };
    dealingDamageImpactBound_ = std::lerp(row.OnAttackHitPointBoundEasy, row.OnAttackHitPointBoundHard, d);
    takingDamageImpactBound_ = std::lerp(row.OnDamageHitPointBoundEasy, row.OnDamageHitPointBoundHard, d);
    decisionsToRemember_ = row.DecisionsToRemember;
    maxSuccessiveHits_ = row.MaxSuccessiveHits;
}

void Smartness::Impacted(Move move, bool success) {
    const SmartnessImpactingMove& points = smartnessImpactingMoves_.at(std::size_t(move));
    impact_ += success ? points.ImpactWhileDealingDamage : -points.ImpactWhileTakingDamage;
    if (dealingDamageImpactBound_ <= impact_) IncreaseSmartness();
    if (impact_ <= takingDamageImpactBound_) DecreaseSmartness();
}

void Smartness::IncreaseSmartness() {
    if (level_ < max_) ChangeLevel(1);
}
void Smartness::DecreaseSmartness() {
    if (level_ > min_) ChangeLevel(-1);
}
void Smartness::ChangeLevel(int step) {
    level_ += step;
    impact_ = 0;
    OnSmartnessChangeEvent(level_ - step, level_);
}
