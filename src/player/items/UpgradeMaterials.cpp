#include "player/items/UpgradeMaterials.h"

#include "robots/OutfitIds.h"

void LevelUpMaterial::InitItem() { SetKey(NameOf(m_tier), NameOf(m_color)); }
ItemInfo LevelUpMaterial::Unit() const {
    return Describe(Number(m_tier), Number(m_color), m_xp, Number(m_tier), m_maxQty);
}

void RankUpMaterial::InitItem() { SetKey(NameOf(m_tier), NameOf(m_MatType)); }
ItemInfo RankUpMaterial::Unit() const {
    return Describe(Number(m_tier), Number(m_MatType), 0, Number(m_tier), m_maxQty);
}

int OverDriveMaterial::GetAppliedOverDriveLevel(eRarity rarity, eCharacterColors robotsClass) const {
    bool fits = m_eWrestlerCat == eCharacterColors::TRANSPERENT || m_eWrestlerCat == robotsClass;
    return fits && m_eRarity == rarity ? m_iOverDriveLevels : 0;
}

void ClassMaterial::InitItem() { SetKey(NameOf(m_eRarity), NameOf(m_eWrestlerCat)); }
ItemInfo ClassMaterial::Unit() const {
    return Describe(Number(m_eRarity), Number(m_eWrestlerCat), 0, Number(m_eRarity) + 1, m_maxQty);
}

void CharOutfit::InitItem() { SetKey(NameOf(m_eOutFitID)); }
ItemInfo CharOutfit::Unit() const {
    ItemInfo info(m_ItemCategory, Number(m_eOutFitID), 0);
    info.QuantityMax = 1;  // a season pass doesn't raise this limit
    return info;
}
