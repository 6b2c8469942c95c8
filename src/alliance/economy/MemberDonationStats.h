#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/Currency.h"

class QV_Clan;

struct WalletDonation {
    std::string userName;
    Currencies m_Credit;
    std::int64_t m_donationCredit = 0;  // the worth of these gifts in gold, in thousandths
};

// What was put into an alliance's treasury this week, and what was spent. Weeks have a fixed length. The treasury's
// bookings are added up for this, because only the service writes them.
struct MemberDonationStats {
    std::vector<WalletDonation> m_MemberDonationList;  // the most generous first; contains members who have left since
    Currencies given, spent;

    static MemberDonationStats Of(const QV_Clan& clan);
    static std::int64_t WeekStartTimeStamp();
    static std::int64_t WeekEndTimeStamp();
};
