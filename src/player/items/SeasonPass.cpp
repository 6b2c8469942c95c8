#include "player/items/SeasonPass.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/TextRecord.h"
#include "player/AccountLevel.h"
#include "player/items/Catalogue.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Warehouse.h"

[[maybe_unused]] static const bool holdsPasses =
    Warehouse::Holds<&Warehouse::MySeasonPassCollection, &SeasonPassCollection::Init>();

void SeasonPass::InitItem() {
    m_ItemCategory = eItemCategory::SEASON_PASS;
    SetKey(NameOf(m_eSeasonPassCollectionType));
}

bool SeasonPass::IsOwned() { return OwnedSeasonPass::Instance && OwnedSeasonPass::Instance->IsRunning(); }
int SeasonPass::GetInventoryMaxCount(int count) {
    if (!IsOwned()) return count;
    return int((1 + GameVariables::Instance().m_SeasonPassVariable.m_InventoryIncreasePercentage) * float(count));
}

void SeasonPassCollection::Init() {
    Catalogue::Load("SeasonPass/SeasonPassCollection.txt", *this, m_SeasonPassCollectionList);
}
// Passes of several seasons may have the same type. Returns one that hasn't ended, if there is one.
Ptr<SeasonPass> SeasonPassCollection::GetSeasonPassReference(eSeasonPassType type) const {
    auto isOfType = [type](auto& pass) { return pass.m_eSeasonPassCollectionType == type; };
    auto lasts = [=, now = GameClock::Seconds()](auto& pass) { return isOfType(pass) && now < pass.m_EndTime; };
    auto pass = Catalogue::Find(m_SeasonPassCollectionList, lasts);
    return pass ? pass : Catalogue::Find(m_SeasonPassCollectionList, isOfType);
}
Ptr<SeasonPass> SeasonPassCollection::GetSeasonPassReference(int uniqueId) const {
    if (uniqueId < 1) return {};
    return Catalogue::Find(m_SeasonPassCollectionList, [=](auto& pass) { return pass.m_PassUniqueID == uniqueId; });
}
std::string SeasonPassCollection::GetSeasonPassName(eSeasonPassType type) const {
    auto pass = GetSeasonPassReference(type);
    return pass ? Localize(pass->m_NameKey) : std::string();
}
std::int64_t SeasonPassCollection::GetSeasonPassEndTime(eSeasonPassType type) const {
    auto pass = GetSeasonPassReference(type);
    return pass ? pass->m_EndTime : -1;
}
Ptr<SeasonPass> SeasonPassCollection::GetActiveSeasonPass() const {
    if (!AccountLevel::IsModeOpen(eGameMode::PVE_EVENT)) return {};
    std::int64_t now = GameClock::Seconds();
    return Catalogue::Find(m_SeasonPassCollectionList, [now](auto& pass) { return pass.GetValid(now); });
}
eSeasonPassType SeasonPassCollection::GetActiveSeasonPassType() const {
    auto pass = GetActiveSeasonPass();
    return pass ? pass->m_eSeasonPassCollectionType : eSeasonPassType::NONE;
}

void OwnedSeasonPass::Follow(const SeasonPass& pass) {
    m_StartTime = pass.m_StartTime, m_EndTime = pass.m_EndTime;
    m_NameKey = pass.m_NameKey;
    EconomyEvents::OnSeasonPassEnds(m_EndTime);
}

void OwnedSeasonPass::ValidateFromSeasonPassCollection() {
    auto pass = Warehouse::Instance().MySeasonPassCollection->GetSeasonPassReference(m_PassUniqueID);
    if (pass && pass->m_EndTime != m_EndTime) Follow(*pass);
}

bool OwnedSeasonPass::IsRunning() const {
    return IsSeasonPassActive(GameClock::Seconds()) &&
           Warehouse::Instance().MySeasonPassCollection->GetSeasonPassActive();
}

std::string OwnedSeasonPass::Pack() const { return TextRecord::Pack(*this, "|"); }
void OwnedSeasonPass::LoadData(std::string_view text) { TextRecord::Load(text, *this, "|"); }
void OwnedSeasonPass::Saved(TextRecord::Fields& text) {
    text(m_eSeasonPassType, m_StartTime, m_EndTime, m_NameKey, m_PassUniqueID);
}
