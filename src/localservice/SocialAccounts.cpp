// A player who signs in to a social account can use the profiles that are linked with it, on any machine.
#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/Names.h"
#include "online/records/SocialCalls.h"

namespace localservice {
namespace {

constexpr std::int64_t TokensLast = 60 * 86400;
constexpr int HashRounds = 20000;

std::string SocialKey(const std::string& id) { return "network/" + id; }
const std::string SocialNames = "networkname/";
std::string SocialName(const std::string& name) { return SocialNames + ToLower(Trim(name)); }

Json KeptTokens(const State& state, const Json& account) {
    Json kept = Json::Object();
    for (auto& [hash, end] : account["tokens"].Members())
        if (end.Long() > state.now()) kept.Set(hash, end);
    return kept;
}

std::string TokenHash(const std::string& token) { return Crypto::Hex(Crypto::Sha256(token)); }

// The machines on which somebody last entered the right password, also if the player has signed out there.
constexpr const char* Machines = "machines";
void NoteMachine(const State& state, Json& account) {
    constexpr std::size_t Most = 20;
    Json known = state.WithoutKey(account[Machines]);
    known.Add(state.Mark());
    if (known.Size() > Most) known.ChangeItems().erase(known.ChangeItems().begin());
    account.Set(Machines, known);
}
bool IsKnownMachine(const State& state, const std::string& id) {
    const Json account = state.store.Get(SocialKey(id));
    return std::ranges::any_of(account[Machines].Items(), [&](auto& mark) { return mark.Text() == state.Mark(); });
}

// The game can't use a profile before UseToken, because the player may still have to choose between two.
SocialAccount NewToken(State& state, const std::string& id) {
    Json account = state.store.Get(SocialKey(id)), tokens = KeptTokens(state, account);
    SocialAccount told{.id = id, .name = account["name"].Text(), .token = Crypto::Hex(Crypto::RandomBytes(16))};
    told.expires = state.now() + TokensLast;
    tokens.Set(TokenHash(told.token + state.Mark()), told.expires);
    account.Set("tokens", tokens);
    NoteMachine(state, account);
    account.Set("entered", Json::Object({{state.Mark(), state.now()}}));  // only keeps the game that has signed in last
    state.store.Put(SocialKey(id), account);
    return told;
}

bool IsAnothersName(const State& state, const std::string& name) {
    const std::string holder = HolderOf(state, name);
    return !holder.empty() && (state.IsBot(holder) || !state.IsCaller(holder));
}

bool IsAccountsName(const State& state, const std::string& name) {
    const SeenName seen(name);
    return std::ranges::any_of(state.store.Below(SocialNames), [&](auto& known) {
        return seen.LooksLike(SeenName(known.first.substr(SocialNames.size())));
    });
}

// A damaged file may have lost the counter. An id that is used again would lead a new account to another player's
// profile.
std::string FreeId(State& state) {
    std::int64_t next = state.store.Get("nextnetwork").Long();
    std::string id;
    do id = std::to_string(7'000'000'000 + next++);
    while (state.store.Find(SocialKey(id)) || !state.FindAccount("fb", id).empty());
    state.store.Put("nextnetwork", next);
    return id;
}

SocialAccount NewSocial(State& state, const CreateSocial& call) {
    if (Trim(call.name).size() < 3 || call.name.size() > 60 || call.password.size() < 6)
        throw Refusal{-190001, "E_BAD_ACCOUNT", "the name or the password is too short"};
    if (!SeenName(call.name).IsReadable() || IsAccountsName(state, call.name) || IsAnothersName(state, Trim(call.name)))
        throw Refusal{-190002, "E_ACCOUNT_EXISTS", "the name is taken"};
    const std::string id = FreeId(state);
    state.store.Put(SocialName(call.name), id);
    state.store.Put(SocialKey(id), Json::Object({{"name", Trim(call.name)},
                                                 {"salt", state.password.salt},
                                                 {"password", state.password.hash},
                                                 {"keys", Json::List()}}));
    return NewToken(state, id);
}

// Limits how often passwords can be tried:
// - Each game may be wrong ten times in ten minutes.
// - Games that the account doesn't know may together be wrong 50 times, because a cheat can ask under many keys.
// - The owner may be at such a game. So even then, a game whose own player is known for ten minutes has three tries,
//   until all together have been wrong 200 times.
class PasswordTries {
public:
    PasswordTries(State& state, const std::string& id) : state_(state), own_(TriesOf(id) + state.Mark()) {
        if (!MayLink(state, id) && !IsKnownMachine(state, id)) strangers_ = TriesOf(id) + "strangers";
    }
    bool MayTry() const {
        const int own = Count(own_), strangers = strangers_.empty() ? 0 : Count(strangers_);
        return own < 10 && (strangers < 50 || (strangers < 200 && own < 3 && HasKnownPlayer()));
    }
    void Fail() {
        for (const std::string& key : {own_, strangers_})
            if (!key.empty()) state_.store.Put(key, Json::Object({{"count", Count(key) + 1}, {"time", state_.now()}}));
    }
    void Succeed() { state_.store.Remove(own_); }

private:
    static constexpr std::int64_t Pause = 600;
    static std::string TriesOf(const std::string& id) { return "networktried/" + id + "/"; }
    int Count(const std::string& key) const {
        const Json tries = state_.store.Get(key);
        return tries["time"].Long() + Pause <= state_.now() ? 0 : tries["count"].Int();
    }
    // Only counts a player whose profile this game has created, because a cheat could use one profile under many keys.
    bool HasKnownPlayer() const {
        return std::ranges::any_of(state_.store.Below("account/"), [&](auto& account) {
            const Json& player = *account.second;
            return player["maker"].Text() == state_.Mark() && player["joined"].Long() + Pause <= state_.now();
        });
    }
    State& state_;
    std::string own_, strangers_;
};

SocialAccount EnterSocial(State& state, const SignInSocial& call) {
    const std::string id = state.store.Get(SocialName(call.name)).Text();
    const Json account = state.store.Get(SocialKey(id));
    PasswordTries tries(state, id);
    if (!id.empty() && !tries.MayTry()) throw Refusal{call.Locked, "E_TOO_MANY_TRIES", "try again in ten minutes"};
    if (!id.empty() && !state.password.hash.empty() && state.password.hash == account["password"].Text())
        return tries.Succeed(), NewToken(state, id);
    if (!id.empty()) tries.Fail(), state.store.Commit();  // now, because a refusal undoes all unsaved changes
    throw Refusal{-190003, "E_WRONG_PASSWORD", "name and password don't fit"};
}

UpdateToken::Reply UseToken(State& state, const UpdateToken& call) {
    const std::string& id = call.user.id;
    Json account = state.store.Get(SocialKey(id)), tokens = KeptTokens(state, account);
    const std::string old = TokenHash(call.token);  // token of an older version, which didn't depend on the game's key
    const std::string now = TokenHash(call.token + state.Mark());
    if (tokens.Has(old) && MayLink(state, id)) tokens.Remove(old);
    else if (!tokens.Has(now)) throw Refusal{-190004, "E_TOKEN_ENDED", "sign in again"};
    tokens.Set(now, std::max(tokens[now].Long(), state.now() + TokensLast));
    account.Set("tokens", tokens);
    state.store.Put(SocialKey(id), account);
    LetIn(state, id);
    return {state.now() + TokensLast};
}

// Signs a game out of a social account. Also works for a game that has a token but was never let in.
Done Leave(State& state, const LeaveSocial& call) {
    const std::string number = state.FindAccount("fb", call.user.id);
    if (!state.store.Find(SocialKey(call.user.id))) throw Refusal{-190006, "E_NO_ACCOUNT", "there is no such account"};
    Json account = state.store.Get(SocialKey(call.user.id)), tokens = KeptTokens(state, account);
    for (const std::string& token : {call.token, call.token + state.Mark()}) tokens.Remove(TokenHash(token));
    account.Set("tokens", tokens);
    account.Set("keys", state.WithoutKey(account["keys"]));
    if (account["entered"].Has(state.Mark())) account.Remove("entered");
    state.store.Put(SocialKey(call.user.id), account);
    if (call.alsoProfile && !number.empty()) state.ForbidCaller(number);
    return {};
}

}  // namespace

std::string SaltFor(const State& state, const std::string& name) {
    const Json account = state.store.Get(SocialKey(state.store.Get(SocialName(name)).Text()));
    return account ? account["salt"].Text() : Crypto::Hex(Crypto::RandomBytes(16));
}
std::string PasswordHash(const std::string& password, const std::string& salt) {
    std::string hash = password;
    for (int i = 0; i < HashRounds; ++i) hash = Crypto::HmacSha256(hash, salt);
    return Crypto::Hex(hash);
}

void LetIn(State& state, const std::string& id) {
    Json account = state.store.Get(SocialKey(id)), keys = state.WithoutKey(account["keys"]);
    keys.Add(state.Mark());
    account.Set("keys", keys);
    state.store.Put(SocialKey(id), account);
    if (const std::string number = state.FindAccount("fb", id); !number.empty()) state.AllowCaller(number);
}

bool MayLink(const State& state, const std::string& id) {
    const Json account = state.store.Get(SocialKey(id));
    return std::ranges::any_of(account["keys"].Items(), [&](const Json& key) { return key.Text() == state.Mark(); });
}

bool HasEntered(const State& state, const std::string& id) {
    constexpr std::int64_t ToChoose = 3600;  // seconds in which the player chooses a profile
    const Json* account = id.empty() ? nullptr : state.store.Find(SocialKey(id));
    return account && state.now() < (*account)["entered"][state.Mark()].Long() + ToChoose;
}

bool MayBeCalled(const State& state, const std::string& name) {
    const std::string id = state.store.Get(SocialName(name)).Text();
    return id.empty() || !state.isShared || MayLink(state, id) || HasEntered(state, id);
}

const std::vector<Route>& SocialRoutes() {
    static const std::vector<Route> routes{On<NewSocial>(), On<EnterSocial>(), On<UseToken>(), On<Leave>()};
    return routes;
}

}  // namespace localservice
