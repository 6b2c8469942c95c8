#pragma once
#include <cstdint>
#include <string>

#include "alliance/economy/AllianceParcels.h"
#include "online/records/QV_Types.h"

class QV_ClanActivityItemRequested;
class QV_Item;
class QV_User;
class RewardItem;
struct ItemRequest;
struct SendItemRequests;

struct AllianceGifts {
    static std::int64_t Room(eCurrency currency);  // free space in the treasury, after the gifts that are on their way
    // Gives money from the player's wallet. `gold` is exchanged for the currency. False if the player lacks the money,
    // or the treasury the room.
    static bool Donate(eCurrency currency, int amount, int gold, AllianceParcels::Done done);
    static std::int64_t Total(eCurrency currency, int amount, int gold);
    // Loyalty that the player gets for this gift. Small gifts add up until they are worth some.
    static std::int64_t Loyalty(eCurrency currency, int amount, int gold);
    // How much more the player must give for more loyalty.
    static std::int64_t MissingForMore(eCurrency currency, int amount, int gold);

    static std::string NameOf(const RewardItem& item);
    static void Store(const QV_Item& item, AllianceParcels::Done done);
    static bool AreAllowed();
    static int MostADay();          // how many gifts a day the player may send; below 0: any number
    static int LeftToday();         // gifts that the player may still send today; below 0: any number
    static std::int64_t DayLeft();  // seconds until the player may send the full number again; 0: now
    static int UnitsAtOnce();       // units that one press on "Give" sends; 0: no more today
    static inline Event<const QV_User& /*to*/, const ItemRequest&, int /*units*/> OnGiven;
    // Loyalty for a gift. Only gifts to members of the player's alliance give some.
    static std::int64_t LoyaltyFor(const QV_User& receiver, const ItemRequest& gift);
    // Buys a gift and sends it. A player who lacks money is first offered some.
    static void Give(Ptr<QV_User> user, const ItemRequest& gift, AllianceParcels::Done done);

    static SendItemRequests RequestFor(const ItemRequest& wanted);
    // The gift that was asked for; null if members can't give this item.
    static const ItemRequest* OfferFor(const QV_ClanActivityItemRequested& asked);
    static int Owned(const ItemRequest& gift);  // how many the player has; giving one of these costs no money
    static void Answer(const QV_ClanActivityItemRequested& asked, AllianceParcels::Done done, int most = 100);
};
