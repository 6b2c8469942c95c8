#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "player/items/TimedList.h"

class OwnedItem;

// Items for which the player had no room, one entry for each unit. Each stays for a limited time.
class StashInventory {
public:
    using Entries = std::vector<Ptr<OwnedItem>>;

    void Clear() { *this = StashInventory(); }
    const Entries& GetStashList() const { return m_StashList; }
    bool LosesSoon() const;  // an item expires within a day
    void AddItemsToStash(const std::vector<Thing>& units);
    void AddItemsToStash(const Ptr<OwnedItem>& item, std::int64_t endTime);
    void UpdateStashItems();
    void RemoveFromStash(int index, bool refresh);
    void ValidateFromSeasonPassCollection();

    std::string Pack() const;
    void LoadData(std::string_view text);

private:
    TimedList<OwnedItem> m_StashList;
    std::vector<std::string> unread_;  // entries that this version can't read; they are saved again
};

struct StashItemInfo {
    StashItemInfo(int index, Ptr<OwnedItem> item);
    int Index;
    Ptr<OwnedItem> Item;
    ItemInfo Info;
};
