#include <algorithm>
#include <cmath>

#include "core/CharacterTypes.h"
#include "core/VersusMode.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanLife.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"
#include "localservice/PlayerPages.h"
#include "online/backend/WireText.h"
#include "online/records/MatchCalls.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace localservice {

static Json Flat(const Json& profile) {
    Json opponent = Json::Object({{"mode", "username"}, {"id", profile["attribs"]["username"]}});
    for (auto& [name, value] : profile["attribs"].Members()) opponent.Set(name, value.Text());
    for (const char* name : {"profile_scores", "is_bot", "deleted", "locked"}) opponent.Set(name, profile[name]);
    return opponent;
}
Json Opponent(const State& state, const std::string& number) { return Flat(state.Profile(number)); }

namespace {

constexpr std::size_t KeptFights = 100;

// Members of one alliance don't raid each other.
bool AreFellows(const State& state, const std::string& one, const std::string& other) {
    const std::string alliance = AllianceOf(state, one);
    return !alliance.empty() && alliance == AllianceOf(state, other);
}

Json FindRandom(State& state, const GetOpponents& call) {
    auto asked = [&](const char* name) { return call.query.contains(name) ? call.query.at(name) : ""; };
    std::string self = state.Account(call.user), field = asked("target_field");
    Json range = Json::Parse(asked("target_range")).Or({});
    double low = ParseDouble(range[0].Text(), -1e300), high = ParseDouble(range[1].Text(), 1e300);
    bool isRaid = asked("rule_set") == "rivals";
    std::vector<std::string> found, bots = Peers(state, self, isRaid ? RivalsOpen : VersusOpens);
    auto mayMeet = [&](const std::string& number) {
        return number != self && !(isRaid && AreFellows(state, self, number)) &&
               (call.exclude_friends != "1" || !AreFriends(state, self, number));
    };
    for (const std::string& number : state.Accounts()) {
        const PlayerRecord record = state.Record(number);
        double score = record.profile_scores[field].Double();
        bool hasTeam = !state.store.Below("data/" + number + "/latest/").empty();
        if (!record.is_bot && mayMeet(number) && hasTeam && !field.empty() && score >= low && score <= high)
            found.push_back(number);
    }
    // Two players who ask at the same moment usually get different opponents.
    Random chance(std::uint32_t(state.now() + ParseLong(self)));
    std::size_t limit = std::size_t(std::clamp(call.limit, 0, 50));
    chance.Shuffle(found), chance.Shuffle(bots);
    for (const std::string& bot : bots)
        if (mayMeet(bot)) found.push_back(bot);
    found.resize(std::min(found.size(), limit));
    chance.Shuffle(found);
    Json data = Json::List();
    for (const std::string& number : found) data.Add(Opponent(state, number));
    return Json::Object({{"data", data}});
}

Json FindNear(State& state, const FindOpponents& call) {
    std::string self = state.Account(call.user);
    auto score = [&](const std::string& number) {
        return state.Record(number).profile_scores[ToLower(call.compare)].Double();
    };
    std::vector<std::pair<double, std::string>> near;
    double own = score(self);
    for (const std::string& number : state.Accounts())
        if (double distance = std::abs(score(number) - own); number != self && distance <= call.delta)
            near.emplace_back(distance, number);
    // Players come before bots that are equally near.
    StableSort(near, {}, [&](auto& one) { return std::pair(one.first, state.IsBot(one.second)); });
    Json all = Json::List(), friends = Json::List();
    std::size_t start = std::size_t(std::max(call.start, 0)), limit = std::size_t(std::clamp(call.limit, 0, 100));
    for (std::size_t i = start; i < std::min(near.size(), start + limit); ++i)
        all.Add(Flat(ProfileAsSeen(state, near[i].second)));
    for (const std::string& number : FriendsOf(state, self)) friends.Add(DescribeFriend(state, self, number));
    return Json::Object({{"all", Json::Object({{"data", all}})}, {"friends", Json::Object({{"data", friends}})}});
}

std::string Mirrored(const std::string& result) { return result == "win" ? "loss" : result == "loss" ? "win" : "tie"; }

void AddToHistory(State& state, const std::string& number, Json entry) {
    Json past = state.store.Get("past/" + number);
    state.AddFrom(past, std::move(entry), number);
    if (past.Size() > KeptFights) past.ChangeItems().erase(past.ChangeItems().begin());
    state.store.Put("past/" + number, past);
}

void Count(State& state, const std::string& number, const std::string& other, const std::string& result, bool isRaid) {
    CountFight(state, number, other, result);
    if (result == "tie" || !AreFriends(state, number, other)) return;
    const bool isWon = result == "win";
    const char* deed = isWon ? "RAID_WON" : "GUARDS_WON";
    AddActivity(state, isWon ? number : other, isRaid ? deed : "VERSUS_WON",
                Json::Object({{"beaten", isWon ? other : number}}));
}

void TellOpponent(State& state, const std::string& sender, const std::string& number, const Json& fight) {
    // Counts the player's wins and losses in fights that other players have started.
    if (const std::string result = Mirrored(fight["result"].Text()); result != "tie")
        CountUp(state, number, result == "win" ? "passive_wins" : "passive_losses");
    AddToHistory(state, number,
                 Json::Object({{"result", Mirrored(fight["result"].Text())},
                               {"sess_id", fight["sess_id"]},
                               {"league_id", fight["league_id"]},
                               {"score", fight["oppn_score"]},
                               {"oppn_score", fight["score"]},
                               {"extra", nullptr},
                               {"oppn_extra", fight["extra"]},
                               {"time", fight["time"]},
                               {"oppn", sender},
                               {"creator", false}}));
    auto both = [&](const char* you, const char* other) { return Json::Object({{"you", you}, {"oppn", other}}); };
    Json scores = Json::Object({{"you", fight["oppn_score"]}, {"oppn", fight["score"]}});
    Json custom = Json::Object({{"from", Opponent(state, sender)},
                                {"result", Mirrored(fight["result"].Text())},
                                {"sessid", fight["sess_id"]},
                                {"time_str", state.Date(fight["time"].Long())},
                                {"timestamp", fight["time"]},
                                {"states", both("game_over", "game_over")},
                                {"score", scores},
                                {"sess_scores", scores}});
    if (fight["league_id"]) custom.Set("league_id", fight["league_id"]);
    for (auto& [name, value] : fight["extra"]["custom"].Members())
        if (!custom.Has(name)) custom.Set(name, value);
    state.Notify(number, Json::Object({{"msg", "new_completed_session"}, {"custom", custom}}));
}

Json Completed(State& state, const SendSession& call) {
    std::string number = state.Account(call.user), result = ToLower(call.result), league = call.league_id;
    if (result != "win" && result != "loss" && result != "tie")
        throw Refusal{-160001, "E_BAD_RESULT", "a fight ends in win, loss or tie"};
    const Json custom = engine::ToJson<TextMap>(call.custom);
    if (custom.Print().size() > 50'000 || league.size() > LongestName)
        throw Refusal{-40, "E_BAD_FIELD", "too much for the opponent to load"};
    double mine = call.my_score, theirs = ParseDouble(call.oppn_score);
    std::string opponent = state.FindOther(call.oppn);  // fights in some events have no opponent
    Json fight = Json::Object({{"result", result},
                               {"sess_id", NewGuidDigits()},
                               {"league_id", league.empty() ? Json() : Json(league)},
                               {"score", mine},
                               {"oppn_score", theirs},
                               {"extra", Json::Object({{"custom", custom}})},
                               {"oppn_extra", nullptr},
                               {"time", state.now()},
                               {"oppn", opponent},
                               {"oppn_name", call.oppn.id},
                               {"creator", true}});
    Reveal(state, opponent, custom["oppn_customData"].Text(), true);
    bool temporary = call.temp_sess == "1";
    if (!temporary) AddToHistory(state, number, fight);
    // A fight counts between the two players if its type is a versus mode, or if it has no type and isn't temporary.
    // Any other fight may name any opponent.
    const std::string kind = custom["gameType"].Text();
    const eVersusMode versus = ParseEnum(kind, eVersusMode::NONE);
    const bool isAgainstHim = versus != eVersusMode::NONE || (kind.empty() && !temporary);
    if (isAgainstHim) Count(state, number, opponent, result, versus == eVersusMode::RIVALS);
    if (!temporary && isAgainstHim && !opponent.empty() && opponent != number && call.send_notification == "1")
        TellOpponent(state, number, opponent, fight);
    else if (result == "loss" && versus != eVersusMode::NONE && state.IsBot(opponent))
        CountUp(state, opponent, "passive_wins");
    if (CountsScores(state, league)) {
        EnterGroup(state, league, number);
        Json fights = state.store.Get("fights/" + league + "/" + number);
        if (fights.Size() < 2000) fights.Add(mine);
        state.store.Put("fights/" + league + "/" + number, fights);
    }
    return Json::Object({{"sess_id", fight["sess_id"]},
                         {"your_profile_scores", state.Record(number).profile_scores},
                         {"start_time_timestamp", state.now()}});
}

constexpr std::int64_t Hour = 3600, MostAtOnce = 3;
constexpr std::size_t ShownRaiders = 10;

// Reads the strength of the defence team from the summary that the player's game saves.
double DefenseOf(const State& state, const std::string& number) {
    const Json* summary = state.store.Find("data/" + number + "/latest/summary");
    std::vector<std::string> sections = Split(summary ? (*summary)["value"].Text() : "", "93;");
    double strength = 0;
    for (const std::string& robot : Split(sections.size() > 1 ? sections[1] : "", "92;"))
        if (std::vector<std::string> fields = Split(robot, "91;"); fields.size() > 4)
            strength += ParseDouble(fields[4]);
    return strength;
}

// Returns "NAME|RARITY" of the bot's strongest male robot, or else of its strongest robot, for its picture.
std::string FaceOf(const PlayerRecord& account) {
    std::vector<SquadInfo> robots = RobotsOf(account);
    auto face = std::ranges::find_if(robots, [](const SquadInfo& robot) {
        auto known = KnownRobots().GetCharacter(robot.ID, robot.Rarity);
        return known && known->m_IsMale;
    });
    if (face == robots.end()) face = robots.begin();
    return face == robots.end() ? "" : fmt::format("{}|{}", NameOf(face->ID), NameOf(face->Rarity));
}

// The latest bots and players on whom this player can still take revenge for a raid.
std::vector<std::string> UnavengedRaiders(const State& state, const std::string& number) {
    std::vector<std::pair<std::string, std::string>> raids;  // the fight's id, and the raider
    const Json past = state.store.Get("past/" + number);
    for (const Json& fight : past.Items()) {
        if (fight["oppn_extra"]["custom"]["to_state"].Text() == "CanTakeRevenge")
            raids.emplace_back(fight["sess_id"].Text(), fight["oppn"].Text());
        const std::string avenged = fight["extra"]["custom"]["revengeSessionId"].Text();
        std::erase_if(raids, [&](auto& raid) { return raid.first == avenged; });
    }
    std::vector<std::string> last;
    for (auto raid = raids.rbegin(); raid != raids.rend() && last.size() < ShownRaiders; ++raid)
        last.push_back(raid->second);
    return last;
}

void Raid(State& state, const std::string& number, double defense, Random& chance) {
    std::vector<std::string> bots = Peers(state, number, RivalsOpen, ShownRaiders + 4);
    const std::vector<std::string> before = UnavengedRaiders(state, number);
    std::erase_if(bots, [&](auto& bot) { return AreFellows(state, number, bot) || std::ranges::count(before, bot); });
    if (bots.empty()) return;
    std::string raider = chance.Pick(bots);
    const PlayerRecord account = state.Record(raider);
    double best = state.Record(number).profile_scores["x6"].Double(defense);
    bool isWon = best * chance.Range(0.5f, 1.1f) > defense;
    Json scores = Json::Object({{"level", account.profile_scores["level"]}});
    Json custom = Json::Object({{"gameType", "RIVALS"},
                                {"from_state", "CannotTakeRevenge"},
                                {"to_state", isWon ? "CanTakeRevenge" : "CannotTakeRevenge"},
                                {"user_customData", FaceOf(account)},
                                {"user_profileScores", scores.Print()}});
    Count(state, raider, number, isWon ? "win" : "loss", true);
    TellOpponent(state, raider, number,
                 Json::Object({{"result", isWon ? "win" : "loss"},
                               {"sess_id", NewGuidDigits()},
                               {"league_id", nullptr},
                               {"score", isWon ? 100 : 0},
                               {"oppn_score", 0},
                               {"extra", Json::Object({{"custom", custom}})},
                               {"time", state.now()}}));
}

// If the raider is a player, the history shows the raider's present scores, so that the chances of a revenge can be
// judged.
void FollowRaider(const State& state, const std::string& raider, Json& fight) {
    Json told = fight["oppn_extra"], custom = told["custom"];
    if (!custom["user_profileScores"] || raider.empty() || state.IsBot(raider)) return;
    custom.Set("user_profileScores", state.Record(raider).profile_scores.Print());
    told.Set("custom", custom), fight.Set("oppn_extra", told);
}

Json History(State& state, const GetSessions& call) {
    Json past = state.store.Get("past/" + state.Account(call.user)), data = Json::List();
    std::size_t start = std::size_t(std::max(call.start, 0)), limit = std::size_t(std::clamp(call.limit, 0, 100));
    bool newestFirst = call.order == "desc";
    for (std::size_t i = start; i < std::min(past.Size(), start + limit); ++i) {
        Json entry = past[newestFirst ? past.Size() - 1 - i : i];
        std::string opponent = entry["oppn"].Text(), time = state.Date(entry["time"].Long());
        FollowRaider(state, opponent, entry);
        Json attributes = state.Shown(opponent);
        if (!attributes) attributes = Json::Object({{"username", entry["oppn_name"]}});
        Json both = attributes;  // the attributes are there twice, because clients read them in both places
        both.Set("attribs", attributes), both.Set("is_bot", state.IsBot(opponent));
        entry.Set("oppn", both), entry.Set("start_time", time), entry.Set("end_time", time);
        entry.Remove("oppn_name"), entry.Remove("time"), entry.Remove("by");
        if (!entry["league_id"]) entry.Remove("league_id");
        else entry.Set("league_id", ParseLong(entry["league_id"].Text()));
        data.Add(entry);
    }
    return Json::Object({{"count", data.Size()}, {"data", data}});
}

}  // namespace

void RaidDefense(State& state, const std::string& number) {
    double defense = DefenseOf(state, number);
    if (defense <= 0) return;
    std::string key = "raid/" + number;
    std::int64_t now = state.now(), next = state.store.Get(key).Long();
    Random chance(std::uint32_t(now + ParseLong(number)));
    if (next > now) return;
    // After a long absence, only the last 18 hours count. A new defence team (`next` is 0) isn't raided for some hours.
    if (next > 0) next = std::max(next, now - 18 * Hour);
    for (int raids = 0; next > 0 && next <= now && raids < MostAtOnce; ++raids) {
        Moment then(state, next);
        Raid(state, number, defense, chance);
        next += chance.Range(4, 9) * Hour;
    }
    state.store.Put(key, std::max(next, now + chance.Range(3, 8) * Hour));
}

const std::vector<Route>& MatchRoutes() {
    static const std::vector<Route> routes{
        On<FindRandom>(),
        On<FindNear>(),
        On<Completed>(),
        On<History>(),
    };
    return routes;
}

}  // namespace localservice
