#include "economy/UpgradeMaterials.h"

#include "characters/GameParts.h"
#include "characters/PlayerInventory.h"
#include "core/TextRecord.h"
#include "economy/Catalogue.h"
#include "economy/Warehouse.h"
#include "progression/quests/QuestCallbackManager.h"

namespace {

int Room(int maxQuantity) { return PlayerInventory::GetSeasonPassInventoryMaxCount(maxQuantity); }

ItemInfo Describe(eItemCategory category, int subtype1, int subtype2, int value, int tier, int maxQuantity) {
    ItemInfo info(category, subtype1, subtype2, value, tier);
    info.QuantityMax = maxQuantity;
    return info;
}

// Of the materials that go by rarity and class.
template <class List>
auto FindByClass(const List& list, eRarity rarity, eCharacterColors color) {
    return Catalogue::Find(list, [&](auto& item) { return item.m_eRarity == rarity && item.m_eWrestlerCat == color; });
}

}  // namespace

// ---- Level up ----

void LevelUpMaterial::InitItem() { SetKey(NameOf(m_tier), NameOf(m_color)); }

void LevelUpCollection::Initialize() {
    Catalogue::Load("ItemCollections/LevelUpMaterials/LevelUpCollection.txt", *this, m_LevelUpMaterialCollection);
}
Ptr<LevelUpMaterial> LevelUpCollection::GetLevelUpMaterial(eTierType tier, eCharacterColors color) const {
    return Catalogue::Find(m_LevelUpMaterialCollection,
                           [&](auto& item) { return item.m_tier == tier && item.m_color == color; });
}

OwnedLevelUpMaterial::OwnedLevelUpMaterial(Ptr<LevelUpMaterial> material)
    : OwnedItem(eItemCategory::CHAR_LEVELUP_MATERIAL), m_LevelUpMaterial(material) {
    SetQuantity(1);
}
int OwnedLevelUpMaterial::CompareTo(const OwnedLevelUpMaterial& other) const {
    const LevelUpMaterial &a = *m_LevelUpMaterial, &b = *other.m_LevelUpMaterial;
    return a.m_tier != b.m_tier ? Number(a.m_tier) - Number(b.m_tier) : a.m_xp - b.m_xp;
}
ItemInfo OwnedLevelUpMaterial::Info() const {
    if (!m_LevelUpMaterial) return {};
    const LevelUpMaterial& material = *m_LevelUpMaterial;
    return Describe(m_eCategory, Number(material.m_tier), Number(material.m_color), material.m_xp,
                    Number(material.m_tier), MaxQuantity());
}
int OwnedLevelUpMaterial::MaxQuantity() const { return m_LevelUpMaterial ? Room(m_LevelUpMaterial->m_maxQty) : 0; }
std::string OwnedLevelUpMaterial::Pack() const {
    if (!m_LevelUpMaterial) return {};
    return TextRecord::Join("|", m_LevelUpMaterial->m_tier, m_LevelUpMaterial->m_color, m_Timer.m_TimeInSeconds);
}
void OwnedLevelUpMaterial::LoadData(std::string_view text) {
    eTierType tier = eTierType::NONE;
    eCharacterColors color = eCharacterColors::TRANSPERENT;
    TextRecord::Load(text, "|", tier, color, m_Timer.m_TimeInSeconds);
    m_LevelUpMaterial = Warehouse::Instance().MyLevelUpCollection->GetLevelUpMaterial(tier, color);
}
void OwnedLevelUpMaterial::ClearItem() { OwnedItem::ClearItem(), m_LevelUpMaterial.Reset(); }

// ---- Rank up ----

void RankUpMaterial::InitItem() { SetKey(NameOf(m_tier), NameOf(m_MatType)); }

void RankUpCollection::Initialize() {
    Catalogue::Load("ItemCollections/RankUpMaterials/RankUpCollection.txt", *this, m_rankUpMatCollection);
}
Ptr<RankUpMaterial> RankUpCollection::GetRankupMaterial(eTierType tier, eRankUpMaterialTypes type) const {
    return Catalogue::Find(m_rankUpMatCollection,
                           [&](auto& item) { return item.m_tier == tier && item.m_MatType == type; });
}

OwnedRankUpMaterial::OwnedRankUpMaterial(Ptr<RankUpMaterial> material)
    : OwnedItem(eItemCategory::CHAR_RANKUP_MATERIAL), m_RankUpMaterial(material) {}
ItemInfo OwnedRankUpMaterial::Info() const {
    if (!m_RankUpMaterial) return {};
    int tier = Number(m_RankUpMaterial->m_tier);
    return Describe(m_eCategory, tier, Number(m_RankUpMaterial->m_MatType), 0, tier, MaxQuantity());
}
int OwnedRankUpMaterial::MaxQuantity() const { return m_RankUpMaterial ? Room(m_RankUpMaterial->m_maxQty) : 0; }
void OwnedRankUpMaterial::ClearItem() { OwnedItem::ClearItem(), m_RankUpMaterial.Reset(); }

// ---- By rarity and class: for the overdrive, and for skills ----

void ClassMaterial::InitItem() { SetKey(NameOf(m_eRarity), NameOf(m_eWrestlerCat)); }

void OverDriveMatCollection::Initialize() {
    Catalogue::Load("ItemCollections/OverDriveMaterials/OverDriveCollection.txt", *this, m_ODMatCollection);
}
Ptr<OverDriveMaterial> OverDriveMatCollection::GetOverDriveMaterial(eRarity rarity, eCharacterColors color) const {
    return FindByClass(m_ODMatCollection, rarity, color);
}
void StyleSkillMaterialCollection::Initialize() {
    Catalogue::Load("ItemCollections/Skills/StyleSkillsCollection.txt", *this, m_StyleSkillsCollection);
}
Ptr<StyleSkillMaterial> StyleSkillMaterialCollection::GetStyleSkills(eRarity rarity, eCharacterColors color) const {
    return FindByClass(m_StyleSkillsCollection, rarity, color);
}

OwnedClassMaterial::OwnedClassMaterial(eItemCategory category, Ptr<ClassMaterial> material)
    : OwnedItem(category), material_(material) {}
ItemInfo OwnedClassMaterial::Info() const {
    if (!material_) return {};
    int rarity = Number(material_->m_eRarity);
    return Describe(m_eCategory, rarity, Number(material_->m_eWrestlerCat), 0, rarity + 1, MaxQuantity());
}
int OwnedClassMaterial::MaxQuantity() const { return material_ ? Room(material_->m_maxQty) : 0; }
void OwnedClassMaterial::ClearItem() { OwnedItem::ClearItem(), material_.Reset(); }
