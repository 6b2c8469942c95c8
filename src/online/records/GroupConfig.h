#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/records/RwdCondition.h"

namespace engine {
class Json;
}

// One of the groups into which a live event divides its players, and who belongs to it.
struct GroupConfig {
    explicit GroupConfig(const engine::Json& block);
    std::string group_id;
    std::vector<RwdCondition> conditions;

    // Whether a condition holds and none fails. Those on a rank or score of -1, on a board without entries or on
    // missing profile scores are passed over.
    bool IsEligible(const QV_ProfileScores* scores, double rank, double score, std::int64_t totalEntries) const;
};
