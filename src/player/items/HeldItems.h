#pragma once
#include <algorithm>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

// Include this file in sources only.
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

template <class Entry>
const Entry& EntryOf(const Ptr<Entry>& entry) {
    return *entry;
}
template <class Key, class Entry>
const Entry& EntryOf(const std::pair<const Key, Ptr<Entry>>& item) {
    return *item.second;
}

}  // namespace HeldItems
