#include "characters/PlayerInventory.h"

#include "app/GameManager.h"
#include "characters/COwnedCharacter.h"
#include "characters/CharMasterCollection.h"
#include "characters/GameParts.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "economy/Boosts.h"
#include "economy/EconomyEvents.h"
#include "economy/Gacha.h"
#include "economy/ItemInventory.h"
#include "economy/OwnedGacha.h"
#include "economy/StashInventory.h"
#include "economy/TimedItems.h"
#include "economy/UpgradeMaterials.h"
#include "economy/Warehouse.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "save/PlayerData.h"

Event<> PlayerInventory::OnBoostExpireEvent, PlayerInventory::OnAllianceBoostExpireEvent,
    PlayerInventory::OnVSBoostExpireEvent, PlayerInventory::OnInventoryChangedEvent,
    PlayerInventory::OnStashChangedEvent;
Event<bool, bool> PlayerInventory::OnSeasonPassChangedEvent;

namespace {

constexpr std::string_view PitySetting = "gachaPityTimerCnt";

// Boosts change what every robot of the player can do.
void RecomputeRobots() {
    if (const PlayerData* player = PlayerData::Instance)
        for (const auto& [key, owned] : player->m_ownedCharacters)
            if (owned->m_character) owned->m_character->CalculateCharStatsForCurrentRankLevel();
}

std::string PackRobots(const std::vector<SquadInfo>& robots) {
    std::vector<std::string> texts;
    for (const SquadInfo& robot : robots) texts.push_back(fmt::format("{},{}", NameOf(robot.ID), NameOf(robot.Rarity)));
    return engine::Join(texts, ";");
}

std::vector<SquadInfo> ReadRobots(std::string_view text) {
    std::vector<SquadInfo> robots;
    for (const std::string& entry : Split(text, ';'))
        if (auto fields = Split(entry, ','); fields.size() == 2)
            robots.emplace_back(ParseEnum(fields[0], eCharacterNames::None), ParseEnum(fields[1], eRarity::NONE));
    return robots;
}

}  // namespace

PlayerInventory::PlayerInventory()
    : m_ItemsInventory(std::make_unique<ItemInventory>()),
      m_StashInventory(std::make_unique<StashInventory>()),
      m_OwnedSeasonPass(Make<OwnedSeasonPass>()),
      m_GachaPityCount(Settings::GetInt(PitySetting)) {}
PlayerInventory::~PlayerInventory() = default;

std::string PlayerInventory::Pack() const {
    return fmt::format("{}#{}#{}#{}", m_ItemsInventory->Pack(), m_StashInventory->Pack(),
                       PackRobots(m_RecievedGachaItems), m_OwnedSeasonPass->Pack());
}

void PlayerInventory::LoadData(std::string_view text) {
    std::vector<std::string> fields = Split(text, '#');
    fields.resize(4);
    m_ItemsInventory->LoadData(fields[0]);
    m_StashInventory->LoadData(fields[1]);
    int limit = GameManager::Instance ? GameManager::Instance->m_stashInventoryClearLimit : 999999;
    if (int stashed = int(m_StashInventory->GetStashList().size()); stashed > limit) {
        m_StashInventory->Clear();
        EconomyEvents::OnStashCleared(stashed);
    }
    m_RecievedGachaItems = ReadRobots(fields[2]);
    m_OwnedSeasonPass->Load(fields[3]);
}

void PlayerInventory::Clear() {
    m_ItemsInventory->Clear();
    m_ItemsInventory->InitializeActiveBoostCollection();
    m_StashInventory->Clear();
    m_RecievedGachaItems.clear();
    m_OwnedSeasonPass = Make<OwnedSeasonPass>();
}

// ---- use ----

bool PlayerInventory::ConsumeHealKit(eHealKitType type) { return m_ItemsInventory->ConsumeHealthKit(type); }
bool PlayerInventory::ConsumeAllianceHealKit(eAllianceHealKitType type) {
    return m_ItemsInventory->ConsumeAllianceHealthKit(type);
}
bool PlayerInventory::ConsumeEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode) {
    return m_ItemsInventory->ConsumeEnergyRefills(type, mode);
}
void PlayerInventory::ConsumeLevelUpMaterials(const std::vector<Ptr<OwnedLevelUpMaterial>>& list) {
    m_ItemsInventory->ConsumeLevelUpMaterials(list);
}
Ptr<OwnedBoostInfo> PlayerInventory::EquipBoost(eBoostID id) { return m_ItemsInventory->EquipBoostFromInventory(id); }
Ptr<OwnedVersusBoostInfo> PlayerInventory::EquipVSBoost(eVSBoostID id) {
    return m_ItemsInventory->EquipVSBoostFromInventory(id);
}

// ---- active boosts ----

void PlayerInventory::AddBoostToActiveCollection(const Ptr<OwnedBoostInfo>& boost) {
    m_ItemsInventory->AddBoostToActiveCollection(boost);
    RecomputeRobots();
}
void PlayerInventory::AddVSBoostToActiveCollection(const Ptr<OwnedVersusBoostInfo>& boost) {
    m_ItemsInventory->AddVSBoostToActiveCollection(boost);
    RecomputeRobots();
}
void PlayerInventory::RemoveActiveBoost(eBoostID id) {
    m_ItemsInventory->RemoveActiveBoost(id);
    RecomputeRobots();
    OnBoostExpireEvent();
}
void PlayerInventory::RemoveActiveVSBoost(eVSBoostID id) {
    m_ItemsInventory->RemoveActiveVSBoost(id);
    RecomputeRobots();
    OnVSBoostExpireEvent();
}
void PlayerInventory::RemoveActiveAllianceBoost(eAllianceBoostID id) {
    m_ItemsInventory->RemoveActiveAllianceBoost(id);
    RecomputeRobots();
    OnAllianceBoostExpireEvent();
}

Ptr<BoostBase> PlayerInventory::GetActiveBoostOfType(eBoostType type) const {
    return m_ItemsInventory->GetActiveBoost(type);
}
Ptr<VersusBoostBase> PlayerInventory::GetActiveBoostOfType(eVSBoostType type) const {
    auto active = m_ItemsInventory->GetActiveVersusBoostsOfTypes({type});
    return active.empty() ? Ptr<VersusBoostBase>() : active.front();
}
Ptr<BoostBase> PlayerInventory::GetActiveClassBoost(const CharacterDetails& robot) const {
    Ptr<BoostBase> boost = GetActiveBoostOfType(eBoostType::SUPER_BOOST);
    return boost && boost->GetClassBoostValid(robot) ? boost : Ptr<BoostBase>();
}
Ptr<BoostBase> PlayerInventory::GetActiveSuperBoost(const CharacterDetails& robot) const {
    Ptr<BoostBase> boost = GetActiveBoostOfType(eBoostType::SUPER_BOOST);
    return boost && boost->GetSuperBoostValid(robot) ? boost : Ptr<BoostBase>();
}

// ---- what there is ----

Ptr<OwnedOverDriveMaterial> PlayerInventory::GetOverDriveMaterial(eRarity rarity, eCharacterColors color) const {
    return m_ItemsInventory->GetOverDriveMaterial(rarity, color);
}
std::vector<Ptr<OwnedLevelUpMaterial>> PlayerInventory::GetOwnedLevelUpMaterial() const {
    return m_ItemsInventory->m_OwnedLevelUpMaterial;
}
int PlayerInventory::GetOwnedRankUpMaterialCount(eTierType tier, eRankUpMaterialTypes type) const {
    return m_ItemsInventory->GetRankUpMaterialCount(tier, type);
}
int PlayerInventory::GetOwnedOverDriveMaterialCount(eRarity rarity, eCharacterColors color) const {
    return m_ItemsInventory->GetOverDriveMaterialCount(rarity, color);
}
Ptr<OwnedEnergyRefills> PlayerInventory::GetEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode) const {
    return m_ItemsInventory->GetEnergyRefills(type, mode);
}
int PlayerInventory::GetEnergyRefillsCount(eEnergyRefillsTypes type, eEnergyMode mode) const {
    return m_ItemsInventory->GetEnergyRefillsCount(type, mode);
}
int PlayerInventory::GetHealReviveKitCount(eHealKitType type) const {
    return m_ItemsInventory->GetHealReviveKitCount(type);
}
int PlayerInventory::GetAllianceHealReviveKitCount(eAllianceHealKitType type) const {
    return m_ItemsInventory->GetAllianceHealReviveKitCount(type);
}
auto PlayerInventory::GetOwnedHealReviveKits() const -> const OrderedMap<eHealKitType, Ptr<OwnedHealReviveKit>>& {
    return m_ItemsInventory->m_OwnedHealReviveKits;
}
auto PlayerInventory::GetOwnedBoostCollection() const -> const OrderedMap<eBoostID, Ptr<OwnedBoostInfo>>& {
    return m_ItemsInventory->m_OwnedBoostCollection;
}
int PlayerInventory::GetOwnedBoostCount(eBoostID id) const { return m_ItemsInventory->GetBoostCount(id); }
int PlayerInventory::GetOwnedCurrencyBoostCount() const {
    int count = 0;
    for (const auto& [id, boost] : GetOwnedBoostCollection())
        if (boost->m_BoostBaseRef && boost->m_BoostBaseRef->m_eBoostType == eBoostType::CASH_MULTIPLIER_BOOST)
            count += boost->Quantity();
    return count;
}

// ---- whatever runs out ----

void PlayerInventory::UpdateActiveBoostsTimers() { m_ItemsInventory->UpdateAllActiveBoostTimers(); }
void PlayerInventory::UpdateActiveVSBoostsTimers() { m_ItemsInventory->UpdateAllActiveVSBoostTimers(); }
void PlayerInventory::UpdateAlliancePointMultiplierItemTimer() {
    m_ItemsInventory->UpdateAlliancePointMultiplierItemTimer();
}
void PlayerInventory::UpdateBadgeItemTimer() { m_ItemsInventory->UpdateBadgeItemTimer(); }
void PlayerInventory::UpdateIconicPointsTimer() { m_ItemsInventory->UpdateIconicPointsTimer(); }
void PlayerInventory::UpdateStashItems() { m_StashInventory->UpdateStashItems(); }

// ---- season pass ----

bool PlayerInventory::GetSeasonPassOwned() const {
    return GetSeasonPassOwned(Warehouse::Instance().MySeasonPassCollection->GetSeasonPassActive());
}
bool PlayerInventory::GetSeasonPassOwned(bool passActive) const {
    return passActive && m_OwnedSeasonPass->IsSeasonPassActive(GameClock::Seconds());
}
int PlayerInventory::GetSeasonPassInventoryMaxCount(int max) {
    if (!GameParts::SeasonPassOwned()) return max;
    return int((1 + GameVariables::Instance().m_SeasonPassVariable.m_InventoryIncreasePercentage) * float(max));
}

void PlayerInventory::ValidateSeasonItems(std::int64_t time) {
    auto& rerolls = m_ItemsInventory->m_OwnedGachaReRollList;
    if (std::erase_if(rerolls, [&](auto& reroll) { return !reroll->GetValid(time); })) OnInventoryChangedEvent();
}
void PlayerInventory::ValidateFromSeasonPassCollection() {
    m_OwnedSeasonPass->ValidateFromSeasonPassCollection();
    m_ItemsInventory->ValidateFromSeasonPassCollection();
    m_StashInventory->ValidateFromSeasonPassCollection();
}

// ---- loot ----

// The robots that came lately, so many of each rarity; the oldest makes room.
void PlayerInventory::AddRecievedGachaItems(const Ptr<GachaItem>& item) {
    SquadInfo robot(eCharacterNames(item->m_subType1), eRarity(item->m_subType2));
    const auto& windows = GameVariables::Instance().GachaCharacterReceivedStarRatingIndex;
    int index = Number(robot.Rarity);
    int size = index >= 0 && index < int(windows.size()) ? windows[std::size_t(index)] : 0;
    m_RecievedGachaItems.push_back(robot);
    int count = int(std::ranges::count(m_RecievedGachaItems, robot.Rarity, &SquadInfo::Rarity));
    while (count-- > size)
        m_RecievedGachaItems.erase(std::ranges::find(m_RecievedGachaItems, robot.Rarity, &SquadInfo::Rarity));
}

void PlayerInventory::ManageGachaPityCount(const Ptr<GachaItem>& item) {
    m_GachaPityCount = item->m_subType2 < Number(eRarity::STAR_3) ? m_GachaPityCount + 1 : 0;
    Settings::SetInt(PitySetting, m_GachaPityCount);
}
