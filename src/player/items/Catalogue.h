#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "config/iCDNZuvioJSON.h"
#include "engine/base/Ptr.h"

// Include this file in sources only.
namespace Catalogue {

// Reads the items from the file and sets their keys. If the file is missing or broken, the old items stay.
template <class T, class Item>
void Load(const std::string& file, T& catalogue, std::vector<Ptr<Item>>& items) {
    iCDNZuvioJSON::ReadInto(file, catalogue);
    std::erase(items, nullptr);
    for (const auto& item : items) item->InitItem();
}

template <class Item, class Test>
Ptr<Item> Find(const std::vector<Ptr<Item>>& items, Test test) {
    auto found = std::ranges::find_if(items, [&](const Ptr<Item>& item) { return test(*item); });
    return found == items.end() ? Ptr<Item>() : *found;
}

}  // namespace Catalogue
