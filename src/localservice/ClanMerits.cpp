#include "localservice/ClanMerits.h"

#include <algorithm>

#include "localservice/ClanPoints.h"
#include "localservice/FriendGifts.h"

namespace localservice {

ClanMerits::ClanMerits(const State& state, const std::string& alliance)
    : state_(state), alliance_(alliance), record_(state.store.Get("clan/" + alliance)) {
    std::int64_t founded = record_["created"].Long();
    seasons_ = TurnsBetween(state, founded, state.now(), "ALLIANCE_SEASONS");
    events_ = TurnsBetween(state, founded, state.now(), "ALLIANCE_EVENT");
}

// The points that the member has won in the alliance's seasons; without `member`, only those stored when the member
// left earlier.
double ClanMerits::Loyalty(const std::string& number, const Json& member) const {
    double loyalty = 0;
    for (const Turn& season : seasons_)
        loyalty += MemberScore(state_, season, AllianceBoardOf(season), alliance_, number, member);
    return loyalty;
}

// Bots finish one map in most events.
int ClanMerits::MapsFinished(const std::string& number) const {
    std::int64_t since = record_["members"][number]["since"].Long();
    return int(std::ranges::count_if(events_, [&](const Turn& event) {
        return event.start >= since && event.end <= state_.now() && ChanceOf(event.Id() + "/" + number).Chance(0.8f);
    }));
}

Merits ClanMerits::Before(const PlayerRecord& account) {
    Merits all = account.merits;
    all.gifts += account.profile_scores[GiftsGiven].Int();
    return all;
}

// All merits of a bot. Its gifts to members of this alliance are invented: one every two to five days.
Merits ClanMerits::InAll(const std::string& number) const {
    const Json& member = record_["members"][number];
    Merits all = Before(state_.Record(number));
    std::int64_t days = (state_.now() - member["since"].Long()) / 86400;
    all.gifts += int(float(days) / ChanceOf("gives " + number).Range(2.0f, 5.0f));
    all.maps += MapsFinished(number);
    all.loyalty += Loyalty(number, member) - Loyalty(number, {});
    return all;
}

void ClanMerits::Add(Json& profile, const Merits& all, double loyaltyHere) {
    Json attributes = profile["attribs"];
    // Empty fields for the alliance's name, tag, badge and strength, and for the member's role.
    const std::string untold = "```0``";
    const std::string none =
        "0`0`0``````";  // season pass, achievements, favourite robot and badges, which bots don't have
    const int episodes = profile["profile_scores"]["level"].Int(1) - 1;
    attributes.Set("extras", fmt::format("{}{}{}`{}`{}`{}`{}{}`", attributes["extras"].Text(), untold, all.gifts,
                                         all.maps, std::int64_t(std::max(all.loyalty, loyaltyHere)),
                                         std::int64_t(loyaltyHere), none, episodes));
    profile.Set("attribs", attributes);
}

void ClanMerits::Tell(const std::string& number, Json& profile) const {
    if (profile["is_bot"].Bool()) Add(profile, InAll(number), Loyalty(number, record_["members"][number]));
}
void ClanMerits::TellWithoutAlliance(const State& state, const std::string& number, Json& profile) {
    if (profile["is_bot"].Bool()) Add(profile, Before(state.Record(number)), 0);
}

void ClanMerits::Remember(State& state, const std::string& alliance, const std::string& number) {
    if (!state.IsBot(number)) return;
    PlayerRecord account = state.Record(number);
    account.merits = ClanMerits(state, alliance).InAll(number);
    account.merits.gifts -= account.profile_scores[GiftsGiven].Int();  // the bot's profile counts these gifts already
    state.Keep(number, account);
}

}  // namespace localservice
