#include "core/CharacterTypes.h"
#include "engine/base/Compress.h"
#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "localservice/Groups.h"
#include "localservice/PlayerPages.h"
#include "localservice/ServiceRoutes.h"
#include "platform/util/CryptoUtil.h"
#include "robots/SquadInfo.h"

namespace localservice {
namespace {

constexpr std::int64_t NewsAge = 300;  // seconds for which the news of a lucky find is shown

std::string LuckKey(std::int64_t time, const std::string& text) {
    return fmt::format("luck/{:012}/{}", time, Crypto::Hex(Crypto::Md5(text)));
}

Json Announcement(std::int64_t time, const std::string& text) {
    return Json::Object({{"md5", Crypto::Hex(Crypto::Md5(text + std::to_string(time)))},
                         {"data", Json::Object({{"timeStamp", time * 1000}, {"data", text}}).Print()},
                         {"timestamp", std::to_string(time)}});
}

// True if the news is about another player's luck, or about somebody whom a shared service doesn't know. Nobody may
// announce that.
bool IsAboutAnother(const State& state, const std::string& player) {
    return player.empty() ? state.isShared : !state.IsCaller(player);
}

Json TellLuck(State& state, const Call& call) {
    // Bytes, and messages: a game that had no connection sends all that have waited.
    constexpr std::size_t Largest = 100'000, MostAtOnce = 50;
    const std::string packed = Crypto::FromBase64(call.body).value_or(std::string());
    const Json sent = Json::Parse(Compress::Inflate(packed, Compress::Frame::Zlib, Largest).Or({})).Or({});
    for (auto& [key, old] : state.store.Below("luck/"))
        if ((*old)["time"].Long() < state.now() - NewsAge) state.store.Remove(key);
    std::vector<Json> messages = sent["data"].Items();
    messages.resize(std::min(messages.size(), MostAtOnce));
    for (const Json& told : messages) {
        const Json message = Json::Parse(told.Text()).Or({});
        const std::string text = message["data"].Text();
        // The message may have waited for a connection, so its own time counts, unless that is in the future.
        const std::int64_t time = std::min(ParseLong(message["timeStamp"].Text()) / 1000, state.now());
        if (text.empty() || text.size() > 500 || time < state.now() - NewsAge) continue;
        const std::string player = HolderOf(state, Json::Parse(text).Or({})["PlayerName"].Text());
        // Finding a name takes long when there are many players. So the first forged message ends the call.
        if (IsAboutAnother(state, player)) break;
        state.store.Put(LuckKey(time, text), Json::Object({{"time", time},
                                                           {"text", text},
                                                           {"player", player},
                                                           {"by", sent["deviceId"].Text().substr(0, LongestName)}}));
    }
    LimitLeft(state, state.store.Below("luck/"), "player");
    return Ok();
}

std::vector<Json> OwnLuck(const State& state) {
    constexpr std::int64_t Pause = 1800;
    const std::vector<std::string> players = Bots(state);
    std::vector<Json> news;
    for (std::int64_t turn = (state.now() - NewsAge) / Pause + 1; turn * Pause <= state.now(); ++turn) {
        Random chance = ChanceOf(fmt::format("luck {}", turn));
        if (players.empty() || !chance.Chance(0.5f)) continue;
        const PlayerRecord player = state.Record(chance.Pick(players));
        std::vector<SquadInfo> robots = RobotsOf(player);
        std::erase_if(robots, [](auto& robot) { return robot.Rarity < eRarity::STAR_3; });
        if (robots.empty()) continue;
        const SquadInfo found = chance.Pick(robots);
        news.push_back(Announcement(turn * Pause, Json::Object({{"PlayerName", player.ShownName()},
                                                                {"GachaType", "PREMIUM"},
                                                                {"eCharacterNames", std::string(NameOf(found.ID))},
                                                                {"eRarity", std::string(NameOf(found.Rarity))},
                                                                {"IsBot", true}})
                                                      .Print()));
    }
    return news;
}

Json HearLuck(State& state, const Call& call) {
    std::vector<Json> news = OwnLuck(state);
    for (auto& [key, told] : state.store.Below("luck/"))
        if ((*told)["by"].Text() != call.Field("deviceId") && (*told)["time"].Long() >= state.now() - NewsAge)
            news.push_back(Announcement((*told)["time"].Long(), (*told)["text"].Text()));
    std::size_t most = std::size_t(call.Number("latest", 20, 100));
    if (news.size() > most) news.erase(news.begin(), news.end() - std::ptrdiff_t(most));
    return Json::List(std::move(news));
}

// Notes that the player has used the code. Forgets who was the first to use it once very many have, because anybody can
// invent players.
void NoteUse(State& state, const std::string& code, const std::string& player) {
    constexpr std::size_t Most = 5000;
    const auto uses = state.store.Below("code/" + code + "/");
    if (uses.size() >= Most)
        state.store.Remove(std::ranges::min_element(uses, {}, [](auto& use) { return use.second->Long(); })->first);
    state.store.Put("code/" + code + "/" + player, state.now());
}

// A request without a "requestType" confirms that the reward has arrived.
Json Redeem(State& state, const Call& call) {
    Json request = Json::Parse(call.body).Or({});
    std::string code = ToUpper(request["redeemId"].Text()), player = request["uniqueId"].Text();
    auto no = [](const char* why) { return Json::Object({{"status", "error"}, {"code", why}}); };
    if (code.empty() || player.empty() || player.size() > LongestName) return no("E001");
    Json reward = OwnContent("codes")[code];
    if (!reward) return no("E002");
    if (request["requestType"].Text().empty()) return NoteUse(state, code, player), Ok();
    if (state.store.Find("code/" + code + "/" + player)) return no("E003");
    return Json::Object({{"developerData", reward.Print()}});
}

}  // namespace

const std::vector<Route>& SmallRoutes() {
    static const std::vector<Route> routes{
        {"GET", "ticker/getMsg", HearLuck},
        {"POST", "ticker/sendMsg", TellLuck},
        {"POST", "qvgamesapi/redeemReward", Redeem},
    };
    return routes;
}

}  // namespace localservice
