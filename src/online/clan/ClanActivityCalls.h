/*
 * Describes the calls that read an alliance's activities, post one, ask for items and give them.
 * Each Way holds the method and path, and the FIELDS lists name the members that belong to the
 * call. The Own functions fill these structs by position, so the members' order must not change
 * without them.
 */
#pragma once
#include <cstdint>
#include <vector>

#include "online/clan/ClanCalls.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/records/SoundList.h"

struct GetClanActivities {
    static constexpr ServiceCall Way{
        .type = GET, .path = "groups/clan/{clanId}/activities", .answer = "activities", .inBackground = true};
    using Reply = SoundList<QV_ClanActivity>;
    std::string clanId;
    std::int64_t since = 0;  // seconds since 1970
    // Asks for one page: up to 50 activities from the first on, unless the caller sets another
    // limit.
    int start = 0, limit = 50;
    FIELDS(clanId, start, limit, since)
};

struct PostClanActivity : ClanCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/activities"};
    using Reply = Done;
    std::string type;
    // Holds customData, and a tag if there is one; ActivityReader reads both back under the same
    // names.
    TextObject extra_data;
    FIELDS_OF(ClanCall, type, extra_data)
    static PostClanActivity Own(ActivityType type, const std::string& customData, const std::string& tag);
    void Keep(const Reply&) const;
};

// Shared by asking and giving: both name a user and a list of items, and both report alliance news
// when accepted.
struct ItemRequestCall {
    using Reply = Done;
    struct Units {
        std::string item;
        std::int64_t quantity = 1;
        // Stays empty when the player asks for items.
        std::string request_id;  // the request that the gift answers
        FIELDS(item, quantity, request_id)
    };
    struct Gift {
        bool processed = false, auto_process = true;
        Units item;
        FIELDS(processed, auto_process, item)
    };
    UserId user;
    std::vector<Gift> items;
    FIELDS(user, items)
    void Keep(const Reply&) const;
};
struct SendItemRequests : ItemRequestCall {
    static constexpr ServiceCall Way{POST, "gifts/{mode}/{id}/request/new"};
    std::int64_t expiry = 0;  // seconds for which the request stays open
    std::string request_from = "clan";
    FIELDS_OF(ItemRequestCall, expiry, request_from)
    static SendItemRequests Own(const std::string& itemId, std::int64_t quantity, std::int64_t seconds);
};
// Gives one unit in all, even if the call is repeated with the same id.
struct ReplyItemRequest : ItemRequestCall {
    static constexpr ServiceCall Way{POST, "gifts/{mode}/{id}/request/reply"};
    // ReplyItemRequest::Own sets only the id, so its answer is always "accept".
    std::string request_id, resp = "accept";
    FIELDS_OF(ItemRequestCall, request_id, resp)
    static ReplyItemRequest Own(const std::string& requestId, const std::string& itemId);
};
