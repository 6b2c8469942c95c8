#pragma once
#include <cstdint>
#include <vector>

#include "economy/Currency.h"
#include "online/records/QV_Types.h"

class QV_Clan;
class QV_User;

struct WalletDonation {
    Ptr<QV_User> member;
    Currencies m_Credit;                // what he gave
    std::int64_t m_donationCredit = 0;  // what that is worth in gold
};

// What went into an alliance's treasury this week, and out of it. Weeks have a fixed length; the game's variables say
// when the first one began.
struct MemberDonationStats {
    std::vector<WalletDonation> m_MemberDonationList;  // all members, who gave most first
    Currencies given, spent;

    static MemberDonationStats Of(const QV_Clan& clan);
    static std::int64_t WeekStartTimeStamp();
    static std::int64_t WeekEndTimeStamp();
};
