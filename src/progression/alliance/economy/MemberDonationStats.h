#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/Currency.h"

class QV_Clan;

struct WalletDonation {
    std::string userName;
    Currencies m_Credit;                // what he gave
    std::int64_t m_donationCredit = 0;  // what that is worth in gold, in thousandths
};

// What went into an alliance's treasury this week, and out of it. Weeks have a fixed length; the game's variables say
// when the first one began.
struct MemberDonationStats {
    std::vector<WalletDonation> m_MemberDonationList;  // who gave most first; also who has left since
    Currencies given, spent;

    static MemberDonationStats Of(const QV_Clan& clan);
    static std::int64_t WeekStartTimeStamp();
    static std::int64_t WeekEndTimeStamp();
};
