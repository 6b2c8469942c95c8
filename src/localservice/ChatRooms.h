#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "localservice/ServiceRoutes.h"

namespace localservice {

struct ChatLine {
    std::string from;  // an account's number
    std::int64_t time = 0;
    std::string text;
};

std::string AllianceOf(const State& state, const std::string& number);  // the id of the player's alliance, or empty
// An alliance's id follows "#" for the general room, and this text for the room beside the maps of its events.
constexpr const char* EventRoom = "#AllianceEventChat_";
std::string AllianceOfRoom(const std::string& room);
std::string ChatName(const State& state, const std::string& number);  // "nick!user@host"
bool MayEnter(const State& state, const std::string& number, const std::string& room);
std::vector<std::string> OwnRooms(const State& state, const std::string& number);

void KeepLine(State& state, const std::string& room, const ChatLine& line);
std::vector<ChatLine> LastLines(const State& state, const std::string& room, std::size_t count, std::int64_t since);

// The bots that are online in this room now.
std::vector<std::string> BotsThere(const State& state, const std::string& room);
std::vector<ChatLine> NewTalk(State& state, const std::string& room);
// What a bot answers to `text`, which a player wrote to a bot or a room (`to`). The answer is empty if no bot answers.
ChatLine AnswerTo(const State& state, const std::string& to, const std::string& text, int answersBefore);
// Picks a line that was never said, or else the one that was said longest ago. `key` is where the order is stored.
std::string SaidLongestAgo(State& state, const std::string& key, std::vector<std::string> able, Random& chance);
// An event in an alliance: an entry of its feed, or "TREASURY" for a gift to the treasury.
struct Occasion {
    std::string type, creator;  // `creator` is an account's number
    Json extra;
    std::int64_t time = 0;
};
void Remark(State& state, const std::string& alliance, const Occasion& occasion);
std::string WireText(const std::string& text, std::int64_t count);  // in the form in which games send messages
std::string PlainText(const std::string& wire);

}  // namespace localservice
