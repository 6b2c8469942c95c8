#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"

namespace engine {
class Json;
}
class OBUser;

ENUM(SessionResult, WIN, LOSS, TIE)

// A fight that the service holds. The scores name their users, the one who posted it first.
struct OBSession {
    struct RoundScore {
        Ptr<OBUser> user;
        double score = 0;
        SessionResult result = SessionResult::TIE;
        std::shared_ptr<const engine::Json> extra_data;  // what that side attached
    };
    std::string sess_id, league_id;
    Ptr<OBUser> user, current_initiator;
    std::vector<RoundScore> round_scores;
    std::int64_t start_time_timestamp = 0, end_time_timestamp = 0;
    std::shared_ptr<const engine::Json> attribs;
    bool temporary = false;  // counts for boards, but stays out of the histories

    // Outcomes: Events::Sessions. The query may narrow the search by names that the service's rules know.
    using Texts = OrderedMap<std::string, std::string>;
    static void FindRandomOpponents(Ptr<OBUser> user, int limit, const Texts& query, const std::string& tag);
    // Posts this finished fight: the first score is that of `user`, the second that of the other side.
    void SendCompleted(const Texts& attached, const std::string& tag) const;
};

namespace Events {
struct Sessions {
    static inline Answer<const std::vector<Ptr<OBUser>>&> OnRandomOppnsFound;
    static inline Answer<const OBSession&> OnNewCompletedSessionSent;
    static inline Refusal OnRandomOppnSearchFailed, OnNewCompletedSessionFailed;
};
}  // namespace Events
