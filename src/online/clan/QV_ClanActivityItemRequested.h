#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/records/QV_Types.h"

class QV_Item;
class QV_User;

// A member asks his alliance for units of an item, and what he got so far.
class QV_ClanActivityItemRequested {
public:
    struct Sender {  // who gave
        Ptr<QV_User> user;
        std::int64_t quantity = 0;
        std::int64_t lastTimestamp = 0;   // of his first gift
        std::vector<std::string> idList;  // of the gifts that were counted
    };
    static constexpr std::int64_t TimeOffset = 30;  // seconds that an open one stays so after its end

    std::string id;
    Ptr<QV_User> user;  // who asks
    std::string itemId;
    std::int64_t quantity = 0;                                                   // that he wants
    std::int64_t requestTimeStamp = 0, expiryTimeStamp = 0, replyTimeStamp = 0;  // an expiry of 0: never
    std::int64_t itemsReceived = 0, timeRemaining = 0;
    std::vector<Sender> senders;

    Ptr<QV_Item> Item() const;  // what is asked for; none while the catalogue doesn't have it
    bool IsExpired() const { return expiryTimeStamp > 0 && timeRemaining < 1; }
    bool AllItemsReceived() const { return itemsReceived >= quantity; }
    bool IsValid() const { return quantity > 0 && !IsExpired() && !AllItemsReceived(); }  // open still
    bool IsMine() const;
    bool CanDonate() const { return IsValid() && !IsMine(); }  // what he hasn't got he buys
    // Counts a gift once; false when it was counted before.
    bool AddSender(Ptr<QV_User> donor, std::int64_t quantity, std::int64_t timestamp, const std::string& giftId);
    void Update();  // the countdown
};
