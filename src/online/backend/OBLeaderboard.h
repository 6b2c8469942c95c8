#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"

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
    std::int64_t total_entries = -1;  // below 0: the service did not tell
    double total_score = -1;

    // Outcomes: Events::Leaderboards. The parameters choose one part of a divided board.
    static constexpr int NoBoard = -11002;  // the code of a failure
    using Params = OrderedMap<std::string, std::string>;
    static void Fetch(const std::string& id, int limit, const Params& params, const std::string& tag);
    static void FetchWithOwn(Ptr<OBUser> user, const std::string& id, int limit, const Params& params,
                             const std::string& tag);
    static void FetchOwn(Ptr<OBUser> user, const std::string& id, const Params& params, const std::string& tag);
    struct Window {
        int top = 10, limit = 5, higher = -1, lower = -1;  // below 0: as the service likes
    };
    static void FetchNearby(Ptr<OBUser> user, const std::string& id, const Window& window, const Params& params,
                            const std::string& tag);
    static void Clear(const std::string& id, std::optional<double> resetTo, const Params& params,
                      const std::string& tag);
};

namespace Events {
struct Leaderboards {
    static inline Answer<const OBLeaderboard&> OnGlobalLBRetrieved;
    static inline Answer<const LBEntry& /*own*/, const OBLeaderboard& /*all*/, const OBLeaderboard& /*friends*/>
        OnUserLBRetrieved;
    static inline Answer<const LBEntry& /*own*/, const OBLeaderboard& /*without rows*/> OnUserLBEntryRetrieved;
    static inline Answer<const LBEntry& /*own*/, const OBLeaderboard& /*near*/, const OBLeaderboard& /*top*/>
        OnUserLBNearbyEntriesRetrieved;
    static inline Answer<const std::string& /*board*/> OnClearLBSuccess;
    static inline Refusal OnGlobalLBFailed, OnUserLBFailed, OnUserLBEntryFailed, OnUserLBNearbyEntriesFailed,
        OnClearLBFailed;
};
}  // namespace Events
