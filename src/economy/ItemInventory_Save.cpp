#include <optional>

#include "core/TextRecord.h"
#include "economy/AutoWinTickets.h"
#include "economy/Boosts.h"
#include "economy/EnergyRefills.h"
#include "economy/Gacha.h"
#include "economy/HealReviveKits.h"
#include "economy/HeldItems.h"
#include "economy/ItemInventory.h"
#include "economy/OwnedGacha.h"
#include "economy/TimedItems.h"
#include "economy/UpgradeMaterials.h"
#include "economy/Warehouse.h"

// The inventory as one line of text: sections between "~", their entries between ";", an entry's own fields between "_"
// and the record of what it holds behind them. Older saves have fewer sections.

namespace {

enum Section {
    LevelUp,
    RankUp,
    Kits,
    Refills,
    Cases,
    TimedCases,
    Boosts,
    ActiveBoosts,
    OverDrive,
    DrawnLoot,
    StyleSkills,
    AllianceKits,
    Tickets = 13,
    Multipliers = 15,
    VersusBoosts,
    ActiveVersusBoost,
    Badges,
    IconicPoints,
    SharedKeys,
    Rerolls,
    Sections
};

constexpr std::string_view Empty = "NA";  // a slot without a boost

template <class Items, class Text>
std::string Pack(const Items& items, Text text) {
    std::string section;
    for (const auto& item : items) {
        std::string entry = text(HeldItems::EntryOf(item));
        if (entry.empty()) continue;
        if (!section.empty()) section += ';';
        section += entry;
    }
    return section;
}

template <class Slots, class Type>
std::string PackSlot(const Slots& slots, Type type) {
    auto* entry = slots.Find(type);
    return entry && *entry ? (*entry)->Pack() : std::string(Empty);
}

// The leading numbers of an entry, and the rest as the record.
struct Fields {
    Fields(std::string_view entry, std::size_t count) {
        while (numbers.size() < count) {
            std::size_t end = std::min(entry.find('_'), entry.size());
            std::optional<std::int64_t> number = engine::ReadLong(entry.substr(0, end));
            if (!number || end == entry.size()) return;
            numbers.push_back(int(*number));
            entry.remove_prefix(end + 1);
        }
        record = entry;
        good = true;
    }
    template <class E>
    E At(std::size_t index) const {
        return E(numbers[index]);
    }
    std::vector<int> numbers;
    std::string_view record;
    bool good = false;
};

}  // namespace

std::string ItemInventory::Pack() const {
    using TextRecord::Join;
    auto record = [](const auto& entry) { return entry.Pack(); };
    std::array<std::string, Sections> text;
    text[LevelUp] = ::Pack(m_OwnedLevelUpMaterial, record);
    text[RankUp] = ::Pack(m_OwnedRankUpMaterial, [](const OwnedRankUpMaterial& entry) {
        return Join("_", entry.m_RankUpMaterial->m_tier, entry.m_RankUpMaterial->m_MatType, entry.Pack());
    });
    text[Kits] = ::Pack(m_OwnedHealReviveKits, [](const OwnedHealReviveKit& entry) {
        return Join("_", entry.m_eHealthKitType, entry.Pack());
    });
    text[Refills] = ::Pack(m_OwnedEnergyRefills, [](const OwnedEnergyRefills& entry) {
        return Join("_", entry.m_eEnergyRefillsTypes, entry.Pack(), entry.m_eEnergyMode);
    });
    text[Cases] = ::Pack(m_OwnedGachaInventory,
                         [](const OwnedGacha& entry) { return Join("_", entry.m_GachaType, entry.Pack()); });
    text[TimedCases] = ::Pack(m_TimedGachaInventory,
                              [](const TimedGacha& entry) { return Join("_", entry.m_GachaType, entry.Pack()); });
    text[Boosts] = ::Pack(m_OwnedBoostCollection, record);
    for (int slot = 0; slot < Number(eBoostType::MAX); ++slot)
        text[ActiveBoosts] += (slot ? ";" : "") + PackSlot(m_ActiveBoostCollection, eBoostType(slot));
    auto ofClass = [](const OwnedClassMaterial& entry) {
        return Join("_", entry.Material()->m_eRarity, entry.Material()->m_eWrestlerCat, entry.Pack());
    };
    text[OverDrive] = ::Pack(m_OwnedOverDriveMaterial, ofClass);
    List<GachaItem> loot = left_;
    loot.insert(loot.end(), drawn_.begin(), drawn_.end());
    text[DrawnLoot] = ::Pack(loot, [](const GachaItem& item) {
        return Join("_", item.m_ItemCategory, item.m_subType1, item.m_subType2, item.m_quantity);
    });
    text[StyleSkills] = ::Pack(m_OwnedStyleSkillMaterial, ofClass);
    text[AllianceKits] = ::Pack(m_AllianceOwnedHealReviveKits, [](const AllianceOwnedHealReviveKit& entry) {
        return Join("_", entry.m_eAllianceHealthKitType, entry.Pack());
    });
    text[Tickets] = ::Pack(m_OwnedAutoWinTicket, [](const OwnedAutoWinTicket& entry) {
        return Join("_", entry.m_AutoWinTicket->m_diffType, entry.Pack());
    });
    text[Multipliers] = ::Pack(m_OwnedAlliancePointMultiplierItem, [](const OwnedAlliancePointMultiplierItem& entry) {
        return Join("_", entry.m_eAlliancePointMultiplierItemType, entry.Pack());
    });
    text[VersusBoosts] = ::Pack(m_OwnedVsBoostCollection, record);
    text[ActiveVersusBoost] = PackSlot(m_ActiveVsBoostCollection, eVSBoostType::DEFAULT);
    text[Badges] = ::Pack(m_OwnedBadgeItem, [](const OwnedBadgeItem& entry) {
        return entry.IsValid() ? Join("_", entry.Type, entry.Pack()) : std::string();
    });
    text[IconicPoints] = ::Pack(m_OwnedIconicPoints, [](const OwnedIconicPoints& entry) {
        return entry.IsValid() ? Join("_", entry.Key, entry.Pack()) : std::string();
    });
    text[SharedKeys] = ::Pack(m_OwnedGachaSharedKeysInventory, [](const OwnedGachaSharedKey& entry) {
        return Join("_", entry.m_eGachaSharedKeysType, entry.Pack());
    });
    text[Rerolls] = ::Pack(m_OwnedGachaReRollList, record);

    std::string all;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (i > 0) all += '~';
        all += text[i];
        if (unread_[i].empty()) continue;
        if (!text[i].empty()) all += ';';
        all += unread_[i];
    }
    return all;
}

void ItemInventory::LoadData(std::string_view text) {
    if (text.empty()) return;
    int section = 0;
    TextRecord::ForEachPiece(text, "~", [&](std::string_view piece) {
        if (section >= Sections) return;
        if (section == Badges) m_OwnedBadgeItem.clear();
        if (section == IconicPoints) m_OwnedIconicPoints.clear();
        int slot = 0;
        TextRecord::ForEachPiece(piece, ";", [&](std::string_view entry) {
            int index = slot++;
            bool active = section == ActiveBoosts || section == ActiveVersusBoost;
            if (entry.empty() || (active && entry.find(Empty) != entry.npos)) return;
            if (active ? ReadSlot(section == ActiveVersusBoost, index, entry) : ReadEntry(section, entry)) return;
            std::string& unread = unread_[std::size_t(section)];
            if (!active) unread += (unread.empty() ? "" : ";") + std::string(entry);
        });
        ++section;
    });
}

bool ItemInventory::ReadSlot(bool versus, int slot, std::string_view text) {
    if (versus) {
        auto entry = Make<OwnedVersusBoostInfo>();
        entry->LoadData(text);
        if (!entry->m_VSBoostBaseRef || slot > 0) return false;
        m_ActiveVsBoostCollection[eVSBoostType::DEFAULT] = entry;
    } else {
        auto entry = Make<OwnedBoostInfo>();
        entry->LoadData(text);
        if (!entry->m_BoostBaseRef || slot >= Number(eBoostType::MAX)) return false;
        m_ActiveBoostCollection[eBoostType(slot)] = entry;
    }
    return true;
}

namespace {

// Reads the record into the entry and puts it under its key, in place of what was there.
template <class Key, class Entry>
bool Put(OrderedMap<Key, Ptr<Entry>>& items, const Key& key, const Ptr<Entry>& entry, std::string_view record) {
    entry->LoadData(record);
    items[key] = entry;
    return true;
}
template <class First, class Second>
std::string KeyOf(First first, Second second) {
    return fmt::format("{}_{}", NameOf(first), NameOf(second));
}

}  // namespace

bool ItemInventory::ReadEntry(int section, std::string_view entry) {
    const Warehouse& catalogues = Warehouse::Instance();
    bool plain = section == LevelUp || section == Boosts || section == VersusBoosts || section == Rerolls;
    bool pair = section == RankUp || section == OverDrive || section == StyleSkills;
    Fields fields(entry, plain || section == IconicPoints ? 0 : pair ? 2 : section == DrawnLoot ? 3 : 1);
    if (!fields.good) return false;
    switch (section) {
        case LevelUp: {
            auto unit = m_OwnedLevelUpMaterial.emplace_back(Make<OwnedLevelUpMaterial>());
            unit->LoadData(entry);
            if (unit->m_LevelUpMaterial) return true;
            m_OwnedLevelUpMaterial.pop_back();
            return false;
        }
        case RankUp: {
            auto tier = fields.At<eTierType>(0);
            auto type = fields.At<eRankUpMaterialTypes>(1);
            auto material = catalogues.MyRankUpMatCollection->GetRankupMaterial(tier, type);
            return material &&
                   Put(m_OwnedRankUpMaterial, KeyOf(tier, type), Make<OwnedRankUpMaterial>(material), fields.record);
        }
        case OverDrive: {
            auto rarity = fields.At<eRarity>(0);
            auto color = fields.At<eCharacterColors>(1);
            auto material = catalogues.ODMatCollection->GetOverDriveMaterial(rarity, color);
            return material && Put(m_OwnedOverDriveMaterial, KeyOf(rarity, color),
                                   Make<OwnedOverDriveMaterial>(material), fields.record);
        }
        case StyleSkills: {
            auto rarity = fields.At<eRarity>(0);
            auto color = fields.At<eCharacterColors>(1);
            auto material = catalogues.StyleSkillsCollection->GetStyleSkills(rarity, color);
            return material && Put(m_OwnedStyleSkillMaterial, KeyOf(rarity, color),
                                   Make<OwnedStyleSkillMaterial>(material), fields.record);
        }
        case Kits: {
            auto type = fields.At<eHealKitType>(0);
            auto kit = Make<OwnedHealReviveKit>(type);
            return kit->m_HealthKitRef && Put(m_OwnedHealReviveKits, type, kit, fields.record);
        }
        case AllianceKits: {
            auto type = fields.At<eAllianceHealKitType>(0);
            auto kit = Make<AllianceOwnedHealReviveKit>(type);
            return kit->m_AllianceHealthKitRef && Put(m_AllianceOwnedHealReviveKits, type, kit, fields.record);
        }
        case Refills:
            return ReadRefill(fields.At<eEnergyRefillsTypes>(0), fields.record);
        case Tickets: {
            auto difficulty = fields.At<eDifficulty>(0);
            return Put(m_OwnedAutoWinTicket, difficulty, Make<OwnedAutoWinTicket>(difficulty), fields.record);
        }
        case Boosts: {
            auto boost = Make<OwnedBoostInfo>();
            boost->LoadData(entry);
            if (boost->m_BoostBaseRef) m_OwnedBoostCollection[boost->m_eBoostID] = boost;
            return bool(boost->m_BoostBaseRef);
        }
        case VersusBoosts: {
            auto boost = Make<OwnedVersusBoostInfo>();
            boost->LoadData(entry);
            if (boost->m_VSBoostBaseRef) m_OwnedVsBoostCollection[boost->m_eVSBoostID] = boost;
            return bool(boost->m_VSBoostBaseRef);
        }
        default:
            return ReadOther(section, fields.numbers, fields.record);
    }
}

bool ItemInventory::ReadRefill(eEnergyRefillsTypes type, std::string_view record) {
    std::size_t end = std::min(record.find('_'), record.size());
    eEnergyMode mode = end < record.size() ? eEnergyMode(ParseInt(record.substr(end + 1))) : eEnergyMode::DEFAULT;
    auto refill = Make<OwnedEnergyRefills>(type, mode);
    refill->LoadData(record.substr(0, end));
    if (auto held = GetEnergyRefills(type, mode)) held->AddQuantity(refill->Quantity());
    else m_OwnedEnergyRefills.push_back(refill);
    return true;
}

// Loot, and what is held for a time.
bool ItemInventory::ReadOther(int section, const std::vector<int>& numbers, std::string_view record) {
    switch (section) {
        case Cases: {
            auto gacha = Make<OwnedGacha>(GachaType(numbers[0]));
            return gacha->m_GachaRef && Put(m_OwnedGachaInventory, gacha->m_GachaType, gacha, record);
        }
        case TimedCases: {
            auto gacha = GetTimedGacha(GachaType(numbers[0]));
            if (gacha) gacha->LoadData(record);
            return true;  // a free case that is no longer there is gone
        }
        case SharedKeys: {
            auto type = eGachaSharedKeysType(numbers[0]);
            return Put(m_OwnedGachaSharedKeysInventory, type, Make<OwnedGachaSharedKey>(type), record);
        }
        case Rerolls:
            m_OwnedGachaReRollList.emplace_back(Make<OwnedGachaReRoll>())->LoadData(record);
            return true;
        case DrawnLoot:
            left_.push_back(Make<GachaItem>(eItemCategory(numbers[0]), numbers[1], numbers[2], ParseInt(record)));
            return true;
        case Multipliers: {
            auto type = eAlliancePointMultiplierItemType(numbers[0]);
            m_OwnedAlliancePointMultiplierItem.emplace_back(Make<OwnedAlliancePointMultiplierItem>(type))
                ->LoadData(record);
            return true;
        }
        case Badges: {
            auto badge = Make<OwnedBadgeItem>(eBadgeType(numbers[0]));
            if (!badge->dataRef) return false;
            m_OwnedBadgeItem.emplace_back(badge)->LoadData(record);
            return true;
        }
        case IconicPoints: {
            std::size_t key = record.find('_');  // it follows from the record
            if (key == record.npos) return false;
            m_OwnedIconicPoints.push_back(Make<OwnedIconicPoints>(record.substr(key + 1)));
            return true;
        }
        default:
            return false;
    }
}
