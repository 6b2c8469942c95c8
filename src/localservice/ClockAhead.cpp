#include "localservice/ClockAhead.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "alliance/economy/AllianceBoostItem.h"
#include "core/BoostTypes.h"
#include "engine/base/Json.h"
#include "localservice/Clans.h"
#include "localservice/ServiceRoutes.h"
#include "platform/internet/QVAsyncTimer.h"

namespace localservice {
namespace {

// Documents with times. If the first time of a document lies in the future, all of its times are moved back.
struct Begun {
    const char* folder;
    std::vector<std::string_view> times;
};
const Begun AllBegun[] = {
    {"account/", {"joined"}},
    {"clan/", {"created", "greeted", "lived", "filled"}},
    {"chat/", {"time"}},
    {"remark/", {"time"}},
    {"challenge/", {"time", "ends", "ready", "decided"}},
    {"friendasked/", {"time"}},
    {"wish/", {"time", "expires", "next"}},
    {"clanrequest/", {"time", "expires"}},
    {"claninvite/", {"time", "expires"}},
    {"clangift/", {"time", "expires", "answered"}},
    {"clanlock/", {"start", "end"}},
    {"clanfeed/", {"time", "told"}},
    {"clanbook/", {"time"}},
    {"deed/", {"time"}},
    {"luck/", {"time"}},
    {"together/", {"played"}},
    {"sandbox/", {"paid", "until"}},
    {"networktried/", {"time"}},
};

void MoveToNow(State& state, const std::string& key, Json record, const Begun& kind) {
    const std::int64_t ahead = record[kind.times[0]].Long() - state.now();
    if (ahead <= 0) return;
    for (std::string_view time : kind.times)
        if (record[time].Long() > 0) record.Set(time, record[time].Long() - ahead);
    state.store.Put(key, std::move(record));
}

// A member whose joining lies in the future would do nothing until then.
void CorrectJoinTimes(State& state, const std::string& id) {
    Clan clan = Clan::Find(state, id);
    Json members = clan.Members();
    for (auto& [number, member] : members.ChangeMembers())
        for (const char* time : {"since", "leads"})
            if (member[time].Long() > state.now()) member.Set(time, state.now());
    if (members == clan.Members()) return;
    clan.record.Set("members", members);
    clan.Keep();
}

void EndBoostsInTime(State& state, const std::string& id) {
    constexpr std::int64_t Longest = 4 * 3600;  // seconds that the longest boost lasts
    const std::string text = state.store.Get("clandata/" + id + "/BoostItems")["value"].Text();
    auto items = engine::FromJson<std::vector<AllianceBoostItem>>(text).Or({});
    auto isAhead = [&](auto& item) { return item.m_EndTimeStamp > state.now() + Longest + QVAsyncTimer::WrongZone; };
    if (std::ranges::none_of(items, isAhead)) return;
    for (AllianceBoostItem& item : items)
        if (isAhead(item)) item.m_EndTimeStamp = state.now() + Longest;
    Clan::Find(state, id).Share("BoostItems", engine::PrintJson(items));
}

}  // namespace

void ForgetTimeAhead(State& state) {
    constexpr std::int64_t Hour = 3600, LongestPause = 86400;
    constexpr const char* Seen = "clock";
    // A machine with an empty battery begins in 1970. Then the present is wrong, not the saved times.
    constexpr std::int64_t Released = 1'600'000'000;  // earlier than each release
    const std::int64_t last = state.store.Get(Seen).Long();
    if (state.now() < Released) return;
    if (last > state.now() - Hour && last <= state.now()) return;
    state.store.Put(Seen, state.now());
    if (last < state.now()) return;
    for (const Begun& kind : AllBegun)
        for (auto& [key, record] : state.store.Below(kind.folder)) MoveToNow(state, key, *record, kind);
    for (const std::string& id : Clan::All(state)) CorrectJoinTimes(state, id), EndBoostsInTime(state, id);
    // Moments at which bots act next, or up to which something was simulated.
    for (const char* folder : {"raid/", "courted/", "talk/", "clanevent/", "duelcounted/"})
        for (auto& [key, moment] : state.store.Below(folder))
            if (moment->Long() > state.now() + LongestPause) state.store.Put(key, state.now());
}

}  // namespace localservice
