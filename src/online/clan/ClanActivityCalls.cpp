/*
 * Fills calls with the signed-in player's data, and reports alliance news once the service has
 * accepted them.
 */
#include "online/clan/ClanActivityCalls.h"

#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/service/OtherGames.h"

PostClanActivity PostClanActivity::Own(ActivityType type, const std::string& customData, const std::string& tag) {
    PostClanActivity call{ClanCall::Own(), std::string(engine::NameOf(type)), {{"customData", customData}}};
    // An empty tag is left out of the call altogether.
    if (!tag.empty()) call.extra_data["tag"] = tag;
    return call;
}
void PostClanActivity::Keep(const Reply&) const { OtherGames::OnClanNews(); }

SendItemRequests SendItemRequests::Own(const std::string& itemId, std::int64_t quantity, std::int64_t seconds) {
    // A new request answers no other, so its request_id is empty.
    return {{QV_SignedIn::Me(), {{.item = {itemId, quantity, ""}}}}, seconds};
}
ReplyItemRequest ReplyItemRequest::Own(const std::string& requestId, const std::string& itemId) {
    // The request's id goes both into the item and into the call itself.
    return {{QV_SignedIn::Me(), {{.item = {itemId, 1, requestId}}}}, requestId};
}
void ItemRequestCall::Keep(const Reply&) const { OtherGames::OnClanNews(); }
