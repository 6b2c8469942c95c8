#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Dates.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/net/Http.h"
#include "localservice/PlayerRecord.h"
#include "localservice/ServiceStore.h"
#include "online/backend/ServiceCall.h"

// What the local service's handlers need. Only for sources of localservice/.
namespace localservice {

// A request. `parts` are the parts of its path that stand for a "*" in the route.
struct Call {
    std::vector<std::string> parts;
    HttpFields fields;
    std::string body;     // empty if the fields were sent as a form
    std::string address;  // of this service

    const std::string* Find(std::string_view name) const;
    std::string Field(std::string_view name, std::string_view fallback = "") const;
    // A field as a number from 0 to `most`. `fallback` stands for a missing one.
    std::int64_t Number(std::string_view name, std::int64_t fallback, std::int64_t most) const;
    std::vector<std::string> All(std::string_view name) const;
    HttpFields WithPrefix(std::string_view prefix) const;
};

// Thrown by a handler that refuses a request. All its changes are undone.
struct Refusal {
    int code;
    std::string word, message;
    Json extra = {};
};

// The attributes of a profile that only its owner may read or search for.
constexpr std::string_view OwnersAttributes = "device_id qv_device_id email latitude longitude";

// Beginning of the keys under which the service keeps names that players have given up. Nobody else can take them.
constexpr std::string_view FormerNames = "formername/";

struct Page {  // a page for one player's browser; `player` identifies him by the hash of his game's key
    std::string name, player;
};

struct State {
    explicit State(const std::string& file) : store(file) {}
    ServiceStore store;
    std::string gameId, gameName;
    std::string offered;  // folder with content that the developers have changed; empty: none
    Json events;          // plans of all live events
    std::function<std::int64_t()> now = [] { return DateTime::Now().UnixSeconds(); };  // seconds since 1970
    // The data with which an account enters the chat. Rooms that it may not enter are left out.
    std::function<Json(const std::string& number, const std::vector<std::string>& rooms)> inviteToChat;
    std::function<std::string(Page)> openPage;  // returns the page's address

    // The key of the calling game. If `isShared`, an account belongs to the first game that uses it, and to games that
    // have signed in since. Other games can't act for it, and no game can act for a bot.
    std::string key;
    // Several games use the service; otherwise only the program that started it, which needs no key.
    bool isShared = false;
    std::string Mark() const;  // the key's hash, which is stored in place of the key
    void RequireCaller(const UserId& user);
    bool IsCaller(const std::string& number) const;
    bool MayAct(const std::string& mark, const std::string& number) const;  // whether that game may act for the account
    void AllowCaller(const std::string& number);   // lets the calling game act for this account from now on
    void ForbidCaller(const std::string& number);  // takes that right away again
    Json WithoutKey(Json keys) const;

    // --- accounts: documents by number, so that a new name only changes one entry
    // Returns the number; empty if unknown.
    std::string FindAccount(const std::string& mode, const std::string& id) const;
    std::string Account(const UserId& user) const;  // refuses an unknown one
    // Finds another player, also by a former name, which the caller may still have.
    std::string FindOther(const UserId& user) const;                    // empty if unknown
    std::string Other(const UserId& user) const;                        // refuses an unknown one
    std::string Account(const Call& call, std::size_t part = 0) const;  // from "mode/id" in the path
    PlayerRecord Record(const std::string& number) const;
    void Keep(const std::string& number, const PlayerRecord& record);
    std::string NewAccount(const std::string& name, Json attributes, bool isBot);
    // Whether the service itself plays this account.
    bool IsBot(const std::string& number) const { return Document(number)["is_bot"].Bool(); }
    int LevelOf(const std::string& number) const { return Document(number)["profile_scores"]["level"].Int(1); }
    Json Shown(const std::string& number) const;  // the player's attributes; if `isShared`, without private ones
    Json Profile(const std::string& number, bool isForOwner = false) const;  // the profile, as others see it
    std::vector<std::string> Accounts() const;                               // all numbers
    std::vector<KnownPlayer> Players() const;

    void Notify(const std::string& number, Json message);
    // Adds an entry to a list that belongs to `receiver`. If it comes from another game, the list keeps only a limited
    // number of that game's entries.
    void AddFrom(Json& box, Json entry, const std::string& receiver) const;
    std::string Date(std::int64_t seconds) const;

private:
    const Json& Document(const std::string& number) const;  // of an account
};

// Sets the service's clock to a fixed moment as long as the object exists. Thus everything that a request causes has
// the same time, and events that are simulated later get the time at which they would have happened.
class Moment {
public:
    Moment(State& state, std::int64_t seconds)
        : state_(state), now_(std::exchange(state.now, [seconds] { return seconds; })) {}
    ~Moment() { state_.now = std::move(now_); }
    Moment(const Moment&) = delete;
    Moment& operator=(const Moment&) = delete;

private:
    State& state_;
    std::function<std::int64_t()> now_;
};

using Handler = Json (*)(State& state, const Call& call);  // the answer's members, without "status"; or a list
struct Route {
    std::string_view method, path;  // "*" matches one part
    Handler handler;
};
const std::vector<Route>& ProfileRoutes();
const std::vector<Route>& DataRoutes();
const std::vector<Route>& ItemRoutes();
const std::vector<Route>& MatchRoutes();
const std::vector<Route>& LeagueRoutes();
const std::vector<Route>& CoopRoutes();
const std::vector<Route>& BoardRoutes();
const std::vector<Route>& FriendRoutes();
const std::vector<Route>& ActivityRoutes();
const std::vector<Route>& FriendGiftRoutes();
const std::vector<Route>& ChallengeRoutes();
const std::vector<Route>& SocialRoutes();
const std::vector<Route>& GoalRoutes();
const std::vector<Route>& FactionRoutes();
// Whether the caller may link a profile with this social account.
bool MayLink(const State& state, const std::string& id);
// Whether the caller has typed the password of this social account, and so may see all of its profile.
bool HasEntered(const State& state, const std::string& id);
std::string WithoutPart(const std::string& text, const std::string& separator, std::size_t part);  // empties that part
// The name of a social account is reserved for players who have signed in to it.
bool MayBeCalled(const State& state, const std::string& name);
// The number of the player who has this name or one that looks like it, as his user name, a former one or his display
// name. Empty if it is free.
std::string HolderOf(const State& state, const std::string& name);
const std::vector<Route>& ClanRoutes();
const std::vector<Route>& ClanDataRoutes();
const std::vector<Route>& SmallRoutes();
const std::vector<Route>& FameRoutes();
const std::vector<Route>& SandboxRoutes();
const std::vector<Route>& PageRoutes();
// Returns the page, and saves what the player has sent with it.
std::string WritePage(State& state, const Page& page, const Call& sent);
const std::vector<Route>& WarRoutes();

// A content file that the service creates: the season passes.
struct MadeFile {
    std::string name, content;
};
MadeFile SeasonPasses(const State& state);
constexpr const char* AllianceBoard = "a1100000000000000000000000000001";  // the leaderboard of all alliances
// The game's variables, and a list of the content files that it must fetch: `made`, and those in the folder `offered`.
// `shipped` are the variables of this version of the game.
Json Variables(const Json& shipped, const std::string& offered, const MadeFile& made);
// A file of content/localservice. Reads it directly, because the service's threads must not use the game's resources.
Json OwnContent(std::string_view name);
// The plans of all live events: from events.json in that folder, or those that the game ships with.
Json EventPlans(const std::string& offered);
// The news and the inbox for all players: news.json and inbox.json in that folder; empty without them. `known` is the
// list of news that the game already has.
std::string News(const std::string& offered, const std::string& known);
std::string InboxOfAll(const std::string& offered, std::int64_t now);
// A content file in the version that the game will use: from that folder, or the shipped one. The name has no
// extension.
Json GameFile(const State& state, const std::string& name);
// Creates the catalogue of items: content/localservice/items.json, and all items that players can give.
void SeedItems(State& state);
void SendPresent(State& state, const std::string& receiver, const std::string& item, const std::string& giver);
void SeedAccounts(State& state);                            // creates the bots of content/localservice/players.json
void RaidDefense(State& state, const std::string& number);  // a few times a day, bots raid the player's defence team
bool HasMail(State& state, const std::string& number);      // first simulates what bots have sent him up to now
std::vector<Json> LeagueNews(const State& state, std::int64_t since);  // notices about events that have begun or ended
// The profile, with its attributes beside the other fields.
Json Opponent(const State& state, const std::string& number);
Json ProfileAsSeen(State& state, const std::string& number);  // the profile, with the player's alliance
// How often a bot has won in versus: in total, or between two moments. Leaderboards, the bot's page and its card before
// a fight all use it.
std::int64_t VersusWinsOfBot(const State& state, const std::string& number);
std::int64_t VersusWinsOfBot(const State& state, const std::string& number, std::int64_t from, std::int64_t until);
// Moves a player's points to his new name.
void RenameInFame(State& state, const std::string& from, const std::string& to);
int VersusSkill(const PlayerRecord& account);  // a bot's level before it first rose: its wins in versus depend on it
Random ChanceOf(const std::string& text);      // the same text always gives the same random numbers
// "+5" and "-5" change the score, any other text is its new value.
double ChangedScore(double now, const std::string& text);
// Adds 1 to a score of the player's profile.
void CountUp(State& state, const std::string& number, const std::string& score);
// Tests a condition such as "level>=5" or "name~=Ana". `valueOf` returns the value for the name.
bool Matches(const std::string& query, const std::function<const Json&(const std::string& name)>& valueOf);
// The wallet after adding (sign 1) or removing (-1) these amounts. Refuses the whole booking if an amount would fall
// below zero.
Json Booked(Json wallet, const Amounts& amounts, double sign);
Json Ok();

}  // namespace localservice
