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

// What the handlers of the local service work with. Sources of localservice/ only.
namespace localservice {

// One request: the parts of its path that a route left open, and its fields.
struct Call {
    std::vector<std::string> parts;
    HttpFields fields;
    std::string body;     // of a JSON request
    std::string address;  // of this service

    const std::string* Find(std::string_view name) const;
    std::string Field(std::string_view name, std::string_view fallback = "") const;
    std::int64_t Number(std::string_view name, std::int64_t fallback, std::int64_t most) const;  // 0 to `most`
    std::vector<std::string> All(std::string_view name) const;
    Json Object(std::string_view name) const;  // a field that holds JSON; refuses what is none
    HttpFields WithPrefix(std::string_view prefix) const;
};

// Thrown by a handler: the service says no, and nothing is changed.
struct Refusal {
    int code;
    std::string word, message;
    Json extra = {};
};

// Of a profile's attributes, those that nobody else reads or looks for.
constexpr std::string_view OwnersAttributes = "device_id qv_device_id email latitude longitude";

struct Page {  // for the browser of one player, by what his game proves him with
    std::string name, player;
};

struct State {
    explicit State(const std::string& file) : store(file) {}
    ServiceStore store;
    std::string gameId, gameName;
    std::string offered;  // the folder of what the makers have changed; empty: none
    Json events;          // as EventPlans reads them
    std::function<std::int64_t()> now = [] { return DateTime::Now().UnixSeconds(); };  // seconds since 1970
    // What an account needs to come into the chat; rooms that it may not enter are left out.
    std::function<Json(const std::string& number, const std::vector<std::string>& rooms)> inviteToChat;
    std::function<std::string(Page)> openPage;  // its address

    // By what the asking game proves whose it is. An account belongs to the games that have its keys: the first one
    // that asks for it, and those that have signed in since. Refuses any other, and all that speak for the service's
    // own.
    std::string key;
    bool isShared = false;     // else only the game that has started the service asks, and proves nothing
    std::string Mark() const;  // how the key is kept
    void MustBeHis(const UserId& user);
    bool IsHis(const std::string& number) const;
    void LetIn(const std::string& number);   // with its key, from now on
    void LetOut(const std::string& number);  // not any more
    Json WithoutKey(Json keys) const;

    // --- accounts: documents by number, so that a new name changes one entry
    std::string FindAccount(const std::string& mode, const std::string& id) const;  // its number; empty when unknown
    std::string Account(const UserId& user) const;                                  // refuses an unknown one
    // Another player, also by a name that he had when somebody last saw him.
    std::string FindOther(const UserId& user) const;                    // empty when unknown
    std::string Other(const UserId& user) const;                        // refuses an unknown one
    std::string Account(const Call& call, std::size_t part = 0) const;  // of "mode/id" in its path
    PlayerRecord Record(const std::string& number) const;
    void Keep(const std::string& number, const PlayerRecord& record);
    std::string NewAccount(const std::string& name, Json attributes, bool isBot);
    bool IsBot(const std::string& number) const {
        return Document(number)["is_bot"].Bool();
    }  // one of the service's own
    int LevelOf(const std::string& number) const { return Document(number)["profile_scores"]["level"].Int(1); }
    Json Shown(const std::string& number) const;  // his attributes, but those that are for him alone
    Json Profile(const std::string& number, bool isForOwner = false) const;  // as others see it
    std::vector<std::string> Accounts() const;                               // all numbers
    std::vector<KnownPlayer> Players() const;

    void Notify(const std::string& number, Json message);
    void AddFrom(Json& box, Json entry, const std::string& receiver) const;  // by who asks: he has a limit there
    std::string Date(std::int64_t seconds) const;

private:
    const Json& Document(const std::string& number) const;  // of an account
};

// While it stands, the service's clock does, at that moment: all that comes of one request happens at once, and what
// nobody was there to see is told with its own hour.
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
    std::string_view method, path;  // "*" takes one part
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
bool MayLink(const State& state, const std::string& id);        // a profile with this account beside it
bool MayBeCalled(const State& state, const std::string& name);  // an account's name is for those whom it has let in
std::string ShownFirstName(
    const PlayerRecord& account);  // that others see in place of his user name; empty: they see that one
// The number of the player to whom others may write under this name, or who shows it; empty when it is free. A name
// stays with who has ever had it. The service's own players show others than those by which it keeps them.
std::string HolderOf(const State& state, const std::string& name);
const std::vector<Route>& ClanRoutes();
const std::vector<Route>& ClanDataRoutes();
const std::vector<Route>& SmallRoutes();
const std::vector<Route>& FameRoutes();
const std::vector<Route>& SandboxRoutes();
const std::vector<Route>& PageRoutes();
std::string WritePage(State& state, const Page& page, const Call& sent);  // as a web page, and keeps what he sent
const std::vector<Route>& WarRoutes();

// A content file that the service makes itself: the season passes, whose times are those of the season's goals.
struct MadeFile {
    std::string name, content;
};
MadeFile SeasonPasses(const State& state);
constexpr const char* AllianceBoard = "a1100000000000000000000000000001";  // the board of all alliances
// The game's variables, and the content files in the folder `offered`; `shipped` are the variables of this build.
Json Variables(const Json& shipped, const std::string& offered, const MadeFile& made);
// A file of content/localservice. The service's threads keep away from the game's resources.
Json OwnContent(std::string_view name);
// The plans of all live events: events.json of that folder, or the shipped ones.
Json EventPlans(const std::string& offered);
// The news and the inbox of everybody: news.json and inbox.json of that folder; empty without one. `known` is what the
// game says that it has.
std::string News(const std::string& offered, const std::string& known);
std::string InboxOfAll(const std::string& offered, std::int64_t now);
// A content file as the game will read it: that of this folder, or the shipped one. Named without its ending.
Json GameFile(const State& state, const std::string& name);
// The catalogue: content/localservice/items.json, and all that can be given.
void SeedItems(State& state);
void SendPresent(State& state, const std::string& receiver, const std::string& item, const std::string& giver);
void SeedAccounts(State& state);  // the service's own players: content/localservice/players.json
void RaidDefense(State& state, const std::string& number);  // the service's own players try it, a few times a day
bool HasMail(State& state, const std::string& number);      // also from the service's own players, up to now
std::vector<Json> LeagueNews(const State& state, std::int64_t since);  // notices of events that began or ended
Json Opponent(const State& state, const std::string& number);  // a flat object: his attributes beside what is known
Json ProfileAsSeen(State& state, const std::string& number);   // with his alliance
// How often one of the service's own has won in versus: ever, and between two moments. Each board, his page and his
// card before a fight tell it.
std::int64_t VersusWinsOfBot(const State& state, const std::string& number);
std::int64_t VersusWinsOfBot(const State& state, const std::string& number, std::int64_t from, std::int64_t until);
void RenameInFame(State& state, const std::string& from, const std::string& to);  // what a player has won
int VersusSkill(const PlayerRecord& account);  // the level with which he was first known: he wins as those of it do
Random ChanceOf(const std::string& text);      // the same text gives the same chances
double ChangedScore(double now, const std::string& text);  // "+5" and "-5" change it, else it is the new value
void CountUp(State& state, const std::string& number, const std::string& score);  // a number of his profile by one
// "level>=5", "name~=Ana": of whatever `valueOf` finds under that name.
bool Matches(const std::string& query, const std::function<const Json&(const std::string& name)>& valueOf);
// The wallet after amounts by currency went in (sign 1) or out (-1). Refuses as a whole what would go below zero.
Json Booked(Json wallet, const Amounts& amounts, double sign);
Json Ok();

}  // namespace localservice
