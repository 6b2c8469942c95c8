#include <algorithm>
#include <cmath>
#include <map>

#include "engine/base/Crypto.h"
#include "engine/base/Dates.h"
#include "engine/base/Text.h"
#include "localservice/PlayerPages.h"
#include "localservice/ServiceRoutes.h"
#include "online/backend/WireText.h"

namespace localservice {

const std::string* Call::Find(std::string_view name) const {
    for (auto& [key, value] : fields)
        if (key == name) return &value;
    return nullptr;
}
std::string Call::Field(std::string_view name, std::string_view fallback) const {
    const std::string* found = Find(name);
    return found ? *found : std::string(fallback);
}
std::int64_t Call::Number(std::string_view name, std::int64_t fallback, std::int64_t most) const {
    return std::clamp<std::int64_t>(ParseLong(Field(name), fallback), 0, most);
}
std::vector<std::string> Call::All(std::string_view name) const {
    std::vector<std::string> all;
    for (auto& [key, value] : fields)
        if (key == name) all.push_back(value);
    return all;
}
HttpFields Call::WithPrefix(std::string_view prefix) const {
    HttpFields found;
    for (auto& [key, value] : fields)
        if (key.starts_with(prefix)) found.emplace_back(key.substr(prefix.size()), value);
    return found;
}

Json Ok() { return Json::Object(); }

double ChangedScore(double now, const std::string& text) {
    bool relative = text.starts_with("+") || text.starts_with("-");
    auto amount = engine::ReadDouble(relative ? text.substr(1) : text);
    if (!amount) throw Refusal{-41, "E_BAD_SCORE", "\"" + text + "\" is no number"};
    const double next = !relative ? *amount : text.front() == '+' ? now + *amount : now - *amount;
    constexpr double Most = 1e15;  // the sum of all players' scores must stay finite
    if (!(std::abs(next) <= Most)) throw Refusal{-41, "E_BAD_SCORE", "\"" + text + "\" is too much"};
    return next;
}

void CountUp(State& state, const std::string& number, const std::string& score) {
    PlayerRecord account = state.Record(number);
    account.profile_scores.Set(score, account.profile_scores[score].Int() + 1);
    state.Keep(number, account);
}

std::string State::Date(std::int64_t seconds) const {
    return DateTime::FromUnixSeconds(seconds).Text("yyyy-MM-dd HH:mm:ss '+00:00'");
}

const Json& State::Document(const std::string& number) const {
    static const Json none;
    const Json* kept = store.Find("account/" + number);
    return kept ? *kept : none;
}
PlayerRecord State::Record(const std::string& number) const {
    PlayerRecord record;
    (void)engine::ReadJson(Document(number), record);  // leaves out fields that an older version wrote in another form
    return record;
}
void State::Keep(const std::string& number, const PlayerRecord& record) {
    store.Put("account/" + number, engine::ToJson(record));
}

std::string State::FindAccount(const std::string& mode, const std::string& id) const {
    if (mode == "username") return store.Get("name/" + ToLower(id)).Text();
    if (mode.starts_with("groups:")) return "";  // an alliance
    std::string attribute = IdAttribute(mode);
    for (const KnownPlayer& player : Players())
        if (!id.empty() && player.attribs[attribute].Text() == id) return player.number;
    return "";
}
std::string State::Account(const Call& call, std::size_t part) const {
    return Account({call.parts.at(part), call.parts.at(part + 1)});
}
static std::string MustBeKnown(const std::string& number) {
    if (number.empty()) throw Refusal{-110001, "E_NO_PROFILE", "there is no such profile"};
    return number;
}
std::string State::Account(const UserId& user) const { return MustBeKnown(FindAccount(user.mode, user.id)); }
std::string State::FindOther(const UserId& user) const {
    std::string number = FindAccount(user.mode, user.id);
    bool isFormer = number.empty() && user.mode == "username";
    return isFormer ? store.Get(std::string(FormerNames) + ToLower(user.id)).Text() : number;
}
std::string State::Other(const UserId& user) const { return MustBeKnown(FindOther(user)); }

std::string State::MarkOf(const std::string& key) { return Crypto::Hex(Crypto::Sha256(key)); }
Json State::WithoutKey(Json keys) const {
    if (!keys.IsList()) keys = Json::List();
    std::erase_if(keys.ChangeItems(), [this](const Json& known) { return known.Text() == Mark(); });
    return keys;
}
void State::AllowCaller(const std::string& number) {
    ForbidCaller(number);
    PlayerRecord record = Record(number);
    record.keys->push_back(Mark());
    Keep(number, record);
}
void State::ForbidCaller(const std::string& number) {
    PlayerRecord record = Record(number);
    if (!record.keys) record.keys.emplace();
    std::erase(*record.keys, Mark());
    Keep(number, record);
}
bool State::IsCaller(const std::string& number) const {
    const bool isCaller = MayAct(Mark(), number);
    isRegular |= isCaller && !IsNew(*this, number);
    return isCaller;
}
bool State::MayAct(const std::string& mark, const std::string& number) const {
    return !isShared || std::ranges::any_of(Document(number)["keys"].Items(),
                                            [&](const Json& known) { return known.Text() == mark; });
}
void State::RequireCaller(const UserId& user) {
    std::string number = FindAccount(user.mode, user.id);
    if (number.empty() || IsCaller(number)) return;
    if (const PlayerRecord record = Record(number); record.is_bot || record.keys)
        throw Refusal{-110009, "E_NOT_YOURS", "this account belongs to another player"};
    if (!key.empty()) AllowCaller(number);
}

std::string State::NewAccount(const std::string& name, Json attributes, bool isBot) {
    int free = store.Get("next").Int(1);
    while (store.Find("account/" + std::to_string(free))) ++free;  // a damaged file may have lost the counter
    const std::string number = std::to_string(free);
    store.Put("next", free + 1);
    store.Put("name/" + ToLower(name), number);
    Keep(number, {.joined = now(), .is_bot = isBot, .attribs = std::move(attributes)});
    return number;
}

// For bots, the service writes the number of wins in versus to the profile page.
static Json AttributesOf(const State& state, const std::string& number) {
    PlayerRecord record = state.Record(number);
    if (ShownProfile page(record); record.is_bot && page.IsWhole())
        record.attribs.Set("extras", page.WithVersusWins(VersusWinsOfBot(state, number)).Text());
    return record.attribs;
}

std::string WithoutPart(const std::string& text, const std::string& separator, std::size_t part) {
    std::vector<std::string> parts = Split(text, separator);
    if (part < parts.size()) parts[part].clear();
    return engine::Join(parts, separator);
}

Json State::Shown(const std::string& number) const {
    constexpr const char* Summary = "customData";  // a ProfileSelectData, which begins with the level and the gold
    Json attributes = AttributesOf(*this, number);
    if (!isShared) return attributes;
    for (const std::string& name : Split(OwnersAttributes, ' ')) attributes.Remove(name);
    if (attributes.Has(Summary) && !IsCaller(number) && !HasEntered(*this, attributes["fbid"].Text()))
        attributes.Set(Summary, WithoutPart(attributes[Summary].Text(), "|", 1));
    return attributes;
}
Json State::Profile(const std::string& number, bool isForOwner) const {
    const PlayerRecord record = Record(number);
    const Json attributes = isForOwner ? AttributesOf(*this, number) : Shown(number);
    bool showsWallet = isForOwner || !isShared;
    return Json::Object({{"joined", Date(record.joined)},
                         {"ombrix_id", number},
                         {"is_bot", record.is_bot},
                         {"deleted", false},
                         {"locked", false},
                         {"attribs", attributes},
                         {"profile_scores", record.profile_scores},
                         {"active_sessions", Json::List()},
                         {"wallet", Json::Object({{"currencies", showsWallet ? record.wallet : Json::Object()}})}});
}

std::vector<KnownPlayer> State::Players() const {
    std::vector<KnownPlayer> players;
    for (auto& [key, document] : store.Below("account/"))
        players.push_back({key.substr(8), (*document)["is_bot"].Bool(), (*document)["attribs"]});
    return players;
}
std::vector<std::string> State::Accounts() const {
    std::vector<std::string> numbers;
    for (auto& [key, record] : store.Below("account/")) numbers.push_back(key.substr(8));
    return numbers;
}

// Limits the entries whose sender begins with this text. The sender with the most of them loses the oldest one.
static void Limit(std::vector<Json>& entries, std::size_t most, const std::string& begin) {
    std::map<std::string, std::size_t> ofEach;
    std::size_t count = 0;
    for (const Json& one : entries)
        if (const std::string by = one["by"].Text(); by.starts_with(begin)) ++ofEach[by], ++count;
    if (count <= most) return;
    const std::string greediest = std::ranges::max_element(ofEach, {}, [](auto& one) { return one.second; })->first;
    entries.erase(std::ranges::find_if(entries, [&](const Json& one) { return one["by"].Text() == greediest; }));
}

// Limits the entries of one sender, and those of all new accounts together, so that nobody can push out those of
// others.
void State::AddFrom(Json& box, Json entry, const std::string& receiver) const {
    constexpr std::size_t MostOfOne = 30, MostOfNew = 50;
    const std::string ofNew = "new ";
    if (isShared && !IsCaller(receiver)) entry.Set("by", (isRegular ? "" : ofNew) + Mark().substr(0, 16));
    const std::string by = entry["by"].Text();
    box.Add(std::move(entry));
    if (!by.empty()) Limit(box.ChangeItems(), MostOfOne, by), Limit(box.ChangeItems(), MostOfNew, ofNew);
}

void State::Notify(const std::string& number, Json message) {
    Json box = store.Get("mail/" + number);
    AddFrom(box, std::move(message), number);
    if (box.Size() > 200) box.ChangeItems().erase(box.ChangeItems().begin());
    store.Put("mail/" + number, std::move(box));
}

}  // namespace localservice
