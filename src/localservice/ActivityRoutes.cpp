#include <algorithm>
#include <set>

#include "core/CharacterTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanLife.h"
#include "localservice/Friends.h"
#include "localservice/PlayerPages.h"
#include "online/backend/WireText.h"
#include "online/records/ActivityCalls.h"

namespace localservice {
namespace {

constexpr std::size_t DeedsKept = 20;

std::string DeedsOf(const std::string& number) { return "deed/" + number + "/"; }

// Simulates the players' alliances up to now, so that their latest activities are stored.
std::vector<std::string> UpToNow(State& state, std::vector<std::string> players) {
    std::set<std::string> alliances;
    for (const std::string& number : players) alliances.insert(AllianceOf(state, number));
    alliances.erase("");
    for (const std::string& alliance : alliances) CatchUp(state, alliance);
    return players;
}

Json FriendsActivities(State& state, const GetActivityInbox& call) {
    return ActivitiesOf(state, UpToNow(state, FriendsOf(state, state.Account(call.user))), call.start, call.limit,
                        "friends");
}
Json OwnActivities(State& state, const GetActivityOutbox& call) {
    return ActivitiesOf(state, UpToNow(state, {state.Account(call.user)}), call.start, call.limit, "app");
}
Json AllActivities(State& state, const GetAppActivity& call) {
    return ActivitiesOf(state, state.Accounts(), call.start, call.limit, "app");
}
// The activity's data as the game reads them, with the present name of a beaten opponent.
Json DataOf(const State& state, const Json& deed) {
    Json data = deed["data"];
    if (std::string beaten = data["beaten"].Text(); !beaten.empty()) {
        data.Set("name", DisplayNameOf(state, beaten)), data.Set("is_bot", state.IsBot(beaten) ? "true" : "false");
        data.Set("username", state.Record(beaten).UserName());
    }
    data.Remove("beaten");
    return data;
}
Done Post(State& state, const PostActivity& call) {
    std::size_t size = call.type.size() + call.scopes.size();
    for (auto& [name, value] : call.extra_data) size += name.size() + value.size() + 6;  // with JSON's marks
    if (size > 5000) throw Refusal{-40, "E_BAD_FIELD", "too much for others to load"};
    Json data = Json::Object();
    for (auto& [name, value] : call.extra_data) data.Set(name, value);
    AddActivity(state, state.Account(call.user), ToUpper(call.type), data, call.scopes);
    return {};
}

struct Deed {
    std::string player;
    Json told;
};

}  // namespace

Json ActivitiesOf(const State& state, const std::vector<std::string>& players, int start, int limit,
                  std::string_view audience) {
    constexpr std::int64_t News = 30 * 86400;
    std::vector<Deed> all;
    auto isNews = [&](const Json& deed) {
        const std::string scopes = deed["scopes"].Text();
        return deed["time"].Long() + News > state.now() && (scopes == "all" || scopes.find(audience) != scopes.npos);
    };
    for (const std::string& number : players)
        for (auto& [key, deed] : state.store.Below(DeedsOf(number)))
            if (isNews(*deed)) all.push_back({number, *deed});
    StableSort(all, std::greater(), [](auto& deed) { return deed.told["time"].Long(); });
    Json page = Json::List();
    for (std::size_t i = std::size_t(std::max(start, 0)); i < all.size() && int(page.Size()) < limit; ++i) {
        auto& [player, deed] = all[i];
        page.Add(Json::Object({{"activity_id", deed["id"]},
                               {"activity_type", deed["type"]},
                               {"source", "game"},
                               {"creator", Opponent(state, player)},
                               {"extra_data", DataOf(state, deed)},
                               {"creation_time", state.Date(deed["time"].Long())}}));
    }
    return Json::Object({{"activities", page}});
}

void AddActivity(State& state, const std::string& number, const std::string& type, Json data, const std::string& scopes,
                 std::int64_t time) {
    auto kept = state.store.Below(DeedsOf(number));
    std::int64_t next = kept.empty() ? 0 : ParseLong(kept.back().first.substr(DeedsOf(number).size())) + 1;
    for (auto& [key, deed] : kept)  // a newly reached level replaces the one before
        if (type == "LEVEL_REACHED" && (*deed)["type"].Text() == type) state.store.Remove(key);
    if (kept.size() >= DeedsKept) state.store.Remove(std::string(kept.front().first));
    state.store.Put(fmt::format("{}{:010}", DeedsOf(number), next), Json::Object({{"id", NewGuidDigits()},
                                                                                  {"type", type},
                                                                                  {"time", time ? time : state.now()},
                                                                                  {"data", std::move(data)},
                                                                                  {"scopes", scopes}}));
}

void NoteRobot(State& state, const std::string& number, const SquadInfo& robot, int rank, std::int64_t time) {
    Json data = Json::Object({{"robot", std::string(NameOf(robot.ID))}, {"rarity", std::string(NameOf(robot.Rarity))}});
    if (rank > 0) data.Set("rank", std::to_string(rank));
    AddActivity(state, number, rank > 0 ? "ROBOT_RANK" : "ROBOT_WON", data, "all", time);
}

std::int64_t LastRise(const State& state, const std::string& number) {
    std::int64_t last = 0;
    for (auto& [key, deed] : state.store.Below(DeedsOf(number)))
        if (!(*deed)["data"].Has("beaten")) last = std::max(last, (*deed)["time"].Long());
    return last;
}

static void ForgetRobotsHeLacks(State& state, const std::string& number, const PlayerRecord& account) {
    for (auto& [key, deed] : state.store.Below(DeedsOf(number))) {
        const Json& told = (*deed)["data"];
        const SquadInfo robot(ParseEnum(told["robot"].Text(), eCharacterNames::None),
                              ParseEnum(told["rarity"].Text(), eRarity::NONE));
        if (robot.Valid() && RankOf(account, robot) < std::max(1, ParseInt(told["rank"].Text())))
            state.store.Remove(key);
    }
}

// Invents activities from before the bot's account was created: how it got some of its best robots.
void NotePast(State& state, const std::string& number) {
    constexpr int Told = 3, Apart = 2 * 86400, Last = 30 * 3600;
    const PlayerRecord account = state.Record(number);
    ForgetRobotsHeLacks(state, number, account);
    if (!state.store.Below(DeedsOf(number)).empty()) return;
    Random chance = ChanceOf("past " + number);
    std::vector<SquadInfo> robots = RobotsOf(account);
    robots.resize(std::min<std::size_t>(robots.size(), 8));
    chance.Shuffle(robots);
    robots.resize(std::min<std::size_t>(robots.size(), Told));
    std::int64_t time = account.joined - Last - std::int64_t(robots.size()) * Apart;
    for (const SquadInfo& robot : robots) {
        int rank = RankOf(account, robot);
        NoteRobot(state, number, robot, rank > 1 && chance.Chance(0.5f) ? rank : 0, time + chance.Range(0, Apart));
        time += Apart;
    }
}

const std::vector<Route>& ActivityRoutes() {
    static const std::vector<Route> routes{On<FriendsActivities>(), On<OwnActivities>(), On<AllActivities>(),
                                           On<Post>()};
    return routes;
}

}  // namespace localservice
