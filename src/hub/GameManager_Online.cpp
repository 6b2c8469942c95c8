#include "alliance/AllianceManager.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanCalls.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Session.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncNotices.h"
#include "player/PlayerData.h"
#include "player/items/XpLevels.h"
#include "progression/events/EventManager.h"
#include "save/PlayerSaveData.h"
#include "ui/events/PanelConnectingEvents.h"

void GameManager::BecomeAccount() {
    IsLocalProfile = false;
    BeginOnlineSession();
    m_saveData->Save(SaveTo::ServiceNow);
}

void GameManager::BeginOnlineSession() {
    if (!QV_AsyncNotices::Instance->IsPollNotificationsActive) QV_AsyncNotices::Instance->StartPollingNotifications();
    AskService(
        // Sessions are fights against other players, and include their attacks on the defence team.
        GetSessions{.user = QV_SignedIn::Me(), .limit = 50});
    // The answer updates a profile score, from which other players learn that the player wants no invitations.
    if (!m_allianceManager->ReceiveInvites()) AskService(GetPendingClanInvites{QV_SignedIn::Me()});
    bool isSpender = m_playerData->m_XpLevels->GetCurrentXpLevel() >= GameVariables::Instance().VersusUnlockLevel;
    if (isSpender && m_playerData->m_totalAmountSpent > QV_SignedIn::Player()->profileScores->x12)
        SendProfileScores({{"x12", engine::NumberText(m_playerData->m_totalAmountSpent)}});
}

// A player with friends can use the chat at any level.
bool GameManager::CanJoinChatServer() const {
    if (!QV_SignedIn::IsInitialized() || !PlayerNames::IsNoTGuest()) return false;
    int level = m_playerData->m_XpLevels->GetCurrentXpLevel();
    const GameVariables& values = GameVariables::Instance();
    return level >= values.AllianceUnlockLevel || level >= values.VersusUnlockLevel ||
           AllianceManager::HasViewedAlliance() || !QV_Friends::Own().friendList.empty();
}

// Does nothing while an answer is pending, or shortly after one.
void GameManager::CheckForNewEvents(bool bStartedOnly) {
    std::int64_t& answeredAt = m_eventManager->answeredAt;
    if (answeredAt < 1 || GameClock::Seconds() - GameClock::Past(answeredAt) <= m_EventsRefreshIntervalSec) return;
    answeredAt = -1;
    QV_AsyncLeagues::Instance->Refresh(bStartedOnly ? QV_LeagueStatus::Started : QV_LeagueStatus::UpComing);
    PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_FETCH"));
}
