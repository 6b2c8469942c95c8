#include "alliance/AllianceManager.h"
#include "app/GameManager.h"
#include "characters/PlayerInventory.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "economy/EconomyEvents.h"
#include "economy/Gacha.h"
#include "economy/InboxMessage.h"
#include "economy/ItemInventory.h"
#include "economy/OwnedGacha.h"
#include "economy/PlayerWallet.h"
#include "economy/XpLevels.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Session.h"
#include "online/records/ScoreCalls.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"
#include "progression/events/EventManager.h"
#include "save/PlayerData.h"
#include "save/PlayerSaveData.h"
#include "ui/events/PanelConnectingEvents.h"

// ---- what the login brings with it ----

void GameManager::BecomeAccount() {
    IsLocalProfile = false;
    BeginOnlineSession();
    m_saveData->Save(SaveTo::ServiceNow);
}

void GameManager::BeginOnlineSession() {
    if (!QV_AsyncNotices::Instance->IsPollNotificationsActive) QV_AsyncNotices::Instance->StartPollingNotifications();
    AskService(
        GetSessions{.user = QV_SignedIn::Me(), .limit = 50});  // who has fought against the player's line of defence
    bool isSpender = m_playerData->m_XpLevels->GetCurrentXpLevel() >= GameVariables::Instance().VersusUnlockLevel;
    if (isSpender && m_playerData->m_totalAmountSpent > QV_SignedIn::Player()->profileScores->x12)
        SendProfileScores({{"x12", engine::NumberText(m_playerData->m_totalAmountSpent)}});
}

// ---- gates ----

bool GameManager::CanJoinChatServer() const {
    if (!QV_SignedIn::IsInitialized() || !AsyncGameManager::IsNoTGuest()) return false;
    int level = m_playerData->m_XpLevels->GetCurrentXpLevel();
    const GameVariables& values = GameVariables::Instance();
    return level >= values.AllianceUnlockLevel || level >= values.VersusUnlockLevel ||
           AllianceManager::HasViewedAlliance() || !QV_Friends::Own().friendList.empty();
}

// Not while an answer is awaited, and not again soon after one.
void GameManager::CheckForNewEvents(bool bStartedOnly) {
    std::int64_t& answeredAt = m_eventManager->answeredAt;
    if (answeredAt < 1 || GameClock::Seconds() - GameClock::Past(answeredAt) <= m_EventsRefreshIntervalSec) return;
    answeredAt = -1;
    QV_AsyncLeagues::Instance->Refresh(bStartedOnly ? QV_LeagueStatus::Started : QV_LeagueStatus::UpComing);
    PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_FETCH"));
}

// ---- conversions, switched on by the makers ----

namespace {

std::string CaseName(GachaType type) { return Localize("k_LOOT_" + std::string(NameOf(type))); }

}  // namespace

// Shards beyond a case's last full set become premium ones.
void GameManager::ConvertGachaShardsToPremiuimShards() {
    ItemInventory& items = *m_playerData->m_PlayerInventory->m_ItemsInventory;
    int premiumInAll = 0;
    for (auto& [type, owned] : items.m_OwnedGachaInventory) {
        const Gacha& loot = *owned->m_GachaRef;
        if (!loot.m_IsShardGacha || !loot.m_ConvertToPremium) continue;
        int kept = loot.m_MaxShardLimit < 1 ? 0 : owned->m_TotalShards / loot.m_MaxShardLimit * loot.m_MaxShardLimit;
        int extra = owned->m_TotalShards - kept;
        if (extra < 1) continue;
        owned->m_TotalShards -= extra, owned->CalculateQtyAndShards();
        int premium = int(loot.m_ConvertPremiumValue * float(extra));
        premiumInAll += premium;
        EconomyEvents::OnShardsConverted({type, extra, std::string(NameOf(GachaType::PREMIUM_SHARDS)), premium});
        InboxMessage::Push(Localize("k_LOOT_KEYS_CONVERSION_TITLE"),
                           Localize("k_LOOT_KEYS_CONVERSION_MSG", extra, CaseName(type), premium,
                                    CaseName(GachaType::PREMIUM_SHARDS)));
    }
    if (premiumInAll > 0) items.AddGachaShards(GachaType::PREMIUM_SHARDS, premiumInAll);
}

void GameManager::ConvertGachaShardsToGachaSharedKeys() {
    ItemInventory& items = *m_playerData->m_PlayerInventory->m_ItemsInventory;
    for (auto& [type, owned] : items.m_OwnedGachaInventory) {
        const Gacha& loot = *owned->m_GachaRef;
        int total = loot.m_IsShardGacha && loot.m_ConvertToSharedKeys ? std::exchange(owned->m_TotalShards, 0) : 0;
        if (total < 1) continue;
        owned->CalculateQtyAndShards();
        int keys = int(loot.m_ConvertSharedKeyValue * float(total));
        items.AddGachaSharedKeys(loot.m_ConvertToSharedKeyType, keys);
        EconomyEvents::OnShardsConverted({type, total, std::string(NameOf(loot.m_ConvertToSharedKeyType)), keys, true});
        std::string keyName = Localize("k_SHARED_KEYS_" + std::string(NameOf(loot.m_ConvertToSharedKeyType)));
        InboxMessage::Push(Localize("k_LOOT_KEYS_TO_SHARED_KEYS_CONV_TITLE"),
                           Localize("k_LOOT_KEYS_TO_SHARED_KEYS_CONV_MSG", total, CaseName(type), keys, keyName));
    }
}
