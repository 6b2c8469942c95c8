#pragma once
#include <cstdint>
#include <string>

#include "online/clan/QV_ClanActivity.h"

namespace engine {
class Json;
}

// Reads what the service says of one activity. For the records' own sources.
class ActivityReader {
public:
    ActivityReader(const OBActivityRecord& record, const QV_Clan& clan);
    ActivityType Type() const { return type_; }
    std::string RequestId() const;
    void Fill(QV_ClanActivity& activity);

    struct Donation {  // that it tells of
        Ptr<QV_User> donor;
        std::int64_t quantity = 0, time = 0;
        bool counted = false;  // for the first time
    };
    const Donation& Gift() const { return gift_; }

private:
    Ptr<QV_User> Member(const std::string& userName) const;  // the member's record, or one of that name
    Ptr<QV_User> Named(const char* key) const;               // {"id": name}
    Ptr<QV_User> Described(const engine::Json& user) const;  // {"attribs": ...}
    ::ClanRole Role(const char* key) const;
    void FillMembership(QV_ClanActivity& activity) const;
    void FillRequest(QV_ClanActivity& activity);

    const OBActivityRecord& record_;
    const engine::Json& extra_;
    const QV_Clan& clan_;
    ActivityType type_;
    Donation gift_;
};
