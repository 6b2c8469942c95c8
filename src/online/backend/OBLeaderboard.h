#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"

class OBUser;

struct LBEntry {
    Ptr<OBUser> user;
    double score = 0;
    std::int64_t rank = 0, rank_friends = 0;
    std::optional<std::int64_t> pos_delta;  // only who took part has one
};

// Rows of a board, in the service's order.
struct OBLeaderboard {
    std::string lb_id;
    std::vector<LBEntry> entries;
    std::int64_t total_entries = 0;
    double total_score = 0;
};
