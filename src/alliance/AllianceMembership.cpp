#include "alliance/AllianceMembership.h"

#include <algorithm>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceRating.h"
#include "alliance/AllianceSeason.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/war/AllianceWarManager.h"
#include "config/ClanRulesData.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/PauseLeft.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/clan/QV_ClansLeft.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/InboxMessage.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/AllianceSeasonRecord.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"

static std::int64_t SecondsAway() { return ClanRulesData::Instance().join_restriction_old_clan_sec; }
std::int64_t AllianceMembership::HoursAway() { return (SecondsAway() + 3599) / 3600; }
std::int64_t AllianceMembership::SecondsUntilReturn(std::int64_t left) {
    return left > 0 ? PauseLeft(left + SecondsAway(), SecondsAway()) : 0;
}
std::int64_t AllianceMembership::SecondsUntilReturn(const QV_Clan& clan) {
    const Ptr<QV_ClansLeft>& known = QV_SignedIn::Player()->clansLeftData;
    return SecondsUntilReturn(known ? known->ClanLeftTimestamp(clan.id) : 0);
}

bool AllianceMembership::Leads() {
    if (!AllianceManager::IsInAlliance() || !GameSwitches::Now().AllianceModeValid()) return false;
    ::ClanRole role = QV_SignedIn::Player()->clanRole;
    return role == ::ClanRole::owner || role == ::ClanRole::co_leader;
}

bool AllianceMembership::MayReturnTo(const QV_Clan& clan) { return SecondsUntilReturn(clan) <= 0; }
Ptr<QV_User> AllianceMembership::Heir(const QV_Clan& clan) {
    Ptr<QV_User> heir;
    for (auto& member : clan.members)
        if (!member->IsMatched(QV_SignedIn::userName) &&
            (!heir || AllianceRating::LoyaltyOf(*member) > AllianceRating::LoyaltyOf(*heir)))
            heir = member;
    return heir;
}

::ClanRole AllianceMembership::Above(::ClanRole role) {
    return role == ::ClanRole::rookie ? ::ClanRole::member : role == ::ClanRole::member ? ::ClanRole::co_leader : role;
}
::ClanRole AllianceMembership::Below(::ClanRole role) {
    return role == ::ClanRole::co_leader ? ::ClanRole::member : role == ::ClanRole::member ? ::ClanRole::rookie : role;
}

Ptr<EventData> AllianceMembership::HoldingDuel() {
    Ptr<EventData> duel = AllianceSeason::Duel();
    const bool holds = duel && PlayerProgressionData::Instance->m_AllianceSeasonData->HasPointsIn(duel->LeagueID());
    return holds ? duel : nullptr;
}

// Whether a player who leaves the alliance now may join it again before `end`. Nobody can return to a dissolved one.
static bool CanBeBackBy(std::int64_t end, bool isDissolved) {
    return !isDissolved && GameClock::Seconds() + SecondsAway() < end;
}

// A warning for a player who wants to leave the alliance: the share of this event's prize would be lost, unless the
// player can return in time. Empty if the player has no share.
static std::string LostPlace(const EventData& event, bool isDissolved) {
    const std::int64_t last = event.LastArrival();
    const bool isPaid = PlayerProgressionData::Instance->m_AllianceSeasonData->HasHelped(*event.league) &&
                        QV_SignedIn::Player()->clanJoinedTimeStamp <= last;
    if (!isPaid) return "";
    const std::string& name = event.league->name;
    return " " + (CanBeBackBy(last, isDissolved) ? Localize("k_ALLIANCE_LEAVE_PLACE_BACK", name,
                                                            QVAsyncTimer::ToldTime(last - GameClock::Seconds()))
                                                 : Localize("k_ALLIANCE_LEAVE_PLACE", name));
}

// A warning for a player who wants to leave the alliance: of the current set, only what is captured by now would be
// rewarded.
static std::string ShareOfSet(const Ptr<EventData>& event) {
    const auto* record = AllianceEventProgressionData::Of(event);
    const EventSetData* set = record ? record->ActiveEventSet() : nullptr;
    return set && record->HasScoredIn(*set) ? " " + Localize("k_ALLIANCE_LEAVE_SET", event->league->name) : "";
}

// A warning about what leaving the alliance costs the player in a running war.
static std::string LostInWar(bool isDissolved) {
    const AllianceWarManager& war = *AllianceWarManager::Instance;
    if (!war.CanAttack()) return "";
    const bool hasWon = std::ranges::count(war.MapData.Places, QV_SignedIn::userName, &WarPlace::CapturedBy) > 0;
    if (!hasWon && !war.GetActiveMemberInfo(QV_SignedIn::userName)) return "";
    return " " + Localize(isDissolved ? "k_WAR_LEAVE_PRIZE" : "k_WAR_LEAVE_PRIZE_BACK") +
           (hasWon ? " " + Localize("k_WAR_LEAVE") : "");
}

std::string AllianceMembership::WhatIsLost(bool isDissolved) {
    std::string lost;
    for (eGameMode mode : {eGameMode::ALLIANCE_SEASONS, eGameMode::ALLIANCE_EVENT})
        for (auto& event : EventManager::Instance->GetEvents(mode, QV_LeagueStatus::Started))
            lost += LostPlace(*event, isDissolved) + ShareOfSet(event);
    return lost + LostInWar(isDissolved);
}

std::string AllianceMembership::InvitationTo(const QV_Clan& clan) {
    const auto& invites = QV_SignedIn::Player()->clanInvites;
    Ptr<QV_ClanInvite> open = invites && InboxMessage::TakesInvites() ? invites->OpenFrom(clan.id) : nullptr;
    return open ? open->inviteID : "";
}

// A member of another alliance can be invited, too, but a bot only if it has no alliance.
bool AllianceMembership::MayInvite(const QV_User& user) {
    const bool couldCome = !user.HasJoinedClan() || (!user.bIsBot && !user.IsJoinedToClan(QV_SignedIn::ClanId()));
    return Leads() && InboxMessage::TakesInvites() && !user.IsAbandoned() && couldCome;
}

bool AllianceMembership::HasInvited(const std::string& userName) {
    return !QV_SignedIn::Clan()->requests->OpenFrom(userName) &&
           !AllianceManager::Instance->GetAddInviteValid(userName);
}
