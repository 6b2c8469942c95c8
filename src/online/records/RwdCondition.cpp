#include "online/records/RwdCondition.h"

#include <cmath>

#include "engine/base/Text.h"
#include "online/records/QV_ProfileScores.h"

RwdCondition::RwdCondition(std::string_view text) {
    static const std::pair<std::string_view, eOperator> signs[] = {{">", eOperator::gt},   {">=", eOperator::gte},
                                                                   {"<", eOperator::lt},   {"<=", eOperator::lte},
                                                                   {"==", eOperator::equ}, {"<>", eOperator::range}};
    std::vector<std::string> parts = Split(text, ';');
    field = Trim(parts[0]);
    if (parts.size() < 3) return;
    std::vector<std::string> bounds = Split(parts[2], '|');
    auto low = engine::ReadDouble(Trim(bounds[0])), high = engine::ReadDouble(Trim(bounds[bounds.size() > 1]));
    if (!low || !high) return;
    for (auto& [sign, meaning] : signs)
        if (Trim(parts[1]) == sign) operation = meaning;
    limit = *low;
    if (operation == eOperator::range && bounds.size() > 1) limit_min = *low, limit_max = *high;
}

std::vector<RwdCondition> RwdCondition::ReadAll(std::string_view text) {
    std::vector<RwdCondition> conditions;
    for (const std::string& part : Split(text, '!'))
        if (RwdCondition condition(part); condition.IsValid()) conditions.push_back(std::move(condition));
    return conditions;
}

bool RwdCondition::IsValid() const {
    return operation != eOperator::none &&
           (IsTopRanking() || IsScoreRanking() || IsTopPercent() || IsProfileScoreBased() || IsFight());
}

bool RwdCondition::IsEligible(double value) const {
    switch (operation) {
        case eOperator::none:
            return true;
        case eOperator::gt:
            return value > limit;
        case eOperator::gte:
            return value >= limit;
        case eOperator::lt:
            return value < limit;
        case eOperator::lte:
            return value <= limit;
        case eOperator::equ:
            return value == limit;
        case eOperator::range:
            return limit_min <= value && value <= limit_max;
        case eOperator::max:
            break;
    }
    return false;
}
bool RwdCondition::IsEligible(const QV_ProfileScores& scores) const {
    auto value = scores.Find(engine::Replace(field, "ps.", ""));
    return value && IsEligible(*value);
}

bool AreMet(const std::vector<RwdCondition>& conditions, const RwdStanding& standing) {
    const auto& [profile, rank, score, totalEntries] = standing;
    bool holds = false;
    for (const RwdCondition& condition : conditions) {
        if (condition.IsTopRanking()) {
            if (rank == -1) continue;
            holds = condition.IsEligible(rank);
        } else if (condition.IsTopPercent()) {
            if (rank == -1 || totalEntries <= 0) continue;
            // Multiplied first, so that rounding can't turn 7 of 50 into 15 % instead of 14 %.
            holds = condition.IsEligible(std::ceil(std::trunc(rank) * 100 / double(totalEntries)));
        } else if (condition.IsScoreRanking()) {
            if (score == -1) continue;
            holds = condition.IsEligible(score);
        } else if (condition.IsProfileScoreBased()) {
            if (!profile) continue;
            holds = condition.IsEligible(*profile);
        }
        if (!holds) return false;
    }
    return holds;
}
