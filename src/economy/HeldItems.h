#pragma once
#include <algorithm>
#include <vector>

#include "characters/GameParts.h"
#include "economy/OwnedItem.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "progression/quests/QuestCallbackManager.h"

// What the collections of the item inventory have in common. Include it in sources only.
namespace HeldItems {

template <class Key, class Entry>
Ptr<Entry> Find(const OrderedMap<Key, Ptr<Entry>>& items, const Key& key) {
    const Ptr<Entry>* entry = items.Find(key);
    return entry ? *entry : Ptr<Entry>();
}
template <class Entry, class Test>
Ptr<Entry> FindIf(const std::vector<Ptr<Entry>>& items, Test test) {
    auto found = std::ranges::find_if(items, [&](const Ptr<Entry>& entry) { return test(*entry); });
    return found == items.end() ? Ptr<Entry>() : *found;
}
template <class Entry>
int Count(const Ptr<Entry>& entry) {
    return entry ? entry->Quantity() : 0;
}

// The first unit of a kind always finds room.
template <class Entry>
bool Fits(const Ptr<Entry>& entry, int count) {
    return !entry || entry->Quantity() + count <= entry->MaxQuantity();
}

// make() gives the entry of a kind that the player did not have.
template <class Key, class Entry, class Make>
bool AddOne(OrderedMap<Key, Ptr<Entry>>& items, const Key& key, Make make) {
    Ptr<Entry> entry = Find(items, key);
    if (!Fits(entry, 1)) return false;
    if (!entry) entry = items[key] = make();
    else if (entry->Quantity() > 0) return entry->AddQuantity(1), true;
    entry->SetQuantity(1);
    return true;
}

template <class Entry>
void Remove(const Ptr<Entry>& entry, int count = 1) {
    if (entry && entry->Quantity() > 0 && count > 0) entry->OwnedItem::ConsumeQuantity(count);
}
// Uses one up, which the quests hear of.
template <class Entry>
bool Consume(const Ptr<Entry>& entry) {
    if (Count(entry) < 1) return false;
    Remove(entry);
    GameParts::Quests().m_OnUseItem(entry->m_eCategory, 1);
    return true;
}

template <class Entry>
const Entry& EntryOf(const Ptr<Entry>& entry) {
    return *entry;
}
template <class Key, class Entry>
const Entry& EntryOf(const std::pair<const Key, Ptr<Entry>>& item) {
    return *item.second;
}

// A line for each kind of thing that is there, as the item screens show them.
template <class Items>
std::vector<ItemInfo> List(const Items& items) {
    std::vector<ItemInfo> list;
    for (const auto& item : items) {
        const OwnedItem& entry = EntryOf(item);
        if (entry.Quantity() < 1) continue;
        ItemInfo info = entry.Info();
        auto same = std::ranges::find_if(list, [&](const ItemInfo& other) { return other.Equals(info); });
        if (same == list.end()) {
            info.Quantity = entry.Quantity();
            list.push_back(std::move(info));
        } else {
            int sum = same->Quantity + entry.Quantity();
            same->Quantity = same->QuantityMax > 0 ? std::min(same->QuantityMax, sum) : sum;
        }
    }
    return list;
}

}  // namespace HeldItems
