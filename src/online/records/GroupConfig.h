#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonForward.h"
#include "online/records/RwdCondition.h"

// One of the groups into which a live event divides its players.
struct GroupConfig {
    explicit GroupConfig(const engine::Json& block);
    std::string group_id;
    std::vector<RwdCondition> conditions;

    bool IsEligible(const RwdStanding& standing) const { return AreMet(conditions, standing); }
};
