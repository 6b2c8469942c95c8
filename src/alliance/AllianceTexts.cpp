#include "alliance/AllianceTexts.h"

#include <algorithm>
#include <set>

#include "alliance/AllianceSeason.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/war/AllianceWarManager.h"
#include "alliance/war/WarRecords.h"
#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_League.h"
#include "online/records/QV_User.h"
#include "player/items/Boosts.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/OpponentData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "robots/SquadInfo.h"

std::string AllianceTexts::Role(ClanRole role, bool plural) {
    static constexpr const char* keys[] = {"", "LEADER", "CO_LEADER", "MEMBER", "ROOKIE"};
    if (role <= ClanRole::none || role >= ClanRole::max) role = ClanRole::member;
    return Localize(std::string("k_ALLIANCE_AL_ROLE_") + keys[Number(role)] + (plural ? "_PLURAL" : ""));
}

std::string AllianceTexts::RoleSprite(ClanRole role) {
    return role == ClanRole::owner ? "RankGold" : role == ClanRole::co_leader ? "RankSilver" : "RankBronze";
}

std::string AllianceTexts::Country(const std::string& code) {
    if (code.empty()) return "-";
    return Localization::Has("k_COUNTRY_" + code) ? Localize("k_COUNTRY_" + code) : code;
}

std::string AllianceTexts::Members(const ClanDetails& clan) {
    return FormatText("{0:00}/{1}", clan.memberCount, clan.memberMax);
}

std::string AllianceTexts::Admission(ClanPrivacy privacy) {
    return Localize(privacy == ClanPrivacy::closed   ? "k_ALLIANCE_AL_SORT_CLOSED"
                    : privacy == ClanPrivacy::invite ? "k_ALLIANCE_AL_SORT_INVITE"
                                                     : "k_ALLIANCE_AL_SORT_OPEN");
}

std::string AllianceTexts::NoSeasonPoints() {
    return Localize(AllianceSeason::Active() ? "k_ALLIANCE_NO_SCORE" : "k_ALLIANCE_SEASON_NOT_ACTIVE_TEXT");
}

namespace {

std::string RobotText(const char* key, const AllianceMessage& message, const std::string& owner) {
    std::string robot = CharMasterCollection::Instance().GetNameDisplay(eCharacterNames(ParseInt(message[0], 0)));
    std::string rarity = RobotTexts::GetRarityName(eRarity(ParseInt(message[1], 0)));
    return owner.empty() ? "" : Localize(key, owner, rarity, robot, ParseInt(message[2], 1));
}

Ptr<EventData> EventOf(const std::string& league) {
    return EventManager::Instance ? EventManager::Instance->GetEventWRTLeagueID(league) : nullptr;
}
std::string EventName(const std::string& league) {
    Ptr<EventData> event = EventOf(league);
    return event ? event->league->name : "";
}

// The name of the robot that the message is about, which depends on the map that the battle group plays.
std::string OpponentOf(const AllianceMessage& message) {
    Ptr<EventData> event = EventOf(message[0]);
    const auto* record = AllianceEventProgressionData::Of(event);
    std::size_t group = std::size_t(ParseInt(message[2], 0));
    if (record)
        for (const EventSetData& set : record->Sets()) {
            if (set.id != ParseInt(message[1], -1) || group >= set.m_BattleGroupList.size()) continue;
            int map = set.m_BattleGroupList[group].m_mapIndex;
            const EpisodeNode* node = event->m_episodeData->GetNode(map, ParseInt(message[3], -1));
            if (auto opponent = node ? node->GetOpponent(0, 0) : nullptr)
                return CharMasterCollection::Instance().GetNameDisplay(opponent->m_eName);
        }
    return Localize("k_ALLIANCE_ACTIVITY_OPPONENT");
}

// News about a fight in a battle group. Its fields are league, set, group, place, the time of the news, the latest end
// of the fight, and "1" for a win.
std::string FightText(const char* key, const AllianceMessage& message, const std::string& who) {
    return message.fields.size() < 4 ? "" : Localize(key, who, OpponentOf(message), EventName(message[0]));
}

// Names the robot that defended this place of the war map, if it is known.
std::string PlaceText(const AllianceMessage& message, const std::string& who) {
    std::string robot = CharMasterCollection::Instance().GetNameDisplay(eCharacterNames(ParseInt(message[0], 0)));
    return Localize("k_ALLIANCE_ACTIVITY_WAR_PLACE", who,
                    robot.empty() ? Localize("k_ALLIANCE_ACTIVITY_OPPONENT") : robot);
}

std::string TimeText(const std::string& minutes) {
    int all = ParseInt(minutes, 0);
    return all > 60 && all % 60 == 0 ? Localize("k_TIME_HOURS", all / 60) : Localize("k_TIME_MINUTES", all);
}

std::string BoostText(const std::string& key, const AllianceMessage& message, const std::string& who) {
    auto boost =
        BoostCollection::GetBoostByKey(AllianceBoostCollection::OwnAlike(eAllianceBoostID(ParseInt(message[0], 0))));
    return boost ? Localize(key, who, Localize(boost->m_Title), TimeText(message[1])) : "";
}

// The result of a war or duel. The message's fields are the rival's name, the alliance's points, and the rival's
// points.
std::string ResultText(const AllianceMessage& message) {
    return AllianceTexts::Result({.RivalName = message[0],
                                  .Points = ParseInt(message[1], 0),
                                  .RivalPoints = ParseInt(message[2], 0),
                                  .IsDuel = message.state == eAllianceActivityCustomMessageState::DUEL_OVER});
}

// If a single member has won the most points, the last two fields of the message are this member and the points.
std::string WarText(const AllianceMessage& message) {
    std::string text = ResultText(message);
    return message[3].empty()
               ? text
               : text + " " + Localize("k_ALLIANCE_ACTIVITY_WAR_BEST", message[3], ParseInt(message[4], 0));
}

std::string CustomText(const QV_ClanActivity& activity, const std::string& who) {
    using enum eAllianceActivityCustomMessageState;
    const AllianceMessage message = AllianceMessage::Read(activity.tag, activity.message);
    const bool isOnMap = message.state >= JOINED_BATTLE_GROUP && message.state <= FIGHT_END;
    if (isOnMap && !EventOf(message[0])) return "";  // the event isn't known, perhaps because the clock was wrong
    // A boost or multiplier that has ended has another text, which doesn't call members to fight.
    const char* over = AllianceTexts::HasEnded(activity) ? "_OVER" : "";
    switch (message.state) {
        case JOINED_BATTLE_GROUP:
            if (message.fields.size() < 3) return "";
            return Localize("k_ALLIANCE_ACTIVITY_JOINED_GROUP", who, ParseInt(message[2], 0) + 1,
                            EventName(message[0]));
        case EVENT_JOINED:
            return Localize("k_ALLIANCE_ACTIVITY_EVENT_JOINED", who, activity.message);
        case FIGHT_START:
            return FightText("k_ALLIANCE_ACTIVITY_FIGHT_START", message, who);
        case FIGHT_END:
            return FightText(message[6] == "1" ? "k_ALLIANCE_ACTIVITY_FIGHT_WON" : "k_ALLIANCE_ACTIVITY_FIGHT_END",
                             message, who);
        case NORMAL_EVENT_START:
            return Localize("k_ALLIANCE_ACTIVITY_EVENT_START", activity.message);
        case NORMAL_EVENT_HALF:
            return Localize("k_ALLIANCE_ACTIVITY_EVENT_HALF_OVER", activity.message);
        case NORMAL_EVENT_END_SOON:
            return Localize("k_ALLIANCE_ACTIVITY_EVENT_ENDING", activity.message);
        case SEASON_EVENT_START:
            return Localize("k_ALLIANCE_ACTIVITY_SEASON_START");
        case SEASON_EVENT_HALF:
            return Localize("k_ALLIANCE_ACTIVITY_SEASON_HALF");
        case SEASON_EVENT_END_SOON:
            return Localize("k_ALLIANCE_ACTIVITY_SEASON_END_SOON");
        case RANK_UP:
            return RobotText("k_ALLIANCE_ACTIVITY_RANK_UP", message, message.fields.size() >= 4 ? who : "");
        case HEADLINER_LOOTCASE_DROP:
            return RobotText("k_ALLIANCE_ACTIVITY_LOOTCASE", message, message.fields.size() >= 3 ? who : "");
        case WAR_ENLISTED:
            return Localize("k_ALLIANCE_ACTIVITY_WAR_ENLISTED", who);
        case WAR_CALLED_OFF:
            return Localize("k_ALLIANCE_ACTIVITY_WAR_CALLED_OFF", who);
        case WAR_RIVAL:
            return Localize("k_ALLIANCE_ACTIVITY_WAR_RIVAL", message[0]);
        case WAR_BATTLE:
            return Localize("k_ALLIANCE_ACTIVITY_WAR_BATTLE", message[0]);
        case WAR_PLACE:
            return PlaceText(message, who);
        case WAR_MAP:
            return Localize("k_ALLIANCE_ACTIVITY_WAR_MAP", who, message[0]);
        case WAR_OVER:
            return WarText(message);
        case TARGET_BEATEN:
            return Localize("k_ALLIANCE_ACTIVITY_TARGET", message[0],
                            EpisodeDifficulty::GetDifficultyText(eDifficulty(ParseInt(message[1], 0))), who);
        case BOOST_STARTED:
            return BoostText(std::string("k_ALLIANCE_ACTIVITY_BOOST") + over, message, who);
        case MULTIPLIER_STARTED:
            return Localize(std::string("k_ALLIANCE_ACTIVITY_MULTIPLIER") + over, who, TimeText(message[0]));
        case DUEL_OVER:
            return ResultText(message);
        case RENAMED:
            return Localize("k_ALLIANCE_ACTIVITY_RENAMED", who, message[0]);
        default:
            return "";
    }
}

std::string MemberName(const Ptr<QV_User>& user) { return user ? MachineSign::InText(*user) : ""; }
// The user's name, or "You" for the player.
std::string NameOrYou(const Ptr<QV_User>& user) {
    bool isPlayer = user && user->IsMatched(QV_SignedIn::userName);
    return isPlayer ? Localize("k_ALLIANCE_AL_CHAT_YOU") : MemberName(user);
}
std::string NameOrWhom(const Ptr<QV_User>& user) {  // "You" as the object of a sentence
    bool isPlayer = user && user->IsMatched(QV_SignedIn::userName);
    return isPlayer ? Localize("k_ALLIANCE_AL_ACT_WHOM_YOU") : MemberName(user);
}

std::string GiftText(const QV_ClanActivityItemRequested& request, const std::string& who) {
    std::string givers;
    for (auto& gift : request.senders) givers += (givers.empty() ? "" : ", ") + NameOrWhom(gift.user);
    return givers.empty() ? "" : Localize("k_ALLIANCE_AL_ACT_HELPED", who, givers);
}

}  // namespace

std::string AllianceTexts::PointsOfWarFight() {
    if (MapPosition::Here() != eGameMode::ALLIANCE_WAR) return "";
    const WarMapData& map = AllianceWarManager::Instance->MapData;
    const int points = map.OwnPointsAt(map.m_currentNodeIndex);
    return points > 0 ? Localize("k_WAR_POINTS_WON", points) : "";
}

std::string AllianceTexts::Result(const PastWar& past) {
    const std::string keys = past.IsDuel ? "k_ALLIANCE_ACTIVITY_DUEL_" : "k_ALLIANCE_ACTIVITY_WAR_";
    return Localize(keys + std::string(NameOf(past.Result())), past.RivalName, past.Points, past.RivalPoints);
}

AllianceMessage AllianceTexts::OfRobot(const SquadInfo& robot, int rank, const std::string& owner) {
    using enum eAllianceActivityCustomMessageState;
    std::string id = std::to_string(Number(robot.ID)), rarity = std::to_string(Number(robot.Rarity));
    if (rank > 0) return {RANK_UP, "", {id, rarity, std::to_string(rank), owner}};
    return {HEADLINER_LOOTCASE_DROP, "", {id, rarity, owner}};
}

static bool IsOfPerson(const QV_ClanActivity& activity) {
    return activity.user && !MachineSign::IsOn(activity.user->userName);
}

// The series to which the news belong. Usually, only the latest news of a series are shown. Empty for single news.
static std::string SeriesOf(const QV_ClanActivity& activity) {
    using enum eAllianceActivityCustomMessageState;
    if (activity.activityType == ActivityType::CLAN_EVENT_END) return "set " + activity.tag;
    if (activity.activityType != ActivityType::CLAN_CUSTOM_MSG) return "";
    const AllianceMessage message = AllianceMessage::Read(activity.tag, "");
    if (message.state <= FIGHT_END || message.state == WAR_PLACE || message.state == WAR_MAP) {
        const char* what = message.state == JOINED_BATTLE_GROUP ? "group "
                           : message.state == FIGHT_START       ? "way "
                                                                : "fight ";
        return what + message.league + (IsOfPerson(activity) ? " " + activity.user->userName : "");
    }
    if (message.state <= SEASON_EVENT_END_SOON) return "event " + message.league;
    if (message.state >= WAR_ENLISTED && message.state <= WAR_OVER) return "war " + message.league;
    bool isRobot = message.state == RANK_UP || message.state == HEADLINER_LOOTCASE_DROP;
    return isRobot && activity.user ? "robot " + activity.user->userName : "";
}

std::string AllianceTexts::MoreLikeIt(const QV_ClanActivity& activity) {
    using enum eAllianceActivityCustomMessageState;
    if (activity.activityType != ActivityType::CLAN_CUSTOM_MSG) return "";
    const AllianceMessage message = AllianceMessage::Read(activity.tag, activity.message);
    if (message.state == FIGHT_END) return Localize("k_CHAT_FIGHTS", "{0}", EventName(message[0]));
    return message.state == HEADLINER_LOOTCASE_DROP && activity.user
               ? Localize("k_CHAT_FINDS", "{0}", NameOrWhom(activity.user))
               : "";
}

static bool HasLeft(const Ptr<QV_User>& member) {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    return clan && member && !clan->members.empty() && !clan->HasMember(member->userName);
}

bool AllianceTexts::HasEnded(const QV_ClanActivity& activity) {
    using enum eAllianceActivityCustomMessageState;
    // An open request for help ends when the member who has asked leaves the alliance.
    if (activity.request) return activity.request->IsValid() && HasLeft(activity.request->user);
    if (activity.activityType != ActivityType::CLAN_CUSTOM_MSG) return false;
    const AllianceMessage message = AllianceMessage::Read(activity.tag, activity.message);
    const auto state = message.state;
    if ((state >= NORMAL_EVENT_START && state <= SEASON_EVENT_END_SOON) ||
        (state >= WAR_ENLISTED && state <= WAR_BATTLE)) {
        Ptr<EventData> event = EventOf(message.league);
        return !event || event->Status() != QV_LeagueStatus::Started;
    }
    constexpr int LongestFight = 5;
    int minutes = state == FIGHT_START          ? LongestFight
                  : state == BOOST_STARTED      ? ParseInt(message[1], 0)
                  : state == MULTIPLIER_STARTED ? ParseInt(message[0], 0)
                                                : 0;
    return minutes > 0 && activity.creationTimeStamp + minutes * 60 <= GameClock::Seconds();
}

static bool IsBoost(const QV_ClanActivity& activity) {
    using enum eAllianceActivityCustomMessageState;
    if (activity.activityType != ActivityType::CLAN_CUSTOM_MSG) return false;
    const auto state = AllianceMessage::Read(activity.tag, "").state;
    return state == BOOST_STARTED || state == MULTIPLIER_STARTED;
}

// Some news stay though there is a later one in the series: what people have done, and for a day the ends of sets.
static bool Stays(const QV_ClanActivity& activity, std::string_view series) {
    constexpr std::string_view deeds[] = {"fight ", "group ", "robot "};
    if (series.starts_with("set ")) return activity.creationTimeStamp + 86400 > GameClock::Seconds();
    return IsOfPerson(activity) && std::ranges::any_of(deeds, [=](auto deed) { return series.starts_with(deed); });
}

// Leaves out old news, and news that a later one of the same series replaces. For that, it goes from the latest to the
// oldest.
List<QV_ClanActivity> AllianceTexts::News(const List<QV_ClanActivity>& activities) {
    std::set<std::string> told;
    List<QV_ClanActivity> news;
    for (auto activity = activities.rbegin(); activity != activities.rend(); ++activity) {
        std::string series = SeriesOf(**activity);
        bool isOld = (HasEnded(**activity) && !IsBoost(**activity)) ||
                     (*activity)->activityType == ActivityType::CLAN_EVENT_START;
        if (isOld || (told.contains(series) && !Stays(**activity, series)) || Activity(**activity).empty()) continue;
        if (!series.empty()) told.insert(series);
        if (series.starts_with("fight")) told.insert("way" + series.substr(5));
        news.push_back(*activity);
    }
    std::ranges::reverse(news);
    StableSort(news, {}, [](auto& activity) { return When(*activity); });
    return news;
}

// When the news happened. For a phase of an event, this is when the phase began, even if the news was posted later.
static std::int64_t PhaseBegan(const QV_ClanActivity& activity) {
    using enum eAllianceActivityCustomMessageState;
    if (activity.activityType != ActivityType::CLAN_CUSTOM_MSG) return activity.creationTimeStamp;
    const AllianceMessage message = AllianceMessage::Read(activity.tag, "");
    const bool isPhase = message.state >= NORMAL_EVENT_START && message.state <= SEASON_EVENT_END_SOON;
    Ptr<EventData> event = isPhase ? EventOf(message.league) : nullptr;
    if (!event) return activity.creationTimeStamp;
    // Quarters of the event's time at which it begins, is half over, and ends soon.
    constexpr int quarters[] = {0, 2, 3};
    const std::int64_t start = event->league->startTimeStamp, quarter = (event->league->endTimeStamp - start) / 4;
    return std::min(activity.creationTimeStamp,
                    start + quarter * quarters[(Number(message.state) - Number(NORMAL_EVENT_START)) % 3]);
}

std::int64_t AllianceTexts::When(const QV_ClanActivity& activity) {
    const bool isAnswered = activity.request && !activity.request->IsValid();
    return isAnswered ? activity.refreshedTimeStamp : PhaseBegan(activity);
}

static const char* ColorOf(eAllianceActivityCustomMessageState state) {
    using enum eAllianceActivityCustomMessageState;
    if (AllianceMessage::IsOfOne(state)) return "white";
    if ((state >= WAR_ENLISTED && state <= TARGET_BEATEN) || state == DUEL_OVER || state == WAR_MAP) return "gold";
    return state <= SEASON_EVENT_END_SOON ? "amber" : "cyan";
}

const char* AllianceTexts::Color(const QV_ClanActivity& activity) {
    switch (activity.activityType) {
        case ActivityType::CLAN_JOINED:
            return "green";
        case ActivityType::CLAN_LEFT:
        case ActivityType::CLAN_MEMBER_REMOVED:
            return "red";
        case ActivityType::CLAN_MEMBER_PROMOTED:
        case ActivityType::CLAN_MEMBER_DEMOTED:
            return "cyan";
        case ActivityType::CLAN_OWNERSHIP_TRANSFER:
        case ActivityType::CLAN_MSG:
            return "gold";
        case ActivityType::CLAN_EVENT_START:
        case ActivityType::CLAN_EVENT_END:
            return "amber";
        case ActivityType::GIFT_REQUESTED:
        case ActivityType::GIFT_RECEIVED:
            return "blue";
        case ActivityType::CLAN_CUSTOM_MSG:
            return ColorOf(AllianceMessage::Read(activity.tag, "").state);
        default:
            return "dim";
    }
}

std::string AllianceTexts::Activity(const QV_ClanActivity& activity) {
    const Ptr<QV_User>& about = activity.about ? activity.about : activity.user;
    std::string who = NameOrYou(about), by = NameOrYou(activity.by);
    std::string role = Role(activity.role);
    switch (activity.activityType) {
        case ActivityType::CLAN_JOINED:
            return Localize("k_ALLIANCE_AL_ACT_JOIN", who, role);
        case ActivityType::CLAN_LEFT:
            return Localize("k_ALLIANCE_AL_ACT_LEAVE", who);
        case ActivityType::CLAN_MEMBER_PROMOTED:
            return Localize("k_ALLIANCE_AL_ACT_PROMOTE", NameOrWhom(about), by, role);
        case ActivityType::CLAN_MEMBER_DEMOTED:
            return Localize("k_ALLIANCE_AL_ACT_DEMOTE", NameOrWhom(about), by, role);
        case ActivityType::CLAN_OWNERSHIP_TRANSFER:
            return Localize("k_ALLIANCE_AL_ACT_TRANSFER", by, NameOrWhom(about));
        case ActivityType::CLAN_MEMBER_REMOVED:
            return Localize(activity.IsMine ? "k_ALLIANCE_AL_ACT_REMOVE_YOU" : "k_ALLIANCE_AL_ACT_REMOVE", who, by);
        case ActivityType::GIFT_REQUESTED:
            return activity.request && !activity.request->IsValid() ? GiftText(*activity.request, who)
                                                                    : Localize("k_ALLIANCE_AL_ACT_REQUEST", who);
        case ActivityType::GIFT_RECEIVED:
            return Localize("k_ALLIANCE_AL_ACT_RECEIVE", who);
        case ActivityType::CLAN_MSG:
        case ActivityType::CLAN_EVENT_START:
        case ActivityType::CLAN_EVENT_END:
            return activity.message;
        case ActivityType::CLAN_INFO_UPDATED:
            return Localize("k_DD_ALLIANCE_INFO_UPDATED", QV_SignedIn::Clan()->name);
        case ActivityType::CLAN_CUSTOM_MSG:
            return CustomText(activity, NameOrYou(activity.user));
        default:
            return "";
    }
}
