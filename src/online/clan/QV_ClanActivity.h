#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

namespace engine {
class Json;
class JsonReader;
struct JsonNode;
}  // namespace engine
class QV_Clan;
class QV_ClanActivityItemRequested;
class QV_User;

ENUM(ActivityType, NONE, CLAN_JOINED, CLAN_LEFT, CLAN_MEMBER_PROMOTED, CLAN_MEMBER_DEMOTED, CLAN_OWNERSHIP_TRANSFER,
     CLAN_MEMBER_REMOVED, CLAN_EVENT_START, CLAN_EVENT_END, CLAN_MSG, CLAN_MATCH_SUMMARY, CLAN_REWARD_SUMMARY,
     GIFT_REQUESTED, GIFT_RECEIVED, CLAN_USER_MSG, CLAN_INFO_UPDATED, CLAN_CUSTOM_MSG, MAX)

// Something that happened in the player's alliance.
class QV_ClanActivity {
public:
    std::string id;
    ActivityType activityType = ActivityType::NONE;
    Ptr<QV_User> user;                    // who brought it about: a member's own record, as long as he is one
    std::int64_t creationTimeStamp = 0;   // seconds since 1970
    std::int64_t refreshedTimeStamp = 0;  // of an item request: of the latest gift
    bool bIsNew = false;                  // it came since the player's login
    bool IsMine = false;                  // it is about the player
    bool isRead = false;                  // he has seen it on a page

    // What it tells, by its type; the rest is empty.
    Ptr<QV_User> about;  // who joined, left, was removed, promoted or demoted, is the new owner, asks for items
    Ptr<QV_User> by;     // who accepted, removed, promoted or demoted him; the owner before
    ::ClanRole role = ::ClanRole::none, prevRole = ::ClanRole::none;  // of `about`, from then on and before
    std::string message;  // what was said; the data of an event that began or ended
    std::string tag;      // of who posted it
    Ptr<QV_ClanActivityItemRequested> request;

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    bool IsCreatedByMe() const;
    bool IsActivityUser(const std::string& userName) const;

private:
    void ReadMembership(const engine::Json& told);
    void ReadRequest(const engine::Json& told);
};
