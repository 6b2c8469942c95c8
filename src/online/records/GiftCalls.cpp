/*
 * Keeps the list of friends' wishes for items in step with the service, and builds the calls for
 * asking, refusing and giving. Each Own makes a call for the signed-in player, and each Keep drops
 * an answer that belongs to another user. A refused wish leaves the local list once the service
 * has agreed, while an error leads to a new fetch.
 */
#include "online/records/GiftCalls.h"

#include <cstdlib>

#include "core/GameClock.h"
#include "engine/base/Log.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/service/QV_AsyncChat.h"

void GetPendingGiftRequests::RefreshAll() {
    if (QV_ServerLayer::IsGiftingEnabled) AskService(GetPendingGiftRequests{QV_SignedIn::Me()});
}
void GetPendingGiftRequests::Keep(const Reply& now) const {
    if (!SameFields(user, QV_SignedIn::Me())) return;
    QV_GiftRequests& known = QV_GiftRequests::Own();
    const int count = now.requests.told;
    for (auto& request : now.requests) Log::Debug("Online", "the wish {} has come", request->id);
    // The service gives a span, but the game keeps a point in time, with 0 for no wait. At clock
    // 1000 a wait of 60 gives 1060; an answer at 1011 with a wait of 50 gives 1061, so 1060 stays.
    const std::int64_t mayAskAt = now.wait > 0 ? GameClock::Seconds() + now.wait : 0;
    // A difference of a second only means that the answer was slower.
    if (std::abs(mayAskAt - known.mayAskAt) > 1) known.mayAskAt = mayAskAt;
    if (known.requestList.AddPage(start, now.requests, count, count < limit)) QV_Friends::OnChangedEvent();
    // A page shorter than the limit is the last one.
    if (count >= limit) AskService(GetPendingGiftRequests{user, start + count, limit, sort});
}

SendGiftRequests SendGiftRequests::Own(const SendItemRequests& wanted) {
    SendGiftRequests call{wanted};
    call.request_from = "friends";
    if (!QV_ServerLayer::IsGiftingEnabled) call.user = {};  // a call without a user isn't sent
    return call;
}
void SendGiftRequests::Keep(const Reply&) const {
    if (!SameFields(user, QV_SignedIn::Me())) return;
    GetPendingGiftRequests::RefreshAll();
    for (auto& friends : QV_Friends::Own().friendList) QV_AsyncChat::Ring(friends->userName);
}

RefuseGiftRequest RefuseGiftRequest::Own(const std::string& requestId) {
    return {{{QV_SignedIn::Me(), {}}, requestId, "deny"}};
}
void RefuseGiftRequest::Keep(const Reply&) const {
    if (SameFields(user, QV_SignedIn::Me())) QV_GiftRequests::Own().Remove(request_id);
}
void RefuseGiftRequest::KeepRefusal(const OBException&) const {
    if (SameFields(user, QV_SignedIn::Me())) GetPendingGiftRequests::RefreshAll();
}

SendGifts SendGifts::Own(const std::string& itemId, const std::string& receiver) {
    return {QV_SignedIn::Me(), {{.item = {itemId, 1, ""}}}, {{"username", receiver}}};
}
