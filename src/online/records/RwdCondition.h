#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"

struct QV_ProfileScores;

// What a player must reach, as live events write it: "top;<=;10", "ps.level;<>;10|20".
struct RwdCondition {
    MEMBER_ENUM(eOperator, none = -1, gt, gte, lt, lte, equ, range, max)

    explicit RwdCondition(std::string_view text);
    static std::vector<RwdCondition> ReadAll(std::string_view text);  // joined by "!"; those without sense are left out

    std::string field;  // "top": the rank, "per": the same in percent, "score", "fight", or "ps." and a profile score
    eOperator operation = eOperator::none;
    double limit = 0;                     // exact, however large; what pages name: of a range where it begins
    double limit_min = 0, limit_max = 0;  // of a range, which includes them

    bool IsTopRanking() const { return field == "top"; }
    bool IsTopPercent() const { return field == "per"; }
    bool IsScoreRanking() const { return field == "score"; }
    bool IsFight() const { return field == "fight"; }
    bool IsProfileScoreBased() const { return field.starts_with("ps."); }
    bool IsValid() const;
    bool IsEligible(double value) const;
    bool IsEligible(const QV_ProfileScores& scores) const;
};

// Where a player stands when conditions are tested. What is -1, or none, is not known: conditions on it are passed
// over.
struct RwdStanding {
    const QV_ProfileScores* profile = nullptr;
    double rank = -1, score = -1;
    std::int64_t totalEntries = -1;
};

// Whether a condition holds and none fails. One on anything else ("fight") can't be tested here: it fails
// before the first that holds, and changes nothing behind it.
bool AreMet(const std::vector<RwdCondition>& conditions, const RwdStanding& standing);
