#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Dates.h"
#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"

namespace engine {
class Json;
}
class OBUser;

struct OBLeagueConfig {
    std::string config_type;
    std::shared_ptr<const engine::Json> config_data;  // a list
};

// A league as the service tells it.
struct OBLeague {
    static constexpr int NoData = -60001, NoSegment = -2222;  // codes of failures: there is nothing of that league

    std::string league_id, name, description;
    DateTime start_time, end_time;
    std::int64_t start_time_timestamp = 0, end_time_timestamp = 0;  // seconds since 1970
    std::int64_t remaining_time = -1;                               // -2: not begun, -1: over
    std::vector<OBLeagueConfig> configs;

    static OBLeague Read(const engine::Json& league);  // throws when something needed is missing

    // Outcomes: Events::Leagues.
    static void FetchRunning(Ptr<OBUser> user, const std::string& tag);
    static void FetchFuture(Ptr<OBUser> user, int start, int limit, const std::string& tag);
    static void FetchDetails(const std::string& leagueId, const std::string& tag);
    // With a clan it is the clan that joins, in the user's name.
    static void Join(const std::string& leagueId, Ptr<OBUser> user, const std::string& clanId, const std::string& tag);
};

// The part of a league's players, or alliances, that compete with each other.
struct OBLeagueSegmentInfo {
    std::string segment_id, event_id, segment_hint;
    bool is_full = false, of_clans = false;
    DateTime created_at;
    std::vector<Ptr<OBUser>> users;
    std::vector<std::shared_ptr<const engine::Json>> clans;

    static OBLeagueSegmentInfo Read(const engine::Json& segment);
};

namespace Events {
struct Leagues {
    static inline Answer<const std::vector<OBLeague>&> OnRunningLeaguesRetrieved, OnFutureLeaguesRetrieved;
    static inline Answer<const OBLeague&> OnLeagueDetailsRetrieved;
    static inline Answer<const OBLeagueSegmentInfo&> OnLeagueJoined;
    static inline Refusal OnRunningLeaguesRequestFailed, OnFutureLeaguesRequestFailed, OnLeagueDetailsRetrievalFailed,
        OnLeagueJoinFailed;
};
}  // namespace Events
