#include "economy/StashInventory.h"

#include "characters/PlayerInventory.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/TextRecord.h"
#include "economy/EconomyEvents.h"
#include "economy/ItemFamily.h"
#include "economy/ItemNumbers.h"
#include "economy/OwnedGacha.h"
#include "economy/TimedItems.h"

void StashInventory::AddItemsToStash(const Ptr<OwnedItem>& item) {
    AddItemsToStash(item, GameClock::Seconds() + GameVariables::Instance().StashItemExpiryTimeInMins * 60);
}

void StashInventory::AddItemsToStash(const Ptr<OwnedItem>& item, std::int64_t endTime) {
    item->m_Timer.SetTimeInSeconds(endTime);
    m_StashList.push_back(item);
    PlayerInventory::OnStashChangedEvent();
}

void StashInventory::UpdateStashItems() {
    auto isOver = [](const auto& item) { return item->m_Timer.UpdateTime() < 1; };
    for (const auto& item : m_StashList)
        if (isOver(item)) EconomyEvents::OnStashLeft(*item, false);
    bool changed = std::erase_if(m_StashList, isOver) > 0;
    if (changed) PlayerInventory::OnStashChangedEvent();
}

void StashInventory::RemoveFromStash(int index, bool refresh) {
    if (index >= 0 && std::size_t(index) < m_StashList.size()) m_StashList.erase(m_StashList.begin() + index);
    if (refresh) PlayerInventory::OnStashChangedEvent();
}

void StashInventory::ValidateFromSeasonPassCollection() {
    for (const auto& item : m_StashList)
        if (auto reroll = item.As<OwnedGachaReRoll>()) reroll->ValidateFromSeasonPassCollection(true);
}

// ---- As text: entries between "~", each its category, what names the item, and its record, between ";" ----

// An empty entry for a thing that its record names. None for what is named beside it.
static Ptr<OwnedItem> BlankEntry(eItemCategory category) {
    if (category == eItemCategory::GACHA_REROLL) return Make<OwnedGachaReRoll>();
    const ItemFamily* family = ItemFamily::Of(category);
    return family && family->blank ? family->blank() : Ptr<OwnedItem>();
}

std::string StashInventory::GetStashItemPackData(const OwnedItem& item) {
    using TextRecord::Join;
    if (BlankEntry(item.m_eCategory)) return item.Pack();
    if (!ItemFamily::Of(item.m_eCategory)) return {};
    ItemInfo info = item.Info();
    if (item.m_eCategory == eItemCategory::ENERGY_REFILLS) return Join(";", info.Subtype1, item.Pack(), info.Subtype2);
    bool hasTwo = ItemNumbers::Of(item.m_eCategory)->second;
    return hasTwo ? Join(";", info.Subtype1, info.Subtype2, item.Pack()) : Join(";", info.Subtype1, item.Pack());
}

std::string StashInventory::Pack() const {
    std::vector<std::string> entries;
    for (const auto& item : m_StashList)
        entries.push_back(TextRecord::Join(";", item->m_eCategory, GetStashItemPackData(*item)));
    entries.insert(entries.end(), unread_.begin(), unread_.end());
    return engine::Join(entries, "~");
}

namespace {

// An entry for the item that these numbers name; none when the catalogues lack it.
Ptr<OwnedItem> EntryFor(eItemCategory category, const std::vector<int>& names) {
    auto at = [&](std::size_t i) { return i < names.size() ? names[i] : 0; };
    if (auto blank = BlankEntry(category)) return blank;
    const ItemFamily* family = ItemFamily::Of(category);
    return family ? family->make(at(0), at(1)) : Ptr<OwnedItem>();
}

// Whether the record named something that the catalogues know.
bool IsKnown(const OwnedItem& item) {
    const ItemFamily* family = ItemFamily::Of(item.m_eCategory);
    ItemInfo info = item.Info();
    return !family || (info.Item == item.m_eCategory && family->definition(info.Subtype1, info.Subtype2));
}

Ptr<OwnedItem> ReadEntry(std::string_view text) {
    std::vector<std::string> fields = engine::Split(text, ';');
    auto category = eItemCategory(ParseInt(fields.front()));
    fields.erase(fields.begin());
    // The record is the last field, but for refills, whose energy mode follows it.
    std::size_t record = category == eItemCategory::ENERGY_REFILLS ? 1 : fields.size() - 1;
    if (record >= fields.size()) return {};
    std::vector<int> names;
    for (std::size_t i = 0; i < fields.size(); ++i) {
        if (i == record) continue;
        std::optional<std::int64_t> number = engine::ReadLong(fields[i]);
        if (!number) return {};
        names.push_back(int(*number));
    }
    Ptr<OwnedItem> item = EntryFor(category, names);
    if (!item) return {};
    item->LoadData(fields[record]);
    return IsKnown(*item) ? item : Ptr<OwnedItem>();
}

}  // namespace

void StashInventory::LoadData(std::string_view text) {
    TextRecord::ForEachPiece(text, "~", [this](std::string_view entry) {
        if (entry.empty()) return;
        if (auto item = ReadEntry(entry)) m_StashList.push_back(item);
        else unread_.emplace_back(entry);
    });
}

StashItemInfo::StashItemInfo(int index, Ptr<OwnedItem> item) : Index(index), Item(item), Info(item->Info()) {
    Info.QuantityMax = 0;
}

std::string ItemUsage::Pack() const { return TextRecord::Join(".", Item, Subtype1, Subtype2, Limit); }
void ItemUsage::Load(std::string_view text) { TextRecord::Load(text, ".", Item, Subtype1, Subtype2, Limit); }
