#include "player/items/OwnedGacha.h"

#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "core/TextRecord.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/SeasonPass.h"
#include "player/items/Warehouse.h"

OwnedGacha::OwnedGacha(GachaType type, int shards)
    : OwnedItem(eItemCategory::GACHA),
      m_GachaType(type),
      m_GachaRef(Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type)),
      m_TotalShards(shards) {
    CalculateQtyAndShards();
}

void OwnedGacha::AddShards(int shards) {
    if (!m_GachaRef || !m_GachaRef->m_IsShardGacha) return;
    m_TotalShards = std::max(0, m_TotalShards + shards);
    CalculateQtyAndShards();
}

bool OwnedGacha::ConsumeShards() {
    if (!m_GachaRef || !m_GachaRef->m_IsShardGacha || m_TotalShards < m_GachaRef->ShardLimit()) return false;
    AddShards(-m_GachaRef->ShardLimit());
    return true;
}

void OwnedGacha::CalculateQtyAndShards() {
    if (!m_GachaRef || !m_GachaRef->m_IsShardGacha) return;
    m_shardParts = m_TotalShards % m_GachaRef->ShardLimit();
    int cases = m_TotalShards / m_GachaRef->ShardLimit();
    if (cases != Quantity()) SetQuantity(cases);
}

void OwnedGacha::Saved(TextRecord::Fields& text) {
    text(quantity_, m_TotalShards);
    if (text.reads) CalculateQtyAndShards();
}

OwnedGachaReRoll::OwnedGachaReRoll() : OwnedItem(eItemCategory::GACHA_REROLL) {}
OwnedGachaReRoll::OwnedGachaReRoll(const SeasonPass& pass) : OwnedGachaReRoll() {
    m_SeasonPassType = pass.m_eSeasonPassCollectionType;
    m_EndTime = pass.m_EndTime;
    m_PassUniqueID = pass.m_PassUniqueID;
}

void OwnedGachaReRoll::ValidateFromSeasonPassCollection(bool stash) {
    auto pass = Warehouse::Instance().MySeasonPassCollection->GetSeasonPassReference(m_PassUniqueID);
    if (!pass || pass->m_EndTime == m_EndTime) return;
    m_EndTime = pass->m_EndTime;
    if (stash) m_Timer.SetTimeInSeconds(m_EndTime);
}

ItemInfo OwnedGachaReRoll::Info() const {
    ItemInfo info(m_eCategory, Number(m_SeasonPassType), -1, 0, -1);
    info.QuantityMax = MaxQuantity();
    return info;
}

int OwnedGachaReRoll::MaxQuantity() const {
    return SeasonPass::GetInventoryMaxCount(GameVariables::Instance().m_SeasonPassVariable.m_MaxGachaReRollCount);
}

void OwnedGachaReRoll::Saved(TextRecord::Fields& text) {
    text(quantity_, m_Timer.m_TimeInSeconds, m_SeasonPassType, m_EndTime, m_PassUniqueID);
}

void TimedGacha::StartClock() {
    m_Timer.SetTimeInSeconds(GameClock::Seconds() + m_GachaRef->m_TimeInSecond);
    EconomyEvents::OnFreeCaseRuns(m_GachaType, m_GachaRef->m_TimeInSecond);
    SaveChanges::Changed(SaveChanges::MY_PLAYER);
}
TimedGacha::TimedGacha(GachaType type)
    : OwnedItem(eItemCategory::GACHA),
      m_GachaType(type),
      m_GachaRef(Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type)) {}
