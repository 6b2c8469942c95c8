/*
 * Reads a group's id and conditions from its JSON block.
 */
#include "online/records/GroupConfig.h"

#include "engine/base/Json.h"

GroupConfig::GroupConfig(const Json& block)
    : group_id(block["id"].Text()), conditions(RwdCondition::ReadAll(block["cond"].Text())) {}
