#pragma once
#include <cstdint>
#include <functional>
#include <map>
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

namespace localservice {

// `parts` are the parts of the path that stand for a "*" in the route.
struct Call {
    std::vector<std::string> parts;
    HttpFields fields;
    std::string body;     // empty if the fields were sent as a form
    std::string address;  // the service's own address

    const std::string* Find(std::string_view name) const;
    std::string Field(std::string_view name, std::string_view fallback = "") const;
    // The field as a number from 0 to `most`. `fallback` stands for a missing field.
    std::int64_t Number(std::string_view name, std::int64_t fallback, std::int64_t most) const;
    std::vector<std::string> All(std::string_view name) const;
    HttpFields WithPrefix(std::string_view prefix) const;
};

// Thrown by a handler that refuses a request. Its unsaved changes are undone.
struct Refusal {
    int code;
    std::string word, message;
    Json extra = {};
};

// The attributes of a profile that only its owner may read or search for.
constexpr std::string_view OwnersAttributes = "device_id qv_device_id email latitude longitude";

// Beginning of the keys of names that players have given up. Nobody else can take them.
constexpr std::string_view FormerNames = "formername/";

struct Page {  // `player` is the hash of the key of the player's game
    std::string name, player;
};

// The password that a call has sent. `salt` is that of the account, or a new one if there is no such account.
struct HashedPassword {
    std::string salt, hash;
};

// How the members of an alliance have lately used one of its locks.
struct LockUse {
    struct Member {
        double seconds = 0;        // seconds for which the member has held the lock; old ones count less and less
        std::int64_t refused = 0;  // when the member was last refused the lock, because another one held it
    };
    std::map<std::string, Member> members;
    std::int64_t time = 0;  // when `seconds` was last brought up to date
};

struct State {
    explicit State(const std::string& file) : store(file) {}
    ServiceStore store;
    std::string gameId, gameName;
    std::string offered;  // folder with content that the developers have changed; empty: none
    Json events;
    std::function<std::int64_t()> now = [] { return DateTime::Now().UnixSeconds(); };  // seconds since 1970
    // Returns what a game needs to join the chat. Rooms that the account may not enter are left out.
    std::function<Json(const std::string& number, const std::vector<std::string>& rooms)> inviteToChat;
    std::function<std::string(Page)> openPage;  // returns the web page's address

    // The calling game's key. If `isShared`, an account belongs to the first game that uses it, and to games that sign
    // in to it.
    std::string key;
    HashedPassword password;  // of the present call
    // The games of several players use the service. Otherwise only the program that started it does, which needs no
    // key.
    bool isShared = false;
    mutable bool isRegular = false;  // the request has shown that the calling game has an account that isn't new
    // The keys are those of the locks' documents. Forgotten at a restart.
    std::map<std::string, LockUse> lockUses;
    static std::string MarkOf(const std::string& key);  // the key's hash, which is stored in place of the key
    std::string Mark() const { return MarkOf(key); }    // that of the calling game
    void RequireCaller(const UserId& user);
    bool IsCaller(const std::string& number) const;
    bool MayAct(const std::string& mark, const std::string& number) const;
    void AllowCaller(const std::string& number);  // lets the calling game act for this account from now on
    void ForbidCaller(const std::string& number);
    Json WithoutKey(Json keys) const;

    // Returns the account's number; empty if unknown.
    std::string FindAccount(const std::string& mode, const std::string& id) const;
    std::string Account(const UserId& user) const;  // refuses an unknown user
    // Also accepts a former name, which the caller's game may still use.
    std::string FindOther(const UserId& user) const;                    // empty if unknown
    std::string Other(const UserId& user) const;                        // refuses an unknown user
    std::string Account(const Call& call, std::size_t part = 0) const;  // reads the user from "mode/id" in the path
    PlayerRecord Record(const std::string& number) const;
    void Keep(const std::string& number, const PlayerRecord& record);
    std::string NewAccount(const std::string& name, Json attributes, bool isBot);
    bool IsBot(const std::string& number) const { return Document(number)["is_bot"].Bool(); }
    int LevelOf(const std::string& number) const { return Document(number)["profile_scores"]["level"].Int(1); }
    Json Shown(const std::string& number) const;  // the player's attributes; if `isShared`, without private ones
    Json Profile(const std::string& number, bool isForOwner = false) const;
    std::vector<std::string> Accounts() const;  // the numbers of all accounts
    std::vector<KnownPlayer> Players() const;

    void Notify(const std::string& number, Json message);
    // Adds an entry. The list keeps a limited number of entries from each sender, except from the receiver's own game.
    void AddFrom(Json& box, Json entry, const std::string& receiver) const;
    std::string Date(std::int64_t seconds) const;

private:
    const Json& Document(const std::string& number) const;
};

// Stops the service's clock at this moment as long as the object exists.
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
// The salt for the password of the social account with this name. A name without an account gets a new salt.
std::string SaltFor(const State& state, const std::string& name);
std::string PasswordHash(const std::string& password, const std::string& salt);  // takes some 30 ms
// True if the caller may link a profile with this social account.
bool MayLink(const State& state, const std::string& id);
// True if the caller was the last to sign in to the social account, at most an hour ago.
bool HasEntered(const State& state, const std::string& id);
void LetIn(State& state, const std::string& id);  // the caller may use the social account and its profile from now on
// Returns the text with that part empty.
std::string WithoutPart(const std::string& text, const std::string& separator, std::size_t part);
// The name of a social account is reserved for players who have signed in to it.
bool MayBeCalled(const State& state, const std::string& name);
// The player who has this name or one that looks like it; empty if the name is free.
std::string HolderOf(const State& state, const std::string& name);
const std::vector<Route>& ClanRoutes();
const std::vector<Route>& ClanDataRoutes();
const std::vector<Route>& SmallRoutes();
const std::vector<Route>& FameRoutes();
const std::vector<Route>& SandboxRoutes();
const std::vector<Route>& PageRoutes();
// Returns the page's text. Saves what the player has sent with the page.
std::string WritePage(State& state, const Page& page, const Call& sent);
const std::vector<Route>& WarRoutes();

// A content file that the service creates: the season passes.
struct MadeFile {
    std::string name, content;
};
MadeFile SeasonPasses(const State& state);
constexpr const char* AllianceBoard = "a1100000000000000000000000000001";  // the leaderboard of all alliances
// The game's variables, and a list of the content files that the game must fetch.
Json Variables(const Json& shipped, const std::string& offered, const MadeFile& made);
// Reads a file of content/localservice. The service's threads must not use the game's resources.
Json OwnContent(std::string_view name);
// The plans of the live events, from events.json in the folder `offered`, or else those that the game ships with.
Json EventPlans(const std::string& offered);
// Empty without news.json or inbox.json in `offered`. `known` is the list of news that the game already has.
std::string News(const std::string& offered, const std::string& known);
std::string InboxOfAll(const std::string& offered, std::int64_t now);
// Prefers the developers' changed file to the shipped one. `name` has no extension.
Json GameFile(const State& state, const std::string& name);
// Adds missing items to the catalogue.
void SeedItems(State& state);
void SendPresent(State& state, const std::string& receiver, const std::string& item, const std::string& giver);
void SeedAccounts(State& state);                            // creates the bots of content/localservice/players.json
void RaidDefense(State& state, const std::string& number);  // a few times a day, bots raid the player's defence team
bool HasMail(State& state, const std::string& number);      // first simulates what bots have sent the player up to now
std::vector<Json> LeagueNews(const State& state, std::int64_t since);  // notices about events that have begun or ended
// The profile, with its attributes beside the other fields.
Json Opponent(const State& state, const std::string& number);
Json ProfileAsSeen(State& state, const std::string& number);  // the profile, with the player's alliance
std::int64_t VersusWinsOfBot(const State& state, const std::string& number);
std::int64_t VersusWinsOfBot(const State& state, const std::string& number, std::int64_t from, std::int64_t until);
void RenameInFame(State& state, const std::string& from, const std::string& to);
// The level from which a bot's wins in versus are calculated. It stays when the bot's level rises, so that earlier wins
// don't change.
int VersusSkill(const PlayerRecord& account);
Random ChanceOf(const std::string& text);  // the same text always gives the same random numbers
// "+5" and "-5" change the score, any other text is its new value.
double ChangedScore(double now, const std::string& text);
// Whether the account hasn't saved on several days yet. A cheat can create any number of such accounts, so they share
// room and time.
bool IsNew(const State& state, const std::string& number);
// Removes the oldest of the documents that others have left for a player, such as friend requests, if there are more
// than a game can read. New accounts share a small part of the room, so that a cheat can't push out those of others.
// `sender` is the field with the number of the account that has left the document.
void LimitLeft(State& state, std::vector<std::pair<std::string, const Json*>> left, const char* sender);
void CountUp(State& state, const std::string& number, const std::string& score);
constexpr std::size_t MostQueries = 50;   // largest number of conditions in one search
constexpr std::size_t LongestName = 200;  // longest name that may be part of the key of a document
// Tests a condition such as "level>=5" or "name~=Ana".
bool Matches(const std::string& query, const std::function<const Json&(const std::string& name)>& valueOf);
Json KnownCurrencies(const Json& wallet);  // the wallet without currencies that the game doesn't have
// `sign` is 1 to add the amounts and -1 to remove them. Refuses a currency that the game doesn't have, and a balance
// below zero or too large.
Json Booked(const Json& wallet, const Amounts& amounts, double sign);
Json Ok();

}  // namespace localservice
