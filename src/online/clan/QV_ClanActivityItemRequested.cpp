#include "online/clan/QV_ClanActivityItemRequested.h"

#include <algorithm>

#include "core/GameClock.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_User.h"

Ptr<QV_Item> QV_ClanActivityItemRequested::Item() const {
    return QV_GlobalInventory::CreateItem(QV_GlobalInventory::GetItemName(itemId), quantity);
}
bool QV_ClanActivityItemRequested::IsMine() const { return user && user->IsMatched(QV_SignedIn::userName); }

bool QV_ClanActivityItemRequested::AddSender(Ptr<QV_User> donor, std::int64_t given, std::int64_t timestamp,
                                             const std::string& giftId) {
    if (!donor || donor->userName.empty() || given <= 0) return false;
    replyTimeStamp = std::max(replyTimeStamp, timestamp);
    auto known = std::find_if(senders.begin(), senders.end(),
                              [&](auto& sender) { return sender.user->IsMatched(donor->userName); });
    if (known == senders.end()) known = senders.insert(known, {donor, 0, timestamp, {}});
    if (std::find(known->idList.begin(), known->idList.end(), giftId) != known->idList.end()) return false;
    known->idList.push_back(giftId);
    known->quantity += given;
    itemsReceived += given;
    return true;
}

void QV_ClanActivityItemRequested::Update() {
    const std::int64_t left = expiryTimeStamp - GameClock::Seconds();
    const bool wasOpen = left > 0 || timeRemaining > 0;
    timeRemaining = wasOpen && !AllItemsReceived() ? std::max<std::int64_t>(left + TimeOffset, 0) : 0;
}
