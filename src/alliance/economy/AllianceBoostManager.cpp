#include "alliance/economy/AllianceBoostManager.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "alliance/AllianceMessage.h"
#include "alliance/economy/AllianceWallet.h"
#include "config/GameVariables.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/PauseLeft.h"
#include "core/SaveChanges.h"
#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanPerformanceRewards.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_Player.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/QuestCallbackManager.h"
#include "player/items/Boosts.h"
#include "player/items/ItemInventory.h"
#include "player/items/TimedItems.h"
#include "player/items/Warehouse.h"
#include "progression/MapPosition.h"

using Items = AllianceBoostManager::Items;
using eAllianceActivityCustomMessageState::BOOST_STARTED, eAllianceActivityCustomMessageState::MULTIPLIER_STARTED;

static constexpr const char* AllianceBoostDataKey = "BoostItems";

static std::string RewardType() { return std::string(engine::NameOf(eItemCategory::ALLIANCE_POINT_MULTIPLIER)); }

std::int64_t AllianceBoostItem::TimeRemaining() const {
    return std::max<std::int64_t>(0, m_EndTimeStamp - GameClock::Seconds());
}

static Items Lasting(Items items) {
    std::erase_if(items, [](auto& item) { return item.IsExpired(); });
    StableSort(items, {}, &AllianceBoostItem::m_EndTimeStamp);
    return items;
}
static Items ActiveIn(const QV_Clan& clan) {
    const std::string* saved = clan.savedData.Find(AllianceBoostDataKey);
    return saved ? Lasting(engine::FromJson<Items>(*saved).Or({})) : Items();
}
static bool Holds(const Items& items, const std::string& id) {
    return std::ranges::find(items, id, &AllianceBoostItem::m_ID) != items.end();
}

static bool IsMultiplier(const AllianceBoostItem& item) { return item.m_Boost == eAllianceBoostID::NONE; }

Items AllianceBoostManager::Active() {
    Items items = QV_SignedIn::Clan() ? ActiveIn(*QV_SignedIn::Clan()) : Items();
    std::erase_if(items, std::not_fn(IsMultiplier));
    return items;
}
Items AllianceBoostManager::Boosts() {
    Items items = QV_SignedIn::Clan() ? ActiveIn(*QV_SignedIn::Clan()) : Items();
    std::erase_if(items, IsMultiplier);
    return items;
}

Items AllianceBoostManager::Waiting() {
    if (!QV_SignedIn::Clan()) return {};
    Items waiting, active = Active();
    for (auto& reward : QV_SignedIn::Clan()->rewards->GetRewards(RewardType()))
        if (!Holds(active, reward->id))  // another member may have started this multiplier just now
            waiting.push_back(engine::FromJson<AllianceBoostItem>(reward->customData).Or({}));
    return Lasting(std::move(waiting));
}

double AllianceBoostManager::AllianceMultiplier() {
    if (!QV_SignedIn::Clan()) return 1;
    const AllianceEvtScoreConfig& config = GameVariables::Instance().m_AllianceEvtScoreConfig;
    double sum = config.AllianceMultiplierStart + config.AllianceMultiplierIncrease * double(Active().size());
    return std::nearbyint(sum * 100) / 100;
}

std::string AllianceBoostManager::ShownMultiplier() { return FormatText("x{0:0.0#}", AllianceMultiplier()); }

static bool IsFullWith(const Items& active) {
    return std::ranges::count_if(active, IsMultiplier) >=
           GameVariables::Instance().m_allianceData.m_AlliancePointMultiplierMaxLimit;
}
bool AllianceBoostManager::IsFull() { return IsFullWith(Active()); }
bool AllianceBoostManager::MayUse(const AllianceBoostItem& item) {
    return AllianceWallet::MaySpend() || QV_SignedIn::Player()->IsMatched(item.m_UserName);
}

static std::int64_t MultiplierLockSeconds() {
    return GameVariables::Instance().m_allianceData.m_MultiplierReleaseLockTimeinSec;
}

AllianceBoostManager::AllianceBoostManager() {
    QV_Clan::OnSavedDataEvent.Add(this, [this](const QV_Clan&) { Notice(); });
}

static Callback<ClanChange::Outcome> Told(AllianceMessage message, Callback<ClanChange::Outcome> done) {
    return [message, done](ClanChange::Outcome outcome) {
        if (outcome == ClanChange::Written) message.Post();
        done(outcome);
    };
}
static std::string Minutes(double seconds) { return std::to_string(int(seconds) / 60); }

void AllianceBoostManager::TryUseBoostItem(const AllianceBoostItem& item, Callback<ClanChange::Outcome> done) {
    std::string key = QV_ClanPerformanceRewards::GetKey(item.m_ID);
    auto definition =
        Warehouse::Instance().MyAlliancePointMultiplierCollection->GetAlliancePointMultiplierItemsRef(item.m_Subtype1);
    if (!definition || item.IsExpired() || IsFull()) return done(ClanChange::Unneeded);
    QV_AsyncClanData::Instance->Change(
        {.lock = UpdateBoostItems,
         .keys = {AllianceBoostDataKey, key},
         .change =
             [=](const QV_Clan& clan, TextMap& data) {
                 if (!clan.savedData.contains(key)) return;
                 Items active = ActiveIn(clan);
                 if (IsFullWith(active)) return;  // another member has started a multiplier, and no more may run now
                 active.push_back(item);
                 active.back().m_EndTimeStamp = GameClock::Seconds() + definition->m_ValidActiveTimeValue;
                 data[AllianceBoostDataKey] = engine::PrintJson(active), data[key] = "";
             },
         .done = Told({MULTIPLIER_STARTED, "", {Minutes(definition->m_ValidActiveTimeValue)}}, std::move(done)),
         .seconds = MultiplierLockSeconds()});
}

// Alliance boosts work only in the alliance's fights.
static AllianceBoostBase::List InFights() {
    AllianceBoostBase::List boosts;
    if (!IsForAlliance(MapPosition::Mode())) return boosts;
    for (const AllianceBoostItem& item : AllianceBoostManager::Boosts())
        if (auto boost = Warehouse::Instance().AllianceBoostMasterCollection->GetBoostByKey(item.m_Boost))
            boosts.push_back(boost);
    return boosts;
}
static const bool toldOfBoosts = (AllianceBoostBase::InFights = &InFights, true);

Currency AllianceBoostManager::PriceOf(const AllianceBoostBase& boost) {
    return Currency(boost.m_CostType, boost.m_CostAmount);
}

// Whether a new boost would replace the other one. Alliance boosts have types with the same numbers as the player's own
// boosts, so the same rules are used.
static bool HaveSameEffect(const AllianceBoostItem& other, eAllianceBoostID boost) {
    auto typeOf = [](eAllianceBoostID id) {
        return eBoostType(Number(Warehouse::Instance().AllianceBoostMasterCollection->GetBoostTypeByKey(id)));
    };
    return !IsMultiplier(other) &&
           std::ranges::count(ItemInventory::GetBoostTypesOverridden(typeOf(boost)), typeOf(other.m_Boost)) > 0;
}
Items AllianceBoostManager::EndedBy(const AllianceBoostBase& boost) {
    Items ended = Boosts();
    std::erase_if(ended, [&](auto& other) { return !HaveSameEffect(other, boost.m_eAllianceBoostID); });
    return ended;
}

void AllianceBoostManager::BuyBoost(const AllianceBoostBase& boost, const Items& ended,
                                    Callback<ClanChange::Outcome> done) {
    AllianceBoostItem item{.m_ID = NewGuid(),
                           .m_UserName = QV_SignedIn::userName,
                           .m_DisplayName = PlayerNames::GetUserName(),
                           .m_Boost = boost.m_eAllianceBoostID,
                           .m_EndTimeStamp = GameClock::Seconds() + std::int64_t(boost.m_ActiveDuration)};
    auto counted = [done = std::move(done)](ClanChange::Outcome outcome) {
        if (outcome == ClanChange::Written)
            QuestCallbackManager::Instance().m_OnUseItem(eItemCategory::ALLIANCE_BOOSTS, 1);
        done(outcome);
    };
    AllianceWallet::AttemptDebit(
        {PriceOf(boost)},
        {.lock = UpdateBoostItems,
         .keys = {AllianceBoostDataKey},
         .change =
             [item, ended](const QV_Clan& clan, TextMap& data) {
                 Items active = ActiveIn(clan);
                 auto isSuch = [&](auto& other) { return HaveSameEffect(other, item.m_Boost); };
                 auto isNew = [&](auto& other) { return isSuch(other) && !Holds(ended, other.m_ID); };
                 if (std::ranges::any_of(active, isNew)) return;  // another leader has just bought such a boost
                 std::erase_if(active, isSuch);
                 active.push_back(item);
                 data[AllianceBoostDataKey] = engine::PrintJson(active);
             },
         .done = Told(
             {BOOST_STARTED, "", {std::to_string(Number(boost.m_eAllianceBoostID)), Minutes(boost.m_ActiveDuration)}},
             std::move(counted)),
         .seconds = MultiplierLockSeconds()});
}

static constexpr std::int64_t HandOverPause = 30;  // seconds until the next try after a failure

// Gives a multiplier that the player has earned to the alliance. The player keeps it until it is known to have arrived.
// The lock is also needed to start a multiplier, so no member can start this one while the game checks whether it has
// arrived.
void AllianceBoostManager::HandOver(const OwnedAlliancePointMultiplierItem& earned) {
    AllianceBoostItem item{.m_ID = earned.m_ID,
                           .m_UserName = QV_SignedIn::userName,
                           .m_DisplayName = PlayerNames::GetUserName(),
                           .m_Subtype1 = earned.m_eAlliancePointMultiplierItemType,
                           .m_EndTimeStamp = earned.m_InventoryTimer.TimeInSeconds()};
    std::string key = QV_ClanPerformanceRewards::GetKey(item.m_ID);
    std::string packed = QV_ClanReward(item.m_ID, engine::PrintJson(item), RewardType(), item.m_EndTimeStamp).Pack();
    isHandingOver_ = true;
    QV_AsyncClanData::Instance->Change(
        {.lock = UpdateBoostItems,
         .keys = {AllianceBoostDataKey, key},
         .change =
             [=](const QV_Clan& clan, TextMap& data) {
                 if (!clan.savedData.contains(key) && !Holds(ActiveIn(clan), item.m_ID)) data[key] = packed;
             },
         .done = {this,
                  [this, id = item.m_ID](ClanChange::Outcome outcome) {
                      isHandingOver_ = false;
                      if (outcome != ClanChange::Written && outcome != ClanChange::Unneeded) {
                          nextTry_ = GameClock::Seconds() + HandOverPause;
                          return;
                      }
                      std::erase_if(
                          PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_OwnedAlliancePointMultiplierItem,
                          [&](auto& held) { return held->m_ID == id; });
                      SaveChanges::Changed(SaveChanges::MY_PLAYER);
                  }},
         .seconds = MultiplierLockSeconds()});
}

void AllianceBoostManager::RefreshBoostItems() { AskService(GetClanSavedData::Own({AllianceBoostDataKey})); }

void AllianceBoostManager::Notice() {
    std::vector<std::string> all;
    for (const Items& items : {Active(), Boosts(), Waiting()}) {
        for (const AllianceBoostItem& item : items) all.push_back(item.m_ID);
        all.emplace_back();  // separates the lists, because a move from one to another is a change
    }
    if (std::exchange(known_, all) != all) OnMultiplierChanged();
}

void AllianceBoostManager::Update() {
    AllianceWallet::Instance->parcels.Update();
    Notice();
    auto& earned = PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_OwnedAlliancePointMultiplierItem;
    if (QV_SignedIn::Clan() && !isHandingOver_ && !earned.empty() && PauseLeft(nextTry_, HandOverPause) == 0)
        HandOver(*earned.front());
}
