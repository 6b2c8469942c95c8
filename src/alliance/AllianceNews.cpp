/*
 * Turns alliance activities into banners for the player, and tells the alliance what the player
 * does. The constructor subscribes to game events: robot finds, rank-ups, event entries and name
 * changes become posted messages, while received activities go through OnActivities. That method
 * filters by time, raises OnOwnNews for news about the player, and queues what Tell puts into
 * words. Tell and the queued banner's condition both ask IsOver, because news can become outdated
 * while it waits. The time of the newest activity handled is kept in PlayerData, so the same news
 * doesn't return.
 */
#include "alliance/AllianceNews.h"

#include <algorithm>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceMessage.h"
#include "alliance/AllianceTexts.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/war/AllianceWarManager.h"
#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/PlayerData.h"
#include "player/QuestCallbackManager.h"
#include "player/items/EconomyEvents.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "robots/SquadInfo.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelNotificationEvents.h"

static constexpr float ShownSeconds = 1.75f;
static std::string NameOf(const Ptr<QV_User>& user) {
    return user ? MachineSign::NameOf(user->userName, PlayerNames::GetUserName(*user)) : "";
}
static bool IsPlayer(const Ptr<QV_User>& user) { return user && user->IsMatched(QV_AsyncMultiplayer::userName); }

AllianceNews::AllianceNews() {
    EconomyEvents::OnRobotFound.Add(this, [](const SquadInfo& robot) { TellOf(robot); });
    ClanActivityManager::OnClanActivitiesReceived.Add(this, [this](const QV_ClanActivities::News& news) {
        OnActivities(news.added);
        // A batch of activities is also what prompts the check for event phases to announce. An
        // empty batch does so too, since OnActivities only returns early from itself.
        AnnounceEvents();
    });
    PanelMenuEventsEvents::OnEventEntered.Add(this, [](const EventData& event, bool isIn) {
        // Entering posts news for co-op events, and for alliance events that aren't sets; leaving
        // posts nothing.
        bool isForAll = event.IsCoopBased() || (event.mode == eGameMode::ALLIANCE_EVENT && !event.IsAllianceEventSet());
        if (isIn && !event.IsPaidOnce && isForAll && AllianceManager::IsInAlliance())
            AllianceMessage{eAllianceActivityCustomMessageState::EVENT_JOINED, event.LeagueID(), {event.league->name}}
                .Post();
    });
    QV_AsyncMultiplayer::OnUpdateUserNameSuccessEvent.Add(this, [](auto&, const std::string& before, auto&&...) {
        if (AllianceManager::IsInAlliance())
            AllianceMessage{eAllianceActivityCustomMessageState::RENAMED, "", {before}}.Post();
    });
    QuestCallbackManager::Instance().m_OnRankUp.Add(
        this, [](eCharacterNames name, eRarity rarity, auto, auto, int rank) {
            TellOf({name, rarity}, rank + 1);  // players see ranks counted from 1
        });
}

void AllianceNews::TellOf(const SquadInfo& robot, int rank) {
    if (AllianceManager::IsInAlliance() && robot.Rarity >= eRarity::STAR_3)
        AllianceTexts::OfRobot(robot, rank, QV_AsyncMultiplayer::Instance->player->name).Post();
}

static const char* TagOf(const QV_ClanActivity& activity) {
    using enum eAllianceActivityCustomMessageState;
    if (activity.activityType != ActivityType::CLAN_CUSTOM_MSG) return "Alliance";
    // The tag alone holds the kind, so the text is left empty. Season phases and other states not
    // listed here fall back to the general tag.
    switch (AllianceMessage::Read(activity.tag, "").state) {
        case NORMAL_EVENT_START:
        case NORMAL_EVENT_HALF:
        case NORMAL_EVENT_END_SOON:
        case LINK_NODE_REMOVED:
        case TARGET_BEATEN:
        case DUEL_OVER:
            return "AllianceEvent";
        case WAR_ENLISTED:
        case WAR_CALLED_OFF:
        case WAR_RIVAL:
        case WAR_BATTLE:
        case WAR_MAP:
        case WAR_OVER:
            return "AllianceWar";
        default:
            return "Alliance";
    }
}

// Whether the player has finished this round of the map, and so has read there that the shared opponent is beaten.
static bool IsBehindPlayer(const AllianceMessage& target) {
    const auto* map = AllianceEventProgressionData::Of(EventManager::Instance->GetEventWRTLeagueID(target.league));
    // Field 1 selects the count and field 2 is the round to exceed: with 2 stored there, the news
    // is dropped from 3 completions on. Without a record of the map it stays.
    return map && map->GetCompletions(ParseInt(target[1], 0)) > ParseInt(target[2], 0);
}

static bool HasSeenEnd(const std::string& duel) {
    Ptr<EventData> event = EventManager::Instance->GetEventWRTLeagueID(duel);
    // An event that can't be found gives false, so the news is still shown.
    return event && event->allianceRivalData && event->allianceRivalData->isEndTold;
}

// Whether the player has read on the set's map that the set is over.
static bool HasSeenEndOfSet(const QV_ClanActivity& end) {
    const auto* map = AllianceEventProgressionData::Of(EventManager::Instance->GetEventWRTLeagueID(end.tag));
    // If the set ended after the last end that the player has read, this is false, so the end of a
    // following set is still told.
    return map && GameClock::Past(map->lastEndTold) >= end.creationTimeStamp;
}

static bool IsOver(const QV_ClanActivity& activity) {
    if (AllianceTexts::HasEnded(activity)) return true;
    using enum ActivityType;
    if (activity.activityType == CLAN_EVENT_END) return HasSeenEndOfSet(activity);
    using State = eAllianceActivityCustomMessageState;
    // Other activity types get an empty message, whose state matches none of the kinds checked
    // below.
    const AllianceMessage message = activity.activityType == CLAN_CUSTOM_MSG
                                        ? AllianceMessage::Read(activity.tag, activity.message)
                                        : AllianceMessage();
    if (message.state == State::TARGET_BEATEN) return IsBehindPlayer(message);
    if (message.state == State::DUEL_OVER) return HasSeenEnd(message.league);
    // Enlisting is outdated once the alliance is no longer enlisted, and calling off once it is
    // enlisted again.
    if (message.state == State::WAR_ENLISTED || message.state == State::WAR_CALLED_OFF)
        return AllianceWarManager::HasEnlisted(message.league) != (message.state == State::WAR_ENLISTED);
    constexpr ActivityType ofRoles[] = {CLAN_MEMBER_PROMOTED, CLAN_MEMBER_DEMOTED, CLAN_OWNERSHIP_TRANSFER};
    Ptr<QV_Clan> clan = QV_AsyncMultiplayer::Instance->Clan();
    auto member = clan && activity.about ? clan->GetMember(activity.about->userName) : nullptr;
    // If a member was promoted and then demoted, the promotion no longer matches the current role
    // and is dropped. For somebody who is no longer a member this gives false.
    return member && std::ranges::count(ofRoles, activity.activityType) && member->clanRole != activity.role;
}

// Shows news as banners, but none from before the player joined the alliance, or that were shown before. News from
// before the player signed in, or older than 15 minutes, are shown only if they are about the player.
void AllianceNews::OnActivities(List<QV_ClanActivity> activities) {
    if (activities.empty() || !PlayerData::Instance || !QV_AsyncMultiplayer::IsInitialized()) return;
    auto& viewed = PlayerData::Instance->m_lastAllianceActivityViewed;
    const QV_Player& player = *QV_AsyncMultiplayer::Instance->player;
    constexpr std::int64_t Fresh = 15 * 60;
    // With the clock at 10000, a sign-in at 9500 makes `away` 9500, and one at 2000 makes it 10000
    // - 900 = 9100. `since` must be worked out before `viewed` is overwritten below, or the whole
    // batch would count as seen.
    std::int64_t since = std::max(player.clanJoinedTimeStamp, GameClock::Past(std::int64_t(viewed))),
                 away = std::max(player.loggedInOn, GameClock::Seconds() - Fresh);
    // Oldest first, so that banners are queued in order and back() is the newest; activities of
    // the same second keep their order.
    StableSort(activities, {}, [](auto& activity) { return activity->creationTimeStamp; });
    // Set before the loop, so news that is skipped or has no text counts as viewed too. The max
    // keeps the mark from falling behind `since` when the batch holds only old news.
    viewed = std::uint64_t(std::max(since, activities.back()->creationTimeStamp));
    for (auto& activity : activities) {
        bool isMissed = activity->creationTimeStamp <= away;
        // An activity from exactly the second of `since` counts as seen.
        if (activity->creationTimeStamp <= since || (isMissed && !activity->IsMine)) continue;
        // Raised apart from the banner, because Tell returns no text for some of it, such as the
        // player's own joining, leaving or removal.
        if (activity->IsMine) OnOwnNews(*activity);
        if (std::string text = Tell(*activity); !text.empty())
            PanelNotificationEvents::AddMessage(
                TagOf(*activity), text, ShownSeconds, 0, [activity, clan = QV_SignedIn::ClanId()] {
                    // The captured clan id is that of the moment of queuing, so the condition
                    // fails after a change of alliance, and also once the activity is read or
                    // outdated.
                    return clan == QV_SignedIn::ClanId() && !activity->isRead && !IsOver(*activity);
                });
    }
}

// Whether news is shown as a banner. News about single members and the player's own are left to the alliance's page:
// somebody is always fighting, or finding or upgrading a robot.
static bool IsForAll(const QV_ClanActivity& activity) {
    using enum eAllianceActivityCustomMessageState;
    const auto state = AllianceMessage::Read(activity.tag, "").state;
    // The range relies on the order of the enum: the six event and season phases must stay
    // together, and a state inserted between them would count as nobody's deed.
    const bool isNobodysDeed = (state >= NORMAL_EVENT_START && state <= SEASON_EVENT_END_SOON) || state == WAR_RIVAL ||
                               state == WAR_BATTLE || state == DUEL_OVER;
    // Phases are posted by the game of whichever member notices them first, so having created the
    // activity must not hide them from that player.
    return isNobodysDeed || !(activity.IsCreatedByMe() || AllianceMessage::IsOfOne(state));
}

// Players know what they have done themselves. But when somebody accepts an invitation, that is news to the player who
// has sent it.
static bool IsPlayersDeed(const QV_ClanActivity& activity) {
    bool isInvited = activity.activityType == ActivityType::CLAN_JOINED && activity.about &&
                     AllianceManager::Instance->RemembersInvite(activity.about->userName);
    return IsPlayer(activity.by) && !isInvited;
}

std::string AllianceNews::Tell(const QV_ClanActivity& activity) {
    if (IsOver(activity) || IsPlayersDeed(activity)) return "";
    bool mine = activity.IsMine;
    std::string who = NameOf(activity.about), role = AllianceTexts::Role(activity.role);
    switch (activity.activityType) {
        case ActivityType::CLAN_JOINED:
            return mine ? "" : Localize("k_DD_JOINALLIANCE", who);
        case ActivityType::CLAN_LEFT:
            return mine ? "" : Localize("k_DD_LEFTALLIANCE", who);
        case ActivityType::CLAN_MEMBER_PROMOTED:
            return mine ? Localize("k_DD_PROMOTED_YOU", role) : Localize("k_DD_PROMOTED", who, role);
        case ActivityType::CLAN_MEMBER_DEMOTED:
            return mine ? Localize("k_DD_DEMOTED_YOU", role) : Localize("k_DD_DEMOTED", who, role);
        case ActivityType::CLAN_OWNERSHIP_TRANSFER:
            if (mine) return Localize("k_DD_ALLIANCEOWNERSHIP_YOU", QV_AsyncMultiplayer::Instance->Clan()->name);
            return Localize("k_DD_ALLIANCEOWNERSHIP", who);
        case ActivityType::CLAN_MEMBER_REMOVED:
            return mine ? "" : Localize("k_DD_KICKED", who, NameOf(activity.by));
        case ActivityType::CLAN_EVENT_START:
            // The activity's message is already the full text; whoever started the event gets no
            // banner.
            return activity.IsCreatedByMe() ? "" : activity.message;
        case ActivityType::CLAN_EVENT_END:  // sets end by themselves, so every member is told
            return activity.message;
        case ActivityType::CLAN_INFO_UPDATED:
            return activity.IsCreatedByMe()
                       ? ""
                       : Localize("k_DD_ALLIANCE_INFO_UPDATED", QV_AsyncMultiplayer::Instance->Clan()->name);
        case ActivityType::CLAN_CUSTOM_MSG:
            return IsForAll(activity) ? AllianceTexts::Activity(activity) : "";
        default:
            return "";
    }
}
