#include "screens/alliance/AllianceTexts.h"

#include "config/Localization.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_User.h"

std::string AllianceTexts::Role(ClanRole role, bool plural) {
    static constexpr const char* keys[] = {"", "LEADER", "CO_LEADER", "MEMBER", "ROOKIE"};
    if (role <= ClanRole::none || role >= ClanRole::max) return "";
    return Localize(std::string("k_ALLIANCE_AL_ROLE_") + keys[Number(role)] + (plural ? "_PLURAL" : ""));
}

std::string AllianceTexts::Activity(const QV_ClanActivity& activity) {
    auto name = [](const Ptr<QV_User>& user) { return user ? AsyncGameManager::GetUserName(*user) : ""; };
    std::string who = name(activity.about ? activity.about : activity.user), by = name(activity.by);
    std::string role = Role(activity.role);
    switch (activity.activityType) {
        case ActivityType::CLAN_JOINED:
            return Localize("k_ALLIANCE_AL_ACT_JOIN", who, role);
        case ActivityType::CLAN_LEFT:
            return Localize("k_ALLIANCE_AL_ACT_LEAVE", who);
        case ActivityType::CLAN_MEMBER_PROMOTED:
            return Localize("k_ALLIANCE_AL_ACT_PROMOTE", who, by, role);
        case ActivityType::CLAN_MEMBER_DEMOTED:
            return Localize("k_ALLIANCE_AL_ACT_DEMOTE", who, by, role);
        case ActivityType::CLAN_OWNERSHIP_TRANSFER:
            return Localize("k_ALLIANCE_AL_ACT_TRANSFER", by, who);
        case ActivityType::CLAN_MEMBER_REMOVED:
            return Localize("k_ALLIANCE_AL_ACT_REMOVE", who, by);
        case ActivityType::GIFT_REQUESTED:
            return Localize("k_ALLIANCE_AL_ACT_REQUEST", who);
        case ActivityType::GIFT_RECEIVED:
            return Localize("k_ALLIANCE_AL_ACT_RECEIVE", who);
        case ActivityType::CLAN_MSG:
            return activity.message;
        default:
            return "";
    }
}
