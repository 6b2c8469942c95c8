// Saved data, the mailbox with its alarms, and the services that only confirm.
#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ClanLife.h"
#include "online/backend/TimerCalls.h"
#include "online/backend/WireText.h"

namespace localservice {
namespace {

std::string Folder(State& state, const Call& call) { return "data/" + state.Account(call) + "/" + call.parts[2] + "/"; }
std::string RevisionOf(const std::string& folder) { return "revision/" + folder; }

Json Entry(const State& state, const std::string& key, const Json& stored) {
    return Json::Object(
        {{"key", key}, {"value", stored["value"]}, {"last_modified", state.Date(stored["time"].Long())}});
}

Json Read(State& state, const Call& call) {
    std::string number = state.FindAccount(call.parts[0], call.parts[1]);
    std::string folder = number.empty() ? "" : Folder(state, call);
    if (number.empty() || !state.store.Find(RevisionOf(folder)))
        throw Refusal{-130001, "E_STORAGE_NO_STATE", "nothing was saved yet"};
    Json states = Json::List();
    if (call.Find("keys")) {
        Json keys = call.Object("keys");
        for (const Json& key : keys.Items())
            if (const Json* stored = state.store.Find(folder + key.Text()))
                states.Add(Entry(state, key.Text(), *stored));
    } else {
        for (auto& [key, stored] : state.store.Below(folder))
            states.Add(Entry(state, key.substr(folder.size()), *stored));
    }
    return Json::Object(
        {{"version", call.parts[2]}, {"states", states}, {"revision", state.store.Get(RevisionOf(folder))}});
}

// A device that says which state it knows never overwrites a newer one.
Json Write(State& state, const Call& call) {
    std::string folder = Folder(state, call), text = call.Field("states");
    if (call.Field("checksum") != Crypto::Hex(Crypto::Sha1(text)))
        throw Refusal{-130004, "E_STORAGE_CHECKSUM", "the data arrived damaged"};
    std::int64_t revision = state.store.Get(RevisionOf(folder)).Long();
    if (call.Find("revision") && call.Number("revision", -1, INT64_MAX) != revision)
        throw Refusal{-130010, "E_STORAGE_NEWER", "another device saved meanwhile"};
    Json updated = Json::List(), states = call.Object("states");
    // A text that another player has left in the chat is no change of the owner's own.
    constexpr std::string_view LeftByOthers = "#OLH#";
    bool isChanged = call.Find("revision") != nullptr;
    for (const Json& entry : states.Items()) {
        bool isLeft = entry["key"].Text().starts_with(LeftByOthers);
        isChanged |= !isLeft;
        if (isLeft && entry["value"].Text().empty()) {  // he has read it
            state.store.Remove(folder + entry["key"].Text());
            continue;
        }
        Json stored = Json::Object({{"value", entry["value"]}, {"time", state.now()}});
        state.store.Put(folder + entry["key"].Text(), stored);
        stored.Remove("value");  // the sender has it
        updated.Add(Entry(state, entry["key"].Text(), stored));
    }
    if (isChanged) state.store.Put(RevisionOf(folder), ++revision);
    return Json::Object({{"version", call.parts[2]}, {"updated_states", updated}, {"revision", revision}});
}

Json Keys(State& state, const Call& call) {
    std::string folder = Folder(state, call);
    Json keys = Json::List();
    for (auto& [key, stored] : state.store.Below(folder)) keys.Add(key.substr(folder.size()));
    return Json::Object({{"version", call.parts[2]}, {"keys", keys}});
}

// ---- Alarms: they go off as messages ----

std::string NewTimer(State& state, const AddTimer& call) {
    std::string number = state.Account(call.owner), id = NewGuidDigits();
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
        std::vector<std::string> names = Split(key, '/');  // "timer", the user's number, the timer's id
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

// Each message is delivered once; a client that has lost the answer gets it again under the same request id.
Json Mailbox(State& state, const Call& call) {
    std::string number = state.Account(call), box = "mail/" + number, told = "told/" + number;
    std::vector<Json> news = LeagueNews(state, state.store.Get(told).Long(state.Record(number)["joined"].Long()));
    if (!news.empty()) state.store.Put(told, state.now());
    TellDueTimers(state, number);
    RaidDefense(state, number);
    CourtPlayer(state, number);
    Json waiting = state.store.Get(box), messages = Json::List(std::move(news));
    std::size_t count = std::min<std::size_t>(waiting.Size(), std::size_t(call.Number("limit", 50, 200)));
    for (std::size_t i = 0; i < count; ++i) messages.Add(waiting[i]);
    if (count) {
        std::vector<Json> rest(waiting.Items().begin() + std::ptrdiff_t(count), waiting.Items().end());
        state.store.Put(box, rest.empty() ? Json() : Json::List(std::move(rest)));
    }
    return Json::Object({{"notifications", Json::Object({{"count", messages.Size()}, {"msgs", messages}})}});
}

Json Confirm(State& state, const Call& call) { return state.Account(call), Ok(); }
Json JoinChat(State& state, const Call& call) {
    return Json::Object({{"connect", state.inviteToChat(state.Account(call), call.All("sess_id"))}});
}

}  // namespace

const std::vector<Route>& DataRoutes() {
    static const std::vector<Route> routes{
        {"GET", "storage/*/*/*", Read},
        {"POST", "storage/*/*/*", Write},
        {"GET", "storage/*/*/*/keys", Keys},
        On<NewTimer>(),
        On<EndTimer>(),
        {"GET", "notifications/*/*", Mailbox},
        {"POST", "notifications/*/*/post", Confirm},
        {"POST", "notifications/push/*/*/register", Confirm},
        {"POST", "notifications/push/*/*/unregister", Confirm},
        {"GET", "chat/user/*/*/join", JoinChat},
    };
    return routes;
}

}  // namespace localservice
