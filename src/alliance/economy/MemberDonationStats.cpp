#include "alliance/economy/MemberDonationStats.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "engine/base/Sort.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanWallet.h"
#include "player/items/PlayerWallet.h"
#include "player/items/ServerWallet.h"

std::int64_t MemberDonationStats::WeekStartTimeStamp() {
    const TREASURY& rules = GameVariables::Instance().Treasury;
    std::int64_t now = GameClock::Seconds(), first = rules.AllianceDonationStartTime,
                 length = rules.AllianceDonationEndDurationInSecs;
    return now < first || length < 1 ? first : now - (now - first) % length;
}
std::int64_t MemberDonationStats::WeekEndTimeStamp() {
    return WeekStartTimeStamp() + GameVariables::Instance().Treasury.AllianceDonationEndDurationInSecs;
}

// In thousandths of a piece of gold, because small gifts are worth less than a whole one.
static std::int64_t WorthInGold(const Currencies& amounts) {
    constexpr int parts = 1000;
    std::int64_t worth = 0;
    for (eCurrency currency : Currencies::All)
        if (std::int64_t amount = amounts[currency]; amount > 0)
            worth += PlayerWallet().GetGoldAmount(amount * parts, currency);
    return worth;
}

MemberDonationStats MemberDonationStats::Of(const QV_Clan& clan) {
    MemberDonationStats stats;
    auto of = [&list = stats.m_MemberDonationList](const std::string& user) -> WalletDonation& {
        auto known = std::ranges::find(list, user, &WalletDonation::userName);
        return known == list.end() ? list.emplace_back(WalletDonation{user}) : *known;
    };
    std::int64_t start = WeekStartTimeStamp();
    for (const OBBooking& booking : clan.wallet->bookings) {
        if (booking.time < start) continue;
        for (eCurrency currency : Currencies::All) {
            const double* booked = booking.currencies.Find(ServerWallet::KeyOf(currency));
            std::int64_t amount = booked ? std::int64_t(*booked) : 0;
            (amount < 0 ? stats.spent : stats.given)[currency] += std::abs(amount);
            if (amount > 0) of(booking.user).m_Credit[currency] += amount;
        }
    }
    for (WalletDonation& entry : stats.m_MemberDonationList) entry.m_donationCredit = WorthInGold(entry.m_Credit);
    StableSort(stats.m_MemberDonationList, std::greater(), &WalletDonation::m_donationCredit);
    return stats;
}
