#include "economy/Boosts.h"

#include "characters/CharacterDetails.h"
#include "characters/GameParts.h"
#include "characters/PlayerInventory.h"
#include "core/GameClock.h"
#include "core/TextRecord.h"
#include "economy/Catalogue.h"
#include "economy/Warehouse.h"
#include "progression/quests/AchivementManager.h"
#include "progression/quests/QuestCallbackManager.h"
#include "save/PlayerData.h"

namespace {

// What the catalogue says of a boost. One that it lacks has no class and no tier, and comes last.
template <class Collection, class Id>
const RobotBoost& InCatalogue(const Collection& boosts, Id id) {
    static const RobotBoost unknown(eItemCategory::NONE);
    auto boost = boosts.GetBoostByKey(id);
    return boost ? *boost : unknown;
}
const RobotBoost& InCatalogue(eBoostID id) { return InCatalogue(*Warehouse::Instance().BoostMasterCollection, id); }
const RobotBoost& InCatalogue(eAllianceBoostID id) {
    return InCatalogue(*Warehouse::Instance().AllianceBoostMasterCollection, id);
}

template <class Entry, class Boost>
ItemInfo Describe(const Entry& entry, int id, int type, int tier, const Ptr<Boost>& boost) {
    if (!boost) return {};
    ItemInfo info(entry.m_eCategory, id, type, 0, tier);
    info.QuantityMax = entry.MaxQuantity();
    return info;
}

template <class Boost>
int Room(const Ptr<Boost>& boost) {
    return PlayerInventory::GetSeasonPassInventoryMaxCount(boost ? boost->m_InventoryMaxCount : 0);
}

// "id|quantity|end of the entry|end of the active boost"
template <class Id, class Boost>
std::string PackBoost(const OwnedItem& entry, Id id, const Ptr<Boost>& boost) {
    std::int64_t activeEnd = boost ? boost->m_BoostTimer.m_TimeInSeconds : QVAsyncTimer::NotSet;
    return TextRecord::Join("|", id, entry.Quantity(), entry.m_Timer.m_TimeInSeconds, activeEnd);
}

template <class Entry, class Id, class Boost, class Find>
void LoadBoost(Entry& entry, std::string_view text, Id& id, Ptr<Boost>& boost, Find find) {
    if (text.empty()) return;
    int quantity = entry.Quantity();
    std::int64_t activeEnd = QVAsyncTimer::NotSet;
    TextRecord::Load(text, "|", id, quantity, entry.m_Timer.m_TimeInSeconds, activeEnd);
    boost = find(id);
    if (boost) boost->m_BoostTimer.SetTimeInSeconds(activeEnd);
    entry.SetQuantity(quantity);
}

}  // namespace

// ---- What all boosts have ----

void TimedBoost::CopySettings(const TimedBoost& other) {
    m_Param1 = other.m_Param1, m_Param2 = other.m_Param2;
    m_ActiveDuration = other.m_ActiveDuration;
    m_InventoryMaxCount = other.m_InventoryMaxCount;
}
void TimedBoost::ClearItem() { StoreItem::ClearItem(), m_BoostTimer = {}; }
void TimedBoost::StartTimer() { m_BoostTimer.SetTimeInSeconds(GameClock::Seconds() + std::int64_t(m_ActiveDuration)); }

bool RobotBoost::CheckIfCharMatchesConditions(const CharacterDetails& robot) const {
    bool anyColor = m_eEffectiveCharColor == eCharacterColors::TRANSPERENT;
    bool anyRarity = m_eEffectiveCharRarity == eRarity::NONE || m_eEffectiveCharRarity == eRarity::MAX;
    bool anyRobot = Trim(m_strEffectiveCharKey) == "NONE";
    return (anyColor || m_eEffectiveCharColor == robot.m_characterColors) &&
           (anyRarity || m_eEffectiveCharRarity == robot.m_characterRarity) &&
           (anyRobot || m_strEffectiveCharKey == robot.GetCharacterKey());
}
float RobotBoost::Boosted(float value, const CharacterDetails& robot) const {
    return CheckIfCharMatchesConditions(robot) ? value * (1 + m_Param1 / 100) : value;
}

// ---- Boosts ----

void BoostBase::InitItem() { SetKey(NameOf(m_eBoostID)); }
void BoostBase::ActivateBoost() {
    StartTimer();
    GameParts::Quests().m_OnUseItem(eItemCategory::BOOSTS, 1);
    AchivementManager::m_BoostUsed(*this);
}
void BoostBase::UpdateBoostTimer() {
    if (IsOver() && GameParts::Inventory()) GameParts::Inventory()->RemoveActiveBoost(m_eBoostID);
}
bool BoostBase::GetClassBoostValid(const CharacterDetails& robot) const {
    return IsOfClass() && CheckIfCharMatchesConditions(robot);
}
bool BoostBase::GetSuperBoostValid(const CharacterDetails& robot) const {
    return !IsOfClass() && CheckIfCharMatchesConditions(robot);
}

void BoostCollection::Initialize() {
    Catalogue::Load("ItemCollections/Boosts/BoostCollection.txt", *this, m_BoostList);
}
Ptr<BoostBase> BoostCollection::GetBoostByKey(eBoostID id) const {
    return Catalogue::Find(m_BoostList, [id](auto& boost) { return boost.m_eBoostID == id; });
}
eBoostType BoostCollection::GetBoostTypeByKey(eBoostID id) const {
    auto boost = GetBoostByKey(id);
    return boost ? boost->m_eBoostType : eBoostType::NONE;
}
Ptr<BoostBase> BoostCollection::GetBoostCopyByKey(eBoostID id) const {
    auto boost = GetBoostByKey(id);
    if (!boost) return {};
    switch (boost->m_eBoostType) {
        case eBoostType::HP_BOOST:
            return Make<HP_Boost>(*boost);
        case eBoostType::ATK_BOOST:
            return Make<ATK_Boost>(*boost);
        case eBoostType::SUPER_BOOST:
            return Make<SuperBoost>(*boost);
        case eBoostType::XP_BOOST:
            return Make<XP_Boost>(*boost);
        case eBoostType::CASH_MULTIPLIER_BOOST:
            return Make<Cash_Multiplier>(*boost);
        default:
            return {};
    }
}
int BoostCollection::GetBoostTier(eBoostID id) { return InCatalogue(id).m_Tier; }
eCharacterColors BoostCollection::GetBoostClass(eBoostID id) { return InCatalogue(id).m_eEffectiveCharColor; }

OwnedBoostInfo::OwnedBoostInfo(eBoostID id) : OwnedItem(eItemCategory::BOOSTS), m_eBoostID(id) {
    if (id == eBoostID::NONE) return;
    m_BoostBaseRef = Warehouse::Instance().BoostMasterCollection->GetBoostCopyByKey(id);
    SetQuantity(1);
}
ItemInfo OwnedBoostInfo::Info() const {
    int type = m_BoostBaseRef ? Number(m_BoostBaseRef->m_eBoostType) : -1;
    return Describe(*this, Number(m_eBoostID), type, BoostCollection::GetBoostTier(m_eBoostID), m_BoostBaseRef);
}
int OwnedBoostInfo::MaxQuantity() const { return Room(m_BoostBaseRef); }
std::string OwnedBoostInfo::Pack() const { return PackBoost(*this, m_eBoostID, m_BoostBaseRef); }
void OwnedBoostInfo::LoadData(std::string_view text) {
    LoadBoost(*this, text, m_eBoostID, m_BoostBaseRef,
              [](eBoostID id) { return Warehouse::Instance().BoostMasterCollection->GetBoostCopyByKey(id); });
}
void OwnedBoostInfo::ClearItem() { OwnedItem::ClearItem(), m_BoostBaseRef.Reset(); }

// ---- Versus boosts ----

void VersusBoostBase::InitItem() { SetKey(NameOf(m_eVSBoostID)); }
void VersusBoostBase::UpdateVSBoostTimer() {
    if (IsOver() && GameParts::Inventory()) GameParts::Inventory()->RemoveActiveVSBoost(m_eVSBoostID);
}

void VersusBoostCollection::Initialize() {
    Catalogue::Load("ItemCollections/Boosts/VersusBoostCollection.txt", *this, m_BoostList);
}
Ptr<VersusBoostBase> VersusBoostCollection::GetBoostByKey(eVSBoostID id) const {
    return Catalogue::Find(m_BoostList, [id](auto& boost) { return boost.m_eVSBoostID == id; });
}
eVSBoostType VersusBoostCollection::GetVSBoostTypeByKey(eVSBoostID id) const {
    auto boost = GetBoostByKey(id);
    return boost ? boost->m_eVSBoostType : eVSBoostType::NONE;
}
Ptr<VersusBoostBase> VersusBoostCollection::GetVSBoostCopyByKey(eVSBoostID id) const {
    auto boost = GetBoostByKey(id);
    return boost ? Make<VersusBoostBase>(*boost) : Ptr<VersusBoostBase>();
}
int VersusBoostCollection::GetBoostTier(eVSBoostID id) {
    return id > eVSBoostID::NONE && id < eVSBoostID::MAX ? (Number(id) + 2) / 3 : 0;
}

OwnedVersusBoostInfo::OwnedVersusBoostInfo(eVSBoostID id) : OwnedItem(eItemCategory::VERSUS_BOOST), m_eVSBoostID(id) {
    if (id == eVSBoostID::NONE) return;
    m_VSBoostBaseRef = Warehouse::Instance().VsBoostCollection->GetVSBoostCopyByKey(id);
    SetQuantity(1);
}
ItemInfo OwnedVersusBoostInfo::Info() const {
    int type = m_VSBoostBaseRef ? Number(m_VSBoostBaseRef->m_eVSBoostType) : -1;
    return Describe(*this, Number(m_eVSBoostID), type, VersusBoostCollection::GetBoostTier(m_eVSBoostID),
                    m_VSBoostBaseRef);
}
int OwnedVersusBoostInfo::MaxQuantity() const { return Room(m_VSBoostBaseRef); }
std::string OwnedVersusBoostInfo::Pack() const { return PackBoost(*this, m_eVSBoostID, m_VSBoostBaseRef); }
void OwnedVersusBoostInfo::LoadData(std::string_view text) {
    LoadBoost(*this, text, m_eVSBoostID, m_VSBoostBaseRef,
              [](eVSBoostID id) { return Warehouse::Instance().VsBoostCollection->GetVSBoostCopyByKey(id); });
}
void OwnedVersusBoostInfo::ClearItem() { OwnedItem::ClearItem(), m_VSBoostBaseRef.Reset(); }

// ---- Alliance boosts ----

void AllianceBoostBase::InitItem() { SetKey(NameOf(m_eAllianceBoostID)); }
void AllianceBoostBase::ActivateAllianceBoost() {
    StartTimer();
    GameParts::Quests().m_OnUseItem(eItemCategory::ALLIANCE_BOOSTS, 1);
}
void AllianceBoostBase::UpdateAlllianceBoostTimer() {
    if (IsOver() && GameParts::Inventory()) GameParts::Inventory()->RemoveActiveAllianceBoost(m_eAllianceBoostID);
}
bool AllianceBoostBase::GetClassAllianceBoostValid(const CharacterDetails& robot) const {
    return IsOfClass() && CheckIfCharMatchesConditions(robot);
}
bool AllianceBoostBase::GetSuperAllianceBoostValid(const CharacterDetails& robot) const {
    return !IsOfClass() && CheckIfCharMatchesConditions(robot);
}
int AllianceBoostBase::GetAllianceBoostOrder(eAllianceBoostID id) { return InCatalogue(id).m_Order; }
int AllianceBoostBase::GetAllianceBoostTypeOrder(eAllianceBoostType type) {
    constexpr int order[] = {2, 1, 4, 3};
    return Number(type) >= 0 && type < eAllianceBoostType::MAX ? order[Number(type)] : 99;
}

void AllianceBoostCollection::Initialize() {
    Catalogue::Load("ItemCollections/Boosts/BoostCollection.txt", *this, m_AllianceBoostList);
}
Ptr<AllianceBoostBase> AllianceBoostCollection::GetBoostByKey(eAllianceBoostID id) const {
    return Catalogue::Find(m_AllianceBoostList, [id](auto& boost) { return boost.m_eAllianceBoostID == id; });
}
eAllianceBoostType AllianceBoostCollection::GetBoostTypeByKey(eAllianceBoostID id) const {
    auto boost = GetBoostByKey(id);
    return boost ? boost->m_eAllianceBoostType : eAllianceBoostType::NONE;
}
Ptr<AllianceBoostBase> AllianceBoostCollection::GetBoostCopyByKey(eAllianceBoostID id) const {
    auto boost = GetBoostByKey(id);
    if (!boost) return {};
    switch (boost->m_eAllianceBoostType) {
        case eAllianceBoostType::ALLIANCE_HP_BOOST:
            return Make<Alliance_HP_Boost>(*boost);
        case eAllianceBoostType::ALLIANCE_ATK_BOOST:
            return Make<Alliance_ATK_Boost>(*boost);
        case eAllianceBoostType::ALLIANCE_SUPER_BOOST:
            return Make<AllianceSuperBoost>(*boost);
        case eAllianceBoostType::ALLIANCE_XP_BOOST:
            return Make<Alliance_XP_Boost>(*boost);
        default:
            return {};
    }
}
int AllianceBoostCollection::GetBoostTier(eAllianceBoostID id) { return InCatalogue(id).m_Tier; }
eCharacterColors AllianceBoostCollection::GetBoostClass(eAllianceBoostID id) {
    return InCatalogue(id).m_eEffectiveCharColor;
}

OwnedAllianceBoostInfo::OwnedAllianceBoostInfo(eAllianceBoostID id)
    : OwnedItem(eItemCategory::ALLIANCE_BOOSTS), m_eAllianceBoostID(id) {
    if (id == eAllianceBoostID::NONE) return;
    m_AllianceBoostBaseRef = Warehouse::Instance().AllianceBoostMasterCollection->GetBoostCopyByKey(id);
    SetQuantity(1);
}
ItemInfo OwnedAllianceBoostInfo::Info() const {
    int type = m_AllianceBoostBaseRef ? Number(m_AllianceBoostBaseRef->m_eAllianceBoostType) : -1;
    return Describe(*this, Number(m_eAllianceBoostID), type, InCatalogue(m_eAllianceBoostID).m_Tier,
                    m_AllianceBoostBaseRef);
}
int OwnedAllianceBoostInfo::MaxQuantity() const {
    return m_AllianceBoostBaseRef ? m_AllianceBoostBaseRef->m_InventoryMaxCount : 0;
}
void OwnedAllianceBoostInfo::ClearItem() { OwnedItem::ClearItem(), m_AllianceBoostBaseRef.Reset(); }
