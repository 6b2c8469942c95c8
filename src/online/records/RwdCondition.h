#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"

struct QV_ProfileScores;

// A condition that a player must meet, as live events write it: "top;<=;10", "ps.level;<>;10|20".
struct RwdCondition {
    MEMBER_ENUM(eOperator, none = -1, gt, gte, lt, lte, equ, range, max)

    explicit RwdCondition(std::string_view text);
    static std::vector<RwdCondition> ReadAll(std::string_view text);  // separated by "!"; unreadable ones are left out

    // "top": the rank, "per": the rank in percent, "score", "fight", or "ps." and the name of a profile score.
    std::string field;
    eOperator operation = eOperator::none;
    double limit = 0;  // number with which a value is compared; of a range, its lower end
    double limit_min = 0, limit_max = 0;

    bool IsTopRanking() const { return field == "top"; }
    bool IsTopPercent() const { return field == "per"; }
    bool IsScoreRanking() const { return field == "score"; }
    bool IsFight() const { return field == "fight"; }
    bool IsProfileScoreBased() const { return field.starts_with("ps."); }
    bool IsValid() const;
    bool IsEligible(double value) const;
    bool IsEligible(const QV_ProfileScores& scores) const;
};

// A player's results against which conditions are tested. Conditions on unknown values (-1 or null) are skipped.
struct RwdStanding {
    const QV_ProfileScores* profile = nullptr;
    double rank = -1, score = -1;
    std::int64_t totalEntries = -1;
};

// Whether at least one condition is met and none fails. A condition on "fight" can't be tested here: it fails unless
// one before it was met.
bool AreMet(const std::vector<RwdCondition>& conditions, const RwdStanding& standing);
