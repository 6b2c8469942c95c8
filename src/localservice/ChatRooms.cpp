/*
 * Decides which chat rooms a player may enter, gives players and bots names in IRC form, and keeps
 * each room's last lines in the store. The lines of a room lie under one key prefix with rising
 * numbers, which KeepLine assigns and LastLines relies on for the order. Nothing here takes a
 * lock.
 */
#include "localservice/ChatRooms.h"

#include "engine/base/Text.h"
#include "online/chat/IrcMessage.h"

namespace localservice {
namespace {

constexpr std::size_t LinesKept = 100;

std::string LinesOf(const std::string& room) { return "chat/" + room + "/"; }
std::string AliasRoom(const State& state, const std::string& number) {
    return "#Alias" + engine::Replace(state.gameName, " ", "") + number;  // a room's name can't have blanks
}

}  // namespace

std::string AllianceOfRoom(const std::string& room) {
    // EventRoom begins with "#" too, so it must be tested first: "#AllianceEventChat_7" and "#7"
    // both give "7".
    return room.starts_with(EventRoom) ? room.substr(std::string_view(EventRoom).size())
           : room.starts_with('#')     ? room.substr(1)
                                       : "";
}

std::string ChatName(const State& state, const std::string& number) {
    const PlayerRecord record = state.Record(number);
    IrcUser who = IrcUser::Of(record.UserName());
    // Bots have user names like "Bot_07", so their nick ends with their display name.
    if (record.is_bot) who.Nick += engine::Replace(record.ShownName(), " ", "\u00a0");
    who.Hostname = "here";
    return who.Hostmask();
}

std::vector<std::string> OwnRooms(const State& state, const std::string& number) {
    std::vector<std::string> rooms{AliasRoom(state, number)};
    if (std::string alliance = AllianceOf(state, number); !alliance.empty()) rooms.push_back("#" + alliance);
    return rooms;
}
bool MayEnter(const State& state, const std::string& number, const std::string& room) {
    const std::string alliance = AllianceOf(state, number);
    // Without the test for an empty id, a player of no alliance could enter a room named just "#".
    const bool isOfAlliance = !alliance.empty() && (room == "#" + alliance || room == EventRoom + alliance);
    return isOfAlliance || room == AliasRoom(state, number);
}

void KeepLine(State& state, const std::string& room, const ChatLine& line) {
    auto kept = state.store.Below(LinesOf(room));
    // The next number follows the last key, not the count, which stays at 100 once the room is
    // full. Ten digits with leading zeros make the order of the keys the order of the lines.
    std::int64_t next = kept.empty() ? 0 : ParseLong(kept.back().first.substr(LinesOf(room).size())) + 1;
    if (kept.size() >= LinesKept) state.store.Remove(std::string(kept.front().first));
    state.store.Put(fmt::format("{}{:010}", LinesOf(room), next),
                    Json::Object({{"from", line.from}, {"time", line.time}, {"text", line.text}}));
}
std::vector<ChatLine> LastLines(const State& state, const std::string& room, std::size_t count, std::int64_t since) {
    std::vector<ChatLine> lines;
    for (auto& [key, line] : state.store.Below(LinesOf(room)))
        if ((*line)["time"].Long() >= since)
            lines.push_back({(*line)["from"].Text(), (*line)["time"].Long(), (*line)["text"].Text()});
    if (lines.size() > count) lines.erase(lines.begin(), lines.end() - std::ptrdiff_t(count));
    return lines;
}

}  // namespace localservice
