#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "localservice/ServiceRoutes.h"

// What is said in the chat's rooms, and who belongs there.
namespace localservice {

struct ChatLine {
    std::string from;  // an account's number
    std::int64_t time = 0;
    std::string text;  // as it goes over the wire
};

std::string AllianceOf(const State& state, const std::string& number);  // its id; empty without one
// An alliance has two rooms: one for everything, named by its id, and one beside the maps of its events.
constexpr const char* EventRoom = "#AllianceEventChat_";
std::string AllianceOfRoom(const std::string& room);                  // empty for another kind of room
std::string ChatName(const State& state, const std::string& number);  // "nick!user@host"
bool MayEnter(const State& state, const std::string& number, const std::string& room);
std::vector<std::string> OwnRooms(const State& state, const std::string& number);

void KeepLine(State& state, const std::string& room, const ChatLine& line);  // the oldest ones make place
std::vector<ChatLine> LastLines(const State& state, const std::string& room, std::size_t count, std::int64_t since);

// ---- the service's own players: they talk now and then, at hours of their own ----

std::vector<std::string> BotsThere(const State& state, const std::string& room);
// What they have said in that room since the last time this was asked.
std::vector<ChatLine> NewTalk(State& state, const std::string& room);
// What one of them answers to that text, and when; without a text when nobody does. `to` is one of them, or a room.
ChatLine AnswerTo(const State& state, const std::string& to, const std::string& text, int answersBefore);
// Of these lines the one that was said longest ago: each comes once before any comes again. `key` keeps their order.
std::string SaidLongestAgo(State& state, const std::string& key, std::vector<std::string> able, Random& chance);
// Something that has happened in an alliance: an activity of its feed, or "TREASURY" for a gift to it. Somebody there
// says a word about it soon: content/localservice/chat.json has the words.
struct Occasion {
    std::string type, creator;  // an account's number
    Json extra;
    std::int64_t time = 0;
};
void Remark(State& state, const std::string& alliance, const Occasion& occasion);
std::string WireText(const std::string& text, std::int64_t count);  // as the game's players send theirs
std::string PlainText(const std::string& wire);

}  // namespace localservice
