#pragma once
#include <vector>

#include "characters/CharacterTypes.h"
#include "economy/OwnedItem.h"
#include "economy/StoreItem.h"

// What robots are upgraded with. Each family has its definitions, their catalogue, and the player's entries. These
// share the catalogue's definitions, which never change.

// Gives a robot XP, more of it to robots of its class.
class LevelUpMaterial : public StoreItem {
public:
    LevelUpMaterial() : StoreItem(eItemCategory::CHAR_LEVELUP_MATERIAL) {}
    eTierType m_tier = eTierType::NONE;
    eCharacterColors m_color = eCharacterColors::TRANSPERENT;
    int m_xp = 0, m_classBonusXp = 0;
    int m_maxQty = 0;  // the most that the player can hold
    FIELDS_SOME_OF(StoreItem, m_tier, m_color, m_xp, m_classBonusXp, m_maxQty)

    void InitItem() override;
};

class LevelUpCollection {
public:
    std::vector<Ptr<LevelUpMaterial>> m_LevelUpMaterialCollection;
    FIELDS(m_LevelUpMaterialCollection)
    void Initialize();
    Ptr<LevelUpMaterial> GetLevelUpMaterial(eTierType tier, eCharacterColors color) const;
};

// One unit; several units are several entries.
class OwnedLevelUpMaterial : public OwnedItem {
public:
    explicit OwnedLevelUpMaterial(Ptr<LevelUpMaterial> material = {});
    Ptr<LevelUpMaterial> m_LevelUpMaterial;

    int CompareTo(const OwnedLevelUpMaterial& other) const;  // by tier, then by XP
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    std::string Pack() const override;
    void LoadData(std::string_view text) override;
    void ClearItem() override;
};

// Spent to raise a robot's rank.
class RankUpMaterial : public StoreItem {
public:
    RankUpMaterial() : StoreItem(eItemCategory::CHAR_RANKUP_MATERIAL) {}
    eRankUpMaterialTypes m_MatType = eRankUpMaterialTypes::BASIC;
    eTierType m_tier = eTierType::NONE;
    int m_maxQty = 0, m_partLimit = 0;
    FIELDS_SOME_OF(StoreItem, m_MatType, m_tier, m_maxQty, m_partLimit)
    void InitItem() override;
};

class RankUpCollection {
public:
    std::vector<Ptr<RankUpMaterial>> m_rankUpMatCollection;
    FIELDS(m_rankUpMatCollection)
    void Initialize();
    Ptr<RankUpMaterial> GetRankupMaterial(eTierType tier, eRankUpMaterialTypes type) const;
};

class OwnedRankUpMaterial : public OwnedItem {
public:
    explicit OwnedRankUpMaterial(Ptr<RankUpMaterial> material = {});
    Ptr<RankUpMaterial> m_RankUpMaterial;

    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void ClearItem() override;
};

// What goes by rarity and class.
class ClassMaterial : public StoreItem {
public:
    using StoreItem::StoreItem;
    eRarity m_eRarity = eRarity::NONE;
    eCharacterColors m_eWrestlerCat = eCharacterColors::TRANSPERENT;
    int m_maxQty = 0;
    FIELDS_SOME_OF(StoreItem, m_eRarity, m_eWrestlerCat, m_maxQty)
    void InitItem() override;
};
class OwnedClassMaterial : public OwnedItem {
public:
    const Ptr<ClassMaterial>& Material() const { return material_; }
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void ClearItem() override;

protected:
    OwnedClassMaterial(eItemCategory category, Ptr<ClassMaterial> material);

private:
    Ptr<ClassMaterial> material_;
};

// Raises the overdrive of a robot of its rarity and class; a colourless one fits every class.
class OverDriveMaterial : public ClassMaterial {
public:
    OverDriveMaterial() : ClassMaterial(eItemCategory::OVERDRIVE_MATERIAL) {}
    int m_iOverDriveLevels = 1;
    FIELDS_SOME_OF(ClassMaterial, m_iOverDriveLevels)
};
class OverDriveMatCollection {
public:
    std::vector<Ptr<OverDriveMaterial>> m_ODMatCollection;
    FIELDS(m_ODMatCollection)
    void Initialize();
    Ptr<OverDriveMaterial> GetOverDriveMaterial(eRarity rarity, eCharacterColors color) const;
};
class OwnedOverDriveMaterial : public OwnedClassMaterial {
public:
    explicit OwnedOverDriveMaterial(Ptr<OverDriveMaterial> material = {})
        : OwnedClassMaterial(eItemCategory::OVERDRIVE_MATERIAL, material) {}
};

// Trains a skill of robots of its rarity and class.
class StyleSkillMaterial : public ClassMaterial {
public:
    StyleSkillMaterial() : ClassMaterial(eItemCategory::SKILL_MATERIAL_STYLE) {}
};
class StyleSkillMaterialCollection {
public:
    std::vector<Ptr<StyleSkillMaterial>> m_StyleSkillsCollection;
    FIELDS(m_StyleSkillsCollection)
    void Initialize();
    Ptr<StyleSkillMaterial> GetStyleSkills(eRarity rarity, eCharacterColors color) const;
};
class OwnedStyleSkillMaterial : public OwnedClassMaterial {
public:
    explicit OwnedStyleSkillMaterial(Ptr<StyleSkillMaterial> material = {})
        : OwnedClassMaterial(eItemCategory::SKILL_MATERIAL_STYLE, material) {}
};
