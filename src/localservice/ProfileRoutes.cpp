#include <algorithm>

#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanLife.h"
#include "localservice/ClanMerits.h"
#include "localservice/ClanPoints.h"
#include "localservice/Clans.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"
#include "localservice/Names.h"
#include "online/backend/TimerCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/ScoreCalls.h"
#include "online/records/SearchCalls.h"
#include "online/records/WalletCalls.h"
#include "player/items/ServerWallet.h"

namespace localservice {
namespace {

std::int64_t Now(State& state, const GetServerTime&) { return state.now(); }

bool Holds(const std::string& value, std::string_view comparison, const std::string& wanted) {
    if (comparison == "=") return engine::EqualsIgnoreCase(value, wanted);
    if (comparison == "~=") return ToLower(value).find(ToLower(wanted)) != std::string::npos;
    auto a = engine::ReadDouble(value), b = engine::ReadDouble(wanted);
    if (!a || !b) return false;
    return comparison == ">" ? *a > *b : comparison == "<" ? *a < *b : comparison == ">=" ? *a >= *b : *a <= *b;
}

}  // namespace

bool Matches(const std::string& query, const std::function<const Json&(const std::string&)>& valueOf) {
    std::size_t at = query.find_first_of("<>=~");
    if (at == query.npos) return false;
    std::size_t length = at + 1 < query.size() && query[at + 1] == '=' && query[at] != '=' ? 2 : 1;
    const Json& value = valueOf(query.substr(0, at));
    return value && Holds(value.Text(), std::string_view(query).substr(at, length), query.substr(at + length));
}

Json KnownCurrencies(const Json& wallet) {
    Json known = Json::Object();
    for (eCurrency currency : Currencies::All)
        if (const std::string name = ServerWallet::KeyOf(currency); wallet.Has(name)) known.Set(name, wallet[name]);
    return known;
}

Json Booked(const Json& before, const Amounts& amounts, double sign) {
    constexpr double Most = 1e15;  // larger numbers would swallow small amounts, and could become infinite
    Json wallet = KnownCurrencies(before);
    for (auto& [currency, amount] : amounts) {
        double next = wallet[currency].Double() + sign * amount;
        const bool isKnown = std::ranges::count(Currencies::All, currency, &ServerWallet::KeyOf) > 0;
        if (!isKnown || amount < 0 || next < 0 || (sign > 0 && next > Most))
            throw Refusal{-120001, "E_WALLET_AMOUNT", fmt::format("{} of {} can't be booked", amount, currency)};
        wallet.Set(currency, next);
    }
    return wallet;
}

// Players' games note their alliance in the profile. The note may be out of date, and bots write none, so the service
// corrects it.
Json ProfileAsSeen(State& state, const std::string& number) {
    Json profile = state.Profile(number), attributes = profile["attribs"];
    Json noted = Json::Parse(attributes["clanMiscData"].Text()).Or(Json::Object());
    const std::string id = AllianceOf(state, number);
    if (id.empty() && !noted.Has("clan_id")) return profile;
    noted.Set("currently_joined", id.empty() ? "0" : "1");
    if (!id.empty()) {
        const Clan clan = Clan::Find(state, id);
        noted.Set("clan_id", id), noted.Set("clan_name", clan.record["name"]);
        noted.Set("clan_tag", clan.record["attributes"]["tag"]), noted.Set("clan_role", clan.Role(number));
    }
    attributes.Set("clanMiscData", noted.Print());
    profile.Set("attribs", attributes);
    return profile;
}

namespace {

bool IsForOwner(const std::string& attribute) {
    return std::ranges::count(Split(OwnersAttributes, ' '), attribute) > 0;
}

Json Search(State& state, const SearchProfiles& call) {
    if (call.query.size() > MostQueries) throw Refusal{-40, "E_BAD_FIELD", "too many queries"};
    std::int64_t skip = ParseLong(call.start), limit = std::clamp<std::int64_t>(ParseLong(call.limit, 20), 0, 100);
    Json found = Json::List();
    for (const std::string& number : state.Accounts()) {
        const PlayerRecord record = state.Record(number);
        bool fits = !call.query.empty();
        for (const std::string& query : call.query)
            fits = fits && Matches(query, [&](const std::string& name) -> const Json& {
                       static const Json nothing;
                       if (IsForOwner(name) && !state.IsCaller(number)) return nothing;
                       const Json& attributes = record.attribs;
                       if (name == "name" && record.is_bot) return attributes["first_name"];
                       // A player without a display name is found by the user name.
                       if (name == "name" && !attributes.Has(name)) return attributes["username"];
                       // Games write scores of any name. They must not pass for the id of somebody's account.
                       constexpr std::string_view Ids[] = {"fbid", "googleid", "twitterid", "email", "deviceid"};
                       const bool isId = std::ranges::count(Ids, name) > 0;
                       return attributes.Has(name) || isId ? attributes[name] : record.profile_scores[name];
                   });
        if (!fits || skip-- > 0) continue;
        bool isOwn = state.isShared && state.IsCaller(number);
        if (std::int64_t(found.Size()) < limit)
            found.Add(isOwn ? state.Profile(number, true) : ProfileAsSeen(state, number));
    }
    return Json::Object({{"count", found.Size()}, {"profiles", found}});
}

}  // namespace

std::string HolderOf(const State& state, const std::string& name) {
    if (const std::string number = state.FindOther({"username", name}); !number.empty()) return number;
    const SeenName seen(name);
    for (const KnownPlayer& player : state.Players())
        if (seen.LooksLike(SeenName(player.UserName())) || seen.LooksLike(SeenName(player.ShownName())))
            return player.number;
    for (auto& [key, number] : state.store.Below(std::string(FormerNames)))
        if (seen.LooksLike(SeenName(key.substr(FormerNames.size())))) return number->Text();
    return "";
}

namespace {

// `number` is the account that wants the name; empty for a new player.
void MustBeFree(const State& state, const std::string& name, const std::string& number = "") {
    constexpr std::size_t Longest = 80;  // bytes; a longer name could be a message to everybody who reads it
    std::string holder = HolderOf(state, name);
    if (!SeenName(name).IsReadable() || name.size() > Longest || (!holder.empty() && holder != number) ||
        !MayBeCalled(state, name))
        throw Refusal{-110002, "E_PROFILE_EXISTS", "the name is taken"};
}

void MustBeTyped(const std::string& name) {
    if (!CanBeUserName(name)) throw Refusal{-110003, "E_BAD_NAME", "this name can't be used"};
}

void MustBeLinkable(const State& state, const std::string& account) {
    if (!MayLink(state, account) && !HasEntered(state, account))
        throw Refusal{-110009, "E_NOT_YOURS", "this account belongs to another player"};
}

// Other players' games load the whole profile, so it can't be too large.
void MustFit(const PlayerRecord& record) {
    constexpr std::size_t Largest = 64u << 10;  // the usual ones have 1 to 5 KB
    if (record.attribs.Print().size() + record.profile_scores.Print().size() > Largest)
        throw Refusal{-110004, "E_PROFILE_SIZE", "too much data for a profile"};
}

Done Create(State& state, const CreateProfile& call) {
    const auto& [mode, id] = call.user;
    Json attributes = engine::ToJson(call.attributes);
    if (mode != "username") attributes.Set(IdAttribute(mode), id);
    std::string name = mode == "username" ? id : attributes["username"].Text(id);
    MustBeFree(state, name);
    MustBeTyped(name);
    attributes.Set("username", name);
    if (const std::string linked = attributes["fbid"].Text(); state.isShared && !linked.empty())
        MustBeLinkable(state, linked);
    const PlayerRecord made{.attribs = attributes};
    MustFit(made);
    if (made.ShownName() != name) MustBeFree(state, made.ShownName());
    std::string number = state.NewAccount(name, attributes, false);
    if (state.key.empty()) return {};
    state.AllowCaller(number);
    PlayerRecord record = state.Record(number);
    record.maker = state.Mark();
    state.Keep(number, record);
    return {};
}

// Also accepts a former name. The game learns the present one when it fetches the profile.
Done Login(State& state, const LoginProfile& call) {
    // Games of older versions don't call UpdateToken after the player has chosen the profile of a social account, so
    // they get access to that profile here.
    const std::string account = state.Record(state.Other(call.user)).attribs["fbid"].Text();
    if (state.isShared && !state.IsCaller(state.Other(call.user)) && HasEntered(state, account)) LetIn(state, account);
    state.RequireCaller(call.user);
    if (!state.IsCaller(state.Other(call.user))) throw Refusal{-110001, "E_NO_PROFILE", "there is no such profile"};
    return {};
}
Json Fetch(State& state, const GetProfile& call) {
    std::string number = state.Other(call.user);
    // Simulates the alliance first, because that may remove the player from it.
    if (std::string now = AllianceOf(state, number); !now.empty()) CatchUp(state, now);
    const std::string alliance = AllianceOf(state, number);
    Json profile = state.Profile(number, state.IsCaller(number));
    Json attributes = profile["attribs"];
    attributes.Set("faction", FactionOf(state, number));
    if (state.FindAccount(call.user.mode, call.user.id).empty()) attributes.Set("prev_username", call.user.id);
    profile.Set("attribs", attributes);
    if (alliance.empty()) return ClanMerits::TellWithoutAlliance(state, number, profile), profile;
    const Clan clan = Clan::Find(state, alliance);
    profile.Set("groups", Json::Object({{"clan", clan.Describe(number)}}));
    if (profile["is_bot"].Bool()) ClanMerits(state, alliance).Tell(number, profile);
    return profile;
}

// A player's last names stay reserved, so that nobody else can pass for the player under one of them.
void KeepFormerName(State& state, const std::string& number, const std::string& name) {
    constexpr std::size_t Most = 10;
    const std::string list = "formernames/" + number;
    Json names = state.store.Get(list) ? state.store.Get(list) : Json::List();
    std::erase_if(names.ChangeItems(), [&](const Json& known) { return known.Text() == name; });
    names.Add(name);
    if (names.Size() > Most) {
        const std::string oldest = std::string(FormerNames) + names[0].Text();
        if (state.store.Get(oldest).Text() == number) state.store.Remove(oldest);
        names.ChangeItems().erase(names.ChangeItems().begin());
    }
    state.store.Put(list, names);
    state.store.Put(std::string(FormerNames) + name, number);
}

void Rename(State& state, const std::string& number, const std::string& from, const std::string& to) {
    MustBeFree(state, to, number);
    MustBeTyped(to);
    RenameTogether(state, from, to), RenameInFame(state, from, to);
    state.store.Remove("name/" + ToLower(from));
    KeepFormerName(state, number, ToLower(from));
    state.store.Put("name/" + ToLower(to), number);
    FollowNewName(state, number, from, to);
}

// Called when a profile is separated from its social account, also to link it with another one. Machines that were
// signed in to the old account can't use the profile any more, except for this one and the one on which the player
// began.
void LeaveAccount(const State& state, PlayerRecord& record) {
    if (!record.keys || record.maker.empty() || record.attribs["fbid"].Text().empty()) return;
    std::erase_if(*record.keys, [&](auto& key) { return key != state.Mark() && key != record.maker; });
}

Done ChangeProfile(State& state, const UpdateProfile& call) {
    std::string number = state.Account(call.user), before;
    PlayerRecord record = state.Record(number);
    const std::string shown = record.ShownName();
    for (auto& [name, value] : call.attributes) {
        if (name == "fbid" && !value.empty()) MustBeLinkable(state, value);
        if (name == "fbid" && value != record.attribs[name].Text()) LeaveAccount(state, record);
        const std::string old = record.UserName();
        if (name == "username" && value != old) {
            Rename(state, number, old, value);
            record.attribs.Set("prev_username", old);
            before = old;
        }
        record.attribs.Set(name, value);
    }
    if (const std::string now = record.ShownName(); now != shown && now != record.UserName())
        MustBeFree(state, now, number);
    MustFit(record);
    state.Keep(number, record);
    if (!before.empty()) TellOfNewName(state, number, before);
    return {};
}

Json SetScores(State& state, const UpdateProfileScores& call) {
    std::string number = state.Account(call.user), league = call.league_id;
    if (league.size() > LongestName) throw Refusal{-60001, "E_NO_LEAGUE_DATA_FOUND", "there is no such event"};
    PlayerRecord record = state.Record(number);
    Json& scores = record.profile_scores;
    std::string his = "league/" + league + "/" + number;
    Json inLeague = state.store.Get(his), won = Json::Object();
    for (auto& [name, value] : call.scores) {
        scores.Set(name, ChangedScore(scores[name].Double(), value));
        double before = inLeague[name].Double(), now = ChangedScore(before, value);
        inLeague.Set(name, now);
        won.Set(name, now - before);
    }
    MustFit(record);
    state.Keep(number, record);
    if (call.scores.Find("hp")) UpdateAllianceStrength(state, number);
    if (!CountsScores(state, league)) return Json::Object({{"profile_scores", scores}});
    if (inLeague.Print().size() > 5000) throw Refusal{-40, "E_BAD_FIELD", "too many scores"};
    state.store.Put(his, inLeague);
    if (std::string alliance = AllianceOf(state, number); !alliance.empty())
        CountFor(state, alliance, league, number, won);
    return Json::Object({{"profile_scores", scores}});
}

QV_Wallet Described(const Json& wallet) { return {.currencies = engine::FromJson<Amounts>(wallet).Or({})}; }

QV_Wallet Wallet(State& state, const GetWallet& call) {
    return Described(state.Record(state.Account(call.user)).wallet);
}
QV_Wallet Change(State& state, const UserId& user, const Amounts& amounts, double sign) {
    std::string number = state.Account(user);
    PlayerRecord record = state.Record(number);
    record.wallet = Booked(record.wallet, amounts, sign);
    state.Keep(number, record);
    return Described(record.wallet);
}
QV_Wallet Credit(State& state, const CreditWallet& call) { return Change(state, call.user, call.amounts, 1); }
QV_Wallet Debit(State& state, const DebitWallet& call) { return Change(state, call.user, call.amounts, -1); }

}  // namespace

const std::vector<Route>& ProfileRoutes() {
    static const std::vector<Route> routes{
        On<Now>(),           On<Search>(),    On<Create>(), On<Login>(),  On<Fetch>(),
        On<ChangeProfile>(), On<SetScores>(), On<Wallet>(), On<Credit>(), On<Debit>(),
    };
    return routes;
}

}  // namespace localservice
