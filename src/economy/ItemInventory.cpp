#include "economy/ItemInventory.h"

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "economy/AutoWinTickets.h"
#include "economy/Boosts.h"
#include "economy/EnergyRefills.h"
#include "economy/HealReviveKits.h"
#include "economy/HeldItems.h"
#include "economy/OwnedGacha.h"
#include "economy/TimedItems.h"
#include "economy/UpgradeMaterials.h"

// Life, materials, kits, refills and tickets.

namespace {

template <class First, class Second>
std::string KeyOf(First first, Second second) {
    return fmt::format("{}_{}", NameOf(first), NameOf(second));
}

}  // namespace

ItemInventory::ItemInventory() { InitializeActiveBoostCollection(); }
ItemInventory::~ItemInventory() = default;

void ItemInventory::Clear() { *this = ItemInventory(), ClearAllActiveBoosts(); }

// ---- Rank-up materials ----

bool ItemInventory::AddRankUpMaterial(const Ptr<RankUpMaterial>& material) {
    return material && HeldItems::AddOne(m_OwnedRankUpMaterial, KeyOf(material->m_tier, material->m_MatType),
                                         [&] { return Make<OwnedRankUpMaterial>(material); });
}
Ptr<OwnedRankUpMaterial> ItemInventory::GetRankUpMaterial(eTierType tier, eRankUpMaterialTypes type) const {
    return HeldItems::Find(m_OwnedRankUpMaterial, KeyOf(tier, type));
}
int ItemInventory::GetRankUpMaterialCount(eTierType tier, eRankUpMaterialTypes type) const {
    return HeldItems::Count(GetRankUpMaterial(tier, type));
}
std::vector<ItemInfo> ItemInventory::GetRankUpItems() const { return HeldItems::List(m_OwnedRankUpMaterial); }
void ItemInventory::RemoveRankUpFromInventory(eTierType tier, eRankUpMaterialTypes type) {
    HeldItems::Remove(GetRankUpMaterial(tier, type));
}

// ---- Level-up materials: an entry a unit ----

bool ItemInventory::AddLevelUpMaterial(const Ptr<LevelUpMaterial>& material) {
    if (!CheckAddLevelUpMaterial(material, 1)) return false;
    m_OwnedLevelUpMaterial.push_back(Make<OwnedLevelUpMaterial>(material));
    return true;
}
bool ItemInventory::CheckAddLevelUpMaterial(const Ptr<LevelUpMaterial>& material, int count) const {
    if (!material) return false;
    int held = GetLevelUpMaterialCount(material->m_tier, material->m_color);
    return held + count <= OwnedLevelUpMaterial(material).MaxQuantity();
}
Ptr<OwnedLevelUpMaterial> ItemInventory::GetLevelUpMaterial(eTierType tier, eCharacterColors color) const {
    return HeldItems::FindIf(m_OwnedLevelUpMaterial, [&](const OwnedLevelUpMaterial& unit) {
        return unit.m_LevelUpMaterial->m_tier == tier && unit.m_LevelUpMaterial->m_color == color;
    });
}
int ItemInventory::GetLevelUpMaterialCount(eTierType tier, eCharacterColors color) const {
    return int(std::ranges::count_if(m_OwnedLevelUpMaterial, [&](const Ptr<OwnedLevelUpMaterial>& unit) {
        return unit->m_LevelUpMaterial->m_tier == tier && unit->m_LevelUpMaterial->m_color == color;
    }));
}
std::vector<ItemInfo> ItemInventory::GetLevelUpItems() const { return HeldItems::List(m_OwnedLevelUpMaterial); }
void ItemInventory::ConsumeLevelUpMaterials(const List<OwnedLevelUpMaterial>& list) {
    std::erase_if(m_OwnedLevelUpMaterial, [&](const auto& unit) { return std::ranges::count(list, unit) > 0; });
    GameParts::Quests().m_OnUseItem(eItemCategory::CHAR_LEVELUP_MATERIAL, int(list.size()));
}
void ItemInventory::RemoveLevelUpFromInventory(eTierType tier, eCharacterColors color) {
    if (auto unit = GetLevelUpMaterial(tier, color))
        m_OwnedLevelUpMaterial.erase(std::ranges::find(m_OwnedLevelUpMaterial, unit));
}

// ---- Overdrive materials ----

bool ItemInventory::AddOverdriveMaterial(const Ptr<OverDriveMaterial>& material) {
    return material && HeldItems::AddOne(m_OwnedOverDriveMaterial, KeyOf(material->m_eRarity, material->m_eWrestlerCat),
                                         [&] { return Make<OwnedOverDriveMaterial>(material); });
}
Ptr<OwnedOverDriveMaterial> ItemInventory::GetOverDriveMaterial(eRarity rarity, eCharacterColors color) const {
    return HeldItems::Find(m_OwnedOverDriveMaterial, KeyOf(rarity, color));
}
int ItemInventory::GetOverDriveMaterialCount(eRarity rarity, eCharacterColors color) const {
    return HeldItems::Count(GetOverDriveMaterial(rarity, color));
}
std::vector<ItemInfo> ItemInventory::GetOverDriveMaterialItems() const {
    return HeldItems::List(m_OwnedOverDriveMaterial);
}
int ItemInventory::GetValidCharacterItems(const Ptr<CharacterDetails>& robot) const {
    if (!robot) return 0;
    int held = GetOverDriveMaterialCount(robot->m_characterRarity, robot->m_characterColors) +
               GetOverDriveMaterialCount(robot->m_characterRarity, eCharacterColors::TRANSPERENT);
    int room = GameVariables::Instance().CharData.MAX_OVERDRIVE_ITEM_COUNT - robot->AppliedODMats();
    return std::clamp(held, 0, std::max(0, room));
}

// ---- Style materials ----

bool ItemInventory::AddStyleSkillMaterial(const Ptr<StyleSkillMaterial>& material) {
    return material &&
           HeldItems::AddOne(m_OwnedStyleSkillMaterial, KeyOf(material->m_eRarity, material->m_eWrestlerCat),
                             [&] { return Make<OwnedStyleSkillMaterial>(material); });
}
Ptr<OwnedStyleSkillMaterial> ItemInventory::GetStyleSkillMaterial(eRarity rarity, eCharacterColors color) const {
    return HeldItems::Find(m_OwnedStyleSkillMaterial, KeyOf(rarity, color));
}
std::vector<ItemInfo> ItemInventory::GetStyleSkillMaterialItems() const {
    return HeldItems::List(m_OwnedStyleSkillMaterial);
}

// ---- Kits ----

bool ItemInventory::AddHealReviveKitToInventory(eHealKitType type) {
    return HeldItems::AddOne(m_OwnedHealReviveKits, type, [&] { return Make<OwnedHealReviveKit>(type); });
}
Ptr<OwnedHealReviveKit> ItemInventory::GetHealReviveKit(eHealKitType type) const {
    return HeldItems::Find(m_OwnedHealReviveKits, type);
}
int ItemInventory::GetHealReviveKitCount(eHealKitType type) const { return HeldItems::Count(GetHealReviveKit(type)); }
std::vector<ItemInfo> ItemInventory::GetHealReviveItems() const { return HeldItems::List(m_OwnedHealReviveKits); }
bool ItemInventory::ConsumeHealthKit(eHealKitType type) { return HeldItems::Consume(GetHealReviveKit(type)); }

bool ItemInventory::AddAllianceHealReviveKitToInventory(eAllianceHealKitType type) {
    return HeldItems::AddOne(m_AllianceOwnedHealReviveKits, type,
                             [&] { return Make<AllianceOwnedHealReviveKit>(type); });
}
Ptr<AllianceOwnedHealReviveKit> ItemInventory::GetAllianceHealReviveKit(eAllianceHealKitType type) const {
    return HeldItems::Find(m_AllianceOwnedHealReviveKits, type);
}
int ItemInventory::GetAllianceHealReviveKitCount(eAllianceHealKitType type) const {
    return HeldItems::Count(GetAllianceHealReviveKit(type));
}
std::vector<ItemInfo> ItemInventory::GetAllianceHealReviveItems() const {
    return HeldItems::List(m_AllianceOwnedHealReviveKits);
}
bool ItemInventory::ConsumeAllianceHealthKit(eAllianceHealKitType type) {
    return HeldItems::Consume(GetAllianceHealReviveKit(type));
}

// ---- Energy refills ----

bool ItemInventory::AddEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode, int quantity) {
    auto entry = GetEnergyRefills(type, mode);
    if (!HeldItems::Fits(entry, 1)) return false;
    if (!entry) entry = m_OwnedEnergyRefills.emplace_back(Make<OwnedEnergyRefills>(type, mode));
    entry->AddQuantity(quantity);
    return true;
}
Ptr<OwnedEnergyRefills> ItemInventory::GetEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode) const {
    return HeldItems::FindIf(m_OwnedEnergyRefills, [&](const OwnedEnergyRefills& entry) {
        return entry.m_eEnergyRefillsTypes == type && entry.m_eEnergyMode == mode;
    });
}
int ItemInventory::GetEnergyRefillsCount(eEnergyRefillsTypes type, eEnergyMode mode) const {
    return HeldItems::Count(GetEnergyRefills(type, mode));
}
std::vector<ItemInfo> ItemInventory::GetEnergyRefillItems() const { return HeldItems::List(m_OwnedEnergyRefills); }
bool ItemInventory::ConsumeEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode) {
    return HeldItems::Consume(GetEnergyRefills(type, mode));
}

// ---- Tickets ----

bool ItemInventory::AddAutoWinTicketToInventory(eDifficulty difficulty) {
    return HeldItems::AddOne(m_OwnedAutoWinTicket, difficulty, [&] { return Make<OwnedAutoWinTicket>(difficulty); });
}
Ptr<OwnedAutoWinTicket> ItemInventory::GetAutoWinTicket(eDifficulty difficulty) const {
    return HeldItems::Find(m_OwnedAutoWinTicket, difficulty);
}
std::vector<ItemInfo> ItemInventory::GetAutoWinTicketItems() const { return HeldItems::List(m_OwnedAutoWinTicket); }
