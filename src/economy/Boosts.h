#pragma once
#include <string>
#include <vector>

#include "characters/CharacterTypes.h"
#include "economy/BoostTypes.h"
#include "economy/OwnedItem.h"
#include "economy/StoreItem.h"
#include "engine/base/OrderedMap.h"

class CharacterDetails;

// A boost works for a time once it is used. A copy is never active.
class TimedBoost : public StoreItem {
public:
    using StoreItem::StoreItem;
    TimedBoost(const TimedBoost& other) : StoreItem(other) { CopySettings(other); }

    float m_Param1 = 0;  // its strength in percent
    float m_Param2 = 0;
    float m_ActiveDuration = 0;   // seconds
    int m_InventoryMaxCount = 0;  // the most that the player can hold
    QVAsyncTimer m_BoostTimer;    // its end is not set until the boost is used
    FIELDS_SOME_OF(StoreItem, m_Param1, m_Param2, m_ActiveDuration, m_InventoryMaxCount)

    QVAsyncTimer& BoostTimer() { return m_BoostTimer; }
    void ClearItem() override;
    bool IsOver() { return m_BoostTimer.UpdateTime() < 0; }

protected:
    void StartTimer();

private:
    void CopySettings(const TimedBoost& other);
};

// One that may work only for some robots.
class RobotBoost : public TimedBoost {
public:
    using TimedBoost::TimedBoost;
    eCharacterColors m_eEffectiveCharColor = eCharacterColors::TRANSPERENT;  // TRANSPERENT: of any class
    eRarity m_eEffectiveCharRarity = eRarity::NONE;                          // NONE or MAX: of any rarity
    std::string m_strEffectiveCharKey = "NONE";                              // NONE: any robot
    int m_Tier = 0, m_Order = 99;                                            // in lists
    FIELDS_SOME_OF(TimedBoost, m_eEffectiveCharColor, m_eEffectiveCharRarity, m_strEffectiveCharKey, m_Tier, m_Order)

    bool IsOfClass() const { return m_eEffectiveCharColor != eCharacterColors::TRANSPERENT; }

    bool CheckIfCharMatchesConditions(const CharacterDetails& robot) const;

protected:
    float Boosted(float value, const CharacterDetails& robot) const;
};

class BoostBase : public RobotBoost {
public:
    BoostBase() : RobotBoost(eItemCategory::BOOSTS) {}
    eBoostID m_eBoostID = eBoostID::NONE;
    eBoostType m_eBoostType = eBoostType::NONE;
    std::string m_Icon = "Check";  // a sprite of the theme
    std::string m_Title;           // text key; with "_desc" it says what the boost does
    FIELDS_SOME_OF(RobotBoost, m_eBoostID, m_eBoostType, m_Icon, m_Title)

    void InitItem() override;
    void ActivateBoost();
    void UpdateBoostTimer();  // leaves its slot when its time is over
    bool GetClassBoostValid(const CharacterDetails& robot) const;
    bool GetSuperBoostValid(const CharacterDetails& robot) const;
};
class HP_Boost : public BoostBase {
public:
    explicit HP_Boost(const BoostBase& boost) : BoostBase(boost) {}
    float GetBoostedHP(float hp, const CharacterDetails& robot) const { return Boosted(hp, robot); }
};
class ATK_Boost : public BoostBase {
public:
    explicit ATK_Boost(const BoostBase& boost) : BoostBase(boost) {}
    float GetBoostedDamage(float damage, const CharacterDetails& robot) const { return Boosted(damage, robot); }
};
class SuperBoost : public BoostBase {
public:
    explicit SuperBoost(const BoostBase& boost) : BoostBase(boost) {}
    float GetBoostedHP(float hp, const CharacterDetails& robot) const { return Boosted(hp, robot); }
    float GetBoostedDamage(float damage, const CharacterDetails& robot) const { return Boosted(damage, robot); }
};
class XP_Boost : public BoostBase {
public:
    explicit XP_Boost(const BoostBase& boost) : BoostBase(boost) {}
};
class Cash_Multiplier : public BoostBase {
public:
    explicit Cash_Multiplier(const BoostBase& boost) : BoostBase(boost) {}
};

class BoostCollection {
public:
    std::vector<Ptr<BoostBase>> m_BoostList;  // one of each id
    FIELDS(m_BoostList)
    void Initialize();
    Ptr<BoostBase> GetBoostByKey(eBoostID id) const;
    eBoostType GetBoostTypeByKey(eBoostID id) const;
    Ptr<BoostBase> GetBoostCopyByKey(eBoostID id) const;  // of the class of its type
    static int GetBoostTier(eBoostID id);
    static bool GetBoostClassType(eBoostID id) { return GetBoostClass(id) != eCharacterColors::TRANSPERENT; }
    static eCharacterColors GetBoostClass(eBoostID id);
};

class OwnedBoostInfo : public OwnedItem {
public:
    explicit OwnedBoostInfo(eBoostID id = eBoostID::NONE);  // one unit
    eBoostID m_eBoostID;
    Ptr<BoostBase> m_BoostBaseRef;  // its own copy; it carries the time of an active boost
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    std::string Pack() const override;
    void LoadData(std::string_view text) override;
    void ClearItem() override;
};

// Boosts of the versus modes.
class VersusBoostBase : public TimedBoost {
public:
    VersusBoostBase() : TimedBoost(eItemCategory::VERSUS_BOOST) {}
    eVSBoostID m_eVSBoostID = eVSBoostID::NONE;
    eVSBoostType m_eVSBoostType = eVSBoostType::DEFAULT;
    FIELDS_SOME_OF(TimedBoost, m_eVSBoostID, m_eVSBoostType)
    void InitItem() override;
    void ActivateVSBoost() { StartTimer(); }
    void UpdateVSBoostTimer();
};

class VersusBoostCollection {
public:
    std::vector<Ptr<VersusBoostBase>> m_BoostList;
    FIELDS(m_BoostList)
    void Initialize();
    Ptr<VersusBoostBase> GetBoostByKey(eVSBoostID id) const;
    eVSBoostType GetVSBoostTypeByKey(eVSBoostID id) const;
    Ptr<VersusBoostBase> GetVSBoostCopyByKey(eVSBoostID id) const;
    static int GetBoostTier(eVSBoostID id);
};

class OwnedVersusBoostInfo : public OwnedItem {
public:
    explicit OwnedVersusBoostInfo(eVSBoostID id = eVSBoostID::NONE);
    eVSBoostID m_eVSBoostID;
    Ptr<VersusBoostBase> m_VSBoostBaseRef;
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    std::string Pack() const override;
    void LoadData(std::string_view text) override;
    void ClearItem() override;
};

// Boosts of alliance play. The alliance's own manager hands them out.
class AllianceBoostBase : public RobotBoost {
public:
    AllianceBoostBase() : RobotBoost(eItemCategory::ALLIANCE_BOOSTS) {}
    eAllianceBoostID m_eAllianceBoostID = eAllianceBoostID::NONE;
    eAllianceBoostType m_eAllianceBoostType = eAllianceBoostType::NONE;
    FIELDS_SOME_OF(RobotBoost, m_eAllianceBoostID, m_eAllianceBoostType)

    void InitItem() override;
    void ActivateAllianceBoost();
    void UpdateAlllianceBoostTimer();
    bool GetClassAllianceBoostValid(const CharacterDetails& robot) const;
    bool GetSuperAllianceBoostValid(const CharacterDetails& robot) const;
    static int GetAllianceBoostOrder(eAllianceBoostID id);
    static int GetAllianceBoostTypeOrder(eAllianceBoostType type);
};
class Alliance_HP_Boost : public AllianceBoostBase {
public:
    explicit Alliance_HP_Boost(const AllianceBoostBase& boost) : AllianceBoostBase(boost) {}
    float GetBoostedHP(float hp, const CharacterDetails& robot) const { return Boosted(hp, robot); }
};
class Alliance_ATK_Boost : public AllianceBoostBase {
public:
    explicit Alliance_ATK_Boost(const AllianceBoostBase& boost) : AllianceBoostBase(boost) {}
    float GetBoostedDamage(float damage, const CharacterDetails& robot) const { return Boosted(damage, robot); }
};
class AllianceSuperBoost : public AllianceBoostBase {
public:
    explicit AllianceSuperBoost(const AllianceBoostBase& boost) : AllianceBoostBase(boost) {}
    float GetBoostedHP(float hp, const CharacterDetails& robot) const { return Boosted(hp, robot); }
    float GetBoostedDamage(float damage, const CharacterDetails& robot) const { return Boosted(damage, robot); }
};
class Alliance_XP_Boost : public AllianceBoostBase {
public:
    explicit Alliance_XP_Boost(const AllianceBoostBase& boost) : AllianceBoostBase(boost) {}
};

class AllianceBoostCollection {
public:
    std::vector<Ptr<AllianceBoostBase>> m_AllianceBoostList;
    FIELDS(m_AllianceBoostList)
    void Initialize();
    Ptr<AllianceBoostBase> GetBoostByKey(eAllianceBoostID id) const;
    eAllianceBoostType GetBoostTypeByKey(eAllianceBoostID id) const;
    Ptr<AllianceBoostBase> GetBoostCopyByKey(eAllianceBoostID id) const;
    static int GetBoostTier(eAllianceBoostID id);
    static bool GetBoostClassType(eAllianceBoostID id) { return GetBoostClass(id) != eCharacterColors::TRANSPERENT; }
    static eCharacterColors GetBoostClass(eAllianceBoostID id);
};

class OwnedAllianceBoostInfo : public OwnedItem {
public:
    explicit OwnedAllianceBoostInfo(eAllianceBoostID id = eAllianceBoostID::NONE);
    eAllianceBoostID m_eAllianceBoostID;
    Ptr<AllianceBoostBase> m_AllianceBoostBaseRef;
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void ClearItem() override;
};
