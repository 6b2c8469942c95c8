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

// Something that the player gives to his alliance or to another player, or an alliance that he founds.
struct AllianceParcel {
    std::string id;                    // the service knows it by this one
    std::string clanId;                // of the alliance whose treasury gets the money,
    Currency money;                    // or
    std::string userName, item;        // who gets what, by the service's name of the item; nobody: the store room
    std::vector<Currency> paid;        // what it has cost the player
    std::int64_t xp = 0, loyalty = 0;  // that he gains by it; for money the sum of all that he gave counts
    std::string request;               // of a member, that it answers; then the item goes by its id
    TextMap founds;                    // what the new alliance is to be
    std::string own;                   // what of his own things it is, by its name; he gets it back when it is refused
    FIELDS(id, clanId, money, userName, item, paid, xp, loyalty, request, founds, own)
    static ItemInfo ItemOf(const std::string& name);  // one of it, by the service's name
    // To another player. Further units of one come along, and count for nothing.
    bool IsPresent() const { return !userName.empty() && (!paid.empty() || !own.empty()); }
};

// What is on its way. It leaves the player's wallet and is written into his save in one step, and only then sent,
// always under the same id. So it arrives exactly once, whenever the program ends or the answer stays away: what isn't
// confirmed is sent again, also by the next run, and what the service refuses is paid back.
class AllianceParcels : public engine::Tracked {
public:
    static inline Event<> OnArrivedEvent;  // one has, and the player has got his loyalty for it
    enum Outcome { Arrived, Refused, OnItsWay /*no answer yet; it is sent again by itself*/ };
    static inline Event<const AllianceParcel&, Outcome> OnLateEnd;  // of what the player has heard to be on its way
    using Done = Callback<Outcome>;

    ~AllianceParcels() { ExpireMark(); }
    // The price has been taken from the wallet just now, in this very frame.
    void Send(AllianceParcel parcel, Done done);
    // The price comes from the wallet, unless an earlier try has had no answer: this one goes on with it.
    void Found(const TextMap& alliance, const Currency& price, Done done);
    bool IsFounding() const { return Founding() != nullptr; }  // whether it worked is not known yet
    const OBException& Refusal() const { return refusal_; }    // of the last one that was refused
    bool IsEmpty() const { return saved_.parcels.empty(); }
    std::int64_t Given(eCurrency currency) const;  // to treasuries, ever, with what is on its way
    std::int64_t OnWay(const std::string& clanId, eCurrency currency) const;  // of money, to that treasury
    int GiftsSentToday() const;        // to other players; the count ends a while after the last one
    std::int64_t GiftDayLeft() const;  // seconds until they count no more
    void Update();                     // often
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
        Currencies given;  // to treasuries, and arrived
        FIELDS(parcels, GiftsSentToday, SavedTimeForLastGiftSent, given)
    };
    void Reward(const AllianceParcel& parcel);
    std::int64_t CountGiven(const Currency& money);  // returns the loyalty that it brings
    static void GiveBack(const AllianceParcel& parcel);
    int Counted() const;
    Saved saved_;
    OrderedMap<std::string, Done> waiting_;  // by id
    OBException refusal_;
    std::int64_t nextTry_ = 0;
};
