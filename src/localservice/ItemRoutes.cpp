// The catalogue of items, and what users hold of it.
#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "localservice/ServiceRoutes.h"
#include "online/backend/WireText.h"

namespace localservice {
namespace {

constexpr std::int64_t MostUnits = 1'000'000'000'000;

Json CatalogueItem(const State& state, const std::string& id) {
    Json item = state.store.Get("item/" + GuidDigits(id));
    if (!item) throw Refusal{-140001, "E_NO_ITEM", "there is no such item"};
    return item;
}

Json Catalogue(State& state, const Call& call) {
    std::string status = call.Field("status");
    Json items = Json::List();
    for (auto& [key, item] : state.store.Below("item/"))
        if (status.empty() || (*item)["status"].Text() == status) items.Add(*item);
    return Json::Object({{"items", items}});
}
Json Details(State& state, const Call& call) { return Json::Object({{"item", CatalogueItem(state, call.parts[0])}}); }
Json Several(State& state, const Call& call) {
    Json items = Json::List();
    for (const std::string& id : call.All("item_id")) items.Add(CatalogueItem(state, id));
    return Json::Object({{"items", items}});
}
Json NewItem(State& state, const Call& call) {
    Json item = call.Object("item");
    item.Set("id", NewGuidDigits());
    state.store.Put("item/" + item["id"].Text(), item);
    return Ok();
}

Json UserItems(State& state, const Call& call) {
    Json items = Json::List();
    for (auto& [key, item] : state.store.Below("held/" + state.Account(call) + "/")) items.Add(*item);
    return Json::Object({{"items", items}});
}

Json Book(State& state, const std::string& number, const Call& call, std::int64_t sign) {
    Json item = CatalogueItem(state, call.parts[2]);
    std::string key = "held/" + number + "/" + item["id"].Text();
    if (const Json* held = state.store.Find(key)) item = *held;
    std::int64_t units = call.Number("units", 0, MostUnits), next = item["units"].Long() + sign * units;
    if (units <= 0 || next < 0 || next > MostUnits) throw Refusal{-140002, "E_ITEM_UNITS", "so many can't be booked"};
    item.Set("units", next);
    state.store.Put(key, item);
    return Json::Object({{"item", item}});
}
// A present tells who sent it: the last one, when several lie there.
Json Gain(State& state, const Call& call) {
    std::string number = state.Account(call);
    Json booked = Book(state, number, call, 1), item = booked["item"];
    if (!call.Find("sender")) return booked;
    item.Set("attribs", Json::Object({{"User", call.Field("sender")}}));
    state.store.Put("held/" + number + "/" + item["id"].Text(), item);
    return Json::Object({{"item", item}});
}
Json Lose(State& state, const Call& call) { return Book(state, state.Account(call), call, -1); }
Json Transfer(State& state, const Call& call) {
    Json target = call.Object("target_id");
    std::string receiver = state.FindAccount(target["mode"].Text(), target["id"].Text());
    if (call.Field("target_type") != "user" || receiver.empty())
        throw Refusal{-110001, "E_NO_PROFILE", "there is no such receiver"};
    Json left = Lose(state, call);
    Book(state, receiver, call, 1);
    return left;
}

Json Change(State& state, const Call& call) {
    std::string key = "held/" + state.Account(call) + "/" + GuidDigits(call.parts[2]);
    Json item = state.store.Get(key);
    if (!item) throw Refusal{-140001, "E_NO_ITEM", "the user holds no such item"};
    for (const char* field : {"attribs", "resources", "location"})
        if (call.Find(field)) item.Set(field, call.Object(field));
    state.store.Put(key, item);
    return Json::Object({{"item", item}});
}

Json Clear(State& state, const Call& call) {
    std::string folder = "held/" + state.Account(call) + "/";
    Json ids = call.Field("item_ids") == "all" ? Json() : call.Object("item_ids");
    std::vector<std::string> keys;
    for (auto& [key, item] : state.store.Below(folder)) {
        bool named = !ids;
        for (const Json& id : ids.Items()) named = named || key == folder + GuidDigits(id.Text());
        if (named) keys.push_back(key);
    }
    for (const std::string& key : keys) state.store.Remove(key);
    return Ok();
}

}  // namespace

void SeedItems(State& state) {
    const Json names = OwnContent("items");
    for (const Json& name : names.Items()) {
        std::string id = Crypto::Hex(Crypto::Md5(name.Text()));
        if (!state.store.Find("item/" + id)) state.store.Put("item/" + id, Json::Object({{"id", id}, {"name", name}}));
    }
}

void SendPresent(State& state, const std::string& receiver, const std::string& name, const std::string& sender) {
    std::string id = Crypto::Hex(Crypto::Md5(name)), key = "held/" + receiver + "/" + id;
    Json item = state.store.Find(key) ? state.store.Get(key) : state.store.Get("item/" + id);
    item.Set("units", item["units"].Long() + 1);
    item.Set("attribs", Json::Object({{"User", sender}}));
    state.store.Put(key, item);
}

const std::vector<Route>& ItemRoutes() {
    static const std::vector<Route> routes{
        {"GET", "inventory/list", Catalogue},          {"GET", "inventory/item/*", Details},
        {"POST", "inventory/items", Several},          {"POST", "inventory/admin/item/new", NewItem},
        {"GET", "inventory/user/*/*/list", UserItems}, {"POST", "inventory/user/*/*/clear", Clear},
        {"POST", "inventory/user/*/*/*", Change},      {"POST", "inventory/user/*/*/*/acquire", Gain},
        {"POST", "inventory/user/*/*/*/credit", Gain}, {"POST", "inventory/user/*/*/*/release", Lose},
        {"POST", "inventory/user/*/*/*/debit", Lose},  {"POST", "inventory/user/*/*/*/transfer", Transfer},
    };
    return routes;
}

}  // namespace localservice
