#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/records/QV_Types.h"

class QV_Item;
class QV_User;

// A member's request for units of an item, and the units received so far.
class QV_ClanActivityItemRequested {
public:
    struct Sender {
        Ptr<QV_User> user;
        std::int64_t quantity = 0;
        std::int64_t lastTimestamp = 0;  // time of this member's first gift
        std::vector<std::string> idList;
    };
    static constexpr std::int64_t TimeOffset = 30;  // seconds for which an open request can be answered after its end

    std::string id;
    Ptr<QV_User> user;
    std::string itemId;
    std::int64_t quantity = 0;
    std::int64_t requestTimeStamp = 0, expiryTimeStamp = 0, replyTimeStamp = 0;  // an expiry of 0: never
    std::int64_t itemsReceived = 0, timeRemaining = 0;
    std::vector<Sender> senders;

    Ptr<QV_Item> Item() const;  // null if the catalogue lacks the requested item
    bool IsExpired() const { return expiryTimeStamp > 0 && timeRemaining < 1; }
    bool AllItemsReceived() const { return itemsReceived >= quantity; }
    bool IsValid() const { return quantity > 0 && !IsExpired() && !AllItemsReceived(); }
    bool IsMine() const;
    bool CanDonate() const { return IsValid() && !IsMine(); }  // also true if the player has no such item
    // Counts a gift. Returns false if it was counted before, or if it gives nothing.
    bool AddSender(Ptr<QV_User> donor, std::int64_t quantity, std::int64_t timestamp, const std::string& giftId);
    void Update();
};
