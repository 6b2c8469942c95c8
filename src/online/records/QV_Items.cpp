// The service's items: the catalogue's names, and what the player holds.
#include "core/GameClock.h"
#include "online/backend/OBInventory.h"
#include "online/backend/OBUser.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_UserInventory.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"

TextMap QV_GlobalInventory::items;

QV_Item::QV_Item(std::string id, std::string name, std::int64_t quantity, TextMap attributes)
    : id(std::move(id)), name(std::move(name)), quantity(quantity), attributes(std::move(attributes)) {
    if (this->name.empty()) this->name = QV_GlobalInventory::GetItemName(this->id);
}

// ---- The catalogue ----

void QV_GlobalInventory::CopyFrom(const OBInventory& inventory) {
    for (auto& item : inventory.items) AddItem(*item);
}
void QV_GlobalInventory::AddItem(const OBInventoryItem& item) {
    if (!item.id.empty() && !item.name.empty() && !items.contains(item.name)) items[item.name] = item.id;
}
std::string QV_GlobalInventory::GetItemID(const std::string& name) {
    const std::string* id = items.Find(name);
    return id ? *id : "";
}
std::string QV_GlobalInventory::GetItemName(const std::string& id) {
    for (auto& [name, known] : items)
        if (known == id) return name;
    return "";
}
Ptr<QV_Item> QV_GlobalInventory::CreateItem(const std::string& name, std::int64_t quantity) {
    std::string id = GetItemID(name);
    return id.empty() || quantity <= 0 ? nullptr : Make<QV_Item>(id, name, quantity);
}

// ---- The player's ----

Ptr<QV_Item> QV_UserInventory::Create(const OBUserInventoryItem& item) {
    return Make<QV_Item>(item.id, item.name, item.units, item.attribs);
}
void QV_UserInventory::CopyFrom(const OBUserInventory& inventory) {
    lastTimestamp = GameClock::Seconds();
    userName = inventory.owner->id.empty() ? inventory.owner->UserName() : inventory.owner->id;
    items.clear();
    for (auto& [id, item] : inventory.items) AddItem(*item);
}
Ptr<QV_Item> QV_UserInventory::AddItem(const OBUserInventoryItem& item) {
    for (auto& known : items)
        if (known->id == item.id) return known->quantity = item.units, known->attributes = item.attribs, known;
    return items.emplace_back(Create(item));
}
void QV_UserInventory::CopyFrom(const OBUserInventoryItem& item) {
    for (auto& known : items)
        if (known->id == item.id) known->quantity = item.units, known->attributes = item.attribs;
}
void QV_UserInventory::ClearInventory() const {
    if (QV_ServerLayer::OBUserInventory_) QV_ServerLayer::OBUserInventory_->ClearInventory("all", userName);
}
Ptr<QV_Item> QV_UserInventory::GetItem(const std::string& name) const {
    for (auto& item : items)
        if (item->name == name) return item;
    return nullptr;
}
Ptr<QV_Item> QV_UserInventory::CreateItem(const std::string& name, std::int64_t quantity) const {
    Ptr<QV_Item> held = GetItem(name);
    return held && held->quantity >= quantity ? Make<QV_Item>(held->id, held->name, quantity) : nullptr;
}
