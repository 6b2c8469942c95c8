#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ClanLife.h"
#include "localservice/Friends.h"
#include "localservice/PlayerLife.h"
#include "online/backend/TimerCalls.h"
#include "online/backend/WireText.h"
#include "online/chat/QV_ChatChannel.h"
#include "online/records/SavedDataKeys.h"

namespace localservice {
namespace {

std::string RevisionOf(const std::string& folder) { return "revision/" + folder; }

// Players can read each other's summary, and leave each other messages.
constexpr std::string_view ForAll = "summary", LeftByOthers = QV_ChatMessage::OfflineKey;

GetSavedData::Reply ReadSaved(State& state, const GetSavedData& call) {
    if (call.keys != std::vector<std::string>{std::string(ForAll)}) state.RequireCaller(call.user);
    std::string number = state.FindAccount(call.user.mode, call.user.id), folder = "data/" + number + "/latest/";
    if (number.empty() || !state.store.Find(RevisionOf(folder)))
        throw Refusal{call.Nothing, "E_STORAGE_NO_STATE", "nothing was saved yet"};
    GetSavedData::Reply saved{{}, state.store.Get(RevisionOf(folder)).Long(), "latest"};
    for (auto& [path, stored] : state.store.Below(folder)) {
        std::string key = path.substr(folder.size());
        if (!call.keys.empty() && !std::ranges::count(call.keys, key)) continue;
        std::string value = (*stored)["value"].Text();
        // Games of older versions write the wallet into the summary, but it is private.
        if (key == ForAll && !state.IsCaller(number)) value = WithoutPart(value, "93;", 2);
        saved.states.push_back({key, value, state.Date((*stored)["time"].Long())});
    }
    return saved;
}

// The progress at the end of each of the last days on which the player saved is kept, so that the developers can
// restore it.

constexpr std::size_t DaysKept = 5;
constexpr std::string_view Progress[] = {"gameData", "compressed", "JsonSave"};

std::string DayOf(const State& state, const Json& saved) { return state.Date(saved["time"].Long()).substr(0, 10); }
std::string DaysOf(const std::string& number) { return "data/" + number + "/earlier/"; }

void KeepDay(State& state, const std::string& number, const std::string& latest) {
    const Json* game = state.store.Find(latest + "gameData");
    if (!game || DayOf(state, *game) == state.Date(state.now()).substr(0, 10)) return;
    Json day = Json::Object();
    for (std::string_view key : Progress) day.Set(key, state.store.Get(latest + std::string(key)));
    state.store.Put(DaysOf(number) + DayOf(state, *game), std::move(day));
    auto days = state.store.Below(DaysOf(number));
    for (std::size_t i = 0; i + DaysKept < days.size(); ++i) state.store.Remove(std::string(days[i].first));
}

GetSavedData::Reply ReadEarlier(State& state, const GetEarlierSave& call) {
    std::string number = state.Account(call.user), latest = "data/" + number + "/latest/";
    if (const Json* game = state.store.Find(latest + "gameData"); game && DayOf(state, *game) <= call.version)
        return ReadSaved(state, {call.user, {std::begin(Progress), std::end(Progress)}});
    const Json* found = nullptr;
    GetSavedData::Reply saved;
    for (auto& [key, day] : state.store.Below(DaysOf(number)))
        if (auto date = key.substr(DaysOf(number).size()); date <= call.version)
            found = day, saved.version = std::string(date);
    if (!found) throw Refusal{GetSavedData::Nothing, "E_STORAGE_NO_STATE", "nothing is kept of that day"};
    for (auto& [key, stored] : found->Members())
        saved.states.push_back({key, stored["value"].Text(), state.Date(stored["time"].Long())});
    return saved;
}

ListSavedDataKeys::Reply ListKeys(State& state, const ListSavedDataKeys& call) {
    const bool isLatest = call.version == "latest";
    const auto saved = isLatest ? ReadSaved(state, {call.user, {}}) : ReadEarlier(state, {call.user, call.version});
    std::vector<std::string> keys;
    for (const OBAppStateEntry& entry : saved.states) keys.push_back(entry.key);
    return {call.version, keys};
}

// Writes the caller's names into the message. Returns false if the message isn't from the caller.
bool SignMessage(const State& state, std::string& packed) {
    const Ptr<QV_ChatMessage> message = QV_ChatMessage::Unpack(packed);
    const std::string sender = message ? state.FindAccount("username", message->fromName) : "";
    if (sender.empty() || !state.IsCaller(sender)) return false;
    message->fromName = state.Record(sender).UserName(), message->displayName = DisplayNameOf(state, sender);
    packed = message->Pack();
    return true;
}

// True if the entries are new messages from the caller to another player. Signs them. Limits how many messages of one
// sender may wait, so that there is room for those of others.
bool IsLeftByOther(const State& state, const std::string& folder, std::vector<OBAppStateEntry>& entries) {
    constexpr std::size_t Most = 100, MostOfOne = 10, Longest = 2000;
    auto waiting = state.store.Below(folder + std::string(LeftByOthers));
    auto isCallers = [&](auto& stored) {
        const Ptr<QV_ChatMessage> message = QV_ChatMessage::Unpack((*stored.second)["value"].Text());
        return message && state.IsCaller(state.FindOther({"username", message->fromName}));
    };
    const auto own = std::size_t(std::ranges::count_if(waiting, isCallers));
    const bool hasRoom = waiting.size() + entries.size() <= Most && own + entries.size() <= MostOfOne;
    return !entries.empty() && hasRoom && std::ranges::all_of(entries, [&](auto& entry) {
        return entry.key.starts_with(LeftByOthers) && !entry.value.empty() && entry.value.size() <= Longest &&
               !state.store.Find(folder + entry.key) && SignMessage(state, entry.value);
    });
}

std::int64_t SizeOf(const std::string& path, const Json* stored) {
    return stored ? std::int64_t(path.size() + (*stored)["value"].Text().size()) : 0;
}

// Forgets the saves of new accounts until no more than `most` bytes are left. The one that was saved the longest ago
// goes first. If a real new player is hit, the game still has the save, and sends it again.
std::int64_t ForgetVisitors(State& state, const std::string& caller, std::int64_t all, std::int64_t most) {
    std::vector<std::pair<std::int64_t, std::string>> visitors;  // when the account last saved, and its number
    for (const std::string& number : state.Accounts())
        if (const Json* game = state.store.Find("data/" + number + "/latest/gameData");
            game && number != caller && IsNew(state, number))
            visitors.emplace_back((*game)["time"].Long(), number);
    std::ranges::sort(visitors);
    for (auto visitor = visitors.begin(); visitor != visitors.end() && all > most; ++visitor) {
        const std::string folder = "data/" + visitor->second + "/";
        for (auto& [path, stored] : state.store.Below(folder)) {
            all -= SizeOf(path, stored);
            state.store.Remove(path);
        }
        state.store.Remove(RevisionOf(folder + "latest/"));
    }
    return all;
}

// Limits the size of saves, because a shared service keeps everybody's saves in memory.
void MustFit(State& state, const std::string& number, const std::string& folder,
             const std::vector<OBAppStateEntry>& entries) {
    constexpr std::int64_t MostOfOne = 4 << 20, Usual = 512 << 10, MostOfAll = 1 << 30, MostOfSummary = 256 << 10;
    constexpr const char* AllSaves = "data size";
    std::int64_t before = 0, now = 0, all = state.store.Get(AllSaves).Long();
    if (!state.store.Find(AllSaves))
        for (auto& [path, stored] : state.store.Below("data/")) all += SizeOf(path, stored);
    for (auto& [path, stored] : state.store.Below(folder)) before += SizeOf(path, stored);
    now = before;
    for (const OBAppStateEntry& entry : entries) {
        const std::string path = folder + entry.key;
        now += std::int64_t(path.size() + entry.value.size()) - SizeOf(path, state.store.Find(path));
        if (entry.key == ForAll && std::int64_t(entry.value.size()) > MostOfSummary)
            throw Refusal{-130005, "E_STORAGE_SIZE", "the summary is too large for other players' games"};
    }
    // Forgets some more than needed, because it takes a while to look for them.
    if (all + now - before > MostOfAll) all = ForgetVisitors(state, number, all, MostOfAll / 8 * 7);
    all += now - before;
    if (now > before && (now > MostOfOne || (now > Usual && all > MostOfAll) || all > 2 * MostOfAll))
        throw Refusal{-130005, "E_STORAGE_SIZE", "the save is too large for this service"};
    state.store.Put(AllSaves, all);
}

// If the device sends the revision that it knows, a newer save isn't overwritten.
UpdateSavedData::Reply Save(State& state, const UpdateSavedData& call) {
    std::string number = state.FindOther(call.user), folder = "data/" + number + "/latest/";
    std::vector<OBAppStateEntry> entries = EntriesOf(call.data);
    const bool isMessage = !number.empty() && IsLeftByOther(state, folder, entries);
    if (!isMessage) state.Account(call.user), state.RequireCaller(call.user);
    std::int64_t revision = state.store.Get(RevisionOf(folder)).Long();
    if (!isMessage && call.revision && revision && call.revision != revision)
        throw Refusal{call.SavedByAnother, "E_STORAGE_NEWER", "another device saved meanwhile"};
    if (state.isShared) MustFit(state, number, folder, entries);
    constexpr std::int64_t MostSaves = 1'000'000'000;
    if (!revision) revision = std::clamp<std::int64_t>(call.revision.value_or(0), 0, MostSaves);  // was forgotten
    // A message that another player has left doesn't count as a change by the owner.
    bool isChanged = !isMessage && call.revision.has_value();
    if (std::ranges::count(entries, "gameData", &OBAppStateEntry::key)) KeepDay(state, number, folder);
    for (auto& [key, value, time] : entries) {
        bool isLeft = key.starts_with(LeftByOthers);
        isChanged |= !isLeft;
        if (isLeft && value.empty()) state.store.Remove(folder + key);  // the player has read the message
        else state.store.Put(folder + key, Json::Object({{"value", value}, {"time", state.now()}}));
    }
    if (isChanged) state.store.Put(RevisionOf(folder), ++revision);
    return {call.data.version, revision};
}

std::string NewTimer(State& state, const AddTimer& call) {
    constexpr std::size_t Most = 50;
    std::string number = state.Account(call.owner), id = NewGuidDigits();
    if (state.store.Below("timer/" + number + "/").size() >= Most) throw Refusal{-40, "E_BAD_FIELD", "too many timers"};
    auto seconds = [](std::int64_t asked) { return std::clamp<std::int64_t>(asked, 0, 366 * 86400); };
    std::int64_t period = seconds(call.period.value_or(0)), wait = seconds(call.timeout.value_or(period));
    state.store.Put("timer/" + number + "/" + id, Json::Object({{"at", state.now() + wait}, {"period", period}}));
    return id;
}

Json TimerNotice(const std::string& id, const Json& timer, const char* status) {
    Json details = Json::Object({{"timer_id", id},
                                 {"status", status},
                                 {"at_time", timer["at"]},
                                 {"timer_type", timer["period"].Long() ? "periodic" : "one_shot"}});
    return Json::Object({{"msg", "timer"}, {"event", Json::Object({{"type", "timer"}, {"event", details}})}});
}

Done EndTimer(State& state, const CancelTimer& call) {
    for (auto& [key, timer] : state.store.Below("timer/")) {
        std::vector<std::string> names = Split(key, '/');  // "timer", the account's number, the timer's id
        if (names.back() != call.timer_id) continue;
        state.Notify(names[1], TimerNotice(names[2], *timer, "cancelled"));
        state.store.Remove(key);
        return {};
    }
    throw Refusal{-170001, "E_NO_TIMER", "there is no such timer"};
}

void TellDueTimers(State& state, const std::string& number) {
    for (auto& [key, stored] : state.store.Below("timer/" + number + "/")) {
        Json timer = *stored;
        if (timer["at"].Long() > state.now()) continue;
        state.Notify(number, TimerNotice(Split(key, '/').back(), timer, "completed"));
        std::int64_t period = timer["period"].Long();
        timer.Set("at", state.now() + period);
        state.store.Put(key, period ? timer : Json());
    }
}

}  // namespace

bool IsNew(const State& state, const std::string& number) {
    constexpr std::size_t FewDays = 2;  // kept saves of earlier days
    return state.store.Below(DaysOf(number)).size() < FewDays;
}

void LimitLeft(State& state, std::vector<std::pair<std::string, const Json*>> left, const char* sender) {
    constexpr int Most = 100, MostOfNew = 30;
    StableSort(left, std::greater(), [](auto& one) { return (*one.second)["time"].Long(); });
    int count = 0, ofNew = 0;
    for (auto& [key, document] : left) {
        const std::string number = (*document)[sender].Text();
        const bool isNew = !state.IsBot(number) && IsNew(state, number);
        if (count >= Most || (isNew && ofNew >= MostOfNew)) state.store.Remove(key);
        else ++count, ofNew += isNew;
    }
}

bool HasMail(State& state, const std::string& number) {
    TellDueTimers(state, number);
    RaidDefense(state, number);
    SimulateLoners(state);
    ApproachPlayer(state, number);
    SimulateFriends(state, number);
    return bool(state.store.Get("mail/" + number));
}

namespace {

// Notices are delivered once. If the answer gets lost, the client gets it again for the same request id.
Json Mailbox(State& state, const Call& call) {
    state.RequireCaller({call.parts.at(0), call.parts.at(1)});
    std::string number = state.Account(call), box = "mail/" + number, told = "told/" + number;
    std::int64_t since = state.store.Get(told).Long(state.Record(number).joined);
    std::vector<Json> news = LeagueNews(state, since);
    // `since` is in the future if the clock was ahead.
    if (!news.empty() || since > state.now()) state.store.Put(told, state.now());
    Json waiting = HasMail(state, number) ? state.store.Get(box) : Json(), messages = Json::List(std::move(news));
    const std::size_t most = std::size_t(call.Number("limit", 50, 200));
    std::size_t count = std::min(waiting.Size(), most - std::min(most, messages.Size()));
    for (std::size_t i = 0; i < count; ++i) messages.Add(waiting[i]), messages.ChangeItems().back().Remove("by");
    if (count) {
        std::vector<Json> rest(waiting.Items().begin() + std::ptrdiff_t(count), waiting.Items().end());
        state.store.Put(box, rest.empty() ? Json() : Json::List(std::move(rest)));
    }
    return Json::Object({{"notifications", Json::Object({{"count", messages.Size()}, {"msgs", messages}})}});
}

// Does nothing, because this service has no push notifications.
Json Confirm(State& state, const Call& call) { return state.Account(call), Ok(); }
Json JoinChat(State& state, const Call& call) {
    state.RequireCaller({call.parts.at(0), call.parts.at(1)});
    return Json::Object({{"connect", state.inviteToChat(state.Account(call), call.All("sess_id"))}});
}

}  // namespace

const std::vector<Route>& DataRoutes() {
    static const std::vector<Route> routes{
        On<ReadSaved>(),
        On<ReadEarlier>(),
        On<ListKeys>(),
        On<Save>(),
        On<NewTimer>(),
        On<EndTimer>(),
        {"GET", "notifications/*/*", Mailbox},
        {"POST", "notifications/push/*/*/register", Confirm},
        {"GET", "chat/user/*/*/join", JoinChat},
    };
    return routes;
}

}  // namespace localservice
