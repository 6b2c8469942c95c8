#pragma once
#include <cstdint>
#include <string>

#include "engine/base/JsonForward.h"
#include "online/records/QV_Types.h"

class QV_ClanActivityItemRequested;
class QV_User;

ENUM(ActivityType, NONE, CLAN_JOINED, CLAN_LEFT, CLAN_MEMBER_PROMOTED, CLAN_MEMBER_DEMOTED, CLAN_OWNERSHIP_TRANSFER,
     CLAN_MEMBER_REMOVED, CLAN_EVENT_START, CLAN_EVENT_END, CLAN_MSG, CLAN_MATCH_SUMMARY, CLAN_REWARD_SUMMARY,
     GIFT_REQUESTED, GIFT_RECEIVED, CLAN_USER_MSG, CLAN_INFO_UPDATED, CLAN_CUSTOM_MSG, MAX)

class QV_ClanActivity {
public:
    std::string id;
    ActivityType activityType = ActivityType::NONE;
    Ptr<QV_User> user;                    // the user who caused the event, or who was removed
    std::int64_t creationTimeStamp = 0;   // seconds since 1970
    std::int64_t refreshedTimeStamp = 0;  // of an item request: time of the latest gift, or of the request itself
    bool bIsNew = false;                  // the event happened after the player signed in and joined
    bool IsMine = false;
    bool isRead = false;  // the player has seen the entry on a page

    // The user who joined, left, was removed, promoted or demoted, became the owner, or requests items. In other
    // entries, the same as `user`.
    Ptr<QV_User> about;
    Ptr<QV_User> by;  // the user who accepted, removed, promoted or demoted `about`; or the previous owner
    // `role` of `about`: afterwards, or at the end of the membership. `prevRole`: before. After a change of owner,
    // `prevRole` is what `by` is now.
    ::ClanRole role = ::ClanRole::none, prevRole = ::ClanRole::none;
    std::string message;  // the text of a message, or the data of an event that began or ended
    std::string tag;      // a mark that the sender has added
    Ptr<QV_ClanActivityItemRequested> request;

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    bool IsCreatedByMe() const;
    bool IsActivityUser(const std::string& userName) const;

private:
    void ReadMembership(const engine::Json& told);
    void ReadRequest(const engine::Json& told);
};
