#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/Ptr.h"

namespace engine {
class Json;
}
class OBUser;

// One past session of a user.
struct OBHistoryRecord {
    Ptr<OBUser> owner, oppn;
    Ptr<OBUser> creator;  // one of the two; none when the service does not say
    std::string result;   // the owner's, as the service wrote it
    std::string sess_id, league_id;
    std::int64_t start_time_timestamp = 0, end_time_timestamp = 0;  // seconds since 1970
    double my_score = -1, oppn_score = -1;
    std::shared_ptr<const engine::Json> my_custom_data, oppn_custom_data;

    static Ptr<OBHistoryRecord> Read(const engine::Json& entry, Ptr<OBUser> owner);
};
