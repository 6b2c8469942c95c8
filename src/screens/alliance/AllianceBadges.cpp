#include "screens/alliance/AllianceBadges.h"

#include <algorithm>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceMembership.h"
#include "alliance/AllianceSeason.h"
#include "alliance/AllianceTexts.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/war/AllianceWarManager.h"
#include "config/inbox/Reward.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncChat.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/InboxMessage.h"
#include "player/items/XpLevels.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"

static constexpr const char* SeenUntil = "WishesSeenUntil";

static Ptr<QV_ChatChannel> Room(QV_ChatChannel::ChannelType room) {
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    return chat ? chat->GetChannel(room) : nullptr;
}
static int Unread(QV_ChatChannel::ChannelType room) {
    Ptr<QV_ChatChannel> channel = Room(room);
    return channel ? channel->NewMessagesCount() : 0;
}

// Unread chat texts of bots. They need no badge, because nobody waits for an answer.
static int UnreadOfMachines() {
    Ptr<QV_ChatChannel> channel = Room(QV_ChatChannel::ChannelType::Clan);
    return !channel ? 0 : int(std::ranges::count_if(channel->messages, [](auto& message) {
        return message->bIsNew && MachineSign::IsOn(message->fromName);
    }));
}

// Requests for items that the player can give and hasn't seen in the chat. Those of bots don't count.
static int NewWishes() {
    Ptr<QV_Clan> clan = QV_SignedIn::isPlayerValid() ? QV_SignedIn::Clan() : nullptr;
    if (!clan) return 0;
    return int(std::ranges::count_if(clan->activities->Activities(), [](auto& news) {
        return news->request && news->request->CanDonate() && !MachineSign::IsOn(news->request->user->userName) &&
               news->creationTimeStamp > GameClock::Past(ParseLong(Settings::GetText(SeenUntil))) &&
               !AllianceTexts::HasEnded(*news);
    }));
}
void AllianceBadges::SeeWishes() { Settings::SetText(SeenUntil, NumberText(GameClock::Seconds())); }

int AllianceBadges::Texts() { return Unread(QV_ChatChannel::ChannelType::Clan) - UnreadOfMachines() + NewWishes(); }
int AllianceBadges::Invites() {
    return int(std::ranges::count_if(InboxMessage::All(), [](auto& message) {
        return message.m_isInvite && !message.m_RefRewardMsg->IsRewardVisited();
    }));
}
int AllianceBadges::Private() { return Unread(QV_ChatChannel::ChannelType::UserToUser); }
int AllianceBadges::Events() {
    if (!AllianceManager::IsInAlliance() || !XpLevels::IsModeOpen(eGameMode::ALLIANCE_EVENT)) return 0;
    if (!AllianceSeason::Active()) return 0;  // without a season, the alliance's events aren't shown either
    const EventManager& events = *EventManager::Instance;
    List<EventData> entered = events.GetEvents(eGameMode::ALLIANCE_EVENT, QV_LeagueStatus::Started, true);
    auto waits = [](auto& event) {
        auto* record = AllianceEventProgressionData::Of(event);
        return record && (record->MayOpenSet() || record->MayJoinGroup());
    };
    return int(events.GetNonPlayedEvents(eGameMode::ALLIANCE_EVENT, 60).size() + std::ranges::count_if(entered, waits));
}

int AllianceBadges::Multipliers() {
    return int(std::ranges::count_if(AllianceBoostManager::Waiting(), &AllianceBoostManager::MayUse));
}

int AllianceBadges::All() {
    if (!XpLevels::IsModeOpen(eGameMode::ALLIANCE_EVENT)) return 0;
    if (!AllianceManager::IsInAlliance()) return Private() + Invites();
    return Texts() + Private() + Requests() + Events() + (War() ? 1 : 0);
}

int AllianceBadges::War() {
    const AllianceWarManager& war = *AllianceWarManager::Instance;
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::ALLIANCE_WAR);
    bool waits = (war.CanParticipate() && !war.IsEnlisted()) ||
                 (war.CanPerformDefence() && !war.GetActiveMemberInfo(QV_SignedIn::userName)) ||
                 (war.CanAttack() && !war.MapData.IsAllTaken() && energy->EnergyFactor() >= 1);
    return waits ? -1 : 0;
}

int AllianceBadges::Requests() {
    Ptr<QV_Clan> clan = AllianceMembership::Leads() ? QV_SignedIn::Clan() : nullptr;
    return clan ? int(std::ranges::count_if(clan->requests->requestList,
                                            [](auto& request) { return request->IsOpen(); }))
                : 0;
}
