#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/Calendar.h"
#include "localservice/ClanGroups.h"
#include "localservice/Clans.h"
#include "localservice/Groups.h"
#include "online/backend/WireText.h"
#include "online/records/LeagueCalls.h"

namespace localservice {
namespace {

constexpr std::int64_t KeptAfterEnd = 14 * Day;

Json Answer(const State& state, const std::vector<Turn>& turns, std::size_t most) {
    if (turns.empty() || !most) throw Refusal{-60001, "E_NO_LEAGUE_DATA_FOUND", "no event"};
    std::vector<Json> leagues;
    for (const Turn& turn : turns)
        if (leagues.size() < most) leagues.push_back(turn.League(state));
    return Json::Object({{"count", leagues.size()}, {"leagues", Json::List(leagues)}});
}

std::int64_t Asked(const Call& call, const char* name, std::int64_t fallback) {
    return std::max<std::int64_t>(Json::Parse(call.body).Or({})[name].Long(fallback), 0);
}

Json Running(State& state, const Call&) {
    std::vector<Turn> turns = TurnsBetween(state, state.now() + 1, state.now());
    return Answer(state, turns, turns.size());
}
Json Upcoming(State& state, const Call& call) {
    std::vector<Turn> turns = TurnsBetween(state, state.now() + 1, state.now() + AnnouncedBefore);
    std::erase_if(turns, [&](const Turn& turn) { return turn.start <= state.now(); });
    return Answer(state, turns, std::size_t(Asked(call, "count", 20)));
}
Json Over(State& state, const Call& call) {
    constexpr std::int64_t Longest = 100 * Day;
    std::int64_t since = std::min(Asked(call, "expiredDurationSec", KeptAfterEnd), Longest);
    std::vector<Turn> turns = TurnsBetween(state, state.now() - since, state.now());
    std::erase_if(turns, [&](const Turn& turn) { return turn.end > state.now(); });
    StableSort(turns, [](const Turn& a, const Turn& b) { return a.end > b.end; });
    return Answer(state, turns, std::size_t(Asked(call, "count", 20)));
}

Json LeagueDetails(State& state, const GetLeague& call) { return FindTurn(state, call.league).League(state); }
Json LeagueInfo(State& state, const Call& call) {
    return Json::Object({{"league", FindTurn(state, call.parts.back()).League(state)}});
}

Json Segment(const State& state, const Turn& turn, const std::string& id, bool isFull, const char* type,
             const Json& members) {
    return Json::Object({{"segment", Json::Object({{"segment_id", id},
                                                   {"evt_id", turn.Id()},
                                                   {"segment_hint", nullptr},
                                                   {"is_full", isFull},
                                                   {"created_at", state.Date(turn.start)},
                                                   {"member_type", type},
                                                   {"members", members}})}});
}

// The alliance for which the caller takes part in the event. After the event, the caller may have left it already.
std::string CallersAlliance(State& state, const Turn& turn, const JoinLeague& call) {
    auto told = [&](const char* name) { return call.caller.contains(name) ? call.caller.at(name) : ""; };
    const UserId caller{told("mode"), told("id")};
    state.RequireCaller(caller);
    std::string alliance = AllianceIn(state, turn.end, state.Account(caller));
    if (alliance.empty() || (state.now() < turn.end && alliance != GuidDigits(call.id)))
        throw Refusal{-150002, "E_GROUP_CLAN_MEMBERSHIP_INVALID", "is no member of this alliance"};
    return alliance;
}
Json JoinAsAlliance(State& state, const Turn& turn, const std::string& alliance) {
    const std::string id = JoinClanGroup(state, turn, alliance);
    if (id.empty()) return Json::Object({{"segment", nullptr}});
    const std::vector<std::string> clans = ClansIn(state, turn, id);
    Json members = Json::List();
    for (const std::string& clan : clans) members.Add(Clan::Find(state, clan).Describe());
    return Segment(state, turn, id, clans.size() >= ClanGroupSize(turn), "groups:clan", members);
}

Json Join(State& state, const JoinLeague& call) {
    Turn turn = FindTurn(state, call.league);
    if (call.mode == "groups:clan") return JoinAsAlliance(state, turn, CallersAlliance(state, turn, call));
    Group group = JoinGroup(state, turn, state.Account(UserId{call.mode, call.id}));
    Json members = Json::List();
    for (const std::string& member : group.players) members.Add(state.Profile(member));
    for (const std::string& bot : group.bots) members.Add(state.Profile(bot));
    return Segment(state, turn, group.id, group.bots.empty(), "user", members);
}

// The key of a player's entry for a sponsored event. The entry leaves out the contact details that the player has sent,
// because this machine has no sponsor.
std::string SponsoredKey(State& state, const Json& told) {
    state.RequireCaller({"username", told["obUserName"].Text()});
    std::string number = state.FindAccount("username", told["obUserName"].Text());
    if (number.empty()) throw Refusal{-110001, "E_NO_PROFILE", "there is no such profile"};
    return "sponsored/" + FindTurn(state, told["obLeagueId"].Text()).Id() + "/" + number;
}
Json SignUp(State& state, const Call& call) {
    Json told = Json::Parse(call.body).Or({});
    for (const char* detail : {"name", "email", "mob", "deviceId"})
        if (told[detail].Text().empty()) throw Refusal{-40, "E_BAD_FIELD", std::string(detail) + " is missing"};
    std::string key = SponsoredKey(state, told);
    if (!state.store.Find(key)) state.store.Put(key, Json::Object({{"joined", state.now()}}));
    return Ok();
}
Json SponsoredScore(State& state, const Call& call) {
    Json told = Json::Parse(call.body).Or({});
    std::string key = SponsoredKey(state, told);
    Json entry = state.store.Get(key);
    if (!entry) throw Refusal{-110002, "E_NOT_SIGNED_UP", "this player has not signed up"};
    for (const char* value : {"score", "fightWinCount", "lbId", "totalFightTime"}) entry.Set(value, told[value].Text());
    state.store.Put(key, entry);
    return Ok();
}

Json Notice(const char* type, Json league) {
    Json event = Json::Object({{"type", type}, {"event", Json::Object({{"league", std::move(league)}})}});
    return Json::Object({{"event", event}});
}

}  // namespace

std::vector<Json> LeagueNews(const State& state, std::int64_t since) {
    std::vector<Json> news;
    for (const Turn& turn : TurnsBetween(state, std::max(since, state.now() - Day), state.now())) {
        if (turn.start > since && turn.end > state.now()) news.push_back(Notice("league_started", turn.League(state)));
        else if (turn.end > since && turn.end <= state.now())
            news.push_back(Notice("league_completed", turn.League(state)));
    }
    return news;
}

const std::vector<Route>& LeagueRoutes() {
    static const std::vector<Route> routes{
        {"POST", "qvgamesapi/fetchRunningLeague2.0", Running},
        {"POST", "qvgamesapi/fetchUpcomingLeague2.0", Upcoming},
        {"POST", "qvgamesapi/fetchExpiredLeague2.0", Over},
        {"GET", "qvgamesapi/getLeagueInfo/*/*", LeagueInfo},
        {"POST", "qvgamesapi/leaguePromo", SignUp},
        {"POST", "qvgamesapi/setLeaguePromoScore", SponsoredScore},
        On<LeagueDetails>(),
        On<Join>(),
    };
    return routes;
}

}  // namespace localservice
