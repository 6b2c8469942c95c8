#pragma once
#include <vector>

#include "online/clan/ClanActivityCalls.h"
#include "online/records/QV_Friends.h"
#include "online/records/SoundList.h"

struct GetPendingGiftRequests {
    static constexpr ServiceCall Way{.type = GET, .path = "gifts/{mode}/{id}/list", .inBackground = true};
    struct Reply {
        SoundList<QV_GiftRequest> requests;
        std::int64_t wait = 0;  // seconds until the player may ask friends again
        FIELDS(requests, wait)
    };
    UserId user;
    int start = 0, limit = 20;
    std::string sort = "asc";
    FIELDS(user, start, limit, sort)
    static void RefreshAll();           // fetches the requests of the player's friends, page by page
    void Keep(const Reply& now) const;  // fetches the next page, too
};
struct SendGiftRequests : SendItemRequests {  // asks the player's friends for an item
    static SendGiftRequests Own(const SendItemRequests& wanted);
    void Keep(const Reply&) const;
};
struct RefuseGiftRequest : ReplyItemRequest {  // the player doesn't want to see this request any more
    static RefuseGiftRequest Own(const std::string& requestId);
    void Keep(const Reply&) const;
    void KeepRefusal(const OBException&) const;
};
// If the call is repeated with the same id, the gift is sent only once.
struct SendGifts {
    static constexpr ServiceCall Way{POST, "gifts/{mode}/{id}/send"};
    using Reply = Done;
    UserId user;
    std::vector<ItemRequestCall::Gift> items;
    std::vector<UserId> to;
    FIELDS(user, items, to)
    static SendGifts Own(const std::string& itemId, const std::string& receiver);
};
