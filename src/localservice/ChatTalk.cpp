// The conversations of bots are in content/localservice/chat.json.
#include <algorithm>

#include "alliance/AllianceMessage.h"
#include "alliance/war/WarRecords.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Calendar.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanLife.h"
#include "localservice/Clans.h"
#include "localservice/Friends.h"
#include "online/chat/ChatMarks.h"

namespace localservice {
namespace {

// In seconds; at most one conversation in each `TalkTime`.
constexpr std::int64_t ChatHour = 3600, TalkTime = 4 * ChatHour;

const Json& Talk() {
    static const Json talk = OwnContent("chat");
    return talk;
}

// The conversations come in a fixed order, which is different in each room.
const Json& ThreadOf(const std::string& room, std::int64_t turn) {
    const Json& threads = Talk()["threads"];
    std::int64_t count = std::int64_t(threads.Size());
    std::vector<std::size_t> order(threads.Size());
    for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
    ChanceOf(room).Shuffle(order);
    return threads[order[std::size_t(turn % count)]];
}

bool Fits(const Json& thread, std::int64_t spoken) {
    const std::int64_t time = LocalSeconds(spoken);
    std::int64_t hour = time / ChatHour % 24, weekday = (time / 86400 + 3) % 7;  // 0: Monday
    std::string when = thread["when"].Text();
    if (when == "morning") return hour >= 5 && hour < 11;
    if (when == "evening") return hour >= 18;
    if (when == "weekend") return weekday >= 5;
    return true;
}

std::vector<ChatLine> TalkOf(const State& state, const std::string& room, std::int64_t turn) {
    Random chance = ChanceOf(fmt::format("{}/{}", room, turn));
    std::int64_t time = turn * TalkTime + chance.Range(0, int(TalkTime - ChatHour));
    const Json& lines = ThreadOf(room, turn)["lines"];
    std::vector<std::string> bots = BotsIn(state, AllianceOfRoom(room), time);
    std::vector<ChatLine> said;
    if (bots.size() < 2 || !Fits(ThreadOf(room, turn), time)) return said;
    // The same two bots talk until the conversation's end, even if other members come or go meanwhile.
    std::ranges::sort(bots, {}, [&](auto& bot) { return ChanceOf(fmt::format("{}/{}/{}", room, turn, bot)).Value(); });
    for (std::size_t i = 0; i < lines.Size(); ++i, time += chance.Range(20, 240))
        said.push_back({bots[i % 2], time, WireText(lines[i].Text(), time % 1000)});
    return said;
}

const Json* AnswersFor(const std::string& text) {
    std::vector<std::string> said = engine::SplitAny(ToLower(text), " ,.!?");
    auto isSaid = [&](const std::string& word) { return std::ranges::count(said, word) > 0; };
    for (const Json& answer : Talk()["answers"].Items())
        for (const Json& words : answer["words"].Items())
            if (std::ranges::all_of(Split(words.Text(), ' '), isSaid)) return &answer["lines"];
    return nullptr;
}

bool WasHereBefore(const State& state, const std::string& alliance, const std::string& number) {
    const Json trail = Clan::Trail(state, number);
    return std::ranges::any_of(trail.Items(), [&](const Json& step) {
        return step["evt"].Text() == "left" && step["group_id"].Text() == alliance;
    });
}

// The name under which chat.json has the comments on this event.
std::string TopicOf(const State& state, const std::string& alliance, const Occasion& occasion,
                    const AllianceMessage& message) {
    if (occasion.type == "CLAN_JOINED" && WasHereBefore(state, alliance, occasion.creator)) return "CLAN_JOINED_AGAIN";
    if (occasion.type != "CLAN_CUSTOM_MSG") return occasion.type;
    if (message.state == eAllianceActivityCustomMessageState::WAR_OVER)
        return "WAR_" + std::string(NameOf(WarResultOf(ParseInt(message[1], 0), ParseInt(message[2], 0))));
    // A place that was conquered in a war gets the same comments as one in an event.
    if (message.state == eAllianceActivityCustomMessageState::WAR_PLACE) return "FIGHT_END";
    return std::string(engine::NameOf(message.state));
}

// The receiver of a gift says thank you. Otherwise, another bot speaks.
std::string Speaker(const State& state, const std::string& alliance, const Occasion& occasion, Random& chance) {
    if (occasion.type == "GIFT_RECEIVED")
        return state.FindAccount("username", occasion.extra["request"]["sender"]["attribs"]["username"].Text());
    std::vector<std::string> bots = BotsIn(state, alliance, occasion.time);
    std::erase(bots, occasion.creator);
    return bots.empty() ? "" : chance.Pick(bots);
}

// Replaces placeholders such as {0} in the line. Empty if a word is missing.
std::string Filled(std::string line, const std::vector<std::string>& words) {
    for (std::size_t i = 0; i < words.size(); ++i) line = engine::Replace(line, fmt::format("{{{}}}", i), words[i]);
    line = engine::Replace(engine::Replace(line, ".!", "!"), "..", ".");  // names such as "Juno O." may end a sentence
    return line.find('{') == line.npos ? line : "";
}

std::string NextLine(State& state, const std::string& key, const Json& lines, const std::vector<std::string>& words,
                     Random& chance) {
    std::vector<std::string> able;
    for (const Json& line : lines.Items())
        if (!Filled(line.Text(), words).empty()) able.push_back(line.Text());
    return able.empty() ? "" : Filled(SaidLongestAgo(state, key, able, chance), words);
}

std::string RemarksOf(const std::string& room) { return "remark/" + room + "/"; }

std::vector<ChatLine> TakeRemarks(State& state, const std::string& room) {
    std::vector<ChatLine> said;
    for (auto& [key, stored] : state.store.Below(RemarksOf(room))) {
        ChatLine line{(*stored)["from"].Text(), (*stored)["time"].Long(), (*stored)["text"].Text()};
        if (line.time > state.now()) continue;
        if (AllianceOf(state, line.from) == AllianceOfRoom(room)) said.push_back(line);
        state.store.Remove(std::string(key));
    }
    return said;
}

}  // namespace

std::string SaidLongestAgo(State& state, const std::string& key, std::vector<std::string> able, Random& chance) {
    Json said = state.store.Get(key);
    auto age = [&](const std::string& line) {
        auto& known = said.Items();
        auto found = std::ranges::find(known, line, [](const Json& one) { return one.Text(); });
        return found == known.end() ? -1 : int(found - known.begin());
    };
    chance.Shuffle(able);
    const std::string next = *std::ranges::min_element(able, {}, age);
    std::erase_if(said.ChangeItems(), [&](const Json& one) { return one.Text() == next; });
    said.Add(next);
    state.store.Put(key, said);
    return next;
}

// A bot comments on the events of players, and on some of other bots, if chat.json has words for them.
void Remark(State& state, const std::string& alliance, const Occasion& occasion) {
    constexpr float AmongThemselves = 0.25f;
    const AllianceMessage message =
        AllianceMessage::Read(occasion.extra["tag"].Text(), occasion.extra["customData"].Text());
    const std::string topic = TopicOf(state, alliance, occasion, message);
    const Json& lines = Talk()["remarks"][topic];
    std::string once = fmt::format("{}/{}/{}", topic, occasion.creator, occasion.time / ChatHour);
    Random chance = ChanceOf(alliance + once);
    bool isPlayer = !state.IsBot(occasion.creator);
    std::string speaker = lines.Size() ? Speaker(state, alliance, occasion, chance) : "";
    if (!state.IsBot(speaker) || !(isPlayer || chance.Chance(AmongThemselves))) return;
    std::vector<std::string> words{DisplayNameOf(state, occasion.creator)};
    for (const std::string& field : message.fields) {
        std::int64_t amount = ParseLong(field, -1);
        words.push_back(amount < 0 ? field : FormatText("{0}", amount));
    }
    std::int64_t time = occasion.time + chance.Range(15, 200);
    // Only comments on won fights of an event go to the room of that event.
    bool isOnMap = message.state == eAllianceActivityCustomMessageState::FIGHT_END;
    // If an alliance changes its mind about a war, the new comment replaces the old one.
    bool isOfPlans = message.state == eAllianceActivityCustomMessageState::WAR_ENLISTED ||
                     message.state == eAllianceActivityCustomMessageState::WAR_CALLED_OFF;
    std::string last = fmt::format("remarked/{}/{}/{}", alliance, topic, occasion.creator);
    if (!isOfPlans && state.store.Get(last).Text() == once) return;
    const std::string text = NextLine(state, fmt::format("said/{}/{}", alliance, topic), lines, words, chance);
    if (text.empty()) return;
    state.store.Put(last, once);
    state.store.Put(RemarksOf((isOnMap ? EventRoom : "#") + alliance) +
                        (isOfPlans ? "war" : std::to_string(std::hash<std::string>()(once))),
                    Json::Object({{"from", speaker}, {"time", time}, {"text", WireText(text, time % 1000)}}));
}

std::string WireText(const std::string& text, std::int64_t count) {
    return ChatMarks::Text + std::to_string(count) + ChatMarks::Count + text + ChatMarks::TextEnd;
}
std::string PlainText(const std::string& wire) {
    std::size_t from = wire.find(ChatMarks::Count), end = wire.find(ChatMarks::TextEnd);
    if (from == wire.npos || end == wire.npos || end < from) return "";
    from += ChatMarks::Count.size();
    return wire.substr(from, end - from);
}

// Each bot is online for some hours of the day.
std::vector<std::string> BotsThere(const State& state, const std::string& room) {
    std::vector<std::string> bots = BotsIn(state, AllianceOfRoom(room), state.now());
    std::erase_if(bots, [&](const std::string& number) {
        return !ChanceOf(fmt::format("{}/{}", number, state.now() / (2 * ChatHour))).Chance(0.4f);
    });
    return bots;
}

std::vector<ChatLine> NewTalk(State& state, const std::string& room) {
    const std::int64_t now = state.now();
    if (std::string alliance = AllianceOfRoom(room); state.store.Find("clan/" + alliance))
        CatchUp(state, alliance);  // bots who have left by now say nothing
    std::string key = "talk/" + room;
    std::int64_t since = std::max(state.store.Get(key).Long(), now - 2 * 86400);
    std::vector<ChatLine> said;
    for (std::int64_t turn = since / TalkTime - 1; !room.starts_with(EventRoom) && turn <= now / TalkTime; ++turn)
        for (const ChatLine& line : TalkOf(state, room, turn))
            if (line.time > since && line.time <= now) said.push_back(line);
    for (const ChatLine& line : TakeRemarks(state, room)) said.push_back(line);
    StableSort(said, {}, &ChatLine::time);
    if (said.empty()) return said;
    for (const ChatLine& line : said) KeepLine(state, room, line);
    state.store.Put(key, now);
    return said;
}

// In a room, a bot only answers a text with its name, and questions such as "is this a bot?". After several answers,
// the player gets a goodbye.
ChatLine AnswerTo(const State& state, const std::string& to, const std::string& text, int answersBefore) {
    constexpr int Most = 8;
    const Json* lines = AnswersFor(text);
    std::string bot = to.starts_with('#') ? "" : to;
    Random chance = ChanceOf(to + text + std::to_string(state.now()));
    if (bot.empty()) {
        std::vector<std::string> there = BotsThere(state, to);
        for (const std::string& number : there)
            if (ToLower(text).find(ToLower(state.Record(number).ShownName())) != text.npos) bot = number;
        if (bot.empty() && lines == &Talk()["answers"][0]["lines"] && !there.empty()) bot = chance.Pick(there);
    }
    if (bot.empty() || answersBefore > Most) return {};
    if (answersBefore == Most) lines = &Talk()["farewells"];
    if (!lines) lines = &Talk()["others"];
    // The bot's lines come in a fixed order, so that none is repeated soon.
    std::size_t first = std::size_t(ChanceOf(bot).Range(0, int(lines->Size())));
    std::string answer = (*lines)[(first + std::size_t(answersBefore)) % lines->Size()].Text();
    return {bot, state.now() + chance.Range(2, 8), WireText(answer, state.now() % 1000)};
}

}  // namespace localservice
