#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"
#include "progression/alliance/economy/AllianceParcels.h"

class QV_ClanActivityItemRequested;
class QV_Item;
class QV_User;
class RewardItem;
struct ItemRequest;
struct SendItemRequests;

// What the player gives away: money to his alliance, things to other players.
struct AllianceGifts {
    static std::int64_t Room(eCurrency currency);  // in the treasury, with what is on its way there
    // The price comes from the player's wallet, `gold` in place of as much as it buys. False when he lacks something.
    static bool Donate(eCurrency currency, int amount, int gold, AllianceParcels::Done done);
    static std::int64_t Total(eCurrency currency, int amount, int gold);           // that the treasury gets
    static std::int64_t Loyalty(eCurrency currency, int amount, int gold);         // that he gains: small gifts add up
    static std::int64_t MissingForMore(eCurrency currency, int amount, int gold);  // money, until he gains the next one

    static std::string NameOf(const RewardItem& item);                   // in the service's catalogue
    static void Store(const QV_Item& item, AllianceParcels::Done done);  // one of the player's own, for his alliance
    static bool AreAllowed();                                            // to him at all
    static int MostADay();          // gifts to others, by his rank in his alliance; below 0: any number
    static int LeftToday();         // gifts that he may still send; below 0: any number
    static std::int64_t DayLeft();  // seconds until he may send all of them again; 0: he may
    static int UnitsAtOnce();       // that one press sends, as the makers' rules say; 0: none today
    static inline Event<const QV_User& /*to*/, const ItemRequest&, int /*units*/> OnGiven;  // it is sent
    // Only gifts to members of his own alliance are loyal to it.
    static std::int64_t LoyaltyFor(const QV_User& receiver, const ItemRequest& gift);
    // Who lacks money is offered some; nothing is sent then.
    static void Give(Ptr<QV_User> user, const ItemRequest& gift, AllianceParcels::Done done);

    // Members ask their alliance for things, and each gives one of them.
    static SendItemRequests RequestFor(const ItemRequest& wanted);
    static const ItemRequest* OfferFor(const QV_ClanActivityItemRequested& asked);  // none for what nobody can give
    static int Owned(const ItemRequest& gift);  // by the player: one of these goes, and costs him nothing
    static void Answer(const QV_ClanActivityItemRequested& asked, AllianceParcels::Done done, int most = 100);
};
