// Simulates alliances hour by hour, up to now, whenever somebody looks at them.
#include "localservice/ClanLife.h"

#include <algorithm>
#include <map>
#include <set>

#include "alliance/AllianceTexts.h"
#include "core/CharacterTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanPoints.h"
#include "localservice/ClanTreasury.h"
#include "localservice/Clans.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"
#include "localservice/Names.h"
#include "localservice/PlayerLife.h"
#include "localservice/PlayerPages.h"
#include "localservice/SharedRecords.h"
#include "robots/CharacterDetails.h"

namespace localservice {
namespace {

constexpr std::int64_t OneHour = 3600;
constexpr int FreePlayers = 60;  // bots without an alliance at the beginning

const Json& Plans() {
    static const Json plans = OwnContent("alliances");
    return plans;
}

using NameCores = std::set<std::string>;
NameCores CoresIn(const State& state, const Clan& clan) {
    NameCores cores;
    for (auto& [number, member] : clan.Members().Members()) cores.insert(CoreOf(DisplayNameOf(state, number)));
    return cores;
}

class Recruiter {
public:
    explicit Recruiter(State& state) : state_(state) {}
    // Creates a bot, and returns its account number. Its name is different enough from those of `fellows`, and is added
    // to them.
    std::string NewPlayer(int level, const std::string& country, int least, NameCores& fellows);

private:
    State& state_;
    int made_ = 0;
    std::set<std::string> names_;
};

std::string Recruiter::NewPlayer(int level, const std::string& country, int least, NameCores& fellows) {
    int index = made_++;
    Random chance = ChanceOf(fmt::format("member {}", index));
    const std::string name =
        NewName(chance, [&](auto& one) { return fellows.contains(CoreOf(one)) || names_.contains(one); });
    names_.insert(name);
    fellows.insert(CoreOf(name));
    return AddBot(state_, fmt::format("{}{:03}", AllianceBot, index), name, country,
                  std::clamp(level + chance.Range(-5, 6), least, 40));
}

// The level that suits robots of that rarity.
int LevelFor(eRarity rarity) {
    using enum eRarity;
    return rarity >= STAR_5 ? 30 : rarity >= STAR_4 ? 20 : rarity == STAR_3 ? 10 : 1;
}

// Older versions gave members of an alliance nearly the same names. Such bots get new ones.
void ChangeSimilarNames(State& state, const Clan& clan) {
    std::vector<std::pair<std::string, Json>> members = clan.Members().Members();
    StableSort(members, {}, [](auto& member) { return member.second["since"].Long(); });
    NameCores cores;
    for (auto& [number, member] : members)
        if (!state.IsBot(number)) cores.insert(CoreOf(DisplayNameOf(state, number)));
    for (auto& [number, member] : members) {
        if (!state.IsBot(number) || cores.insert(CoreOf(DisplayNameOf(state, number))).second) continue;
        Random chance = ChanceOf("name " + number);
        const std::string name =
            NewName(chance, [&](auto& one) { return cores.contains(CoreOf(one)) || !HolderOf(state, one).empty(); });
        cores.insert(CoreOf(name));
        PlayerRecord record = state.Record(number);
        record.attribs.Set("first_name", name);
        state.Keep(number, record);
    }
}

// Updates a bot's profile page, because an update of the game may have changed the strength of robots.
void RenewPage(State& state, const std::string& number, const PlayerRecord& account) {
    const ShownProfile known(account);
    if (!known.IsWhole()) return;
    float best = 0;
    for (const std::string& robot : known.robots) best = std::max(best, ShownRobot(robot).Rating());
    PlayerRecord record = account;
    const int before = state.LevelOf(number), level = std::max(before, LevelWith(best));
    Reach(record, level, state.now());
    ShownProfile page(Equipped(record.attribs["extras"].Text(), level));
    record.attribs.Set("extras", page.WithTourPlaces(TourPlaces(record.UserName(), level)).Text());
    Describe(record);
    if (!(record == account)) state.Keep(number, record);
    NotePast(state, number);
    Random chance = ChanceOf(fmt::format("unseen/{}/{}", number, state.now()));
    const auto unseen = std::clamp<std::int64_t>(state.now() - LastSeen(state), 0, 24 * OneHour);
    auto moment = [&] { return state.now() - chance.Range(0, int(unseen)); };
    const std::vector<SquadInfo> owned = RobotsOf(account);
    for (const SquadInfo& robot : RobotsOf(record))
        if (!std::ranges::count(owned, robot)) NoteRobot(state, number, robot, 0, moment());
    if (level > before) NoteLevel(state, number, level, moment());
}

void UpdateOldWorld(State& state) {
    for (const std::string& number : state.Accounts())
        if (const PlayerRecord account = state.Record(number); account.is_bot) RenewPage(state, number, account);
    for (const std::string& id : Clan::All(state)) {
        Clan clan = Clan::Find(state, id);
        const Json known = clan.record;
        ChangeSimilarNames(state, clan);
        clan.UpdateStrength();
        if (!(clan.record == known)) clan.Keep();
    }
    RemoveUnknownShared(state);
}

// Gives a new alliance the scores, money and level that it would have after some time.
void Furnish(State& state, Clan& clan, int level) {
    clan.record.Set("scores", Json::Object({{"x13", 200.0 + 55 * level}, {"level", double(level)}}));
    clan.UpdateStrength();
    double share = double(clan.Members().Size()) * level;
    clan.record.Set("wallet",
                    Json::Object({{"currency_2", 120 * share}, {"currency_3", 8 * share}, {"currency_4", 8 * share}}));
    clan.record.Set("level", level);
    clan.record.Set("lived", state.now() - 30 * OneHour);
    clan.Keep();
}

void Found(State& state, const Json& plan, const std::string& owner, Recruiter& recruiter) {
    Random chance = ChanceOf(plan["name"].Text());
    int level = plan["level"].Int();
    std::int64_t founded = state.now() - std::int64_t(chance.Range(40, 400)) * 86400;
    Json attributes = Json::Object({{"tag", plan["tag"]},
                                    {"country", plan["country"]},
                                    {"customData", Json::Object({{"IconName", plan["icon"]}}).Print()}});
    Clan clan = Clan::Found(state, owner,
                            Json::Object({{"name", plan["name"]},
                                          {"description", plan["description"]},
                                          {"membership", plan["membership"]},
                                          {"min_member_count", 5},
                                          {"max_member_count", 30},
                                          {"attributes", attributes},
                                          {"created", founded},
                                          {"home", true}}));
    Json members = clan.Members();
    NameCores names = CoresIn(state, clan);
    for (int i = 1; i < plan["size"].Int(); ++i) {
        std::string number = recruiter.NewPlayer(level, plan["country"].Text(), AlliancesOpen, names);
        std::int64_t since = founded + std::int64_t(chance.Range(0.1f, 0.95f) * float(state.now() - founded));
        std::string role = i == 1 || (i == 2 && chance.Chance(0.5f)) ? "co_leader" : "member";
        members.Set(number, Json::Object({{"role", role}, {"since", since}}));
        state.store.Put("member/" + number, clan.id);
    }
    clan.record.Set("members", members);
    Furnish(state, clan, level);
}

bool WaitsForAnswer(const State& state, const std::string& user) {
    const std::string asked = "clanasked/" + user + "/";
    return std::ranges::any_of(state.store.Below(asked), [&](auto& of) {
        const auto& [key, id] = of;
        return state.store.Get("clanrequest/" + key.substr(asked.size()) + "/" + id->Text())["expires"].Long() >
               state.now();
    });
}

// Returns the account number of a bot without an alliance; empty if none fits.
std::string PickNewMember(const State& state, const Clan& clan, Random& chance, int level) {
    std::vector<std::string> free;
    const NameCores names = CoresIn(state, clan);
    for (const KnownPlayer& player : state.Players())
        if (player.is_bot && player.UserName().starts_with(AllianceBot) && AllianceOf(state, player.number).empty() &&
            state.LevelOf(player.number) >= AlliancesOpen && !names.contains(CoreOf(player.ShownName())) &&
            !WaitsForAnswer(state, player.number))
            free.push_back(player.number);
    if (free.empty()) return "";
    chance.Shuffle(free);
    free.resize(std::min<std::size_t>(free.size(), 4));
    return *std::ranges::min_element(free, {}, [&](auto& number) { return std::abs(state.LevelOf(number) - level); });
}

// Promotes at most one member.
void Promote(Clan& clan, Random& chance) {
    std::string owner = clan.Owner();
    const Json members = clan.Members();  // a copy, because SetRole changes the list
    for (auto& [number, member] : members.Members()) {
        std::int64_t days = (clan.moment - member["since"].Long()) / 86400;
        std::string role = member["role"].Text();
        if (role == "rookie" && days >= 1) return clan.SetRole(number, "member", owner);
        if (role == "member" && days >= 4 && clan.Count("co_leader") < MostCoLeaders && chance.Chance(0.2f))
            return clan.SetRole(number, "co_leader", owner);
    }
}

bool HasPlayers(const State& state, const Clan& clan) {
    return std::ranges::any_of(clan.Members().Members(), [&](auto& member) { return !state.IsBot(member.first); });
}

using Words = std::map<std::string, std::string>;

// Finds the alliances one place ahead of this one and one behind it on the season's leaderboard.
void NameNeighbours(const State& state, const std::string& own, Words& words) {
    for (const Turn& season : TurnsBetween(state, state.now(), state.now(), "ALLIANCE_SEASONS")) {
        const BoardPlan board = AllianceBoardOf(season);
        std::map<double, std::string> order;
        for (const std::string& id : Clan::All(state)) order.emplace(AllianceScore(state, season, board, id), id);
        auto name = [&](const std::string& id) { return state.store.Get("clan/" + id)["name"].Text(); };
        auto place = std::ranges::find(order, own, [](auto& row) { return row.second; });
        if (place == order.end() || place->first <= 0) continue;
        if (place != order.begin() && std::prev(place)->first > 0) words["{behind}"] = name(std::prev(place)->second);
        if (std::next(place) != order.end()) words["{ahead}"] = name(std::next(place)->second);
    }
}

// The names that a message of the leader can mention at this moment.
Words WhatIsNew(State& state, const Clan& clan) {
    constexpr std::int64_t Evening = 6 * OneHour, Lately = 48 * OneHour;
    const Moment then(state, clan.moment);
    Words words;
    for (const Turn& event : TurnsBetween(state, clan.moment, clan.moment, "ALLIANCE_EVENT"))
        if (event.start > clan.moment - Evening) words["{event}"] = event.plan["name"].Text();
    for (auto& [number, member] : clan.Members().Members())
        if (member["since"].Long() > clan.moment - Lately) words["{newcomer}"] = DisplayNameOf(state, number);
    if (HasPlayers(state, clan)) NameNeighbours(state, clan.id, words);  // slow, and only players would read it
    return words;
}

// Posts one of the leader's messages for which all names are known.
void Speak(State& state, Clan& clan, Random& chance) {
    const Words words = WhatIsNew(state, clan);
    auto fill = [&](std::string text) {
        for (auto& [word, name] : words) text = engine::Replace(text, word, name);
        return text;
    };
    std::vector<std::string> able;
    for (const Json& message : Plans()["messages"].Items())
        if (!std::ranges::count(fill(message.Text()), '{')) able.push_back(message.Text());
    if (able.empty()) return;
    const std::string next = SaidLongestAgo(state, fmt::format("said/{}/CLAN_MSG", clan.id), able, chance);
    clan.Report("CLAN_MSG", clan.Owner(), Json::Object({{"customData", fill(next)}}));
}

void Depart(State& state, Clan& clan, Random& chance) {
    std::vector<std::string> going;
    for (auto& [number, member] : clan.Members().Members())
        if (member["role"].Text() != "owner" && state.IsBot(number)) going.push_back(number);
    if (going.size() < 4) return;
    // In alliances with players, bots keep a rule for players: nobody leaves during a duel in which they have won
    // points.
    if (HasPlayers(state, clan))
        std::erase_if(going, [&](auto& number) {
            return IsBoundByDuel(state, clan.id, number, clan.Members()[number], clan.moment);
        });
    if (going.empty()) return;
    std::string who = chance.Pick(going);
    clan.Part(who, who, "left");
}

// Counts the open join requests, and deletes expired ones.
std::size_t CountRequests(State& state, const std::string& clan) {
    const std::string folder = "clanrequest/" + clan + "/";
    for (auto& [key, request] : state.store.Below(folder))
        if ((*request)["expires"].Long() <= state.now()) state.store.Remove(key);
    return state.store.Below(folder).size();
}

// A bot joins or asks to join. If several people share the service, players' open alliances are left to them.
void Arrive(State& state, Clan& clan, Random& chance) {
    std::string who = PickNewMember(state, clan, chance, state.LevelOf(clan.Owner()));
    if (who.empty() || clan.IsFull()) return;
    std::string membership = clan.record["membership"].Text();
    const bool isAmongFriends = state.isShared && !state.IsBot(clan.Owner());
    if (isAmongFriends && membership == "open") return;
    if (membership == "open" || state.IsBot(clan.Owner())) clan.TakeIn(who, "member", who);
    else if (membership == "closed" && CountRequests(state, clan.id) < 5) AskToJoin(state, clan.id, who);
}

void MakeProgress(State& state, Clan& clan, Random& chance) {
    std::vector<std::string> members;
    for (auto& [number, member] : clan.Members().Members())
        if (state.IsBot(number)) members.push_back(number);
    auto feat = Achieve(state, members, clan.moment, chance);
    if (!feat) return;
    if (feat->IsOfRobot())
        clan.Tell(feat->player, AllianceTexts::OfRobot(feat->robot, feat->rank, DisplayNameOf(state, feat->player)));
    clan.UpdateStrength();
}

void LiveHour(State& state, Clan& clan, Random& chance) {
    bool home = state.IsBot(clan.Owner());
    float members = float(clan.Members().Size());
    // The chance that a bot joins in this hour.
    float arrivals = home ? 0.06f : std::clamp(0.2f - members * 0.01f, 0.04f, 0.15f);
    if (chance.Chance(arrivals)) Arrive(state, clan, chance);
    if (chance.Chance(home ? 0.04f : 0.01f)) Depart(state, clan, chance);
    if (home && chance.Chance(0.08f)) Promote(clan, chance);
    if (home && chance.Chance(0.04f)) Speak(state, clan, chance);
    if (chance.Chance(0.2f)) MakeProgress(state, clan, chance);
}

// In the first three hours after a player has founded an alliance, bots come more often than later.
void WelcomeNewAlliance(State& state, Clan& clan) {
    constexpr std::int64_t Step = 600, Evening = 3 * OneHour;
    std::int64_t founded = clan.record["created"].Long(), greeted = clan.record["greeted"].Long(founded);
    for (std::int64_t time = greeted + Step; time <= std::min(state.now(), founded + Evening); time += Step) {
        Random chance = ChanceOf(fmt::format("{}/{}", clan.id, time));
        clan.moment = time;
        clan.record.Set("greeted", time);
        clan.Keep();
        bool isLast = time + Step > founded + Evening;
        if (chance.Chance(0.25f) || (isLast && clan.Members().Size() < 2)) Arrive(state, clan, chance);
    }
}

void AnswerPlayersRequests(State& state, const std::string& user) {
    for (auto& [key, stored] : state.store.Below("clanasked/" + user + "/")) {
        std::string clanId = key.substr(key.rfind('/') + 1), requestId = stored->Text();
        if (!state.store.Find("clan/" + clanId)) continue;
        Clan clan = Clan::Find(state, clanId);
        const std::string asked = "clanrequest/" + clanId + "/" + requestId;
        Json request = state.store.Get(asked);
        Random chance = ChanceOf(requestId);
        if (!request || !state.IsBot(clan.Owner()) || state.now() < request["time"].Long() + chance.Range(40, 600))
            continue;
        bool good = state.LevelOf(user) + 12 >= clan.record["level"].Int() || chance.Chance(0.25f);
        // The alliance has answered in time, but the player only hears of it now. So an expired request stays open for
        // a moment longer.
        if (request["expires"].Long() <= state.now()) {
            good = good && !clan.IsFull();
            request.Set("expires", state.now() + 1), state.store.Put(asked, request);
        }
        AnswerRequest(state, clanId, requestId, good, "member", clan.Owner());
    }
}

// An alliance invites a player who has none, at most once a day.
void InvitePlayer(State& state, const std::string& user) {
    std::string key = "courted/" + user;
    std::int64_t last = state.store.Get(key).Long();
    // A new player first gets an hour to look around.
    if (!last) return state.store.Put(key, state.now() - 23 * OneHour);
    if (state.now() < last + 24 * OneHour || !AllianceOf(state, user).empty()) return;
    state.store.Put(key, state.now());
    // With so many open invitations, a player gets no more. A player who wants none reports this number, too.
    constexpr double Enough = 5;
    if (state.Record(user).profile_scores["x8"].Double() >= Enough) return;
    std::vector<std::string> near;
    for (const std::string& id : Clan::All(state)) {
        Clan clan = Clan::Find(state, id);
        int distance = std::abs(clan.record["level"].Int() - state.LevelOf(user));
        if (clan.record["home"].Bool() && state.IsBot(clan.Owner()) && !clan.IsFull() && distance < 10)
            near.push_back(id);
    }
    if (near.empty()) return;
    std::string id = ChanceOf(key + std::to_string(state.now() / OneHour)).Pick(near);
    Invite(state, id, user, Clan::Find(state, id).Owner());
}

}  // namespace

void Reveal(State& state, const std::string& number, const std::string& sent, bool keepsLevel) {
    PlayerRecord record = state.Record(number);
    ShownProfile profile(record);
    if (!record.is_bot || !profile.IsWhole()) return;
    int level = state.LevelOf(number);
    bool isNew = false;
    float strongest = MostAt(level);
    for (const std::string& robot : profile.robots) strongest = std::max(strongest, ShownRobot(robot).Rating());
    for (const std::string& robot : Split(sent, ';')) {
        const ShownRobot told(robot), one = keepsLevel ? told.LimitedTo(strongest) : told;
        if (!profile.Show(one)) continue;
        isNew = true;
        if (!keepsLevel) level = std::max(level, LevelFor(one.Known()->m_characterRarity));
    }
    if (!isNew) return;
    KeepStrength(record, profile);
    record.attribs.Set("extras", profile.Text());
    Reach(record, level, state.now());
    Describe(record);
    state.Keep(number, record);
    UpdateAllianceStrength(state, number);
}

void SeedClans(State& state) {
    (void)KnownRobots();  // loads the robots now, while the game's main thread waits for the service
    const std::vector<Json>& plans = Plans()["alliances"].Items();
    if (state.store.Find("clans founded")) return UpdateOldWorld(state);
    if (plans.empty()) return;
    state.store.Put("clans founded", true);
    std::vector<std::string> owners = Bots(state);
    std::erase_if(owners, [&](auto& number) { return state.LevelOf(number) < AlliancesOpen; });
    Recruiter recruiter(state);
    for (const Json& plan : plans) {
        if (owners.empty()) break;
        auto owner = std::ranges::min_element(
            owners, {}, [&](auto& number) { return std::abs(state.LevelOf(number) - plan["level"].Int()); });
        Found(state, plan, *owner, recruiter);
        owners.erase(owner);
    }
    for (int i = 0; i < FreePlayers; ++i) {
        NameCores nobody;
        recruiter.NewPlayer(1 + i * 35 / FreePlayers, plans[std::size_t(i) % plans.size()]["country"].Text(), 1,
                            nobody);
    }
}

void CatchUp(State& state, const std::string& id) {
    Clan clan = Clan::Find(state, id);
    std::int64_t now = state.now(), from = clan.record["lived"].Long(clan.record["created"].Long());
    if (from > now) clan.record.Set("lived", from = now), clan.Keep();  // the clock was ahead
    for (auto& [moment, chance] : HoursSince(from, now, clan.id)) {
        clan.moment = moment;
        LiveHour(state, clan, chance);
        clan.record.Set("lived", moment);
        clan.Keep();
    }
    if (!clan.record["home"].Bool()) WelcomeNewAlliance(state, clan);
    FillTreasury(state, clan);
    AnswerInvites(state, clan.id);
}

void ApproachPlayer(State& state, const std::string& user) {
    if (state.IsBot(user)) return;
    AnswerPlayersRequests(state, user);
    InvitePlayer(state, user);
}

}  // namespace localservice
