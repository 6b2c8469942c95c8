#include "player/items/Boosts.h"

#include <set>

#include "config/GameVariableAPI.h"
#include "core/BoostTypes.h"
#include "core/Currency.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/ProgressionTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "player/AchievementEvents.h"
#include "player/QuestCallbackManager.h"
#include "player/items/Catalogue.h"
#include "player/items/Warehouse.h"
#include "robots/CharacterDetails.h"

[[maybe_unused]] static const bool holdsBoosts =
    Warehouse::Holds<&Warehouse::AllianceBoostMasterCollection, &AllianceBoostCollection::Initialize>();

void TimedBoost::CopySettings(const TimedBoost& other) {
    m_Param1 = other.m_Param1, m_Param2 = other.m_Param2;
    m_ActiveDuration = other.m_ActiveDuration;
    m_InventoryMaxCount = other.m_InventoryMaxCount;
}
void TimedBoost::StartTimer() { m_BoostTimer.SetTimeInSeconds(GameClock::Seconds() + std::int64_t(m_ActiveDuration)); }

bool RobotBoost::CheckIfCharMatchesConditions(const CharacterDetails& robot) const {
    bool anyColor = m_eEffectiveCharColor == eCharacterColors::TRANSPERENT;
    bool anyRarity = m_eEffectiveCharRarity == eRarity::NONE || m_eEffectiveCharRarity == eRarity::MAX;
    bool anyRobot = Trim(m_strEffectiveCharKey) == "NONE";
    return (anyColor || m_eEffectiveCharColor == robot.m_characterColors) &&
           (anyRarity || m_eEffectiveCharRarity == robot.m_characterRarity) &&
           (anyRobot || m_strEffectiveCharKey == robot.GetCharacterKey());
}
void RobotBoost::Raise(RobotStats& stats, const CharacterDetails& robot) const {
    if (!CheckIfCharMatchesConditions(robot)) return;
    for (eCharStatTypeID stat : m_eStatTypes) stats.Raise(stat, m_Param1);
}
void RobotBoost::FillFrom(const RobotBoost& shipped) {
    if (m_eStatTypes.empty() && m_Enhancements.empty())
        m_eStatTypes = shipped.m_eStatTypes, m_Enhancements = shipped.m_Enhancements;
    if (m_Tier == 0) m_Tier = shipped.m_Tier;
    if (m_Order == 99) m_Order = shipped.m_Order;
}

void BoostBase::InitItem() { SetKey(NameOf(m_eBoostID)); }
ItemInfo BoostBase::Unit() const {
    return Describe(Number(m_eBoostID), Number(m_eBoostType), 0, m_Tier, m_InventoryMaxCount);
}
void BoostBase::Activate() {
    StartTimer();
    QuestCallbackManager::Instance().m_OnUseItem(eItemCategory::BOOSTS, 1);
    AchievementEvents::m_BoostUsed(*this);
}
void BoostBase::FillFrom(const BoostBase& shipped) {
    RobotBoost::FillFrom(shipped);
    if (m_Title.empty()) m_Title = shipped.m_Title, m_Icon = shipped.m_Icon;
    if (m_StoreGroup.empty()) m_StoreGroup = shipped.m_StoreGroup, m_Price = shipped.m_Price;
}
Ptr<BoostBase> BoostCollection::GetBoostByKey(eBoostID id) {
    return StockItem::Find({eItemCategory::BOOSTS, id}).As<BoostBase>();
}
eCharacterColors BoostCollection::GetBoostClass(eBoostID id) {
    auto boost = GetBoostByKey(id);
    return boost ? boost->m_eEffectiveCharColor : eCharacterColors::TRANSPERENT;
}

int VersusBoostBase::Slot() const { return Number(eBoostType::MAX); }
void VersusBoostBase::InitItem() { SetKey(NameOf(m_eVSBoostID)); }
ItemInfo VersusBoostBase::Unit() const {
    return Describe(Number(m_eVSBoostID), Number(m_eVSBoostType), 0, (Number(m_eVSBoostID) + 2) / 3,
                    m_InventoryMaxCount);
}

void AllianceBoostBase::InitItem() {
    m_ItemCategory = eItemCategory::ALLIANCE_BOOSTS;
    SetKey(NameOf(m_eAllianceBoostID));
}

void AllianceBoostCollection::Initialize() {
    const std::string file = "ItemCollections/Boosts/BoostCollection.txt";
    Catalogue::Load(file, *this, m_AllianceBoostList);
    std::set<eAllianceBoostID> known;
    std::erase_if(m_AllianceBoostList, [&](const auto& boost) {
        const bool isTwice = !known.insert(boost->m_eAllianceBoostID).second;
        if (isTwice) Log::Error("Boosts", "{} is there twice", engine::NameOf(boost->m_eAllianceBoostID));
        return isTwice;
    });
    AllianceBoostCollection shipped;
    (void)ReadJson(GameVariableAPI::GetLocalFileData(file), shipped);
    for (const auto& boost : m_AllianceBoostList)
        if (auto row = shipped.GetBoostByKey(boost->m_eAllianceBoostID)) boost->FillFrom(*row);
}
Ptr<AllianceBoostBase> AllianceBoostCollection::GetBoostByKey(eAllianceBoostID id) const {
    return Catalogue::Find(m_AllianceBoostList, [id](auto& boost) { return boost.m_eAllianceBoostID == id; });
}
eAllianceBoostType AllianceBoostCollection::GetBoostTypeByKey(eAllianceBoostID id) const {
    auto boost = GetBoostByKey(id);
    return boost ? boost->m_eAllianceBoostType : eAllianceBoostType::NONE;
}
