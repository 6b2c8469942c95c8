#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/Currency.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "online/backend/OBException.h"
#include "online/records/QV_Types.h"
#include "player/items/ItemInfo.h"

// Something that the player gives to the alliance or to another player. The foundation of an alliance is a parcel, too.
struct AllianceParcel {
    std::string id;
    std::string clanId;  // the alliance to whose treasury or store room the gift goes
    Currency money;      // only for gifts of money
    // Receiver, and the service's name of the item; without a receiver, the item goes to the store room.
    std::string userName, item;
    std::vector<Currency> paid;
    // What the player gets for the gift. For a gift of money, the loyalty depends on the sum of all such gifts.
    std::int64_t xp = 0, loyalty = 0;
    std::string request;  // id of the request that this gift answers; `item` is then an id, too
    TextMap founds;       // only for a foundation: the details of the new alliance
    std::string own;      // name of the player's own item, which is returned if the service refuses the gift
    FIELDS(id, clanId, money, userName, item, paid, xp, loyalty, request, founds, own)
    static ItemInfo ItemOf(const std::string& name);  // one unit of the item with this name
    // Whether it counts as a gift to another player. The free units of a bought gift don't.
    bool IsPresent() const { return !userName.empty() && (!paid.empty() || !own.empty()); }
};

// Gifts (parcels) on their way to an alliance or a player. The price is taken and the gift is saved in one step. Only
// then is it sent, always with the same id, so that the service takes it only once. If the service refuses it, the
// price is paid back.
class AllianceParcels : public engine::Tracked {
public:
    static inline Event<> OnArrivedEvent;  // the service has taken a gift, or has founded an alliance
    enum Outcome { Arrived, Refused, OnItsWay /*no answer yet; it is sent again by itself*/ };
    // Tells what has become of a parcel, such as a gift, when nobody waits for the answer any more, for example after a
    // restart of the game.
    static inline Event<const AllianceParcel&, Outcome> OnLateEnd;
    using Done = Callback<Outcome>;

    ~AllianceParcels() { ExpireMark(); }
    // The caller must have taken the price from the wallet in the same frame.
    void Send(AllianceParcel parcel, Done done);
    // Founds an alliance, and takes the price from the wallet. If an earlier try has had no answer, that one is
    // continued without a second payment.
    void Found(const TextMap& alliance, const Currency& price, Done done);
    bool IsFounding() const { return Founding() != nullptr; }
    const OBException& Refusal() const { return refusal_; }
    bool IsEmpty() const { return saved_.parcels.empty(); }
    std::int64_t Given(eCurrency currency) const;  // sum of all gifts to treasuries, even those on their way
    std::int64_t OnWay(const std::string& clanId, eCurrency currency) const;  // money on its way to that treasury
    int GiftsSentToday() const;        // gifts to other players; the count returns to 0 some time after the last one
    std::int64_t GiftDayLeft() const;  // seconds until the count of gifts returns to 0
    void Update();
    void Load(const std::string& saved);
    std::string Pack() const;

private:
    const AllianceParcel* Founding() const;
    void Deliver(const AllianceParcel& parcel);
    void End(const std::string& id, Outcome outcome);
    void Tell(const std::string& id, Outcome outcome);

    struct Saved {
        std::vector<AllianceParcel> parcels;
        int GiftsSentToday = 0;
        std::int64_t SavedTimeForLastGiftSent = 0;
        OrderedMap<eCurrency, std::int64_t> given;  // gifts to treasuries, without those on their way
        FIELDS(parcels, GiftsSentToday, SavedTimeForLastGiftSent, given)
    };
    void Reward(const AllianceParcel& parcel);
    std::int64_t CountGiven(const Currency& money);  // returns the loyalty that the money brings
    static void GiveBack(const AllianceParcel& parcel);
    int Counted() const;
    Saved saved_;
    OrderedMap<std::string, Done> waiting_;  // who waits for the outcome of a gift, by its id
    OBException refusal_;
    std::int64_t nextTry_ = 0;
};
