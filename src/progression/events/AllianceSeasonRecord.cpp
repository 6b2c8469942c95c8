#include "progression/events/AllianceSeasonRecord.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_ClansLeft.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"

constexpr std::size_t SeasonsKept = 6;  // the player may still get rewards for the last few seasons

static std::string KeyInRecord(const std::string& league) { return league + "/" + QV_SignedIn::ClanId(); }

static void Count(OrderedMap<std::string, std::int64_t>& points, const std::string& league, std::int64_t won) {
    points[KeyInRecord(league)] += won;
    while (points.size() > SeasonsKept) points.erase(points.begin());
}
void AllianceSeasonRecord::CountInSeason(const std::string& leagueID, std::int64_t won) {
    Count(points, leagueID, won);
}
void AllianceSeasonRecord::CountInEvent(const std::string& leagueID, std::int64_t won) {
    Count(eventPoints, leagueID, won);
}

std::int64_t AllianceSeasonRecord::PointsIn(const std::string& leagueID) const {
    // Also looks under the league's id alone, because the keys of some records don't name the alliance.
    for (const std::string& key : {KeyInRecord(leagueID), leagueID})
        for (auto* won : {&points, &eventPoints})
            if (const std::int64_t* count = won->Find(key)) return *count;
    return 0;
}

bool AllianceSeasonRecord::HasHelped(const QV_League& event) const {
    Ptr<QV_ClansLeft> left = QV_SignedIn::isPlayerValid() ? QV_SignedIn::Player()->clansLeftData : nullptr;
    const std::string won = event.id + "/", now = KeyInRecord(event.id);
    auto wasThereAtEnd = [&](const std::string& clan) {
        const std::int64_t when = left ? left->ClanLeftTimestamp(clan) : 0;
        // If an alliance has removed the player, this game may not know when. So a player without an alliance counts as
        // having been there.
        return when > event.endTimeStamp || (when == 0 && QV_SignedIn::ClanId().empty());
    };
    auto isHis = [&](auto& entry) {
        return entry.first == now || entry.first == event.id ||
               (entry.first.starts_with(won) && wasThereAtEnd(entry.first.substr(won.size())));
    };
    return std::ranges::any_of(points, isHis) || std::ranges::any_of(eventPoints, isHis);
}

bool AllianceSeasonRecord::HasFoughtIn(const std::string& leagueID) const {
    auto isOfEvent = [&](auto& entry) { return entry.first.starts_with(leagueID + "/"); };
    return std::ranges::any_of(points, isOfEvent) || std::ranges::any_of(eventPoints, isOfEvent);
}

std::string AllianceSeasonRecord::Pack() const { return PrintJson(*this); }
void AllianceSeasonRecord::Load(std::string_view saved) {
    if (saved.empty()) return;
    *this = {};
    if (auto read = ReadJson(saved, *this); !read)  // the part that can be read is used
        Log::Warn("Alliance", "the seasons' record: {}", read.Error());
}
