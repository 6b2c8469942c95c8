#include "localservice/Groups.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

#include "engine/base/Crypto.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "localservice/Friends.h"
#include "localservice/Names.h"
#include "localservice/PlayerPages.h"

namespace localservice {

Random ChanceOf(const std::string& text) {
    std::string sum = Crypto::Md5(text);
    std::uint32_t seed = 0;
    for (int i = 0; i < 4; ++i) seed = seed << 8 | std::uint8_t(sum[std::size_t(i)]);
    return Random(seed);
}

namespace {

std::string KeyOf(const Turn& turn, const std::string& id) { return "group/" + turn.Id() + "/" + id; }

std::size_t SizeOf(const Turn& turn) {
    for (const Json& block : turn.plan["config"].Items())
        if (block["config_type"].Text() == "segmentation")
            return std::size_t(block["config_data"][0]["user"]["segment_size"].Int());
    return 0;
}

Group Read(const State& state, const Turn& turn, const std::string& id, const Json& stored) {
    Group group{id, {}, {}, stored["pace"].Double(1)};
    for (const Json& player : stored["players"].Items()) group.players.push_back(player.Text());
    std::vector<std::string> others = Bots(state);
    ChanceOf(KeyOf(turn, id)).Shuffle(others);
    for (const Json& friendly : stored["friends"].Items()) group.bots.push_back(friendly.Text());
    for (const std::string& other : others)
        if (!std::ranges::count(group.bots, other)) group.bots.push_back(other);
    std::size_t size = std::max(SizeOf(turn), group.players.size());
    group.bots.resize(std::min(group.bots.size(), size - group.players.size()));
    return group;
}

std::vector<Group> GroupsOf(const State& state, const Turn& turn) {
    std::vector<Group> groups;
    std::string folder = KeyOf(turn, "");
    for (auto& [key, stored] : state.store.Below(folder))
        groups.push_back(Read(state, turn, key.substr(folder.size()), *stored));
    return groups;
}

// The robots' ratings and their sum are left at 0, because readers of the profile calculate them.
std::string PublicProfile(const std::string& name, int level, const Json& names) {
    Random chance = ChanceOf(name), taste = ChanceOf(name + "/outfits");
    std::vector<std::string> owned, robots;
    for (const Json& robot : names.Items()) owned.push_back(robot.Text());
    chance.Shuffle(owned);
    owned.resize(std::min(owned.size(), KindsAt(level)));
    for (const std::string& robot : owned)
        robots.push_back(fmt::format("{}|STAR_{}|0|{}|{}|{}", robot, std::min(1 + chance.Range(0, 2 + level / 10), 4),
                                     chance.Range(0, std::min(1 + level / 8, 5)), chance.Range(0, 10),
                                     taste.Range(0, 10)));
    int versus = level < VersusOpens ? 0 : int(float(level * level) * chance.Range(0.1f, 0.2f));
    int single = versus * 2 / 3;
    return fmt::format("1`{}`{}`0`{}`{}`{}`{}`{}`", level, robots.size(), versus, single,
                       std::min(single, chance.Range(1, 12)), TourPlaces(name, level), engine::Join(robots, ";"));
}

const Json& KnownPlayers() {
    static const Json players = OwnContent("players");
    return players;
}

// Beginnings of the names of bots that only appear in versus, and of reserved bots, which are no opponents.
constexpr const char *VersusBot = "Bot_R", *FansBot = "Bot_VEXA";

std::string NewPeer(State& state, int level, int opensAt) {
    std::size_t index = 0;
    auto name = [&] { return fmt::format("{}{:03}", VersusBot, index); };
    while (!state.FindAccount("username", name()).empty()) ++index;
    Random chance = ChanceOf(name());
    const std::string shown = NewName(chance, [&](auto& one) { return !HolderOf(state, one).empty(); });
    const Json& players = KnownPlayers()["players"];
    return AddBot(state, name(), shown, players[std::size_t(chance.Range(0, int(players.Size())))]["country"].Text(),
                  std::max(opensAt, level + chance.Range(-2, 3)));
}

}  // namespace

std::string AddBot(State& state, const std::string& name, const std::string& shown, const std::string& country,
                   int level) {
    std::string number = state.FindAccount("username", name);
    if (number.empty())
        number = state.NewAccount(name,
                                  Json::Object({{"username", name},
                                                {"first_name", shown},
                                                {"country", country},
                                                {"qv_game_name", state.gameName},
                                                {"roles", "Bot"}}),
                                  true);
    PlayerRecord record = state.Record(number);
    if (record.attribs.Has("extras")) return number;
    record.profile_scores.Set("level", level);
    record.attribs.Set("extras", Equipped(PublicProfile(name, level, KnownPlayers()["robots"]), level));
    Describe(record);
    state.Keep(number, record);
    NotePast(state, number);
    return number;
}

void SeedAccounts(State& state) {
    const Json& players = KnownPlayers()["players"];
    auto add = [&](const std::string& name, int i) {
        AddBot(state, name, players[i]["name"].Text(), players[i]["country"].Text(), VersusOpens + i % 20 * 2);
    };
    for (int i = 0; i < int(players.Size()); ++i) add(fmt::format("Bot_{:02}", i), i);
    for (int i = 0; i < 16; ++i) add(fmt::format("Bot_VEXA_{}", i), i);
}

static std::vector<std::string> BotsBut(const State& state, std::initializer_list<std::string_view> names) {
    std::vector<std::string> bots;
    for (const KnownPlayer& player : state.Players()) {
        const std::string name = player.UserName();
        auto begins = [&](std::string_view with) { return name.starts_with(with); };
        if (player.is_bot && std::ranges::none_of(names, begins)) bots.push_back(player.number);
    }
    return bots;
}
std::vector<std::string> Bots(const State& state) { return BotsBut(state, {FansBot, AllianceBot, VersusBot}); }
std::vector<std::string> Fighters(const State& state) { return BotsBut(state, {FansBot}); }

std::vector<std::string> Peers(State& state, const std::string& player, int opensAt, std::size_t least) {
    const int own = std::clamp(state.LevelOf(player), opensAt, HighestLevel),
              near = std::clamp(own / 6, 2, 5);  // most levels between the player and a bot that the player meets
    std::vector<std::string> peers = Bots(state);
    for (auto& [name, number] : state.store.Below("name/" + ToLower(VersusBot))) peers.push_back(number->Text());
    std::erase_if(peers, [&](const std::string& number) {
        return state.LevelOf(number) < opensAt || std::abs(state.LevelOf(number) - own) > near;
    });
    while (peers.size() < least) peers.push_back(NewPeer(state, own, opensAt));
    return peers;
}

bool Group::Has(const std::string& number) const {
    return std::find(players.begin(), players.end(), number) != players.end();
}

Group JoinGroup(State& state, const Turn& turn, const std::string& number) {
    std::vector<Group> groups = GroupsOf(state, turn);
    for (const Group& group : groups)
        if (group.Has(number)) return group;
    auto open = std::find_if(groups.begin(), groups.end(), [&](const Group& group) {
        return group.players.size() < SizeOf(turn) && !HasBeatenTogether(state, turn, group.id);
    });
    Json stored;
    std::string id = fmt::format("{:0>32}", turn.Id() + fmt::format("{:04}", groups.size()));
    if (open != groups.end()) {
        stored = state.store.Get(KeyOf(turn, id = open->id));
    } else {
        int level = state.LevelOf(number);
        stored = Json::Object({{"pace", std::clamp(0.45 + 0.035 * level, 0.5, 1.5)},
                               {"players", Json::List()},
                               {"friends", engine::ToJson(FriendsIn(state, turn, number))}});
    }
    Json players = stored["players"];
    players.Add(number);
    stored.Set("players", players);
    state.store.Put(KeyOf(turn, id), stored);
    return Read(state, turn, id, stored);
}

std::vector<std::string> FriendsIn(const State& state, const Turn& turn, const std::string& player) {
    const int opens = ParseInt(turn.plan["config"][0]["config_data"][0]["modeData"]["eligibility"]["level"].Text());
    std::vector<std::string> friends = FriendsOf(state, player);
    std::erase_if(friends, [&](const std::string& number) {
        return !state.IsBot(number) || state.LevelOf(number) < opens || FriendsSince(state, player, number) >= turn.end;
    });
    return friends;
}

void EnterGroup(State& state, const std::string& leagueId, const std::string& number) {
    try {
        if (Turn turn = FindTurn(state, leagueId); SizeOf(turn)) JoinGroup(state, turn, number);
    } catch (const Refusal&) {  // the fight still counts for the history, even if it names an unknown league
    }
}

Group FindGroup(const State& state, const Turn& turn, const std::string& id) {
    const Json* stored = state.store.Find(KeyOf(turn, id));
    return stored ? Read(state, turn, id, *stored) : Group();
}
Group GroupOf(const State& state, const Turn& turn, const std::string& number) {
    for (const Group& group : GroupsOf(state, turn))
        if (group.Has(number)) return group;
    return {};
}

double BotScore(const BotPace& pace, const Turn& turn, const std::string& number, std::int64_t now, float skill) {
    Random chance = ChanceOf(turn.Id() + "/" + number);
    const double perHour = pace.per_hour * double(1 + skill * pace.spread);
    double gap = double(chance.Range(2.0f, 6.0f)), first = double(chance.Range(0.0f, float(gap)));
    double hours = double(std::min(now, turn.end) - turn.start) / 3600, score = 0;
    for (; first <= hours; first += gap) score += gap * perHour * double(chance.Range(0.4f, 1.6f));
    return score;
}

float SkillIn(const Turn& turn, const std::string& number) {
    return ChanceOf(turn.Id() + "/skill/" + number).Range(-1.0f, 1.0f);
}

}  // namespace localservice
