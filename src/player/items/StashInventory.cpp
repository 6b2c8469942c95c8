#include "player/items/StashInventory.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/TextRecord.h"
#include "engine/base/Log.h"
#include "player/items/EconomyEvents.h"
#include "player/items/InventoryEvents.h"
#include "player/items/ItemFamily.h"
#include "player/items/OwnedGacha.h"

void StashInventory::AddItemsToStash(const std::vector<Thing>& units) {
    const std::int64_t end = GameClock::Seconds() + GameVariables::Instance().StashItemExpiryTimeInMins * 60;
    for (const Thing& unit : units) {
        m_StashList.push_back(Make<OwnedItem>(unit));
        m_StashList.back()->m_Timer.SetTimeInSeconds(end);
    }
    if (!units.empty()) InventoryEvents::OnStashChangedEvent();  // once for all, because others then look through all
}

void StashInventory::AddItemsToStash(const Ptr<OwnedItem>& item, std::int64_t endTime) {
    item->m_Timer.SetTimeInSeconds(endTime);
    m_StashList.push_back(item);
    InventoryEvents::OnStashChangedEvent();
}

void StashInventory::UpdateStashItems() {
    auto isOver = [](OwnedItem& item) { return item.m_Timer.UpdateTime() < 1; };
    auto tell = [](const OwnedItem& item) { EconomyEvents::OnStashLeft(item, false); };
    if (m_StashList.Update(isOver, tell)) InventoryEvents::OnStashChangedEvent();
}

void StashInventory::RemoveFromStash(int index, bool refresh) {
    if (index >= 0 && std::size_t(index) < m_StashList.size()) m_StashList.erase(m_StashList.begin() + index);
    if (refresh) InventoryEvents::OnStashChangedEvent();
}

void StashInventory::ValidateFromSeasonPassCollection() {
    for (const auto& item : m_StashList.All())
        if (auto reroll = item.As<OwnedGachaReRoll>()) reroll->ValidateFromSeasonPassCollection(true);
}

bool StashInventory::LosesSoon() const {
    constexpr std::int64_t Day = 86400;
    return std::ranges::any_of(GetStashList(), [until = GameClock::Seconds() + Day](auto& item) {
        return item->MyTimer().TimeInSeconds() < until;
    });
}

// The saved text has "~" between the entries. Expired entries follow after an empty one.

static std::string Print(const Ptr<OwnedItem>& item) {
    const ItemFamily* family = ItemFamily::Of(item->m_eCategory);
    std::string record = family ? family->Print({item->m_Thing, 1, item->m_Timer.m_TimeInSeconds}, ';') : item->Pack();
    return fmt::format("{};{}", Number(item->m_eCategory), record);
}

std::string StashInventory::Pack() const {
    std::vector<std::string> entries;
    std::ranges::transform(m_StashList, std::back_inserter(entries), Print);
    entries.insert(entries.end(), unread_.begin(), unread_.end());
    if (!m_StashList.Ended().empty()) entries.emplace_back();
    std::ranges::transform(m_StashList.Ended(), std::back_inserter(entries), Print);
    return engine::Join(entries, "~");
}

// Null if this version doesn't know the item.
static Ptr<OwnedItem> ReadEntry(std::string_view text) {
    std::size_t mark = std::min(text.find(';'), text.size());
    auto category = eItemCategory(ParseInt(text.substr(0, mark)));
    std::string_view record = text.substr(std::min(mark + 1, text.size()));
    if (category == eItemCategory::GACHA_REROLL) {
        auto reroll = Make<OwnedGachaReRoll>();
        reroll->LoadData(record);
        return reroll;
    }
    const ItemFamily* family = ItemFamily::Of(category);
    auto held = family ? family->Read(record, ';') : std::nullopt;
    if (!held || !ItemFamily::Find(held->thing)) return {};
    auto unit = Make<OwnedItem>(held->thing);
    unit->m_Timer.m_TimeInSeconds = held->end;
    return unit;
}

void StashInventory::LoadData(std::string_view text) {
    bool haveEnded = false;
    TextRecord::ForEachPiece(text, "~", [&](std::string_view entry) {
        haveEnded |= entry.empty();
        if (entry.empty()) return;
        auto item = ReadEntry(entry);
        if (!item) Log::Warn("Save", "can't read {}", entry), unread_.emplace_back(entry);
        else m_StashList.Read(item, haveEnded);
    });
}

StashItemInfo::StashItemInfo(int index, Ptr<OwnedItem> item) : Index(index), Item(item), Info(item->Info()) {
    Info.QuantityMax = 0;
}
