#include <algorithm>

#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanTreasury.h"
#include "localservice/FriendGifts.h"
#include "localservice/Friends.h"
#include "online/backend/WireText.h"
#include "online/clan/ClanActivityCalls.h"

namespace localservice {
namespace {

constexpr std::int64_t AskingLasts = 8 * 3600, AskingPause = 6 * 3600;
// The game's rules limit requests, too. These limits only prevent nonsense.
constexpr int MostAskedFor = 99;
constexpr std::int64_t LongestWish = 30 * 86400;

std::string AskedIn(const Clan& clan) { return "clangift/" + clan.id + "/"; }
bool IsAnswered(const Json& request) { return request["got"].Int() >= request["quantity"].Int(); }

Json Timed(std::int64_t time) { return Json::Object({{"timestamp", time}}); }
Json Units(const Json& item, int quantity) {
    return Json::List({Json::Object({{"item", Json::Object({{"item", item}, {"quantity", quantity}})}})});
}
Json Person(const State& state, const std::string& number) { return Json::Object({{"attribs", state.Shown(number)}}); }
Json Described(const State& state, const std::string& id, const Json& request) {
    return Json::Object({{"id", id},
                         {"sender", Person(state, request["user"].Text())},
                         {"req_time", Timed(request["time"].Long())},
                         {"expiry_time", Timed(request["expires"].Long())},
                         {"extra", Units(request["item"], request["quantity"].Int())}});
}

Json Ask(State& state, Clan& clan, const std::string& id, Json request) {
    state.store.Put(AskedIn(clan) + id, request);
    clan.Report("GIFT_REQUESTED", request["user"].Text(), Json::Object({{"request", Described(state, id, request)}}));
    return Json::Object({{"request_id", id}, {"request", Described(state, id, request)}});
}

void Answer(State& state, Clan& clan, const std::string& id, Json request, const std::string& giver,
            std::int64_t time) {
    request.Set("got", request["got"].Int() + 1), request.Set("answered", time);
    state.store.Put(AskedIn(clan) + id, request);
    std::string item = request["item"].Text(), asker = request["user"].Text();
    GivePresent(state, asker, state.store.Get("item/" + item)["name"].Text(), giver);
    Json response = Json::Object({{"id", NewGuidDigits()},
                                  {"reply_time", Timed(time)},
                                  {"respondent", Person(state, giver)},
                                  {"extra", Units(item, 1)}});
    clan.Report("GIFT_RECEIVED", giver,
                Json::Object({{"request", Described(state, id, request)}, {"response", response}}));
}

Json AskForItem(State& state, const SendItemRequests& call) {
    std::string member = state.Account(call.user);
    if (call.items.empty()) throw Refusal{-40, "E_BAD_FIELD", "nothing is asked for"};
    const ItemRequestCall::Units& wanted = call.items[0].item;
    std::string item = GuidDigits(wanted.item);
    if (!state.store.Find("item/" + item)) throw Refusal{-140001, "E_NO_ITEM", "there is no such item"};
    int quantity = int(std::clamp<std::int64_t>(wanted.quantity, 1, MostAskedFor));
    std::int64_t lasts = std::clamp<std::int64_t>(call.expiry, 0, LongestWish);
    if (call.request_from == "friends")
        return Json::Object({{"request_id", WishFor(state, member, item, quantity, lasts)}});
    Clan clan = Clan::Find(state, AllianceOf(state, member));
    for (auto& [key, request] : state.store.Below(AskedIn(clan)))
        if (std::int64_t left = (*request)["expires"].Long() - state.now();
            (*request)["user"].Text() == member && left > 0)
            throw Refusal{-170001, "E_GIFT_QUOTA_EXCEEDED", "has asked already",
                          Json::Object({{"remaining_time", left}})};
    return Ask(state, clan, NewGuidDigits(),
               Json::Object({{"user", member},
                             {"item", item},
                             {"quantity", quantity},
                             {"time", state.now()},
                             {"expires", state.now() + lasts}}));
}

Done GiveItem(State& state, const ReplyItemRequest& call) {
    std::string giver = state.Account(call.user), id = GuidDigits(call.request_id);
    const bool gives = call.resp == "accept";
    if (AnswerWish(state, id, giver, gives)) return {};
    Clan clan = Clan::Find(state, AllianceOf(state, giver));
    Json request = state.store.Get(AskedIn(clan) + id);
    if (request && IsAnswered(request)) throw Refusal{-170003, "E_GIFT_REQUEST_ANSWERED", "others were faster"};
    if (!request || HasEnded(state, request) || request["user"].Text() == giver)
        throw Refusal{-170002, "E_GIFT_REQUEST_EXPIRED", "nobody asks for it any more"};
    if (!gives) return {};  // a refusal changes nothing: other members can still give the item
    Answer(state, clan, id, request, giver, state.now());
    return {};
}

void AskNowAndThen(State& state, Clan& clan, std::int64_t from) {
    static const Json things = OwnContent("items");
    from = std::max(from, state.now() - AskingLasts / 2);
    for (std::int64_t turn = from / AskingPause; turn <= state.now() / AskingPause; ++turn) {
        Random chance = ChanceOf(fmt::format("asks {} {}", clan.id, turn));
        std::int64_t time = turn * AskingPause + chance.Range(0, int(AskingPause));
        if (!chance.Chance(0.6f) || time <= from || time > state.now()) continue;
        const std::vector<std::string> members = BotsIn(state, clan.id, time);
        if (members.empty()) continue;
        std::string item = Crypto::Hex(Crypto::Md5(things[chance.Range(0, 3)].Text()));
        clan.moment = time;
        Ask(state, clan, Crypto::Hex(Crypto::Md5(fmt::format("asks {} {}", clan.id, turn))),
            Json::Object({{"user", chance.Pick(members)},
                          {"item", item},
                          {"quantity", 3},
                          {"time", time},
                          {"expires", time + AskingLasts}}));
    }
}

// Bots answer a player's request within minutes, and each other's after some hours.
void AnswerInTime(State& state, Clan& clan) {
    std::vector<std::pair<std::string, Json>> requests;
    for (auto& [key, request] : state.store.Below(AskedIn(clan)))
        requests.emplace_back(key.substr(AskedIn(clan).size()), *request);
    for (auto& [id, request] : requests) {
        std::string asker = request["user"].Text();
        std::int64_t time = std::max(request["time"].Long(), request["answered"].Long());
        bool isPlayer = !state.IsBot(asker);
        while (!IsAnswered(request)) {
            Random chance = ChanceOf(fmt::format("{} {}", id, request["got"].Int()));
            time += isPlayer ? chance.Range(120, 2400) : chance.Range(7200, 14400);
            const std::vector<std::string> members = BotsIn(state, clan.id, time);
            if (time > state.now() || time >= request["expires"].Long() || members.empty()) break;
            std::string giver = chance.Pick(members);
            if (giver == asker) break;
            clan.moment = time;
            Answer(state, clan, id, request, giver, time);
            request = state.store.Get(AskedIn(clan) + id);
        }
        if (request["expires"].Long() < state.now() - 86400) state.store.Remove(AskedIn(clan) + id);
    }
}

}  // namespace

void HelpEachOther(State& state, Clan& clan, std::int64_t from) {
    AskNowAndThen(state, clan, from);
    AnswerInTime(state, clan);
    clan.moment = 0;
}

const std::vector<Route>& ClanGiftRoutes() {
    static const std::vector<Route> routes{
        On<AskForItem>(),
        On<GiveItem>(),
    };
    return routes;
}

}  // namespace localservice
