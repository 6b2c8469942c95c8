#include "online/backend/OBInventory.h"

#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"
#include "online/backend/WireText.h"

using Events::Inventory;

namespace {

// Overwrites what the reply names; the rest stays.
template <class Item>
void ReadItem(const Json& data, Item& item) {
    std::string id = GuidDigits(Need(data, "id").Text());
    if (id.empty()) throw std::runtime_error("an item without a proper id");
    Result<void> read = ReadJson(data, item);
    if (!read) throw std::runtime_error(read.Error());
    item.id = id;
    for (std::string& parent : item.parents) parent = GuidDigits(parent);
    for (auto& [name, next] : item.progression) next = GuidDigits(next);
    OBInventoryItem::Texts children;
    for (auto& [child, text] : item.children) children[GuidDigits(child)] = text;
    item.children = std::move(children);
}
template <class Item>
Ptr<Item> NewItem(const Json& data) {
    auto item = Make<Item>();
    ReadItem(data, *item);
    return item;
}
std::vector<Ptr<OBInventoryItem>> ReadItems(const Json& reply) {
    std::vector<Ptr<OBInventoryItem>> items;
    for (const Json& data : NeedList(reply, "items").Items()) items.push_back(NewItem<OBInventoryItem>(data));
    return items;
}

// The entry of that id as the reply tells it; without an inventory, one that is kept nowhere.
Ptr<OBUserInventoryItem> Apply(OBUserInventory* inventory, const std::string& itemId, const Json& reply) {
    const Json& data = NeedObject(reply, "item");
    if (!inventory) return NewItem<OBUserInventoryItem>(data);
    const Ptr<OBUserInventoryItem>* known = inventory->items.Find(itemId);
    auto item = known ? *known : Make<OBUserInventoryItem>();
    ReadItem(data, *item);
    return inventory->items[itemId] = item;
}

using ItemEvent = Event<Ptr<OBUserInventory>, Ptr<OBUserInventoryItem>, const std::string&>;
void ChangeUnits(const char* path, Ptr<OBUserInventory> inventory, Ptr<OBUser> user, const std::string& itemId,
                 std::int64_t units, const std::string& tag, ItemEvent& done, const BaseRequest::Failed& failed) {
    BaseRequest(POST, path, {user->mode, user->id, itemId}, tag)
        .AddField("units", NumberText(units))
        .Execute([=, &done](const Json& reply) { done(inventory, Apply(inventory.Get(), itemId, reply), tag); },
                 failed);
}

}  // namespace

void OBInventory::Refresh(const std::string& status, const std::string& tag) {
    BaseRequest request(GET, "inventory/list", {}, tag);
    if (!status.empty()) request.AddField("status", status);
    request.Execute(
        [=, self = Ptr<OBInventory>(shared_from_this())](const Json& reply) {
            self->items = ReadItems(reply);
            Inventory::OnGlobalInventoryRetrieved(self, status, tag);
        },
        Inventory::OnGlobalInventoryListFailed);
}

void OBInventory::FetchGlobalItemDetails(const std::string& itemId, const std::string& tag) {
    BaseRequest(GET, "inventory/item/{}", {itemId}, tag)
        .Execute(
            [=](const Json& reply) {
                Inventory::OnGlobalItemDetailsRetrieved(NewItem<OBInventoryItem>(NeedObject(reply, "item")), tag);
            },
            Inventory::OnGlobalItemDetailsFailed);
}

void OBInventory::FetchMultipleItems(const std::vector<std::string>& itemIds, const std::string& tag) {
    BaseRequest request(POST, "inventory/items", {}, tag);
    for (const std::string& id : itemIds) request.AddField("item_id", id);
    request.Execute([=](const Json& reply) { Inventory::OnGlobalItemsRetrieved(ReadItems(reply), tag); },
                    Inventory::OnGlobalItemsFailed);
}

void OBUserInventory::Refresh(const std::string& tag) {
    BaseRequest(GET, "inventory/user/{}/{}/list", {owner->mode, owner->id}, tag)
        .Execute(
            [=, self = Ptr<OBUserInventory>(shared_from_this())](const Json& reply) {
                OrderedMap<std::string, Ptr<OBUserInventoryItem>> fresh;
                for (const Json& data : NeedList(reply, "items").Items()) {
                    auto item = NewItem<OBUserInventoryItem>(data);
                    fresh[item->id] = item;
                }
                self->items = std::move(fresh);
                Inventory::OnUserInventoryRetrieved(self, tag);
            },
            Inventory::OnUserInventoryListFailed);
}

void OBUserInventory::AcquireItem(const std::string& itemId, std::int64_t units, const std::string& tag) {
    ChangeUnits("inventory/user/{}/{}/{}/acquire", Ptr<OBUserInventory>(shared_from_this()), owner, itemId, units, tag,
                Inventory::OnUserInventoryItemAcquired, Inventory::OnUserInventoryItemAcquisitionFailed);
}
void OBUserInventory::AcquireItem(Ptr<OBUser> forUser, const std::string& itemId, std::int64_t units,
                                  const std::string& sender, const std::string& tag) {
    BaseRequest request(POST, "inventory/user/{}/{}/{}/acquire", {forUser->mode, forUser->id, itemId}, tag);
    request.id = tag;
    request.AddField("units", NumberText(units)).AddField("sender", sender);
    request.Execute(
        [=](const Json& reply) { Inventory::OnUserInventoryItemAcquired(nullptr, Apply(nullptr, itemId, reply), tag); },
        Inventory::OnUserInventoryItemAcquisitionFailed);
}
void OBUserInventory::ReleaseItem(const std::string& itemId, std::int64_t units, const std::string& tag) {
    ChangeUnits("inventory/user/{}/{}/{}/release", Ptr<OBUserInventory>(shared_from_this()), owner, itemId, units, tag,
                Inventory::OnUserInventoryItemReleased, Inventory::OnUserInventoryItemReleaseFailed);
}
void OBUserInventory::CreditItem(const std::string& itemId, std::int64_t units, const std::string& tag) {
    ChangeUnits("inventory/user/{}/{}/{}/credit", Ptr<OBUserInventory>(shared_from_this()), owner, itemId, units, tag,
                Inventory::OnUserInventoryItemCredited, Inventory::OnUserInventoryItemCreditFailed);
}
void OBUserInventory::DebitItem(const std::string& itemId, std::int64_t units, const std::string& tag) {
    ChangeUnits("inventory/user/{}/{}/{}/debit", Ptr<OBUserInventory>(shared_from_this()), owner, itemId, units, tag,
                Inventory::OnUserInventoryItemDebited, Inventory::OnUserInventoryItemDebitFailed);
}

void OBUserInventory::TransferItem(const std::string& targetType, const std::string& targetId,
                                   const std::string& itemId, std::int64_t units, const std::string& tag) {
    BaseRequest(POST, "inventory/user/{}/{}/{}/transfer", {owner->mode, owner->id, itemId}, tag)
        .AddField("units", NumberText(units))
        .AddField("target_type", targetType)
        .AddField("target_id", targetId)
        .Execute(
            [=, self = Ptr<OBUserInventory>(shared_from_this())](const Json& reply) {
                auto item = Apply(self.Get(), itemId, reply);
                Inventory::OnUserInventoryItemTransferred(item, targetType, targetId, tag);
            },
            Inventory::OnUserInventoryItemTransferFailed);
}

void OBUserInventory::UpdateItem(Ptr<OBUserInventoryItem> item, const Changes& changes, const std::string& tag) {
    BaseRequest request(POST, "inventory/user/{}/{}/{}", {owner->mode, owner->id, item->id}, tag);
    if (changes.attribs) request.AddField("attribs", WireJson(ToJson(*changes.attribs)));
    if (changes.resources) request.AddField("resources", WireJson(ToJson(*changes.resources)));
    if (changes.location) request.AddField("location", WireJson(ToJson(*changes.location)));
    request.Execute(
        [=](const Json& reply) {
            ReadItem(NeedObject(reply, "item"), *item);
            Inventory::OnUserInventoryItemUpdated(item, tag);
        },
        Inventory::OnUserInventoryItemUpdateFailed);
}

void OBUserInventory::ClearInventory(const std::vector<std::string>& itemIds, const std::string& tag) {
    for (const std::string& id : itemIds)
        if (!items.contains(id)) throw std::runtime_error("Item id " + id + " not found in inventory");
    ClearInventory(WireJson(ToJson(itemIds)), tag);
}
void OBUserInventory::ClearInventory(const std::string& itemIds, const std::string& tag) {
    if (owner->mode.empty() || owner->id.empty()) throw std::runtime_error("the inventory's user has no mode or id");
    BaseRequest request(POST, "inventory/user/{}/{}/clear", {owner->mode, owner->id}, tag);
    if (!itemIds.empty()) request.AddField("item_ids", itemIds);
    request.Execute(
        [=, self = Ptr<OBUserInventory>(shared_from_this())](const Json&) {
            if (itemIds == "all") self->items.clear();
            Json ids = Json::Parse(itemIds).Or({});
            for (const Json& id : ids.Items()) self->items.erase(GuidDigits(id.Text()));
            Inventory::OnUserInventoryClearSuccess(self, self->owner, itemIds, tag);
        },
        Inventory::OnUserInventoryClearFailed);
}
