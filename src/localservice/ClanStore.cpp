#include <algorithm>

#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ClanLife.h"
#include "localservice/ClanTreasury.h"
#include "localservice/Friends.h"
#include "online/backend/WireText.h"
#include "online/clan/ClanStoreCalls.h"

namespace localservice {
namespace {

constexpr std::int64_t MostStored = 99;  // of each item

std::string ShelfOf(const Clan& clan, const std::string& item) { return "clanstore/" + clan.id + "/" + item; }

bool FindsRoom(const Json& item) {
    std::string name = item["name"].Text();
    return name.find("HEAL_REVIVE_KIT") != name.npos || name.starts_with("BOOSTS");
}

Json Stored(const State& state, const Clan& clan, const std::string& id) {
    Json item = state.store.Get("item/" + id);
    if (!item || !FindsRoom(item)) throw Refusal{-140001, "E_NO_ITEM", "no such thing is kept there"};
    item.Set("units", state.store.Get(ShelfOf(clan, id)).Long());
    return item;
}

Json ChangeStore(State& state, const ClanCall& call, const std::string& itemId, std::int64_t change) {
    Clan clan = Clan::Find(state, call.clanId);
    if (!clan.May(state.Account(call.user), change > 0 ? "donate" : "inventory_debit"))
        throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "the role does not allow it"};
    std::string id = GuidDigits(itemId);
    Json item = Stored(state, clan, id);
    std::int64_t next = item["units"].Long() + change;
    if (change == 0 || std::abs(change) > MostStored || next < 0 || next > MostStored)
        throw Refusal{-140002, "E_ITEM_UNITS", "so many can't be booked"};
    state.store.Put(ShelfOf(clan, id), next);
    item.Set("units", next);
    return item;
}

Json AllStored(State& state, const GetClanStore& call) {
    CatchUp(state, call.clanId);
    Clan clan = Clan::Find(state, call.clanId);
    if (clan.Role(state.Account(call.user)).empty())
        throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "only members see it"};
    Json items = Json::List();
    for (auto& [key, item] : state.store.Below("item/"))
        if (FindsRoom(*item)) items.Add(Stored(state, clan, std::string(key.substr(5))));
    return items;
}
Json PutIn(State& state, const CreditClanItem& call) { return ChangeStore(state, call, call.item_id, call.units); }
Json TakeOut(State& state, const DebitClanItem& call) { return ChangeStore(state, call, call.item_id, -call.units); }

Json GiveOut(State& state, const TransferClanItem& call) {
    std::string receiver = state.Other(UserId{call.target_type, call.target_id});
    if (Clan::Find(state, call.clanId).Role(receiver).empty() || call.units < 1)
        throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "members only get something"};
    Json item = ChangeStore(state, call, call.item_id, -call.units);
    std::string giver = state.Account(call.user);
    for (std::int64_t i = 0; i < call.units; ++i) SendPresent(state, receiver, item["name"].Text(), giver);
    return item;
}

void GiveFrom(State& state, const Clan& clan, const std::string& member) {
    std::string best;
    std::int64_t most = 0;
    for (auto& [key, units] : state.store.Below(ShelfOf(clan, "")))
        if (units->Long() > most) most = units->Long(), best = key;
    if (best.empty()) return;
    state.store.Put(best, most - 1);
    SendPresent(state, member, state.store.Get("item/" + best.substr(best.rfind('/') + 1))["name"].Text(),
                clan.Owner());
}

}  // namespace

void FillStore(State& state, const Clan& clan, std::int64_t from) {
    constexpr std::int64_t Day = 86400, Enough = 10;
    std::vector<std::string> things;
    for (auto& [key, item] : state.store.Below("item/"))
        if (FindsRoom(*item)) things.push_back(key.substr(5));
    bool isBotLed = state.IsBot(clan.Owner());
    for (auto& [number, member] : clan.Members().Members()) {
        bool isBot = state.IsBot(number);
        std::int64_t since = std::max(from, member["since"].Long());
        for (std::int64_t day = since / Day; day <= state.now() / Day && !things.empty(); ++day) {
            Random chance = ChanceOf(fmt::format("stores {} {}", number, day));
            std::int64_t time = day * Day + chance.Range(0, int(Day));
            if (time <= since || time > state.now() || !chance.Chance(isBot ? 0.1f : 0.3f)) continue;
            std::string shelf = ShelfOf(clan, chance.Pick(things));
            std::int64_t units = state.store.Get(shelf).Long();
            if (isBot && units < Enough) state.store.Put(shelf, units + 1);
            if (!isBot && isBotLed) GiveFrom(state, clan, number);
        }
    }
}

const std::vector<Route>& ClanStoreRoutes() {
    static const std::vector<Route> routes{On<AllStored>(), On<PutIn>(), On<TakeOut>(), On<GiveOut>()};
    return routes;
}

}  // namespace localservice
