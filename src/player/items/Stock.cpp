#include "player/items/Stock.h"

#include "core/ItemCategory.h"
#include "engine/base/Enum.h"
#include "player/items/ItemFamily.h"

int Stock::Count(const Thing& thing) const {
    const int* count = counts_.Find(thing);
    return count ? *count : 0;
}

bool Stock::Fits(const Thing& thing, int count) const {
    int held = Count(thing);
    bool isFirst = held < 1 && count == 1;
    return ItemFamily::Find(thing) && (isFirst || held + count <= Room(thing));
}

int Stock::Room(const Thing& thing) const { return ItemFamily::Unit(thing).QuantityMax; }

bool Stock::Add(const Thing& thing, int count) {
    if (!Fits(thing, count)) return false;
    Set(thing, Count(thing) + count);
    return true;
}

void Stock::Take(const Thing& thing, int count) {
    if (int held = Count(thing); held > 0 && count > 0) Set(thing, std::max(held - count, 0));
}

void Stock::Set(const Thing& thing, int count) {
    int before = Count(thing);
    if (count > 0) counts_[thing] = count;
    else counts_.erase(thing);
    Changed(thing, before, count);
}

std::vector<ItemInfo> Stock::Of(eItemCategory category) const {
    std::vector<ItemInfo> list;
    for (const auto& [thing, count] : counts_)
        if (thing.category == category) list.emplace_back(ItemFamily::Unit(thing)).Quantity = count;
    return list;
}

// In the section that families share, each entry begins with its category.
static std::string Prefix(const ItemFamily& family) {
    return family.section == ItemFamily::Shared ? std::to_string(Number(family.category)) + "_" : "";
}

static bool IsByUnit(const ItemFamily& family) { return family.record.find('n') == family.record.npos; }

std::string Stock::Pack(const ItemFamily& family) const {
    std::string text;
    for (const auto& [thing, count] : counts_) {
        if (thing.category != family.category) continue;
        for (int i = IsByUnit(family) ? count : 1; i > 0; --i)
            text += (text.empty() ? "" : ";") + Prefix(family) + family.Print({thing, count}, '_');
    }
    return text;
}

bool Stock::Read(const ItemFamily& family, std::string_view entry) {
    std::string prefix = Prefix(family);
    if (!entry.starts_with(prefix)) return false;
    auto held = family.Read(entry.substr(prefix.size()), '_');
    if (!held || !ItemFamily::Find(held->thing)) return false;
    // Entries for single units add up, and so do refills, because old entries don't name their energy. Otherwise a
    // second entry for the same item replaces the first one.
    bool addsUp = IsByUnit(family) || family.category == eItemCategory::ENERGY_REFILLS;
    Set(held->thing, (addsUp ? Count(held->thing) : 0) + held->count);
    return true;
}
