#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Fields.h"

// An item of the service's catalogue. The fields have the names of the wire; ids are 32 digits.
struct OBInventoryItem {
    using Texts = OrderedMap<std::string, std::string>;
    using Amounts = OrderedMap<std::string, double>;
    static constexpr std::int64_t INFINITE = -1;

    std::string id, name, description, type;
    std::int64_t level = 1;
    std::string status;
    Texts location;
    Amounts costs;
    std::int64_t total_units = INFINITE, available_units = INFINITE, default_distrib_units = 1;
    Texts attribs, related_items;
    std::vector<std::string> parents;
    Texts children, targets;
    Amounts timers;
    Texts assets, progression;
    std::int64_t max_transfer_units = INFINITE;
    Amounts transfer_rewards;
    FIELDS(id, name, description, type, level, status, location, costs, total_units, available_units,
           default_distrib_units, attribs, related_items, parents, children, targets, timers, assets, progression,
           max_transfer_units, transfer_rewards)

    const std::string& IdToString() const { return id; }
};

// An item as a user holds it.
struct OBUserInventoryItem : OBInventoryItem {
    std::int64_t units = 0;
    OrderedMap<std::string, std::int64_t> resources;
    bool blocked = false;
    std::string block_reason;
    Texts running_timers;
    FIELDS_OF(OBInventoryItem, units, resources, blocked, block_reason, running_timers)
};
