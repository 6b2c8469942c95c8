#include <algorithm>

#include "core/ItemCategory.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/Friends.h"
#include "localservice/ServiceRoutes.h"
#include "online/backend/WireText.h"
#include "online/records/ItemCalls.h"

namespace localservice {
namespace {

Json Catalogue(State& state, const GetCatalogue&) {
    SeedItems(state);  // adds items that the developers' files have gained since the service started
    Json items = Json::List();
    for (auto& [key, item] : state.store.Below("item/")) items.Add(*item);
    return items;
}
Json Held(State& state, const GetInventory& call) {
    Json items = Json::List();
    for (auto& [key, item] : state.store.Below("held/" + state.Account(call.owner) + "/")) items.Add(*item);
    return items;
}

Json ChangeUnits(State& state, const UserId& owner, const std::string& item, std::int64_t units, int sign) {
    constexpr std::int64_t Most = 1'000'000'000'000;
    std::string id = GuidDigits(item), key = "held/" + state.Account(owner) + "/" + id;
    Json held = state.store.Get(state.store.Find(key) ? key : "item/" + id);
    if (!held) throw Refusal{-140001, "E_NO_ITEM", "there is no such item"};
    std::int64_t next = held["units"].Long() + sign * units;
    if (units <= 0 || units > Most || next < 0 || next > Most)
        throw Refusal{-140002, "E_ITEM_UNITS", "so many can't be booked"};
    held.Set("units", next);
    state.store.Put(key, held);
    return held;
}
Json Lose(State& state, const DebitItem& call) { return ChangeUnits(state, call.owner, call.item, call.units, -1); }
// A gift has the names of its senders, one on each line.
void SignPresent(Json& held, std::int64_t unitsBefore, const std::string& sender) {
    const std::string others = unitsBefore > 0 ? held["attribs"]["User"].Text() : "";
    std::vector<std::string> senders = others.empty() ? std::vector<std::string>() : Split(others, '\n');
    if (std::ranges::find(senders, sender) == senders.end()) senders.push_back(sender);
    held.Set("attribs", Json::Object({{"User", Join(senders, "\n")}}));
}
Json Gain(State& state, const AcquireItem& call) {
    Json held = ChangeUnits(state, call.owner, call.item, call.units, 1);
    if (call.sender.size() > LongestName) throw Refusal{-40, "E_BAD_FIELD", "nobody is called so"};
    if (!call.sender.empty()) SignPresent(held, held["units"].Long() - call.units, call.sender);
    state.store.Put("held/" + state.Account(call.owner) + "/" + GuidDigits(call.item), held);
    return held;
}

}  // namespace

static std::vector<std::string> ItemsToGive(const Json& rules) {
    std::vector<std::string> names;
    for (const Json& group : rules["ItemRequestData"].Items())
        for (const Json& request : group["ItemRequests"].Items())
            if (const Json& item = request["Item"])
                names.push_back(fmt::format("{}`{}`{}",
                                            NameOf(FromJson<eItemCategory>(item["m_ItemCategory"]).Or(eItemCategory())),
                                            item["m_subType1"].Int(), item["m_subType2"].Int()));
    return names;
}

void SeedItems(State& state) {
    const Json own = OwnContent("items");
    std::vector<std::string> names = ItemsToGive(GameFile(state, "Alliance/DonationData"));
    for (const Json& name : own.Items()) names.push_back(name.Text());
    int added = 0;
    for (const std::string& name : names) {
        std::string id = Crypto::Hex(Crypto::Md5(name));
        if (state.store.Find("item/" + id)) continue;
        state.store.Put("item/" + id, Json::Object({{"id", id}, {"name", name}}));
        ++added;
    }
    if (added) Log::Debug("LocalService", "{} of {} items are new in the catalogue", added, names.size());
}

// The name under which a player or a bot gives something. For a bot, it is the account name, which shows that it is a
// bot, and the display name.
static std::string Signature(const State& state, const std::string& giver) {
    const std::string account = state.Record(giver).UserName();
    return state.IsBot(giver) ? account + "\t" + DisplayNameOf(state, giver) : account;
}

void SendPresent(State& state, const std::string& receiver, const std::string& name, const std::string& giver) {
    std::string id = Crypto::Hex(Crypto::Md5(name)), key = "held/" + receiver + "/" + id;
    Json item = state.store.Find(key) ? state.store.Get(key) : state.store.Get("item/" + id);
    SignPresent(item, item["units"].Long(), Signature(state, giver));
    item.Set("units", item["units"].Long() + 1);
    state.store.Put(key, item);
}

const std::vector<Route>& ItemRoutes() {
    static const std::vector<Route> routes{
        On<Catalogue>(),
        On<Held>(),
        On<Gain>(),
        On<Lose>(),
    };
    return routes;
}

}  // namespace localservice
