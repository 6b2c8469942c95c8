#include "alliance/AllianceTexts.h"

#include "characters/CharacterDetails.h"
#include "characters/SquadInfo.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_User.h"
#include "online/service/QV_SignedIn.h"

std::string AllianceTexts::Role(ClanRole role, bool plural) {
    static constexpr const char* keys[] = {"", "LEADER", "CO_LEADER", "MEMBER", "ROOKIE"};
    if (role <= ClanRole::none || role >= ClanRole::max) return "";
    return Localize(std::string("k_ALLIANCE_AL_ROLE_") + keys[Number(role)] + (plural ? "_PLURAL" : ""));
}

std::string AllianceTexts::Admission(ClanPrivacy privacy) {
    return Localize(privacy == ClanPrivacy::closed   ? "k_ALLIANCE_AL_SORT_CLOSED"
                    : privacy == ClanPrivacy::invite ? "k_ALLIANCE_AL_SORT_INVITE"
                                                     : "k_ALLIANCE_AL_SORT_OPEN");
}

namespace {

// What members' games post of themselves: a code, and its fields between "^".
enum Code { EventStart = 4, EventHalf, EventEnds, SeasonStart, SeasonHalf, SeasonEnds, RankUp, FoundInCase };

std::string CustomText(const QV_ClanActivity& activity) {
    static constexpr const char* plain[] = {"EVENT_START",  "EVENT_HALF_OVER", "EVENT_ENDING",
                                            "SEASON_START", "SEASON_HALF",     "SEASON_END_SOON"};
    int code = ParseInt(Split(activity.tag, '~')[0], 0);
    std::vector<std::string> fields = Split(activity.message, '^');
    if (code >= EventStart && code <= SeasonEnds)
        return Localize(std::string("k_ALLIANCE_ACTIVITY_") + plain[code - EventStart], activity.message);
    if (fields.size() < 3 || (code != RankUp && code != FoundInCase)) return "";
    std::string robot = CharacterDetails::GetNameDisplay(eCharacterNames(ParseInt(fields[0], 0)));
    std::string rarity = GameVariables::Instance().GetRarityName(eRarity(ParseInt(fields[1], 0)));
    if (code == FoundInCase) return Localize("k_ALLIANCE_ACTIVITY_LOOTCASE", fields[2], rarity, robot);
    if (fields.size() < 4) return "";
    return Localize("k_ALLIANCE_ACTIVITY_RANK_UP", fields[3], rarity, robot, ParseInt(fields[2], 1));
}

// The feed knows some only by what they sign in as.
std::string MemberName(const Ptr<QV_User>& user) {
    if (!user) return "";
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    Ptr<QV_User> member = clan ? clan->GetMember(user->userName) : nullptr;
    return AsyncGameManager::GetUserName(member ? *member : *user);
}
std::string NameOrYou(const Ptr<QV_User>& user) {
    bool isPlayer = user && user->IsMatched(QV_SignedIn::userName);
    return isPlayer ? Localize("k_ALLIANCE_AL_CHAT_YOU") : MemberName(user);
}

}  // namespace

std::pair<std::string, std::string> AllianceTexts::OfRobot(const SquadInfo& robot, int rank, const std::string& owner) {
    std::string text = fmt::format("{}^{}^", Number(robot.ID), Number(robot.Rarity));
    if (rank > 0) text += std::to_string(rank) + "^";
    return {std::to_string(rank > 0 ? RankUp : FoundInCase), text + engine::Replace(owner, "^", " ")};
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
            return Localize("k_ALLIANCE_AL_ACT_PROMOTE", MemberName(about), by, role);
        case ActivityType::CLAN_MEMBER_DEMOTED:
            return Localize("k_ALLIANCE_AL_ACT_DEMOTE", MemberName(about), by, role);
        case ActivityType::CLAN_OWNERSHIP_TRANSFER:
            return Localize("k_ALLIANCE_AL_ACT_TRANSFER", by, who);
        case ActivityType::CLAN_MEMBER_REMOVED:
            return Localize("k_ALLIANCE_AL_ACT_REMOVE", who, by);
        case ActivityType::GIFT_REQUESTED:
            return Localize("k_ALLIANCE_AL_ACT_REQUEST", who);
        case ActivityType::GIFT_RECEIVED:
            return Localize("k_ALLIANCE_AL_ACT_RECEIVE", who);
        case ActivityType::CLAN_MSG:
        case ActivityType::CLAN_EVENT_START:
        case ActivityType::CLAN_EVENT_END:
            return activity.message;
        case ActivityType::CLAN_INFO_UPDATED:
            return Localize("k_DD_ALLIANCE_INFO_UPDATED", QV_SignedIn::Clan()->name);
        case ActivityType::CLAN_CUSTOM_MSG:
            return CustomText(activity);
        default:
            return "";
    }
}
