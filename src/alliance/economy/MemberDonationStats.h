#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/Currency.h"

class QV_Clan;

struct WalletDonation {
    std::string userName;
    Currencies m_Credit;                // what the member has given
    std::int64_t m_donationCredit = 0;  // the worth of these gifts in gold, in thousandths
};

// What was put into an alliance's treasury this week, and what was spent. Weeks have a fixed length. The game's
// variables say when the first one began. The treasury's bookings are added up for this, because only the service
// writes them: no member can change another one's total, and nobody has to delete those of last week.
struct MemberDonationStats {
    std::vector<WalletDonation> m_MemberDonationList;  // the most generous first; contains members who have left since
    Currencies given, spent;

    static MemberDonationStats Of(const QV_Clan& clan);
    static std::int64_t WeekStartTimeStamp();
    static std::int64_t WeekEndTimeStamp();
};
