#pragma once
#include <string>

#include "core/CharacterTypes.h"
#include "player/items/StockItem.h"

enum class eCharOutFitIDs : int;

// Gives a robot XP, and more to robots of its class.
class LevelUpMaterial : public StockItem {
public:
    eTierType m_tier = eTierType::NONE;
    eCharacterColors m_color = eCharacterColors::TRANSPERENT;
    int m_xp = 0, m_classBonusXp = 0;
    int m_maxQty = 0;  // the most that a player without a season pass can hold
    FIELDS_SOME_OF(StockItem, m_tier, m_color, m_xp, m_classBonusXp, m_maxQty)

    int GetXP(eCharacterColors robotsClass) const { return robotsClass == m_color ? m_classBonusXp : m_xp; }
    void InitItem() override;
    ItemInfo Unit() const override;
};

class RankUpMaterial : public StockItem {
public:
    eRankUpMaterialTypes m_MatType = eRankUpMaterialTypes::BASIC;
    eTierType m_tier = eTierType::NONE;
    int m_maxQty = 0, m_partLimit = 0;
    FIELDS_SOME_OF(StockItem, m_MatType, m_tier, m_maxQty, m_partLimit)
    void InitItem() override;
    ItemInfo Unit() const override;
};

class ClassMaterial : public StockItem {
public:
    eRarity m_eRarity = eRarity::NONE;
    eCharacterColors m_eWrestlerCat = eCharacterColors::TRANSPERENT;
    int m_maxQty = 0;
    FIELDS_SOME_OF(StockItem, m_eRarity, m_eWrestlerCat, m_maxQty)
    void InitItem() override;
    ItemInfo Unit() const override;
};

// Raises the overdrive of a robot of its rarity and class. A material without a class fits robots of all classes.
class OverDriveMaterial : public ClassMaterial {
public:
    int m_iOverDriveLevels = 1;
    FIELDS_SOME_OF(ClassMaterial, m_iOverDriveLevels)
    int GetAppliedOverDriveLevel(eRarity rarity, eCharacterColors robotsClass) const;  // 0 if the material doesn't fit
};

// An outfit. All robots that it fits may wear it.
class CharOutfit : public StockItem {
public:
    eCharOutFitIDs m_eOutFitID{};
    std::string m_strOutfitName;  // text key; the key with "_desc" has a description
    std::string m_strIcon;
    FIELDS_SOME_OF(StockItem, m_eOutFitID, m_strOutfitName, m_strIcon)

    void InitItem() override;
    ItemInfo Unit() const override;
};
