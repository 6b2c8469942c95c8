#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "config/iCDNZuvioJSON.h"
#include "engine/base/Ptr.h"

// What the catalogues of items have in common. Include it in sources only.
namespace Catalogue {

// Reads the list from its file and gives every item its key. Without a good file the list stays.
template <class T, class Item>
void Load(const std::string& file, T& catalogue, std::vector<Ptr<Item>>& items) {
    iCDNZuvioJSON::ReadInto(file, catalogue);
    std::erase(items, nullptr);
    for (const auto& item : items) item->InitItem();
}

// The first that passes the test, else none.
template <class Item, class Test>
Ptr<Item> Find(const std::vector<Ptr<Item>>& items, Test test) {
    auto found = std::ranges::find_if(items, [&](const Ptr<Item>& item) { return test(*item); });
    return found == items.end() ? Ptr<Item>() : *found;
}

}  // namespace Catalogue
