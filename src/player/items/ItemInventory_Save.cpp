#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/TextRecord.h"
#include "engine/base/Log.h"
#include "player/items/Boosts.h"
#include "player/items/Gacha.h"
#include "player/items/HeldItems.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/TimedItems.h"

// The inventory as one line of text, with "~" between sections and ";" between entries. Counted items stand in the
// section that their `ItemFamily` names.

namespace {

enum Section {
    Cases = 4,
    TimedCases,
    ActiveBoosts = 7,
    DrawnLoot = 9,
    Multipliers = 15,
    ActiveVersusBoost = 17,
    Badges,
    IconicPoints,
    SharedKeys,
    Rerolls,
    Others,
    Sections
};
static_assert(Section::Others == ItemFamily::Shared);

constexpr std::string_view Empty = "NA";  // stands for a slot without a boost

template <class Items, class Text>
std::string Pack(const Items& items, Text text) {
    std::vector<std::string> entries;
    for (const auto& item : items) entries.push_back(text(HeldItems::EntryOf(item)));
    std::erase(entries, "");
    return engine::Join(entries, ";");
}

struct SavedBoost {
    int id = 0;
    int unused = 1, unusedEnd = -1;
    std::int64_t end = QVAsyncTimer::NotSet;
    FIELDS(id, unused, unusedEnd, end)
};
std::string PackSlot(const Ptr<TimedBoost>& boost) {
    if (!boost) return std::string(Empty);
    return TextRecord::Pack(SavedBoost{.id = Thing(boost->Unit()).a, .end = boost->m_BoostTimer.m_TimeInSeconds}, "|");
}

struct SavedLoot {
    eItemCategory category = eItemCategory::NONE;
    int first = 0, second = 0, quantity = 1;
    FIELDS(category, first, second, quantity)
};
struct SavedKeys {
    int unused = 0, count = 0;
    FIELDS(unused, count)
};

template <class Name>
std::string Entry(const Name& name, const std::string& record) {
    return TextRecord::ToText(name) + "_" + record;
}

}  // namespace

std::string ItemInventory::Pack() const {
    std::array<std::string, Sections> text;
    for (const ItemFamily& family : ItemFamily::All()) {
        std::string entries = Stock::Pack(family);
        std::string& section = text[std::size_t(family.section)];
        if (!entries.empty()) section += (section.empty() ? "" : ";") + entries;
    }
    text[Cases] =
        ::Pack(m_OwnedGachaInventory, [](const OwnedGacha& entry) { return ::Entry(entry.m_GachaType, entry.Pack()); });
    text[TimedCases] =
        ::Pack(m_TimedGachaInventory, [](const TimedGacha& entry) { return ::Entry(entry.m_GachaType, entry.Pack()); });
    for (std::size_t slot = 0; slot < m_ActiveBoostCollection.size() - 1; ++slot)
        text[ActiveBoosts] += (slot ? ";" : "") + PackSlot(m_ActiveBoostCollection[slot]);
    text[ActiveVersusBoost] = PackSlot(m_ActiveBoostCollection.back());
    List<GachaItem> loot = left_;
    loot.insert(loot.end(), drawn_.begin(), drawn_.end());
    text[DrawnLoot] = ::Pack(loot, [](const GachaItem& item) {
        return TextRecord::Pack(SavedLoot{item.m_ItemCategory, item.m_subType1, item.m_subType2, item.m_quantity}, "_");
    });
    text[Multipliers] =
        ::Pack(m_OwnedAlliancePointMultiplierItem.All(), [](const OwnedAlliancePointMultiplierItem& entry) {
            return ::Entry(entry.m_eAlliancePointMultiplierItemType, entry.Pack());
        });
    text[Badges] =
        ::Pack(m_OwnedBadgeItem.All(), [](const OwnedBadgeItem& entry) { return ::Entry(entry.Type, entry.Pack()); });
    text[IconicPoints] = ::Pack(m_OwnedIconicPoints.All(),
                                [](const OwnedIconicPoints& entry) { return entry.Key + "_" + entry.Pack(); });
    for (auto& [type, count] : m_SharedKeys)
        text[SharedKeys] +=
            (text[SharedKeys].empty() ? "" : ";") + ::Entry(type, TextRecord::Pack(SavedKeys{.count = count}, "|"));
    text[Rerolls] = ::Pack(m_OwnedGachaReRollList.All(), [](const OwnedGachaReRoll& entry) { return entry.Pack(); });

    std::string all;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (!unread_[i].empty()) text[i] += (text[i].empty() ? "" : ";") + unread_[i];
        if (i == Others && text[i].empty()) break;
        all += (i > 0 ? "~" : "") + text[i];
    }
    return all;
}

void ItemInventory::LoadData(std::string_view text) {
    if (text.empty()) return;
    int section = 0;
    TextRecord::ForEachPiece(text, "~", [&](std::string_view piece) {
        if (section >= Sections) return;
        if (section == Badges) m_OwnedBadgeItem = {};
        if (section == IconicPoints) m_OwnedIconicPoints = {};
        TextRecord::ForEachPiece(piece, ";", [&](std::string_view entry) {
            bool active = section == ActiveBoosts || section == ActiveVersusBoost;
            if (entry.empty() || (active && entry.find(Empty) != entry.npos)) return;
            auto family = section == ActiveBoosts ? eItemCategory::BOOSTS : eItemCategory::VERSUS_BOOST;
            if (active ? ReadSlot(family, entry) : ReadEntry(section, entry)) return;
            Log::Warn("Save", "can't read {}", entry);
            std::string& unread = unread_[std::size_t(section)];
            unread += (unread.empty() ? "" : ";") + std::string(entry);
        });
        ++section;
    });
}

bool ItemInventory::ReadSlot(eItemCategory family, std::string_view text) {
    SavedBoost saved;
    TextRecord::Load(text, saved, "|");
    auto definition = ItemFamily::Find({family, saved.id}).As<TimedBoost>();
    auto boost = definition ? definition->Copy() : Ptr<TimedBoost>();
    if (!boost) return false;
    boost->m_BoostTimer.SetTimeInSeconds(saved.end);
    Ptr<TimedBoost>& slot = m_ActiveBoostCollection[std::size_t(boost->Slot())];
    if (!slot) slot = boost;  // another boost may have replaced this one, while an older version couldn't read it
    return true;
}

bool ItemInventory::ReadEntry(int section, std::string_view entry) {
    for (const ItemFamily& family : ItemFamily::All())
        if (family.section == section && Stock::Read(family, entry)) return true;

    if (section == Rerolls) {
        auto reroll = Make<OwnedGachaReRoll>();
        reroll->LoadData(entry);
        m_OwnedGachaReRollList.Read(reroll, !reroll->GetValid(GameClock::Seconds()));
        return true;
    }
    std::size_t mark = entry.find('_');
    if (mark == entry.npos) return false;
    std::string_view record = entry.substr(mark + 1);
    if (section == IconicPoints) {  // `record` has all the data here: the name before it only repeats source and end
        auto points = Make<OwnedIconicPoints>(record);
        m_OwnedIconicPoints.Read(points, points->IsExpired());
        return true;
    }
    std::optional<std::int64_t> name = engine::ReadLong(entry.substr(0, mark));
    if (!name) return false;
    switch (section) {
        case Cases: {
            auto gacha = Make<OwnedGacha>(GachaType(*name));
            if (!gacha->m_GachaRef) return false;
            gacha->LoadData(record);
            m_OwnedGachaInventory[gacha->m_GachaType] = gacha;
            return true;
        }
        case TimedCases:  // a free case that the catalogue no longer has is dropped
            if (auto gacha = GetTimedGacha(GachaType(*name))) gacha->LoadData(record);
            return true;
        case SharedKeys: {
            SavedKeys keys;
            TextRecord::Load(record, keys, "|");
            m_SharedKeys[eGachaSharedKeysType(*name)] = keys.count;
            HoldCasesOf(eGachaSharedKeysType(*name));  // adds loot cases for these keys that are new in the catalogue
            return true;
        }
        case DrawnLoot: {
            SavedLoot loot;
            TextRecord::Load(entry, loot, "_");
            left_.push_back(Make<GachaItem>(loot.category, loot.first, loot.second, loot.quantity));
            return true;
        }
        case Multipliers: {
            auto item = Make<OwnedAlliancePointMultiplierItem>(eAlliancePointMultiplierItemType(*name));
            item->LoadData(record);
            m_OwnedAlliancePointMultiplierItem.Read(item, item->m_InventoryTimer.UpdateTime() < 1);
            return true;
        }
        case Badges: {
            auto badge = Make<OwnedBadgeItem>(eBadgeType(*name));
            if (!badge->dataRef) return false;
            badge->LoadData(record);
            m_OwnedBadgeItem.Read(badge, badge->IsExpired());
            return true;
        }
        default:
            return false;
    }
}
