#pragma once
#include <string>
#include <vector>

#include "core/CharacterTypes.h"
#include "core/Currency.h"
#include "core/SynergyTypes.h"
#include "engine/base/OrderedMap.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/StockItem.h"

class CharacterDetails;
struct RobotStats;
enum class eAllianceBoostID : int;
enum class eAllianceBoostType : int;
enum class eBoostID : int;
enum class eBoostType : int;
enum class eEnhancementType : int;
enum class eVSBoostID : int;
enum class eVSBoostType : int;

// A boost that works for some time after its use. A copy is inactive, even if the original runs.
class TimedBoost : public StockItem {
public:
    TimedBoost() = default;
    TimedBoost(const TimedBoost& other) : StockItem(other) { CopySettings(other); }

    float m_Param1 = 0;  // strength in percent
    float m_Param2 = 0;
    float m_ActiveDuration = 0;   // seconds
    int m_InventoryMaxCount = 0;  // the most that a player without a season pass can hold
    QVAsyncTimer m_BoostTimer;    // not set until the boost is used
    FIELDS_SOME_OF(StockItem, m_Param1, m_Param2, m_ActiveDuration, m_InventoryMaxCount)

    virtual int Slot() const { return -1; }
    virtual Ptr<TimedBoost> Copy() const { return {}; }
    virtual void Activate() { StartTimer(); }
    QVAsyncTimer& BoostTimer() { return m_BoostTimer; }
    bool IsOver() { return m_BoostTimer.UpdateTime() < 0; }

protected:
    void StartTimer();

private:
    void CopySettings(const TimedBoost& other);
};

class RobotBoost : public TimedBoost {
public:
    eCharacterColors m_eEffectiveCharColor = eCharacterColors::TRANSPERENT;  // TRANSPERENT: any class
    eRarity m_eEffectiveCharRarity = eRarity::NONE;                          // NONE or MAX: any rarity
    std::string m_strEffectiveCharKey = "NONE";                              // NONE: any robot
    int m_Tier = 0, m_Order = 99;
    std::vector<eCharStatTypeID> m_eStatTypes;
    std::vector<eEnhancementType> m_Enhancements;
    FIELDS_SOME_OF(TimedBoost, m_eEffectiveCharColor, m_eEffectiveCharRarity, m_strEffectiveCharKey, m_Tier, m_Order,
                   m_eStatTypes, m_Enhancements)

    bool IsOfClass() const { return m_eEffectiveCharColor != eCharacterColors::TRANSPERENT; }

    bool CheckIfCharMatchesConditions(const CharacterDetails& robot) const;
    void Raise(RobotStats& stats, const CharacterDetails& robot) const;
    // Takes missing values from the shipped catalogue, because the service's catalogue may lack them.
    void FillFrom(const RobotBoost& shipped);
};

class BoostBase : public RobotBoost {
public:
    eBoostID m_eBoostID{};
    eBoostType m_eBoostType{-1};
    std::string m_Icon = "Check";
    std::string m_Title;       // text key; the key with "_desc" has a description
    std::string m_StoreGroup;  // store group that sells the boost for m_Price
    Currency m_Price;
    FIELDS_SOME_OF(RobotBoost, m_eBoostID, m_eBoostType, m_Icon, m_Title, m_StoreGroup, m_Price)

    void InitItem() override;
    ItemInfo Unit() const override;
    int Slot() const override { return int(m_eBoostType); }
    Ptr<TimedBoost> Copy() const override { return Make<BoostBase>(*this); }
    void Activate() override;
    void FillFrom(const BoostBase& shipped);
};

class BoostCollection {
public:
    static Ptr<BoostBase> GetBoostByKey(eBoostID id);
    static eCharacterColors GetBoostClass(eBoostID id);
};

class VersusBoostBase : public TimedBoost {
public:
    eVSBoostID m_eVSBoostID{};
    eVSBoostType m_eVSBoostType{};
    FIELDS_SOME_OF(TimedBoost, m_eVSBoostID, m_eVSBoostType)
    void InitItem() override;
    ItemInfo Unit() const override;
    int Slot() const override;
    Ptr<TimedBoost> Copy() const override { return Make<VersusBoostBase>(*this); }
};

class AllianceBoostBase : public RobotBoost {
public:
    eAllianceBoostID m_eAllianceBoostID{};
    eAllianceBoostType m_eAllianceBoostType{-1};
    FIELDS_SOME_OF(RobotBoost, m_eAllianceBoostID, m_eAllianceBoostType)

    void InitItem() override;

    using List = std::vector<Ptr<AllianceBoostBase>>;
    // The alliance's boosts that work in the current mode.
    static inline List (*InFights)() = [] { return List(); };
};

class AllianceBoostCollection {
public:
    std::vector<Ptr<AllianceBoostBase>> m_AllianceBoostList;
    FIELDS(m_AllianceBoostList)
    void Initialize();
    Ptr<AllianceBoostBase> GetBoostByKey(eAllianceBoostID id) const;
    eAllianceBoostType GetBoostTypeByKey(eAllianceBoostID id) const;
    static eBoostID OwnAlike(eAllianceBoostID id) { return eBoostID(id); }  // the player's boost with the same effect
};
