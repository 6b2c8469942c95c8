#include "localservice/ClanMerits.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "localservice/ClanPoints.h"
#include "localservice/FriendGifts.h"

namespace localservice {

ClanMerits::ClanMerits(const State& state, const Clan& clan) : state_(state), clan_(clan) {
    std::int64_t founded = clan.record["created"].Long();
    seasons_ = TurnsBetween(state, founded, state.now(), "ALLIANCE_SEASONS");
    events_ = TurnsBetween(state, founded, state.now(), "ALLIANCE_EVENT");
}

// All that he has won in the alliance's seasons.
double ClanMerits::Loyalty(const std::string& number) const {
    double loyalty = 0;
    for (const Turn& season : seasons_)
        loyalty += MemberScore(state_, season, AllianceBoardOf(season), clan_.id, number, clan_.Members()[number]);
    return loyalty;
}

// One an event; now and then he misses it.
int ClanMerits::MapsFinished(const std::string& number) const {
    std::int64_t since = clan_.Members()[number]["since"].Long();
    return int(std::ranges::count_if(events_, [&](const Turn& event) {
        return event.start >= since && event.end <= state_.now() && ChanceOf(event.Id() + "/" + number).Chance(0.8f);
    }));
}

// Those that somebody has got, and one in two to five days that nobody has seen.
int ClanMerits::CountGifts(const std::string& number) const {
    std::int64_t days = (state_.now() - clan_.Members()[number]["since"].Long()) / 86400;
    return int(float(days) / ChanceOf("gives " + number).Range(2.0f, 5.0f)) +
           state_.Record(number)["profile_scores"][GiftsGiven].Int();
}

static void Add(Json& profile, int gifts, int maps, std::int64_t loyalty) {
    Json attributes = profile["attribs"];
    const std::string untold = "```0``";  // of the alliance itself: its name, tag and sign, its strength, his role
    attributes.Set("extras",
                   attributes["extras"].Text() + untold + fmt::format("{0}`{1}`{2}`{2}`", gifts, maps, loyalty));
    profile.Set("attribs", attributes);
}

void ClanMerits::Tell(const std::string& number, Json& profile) const {
    if (profile["is_bot"].Bool()) Add(profile, CountGifts(number), MapsFinished(number), std::int64_t(Loyalty(number)));
}
void ClanMerits::TellOfLoner(Json& profile) {
    if (profile["is_bot"].Bool()) Add(profile, profile["profile_scores"][GiftsGiven].Int(), 0, 0);
}

}  // namespace localservice
