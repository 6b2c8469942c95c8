#include "online/records/QV_Login.h"

#include "online/backend/QV_SignedIn.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_User.h"

void QV_Login::CopyFrom(const QV_User& user) {
    userName = user.userName, firstName = user.firstName, lastName = user.lastName, roles = user.roles;
    IsBot = user.bIsBot, IsGuest = user.bIsGuest, IsLocked = user.bLocked, IsDeleted = user.bDeleted;
    profileScores = user.profileScores;
    FB_ID = user.FB_ID;
    std::pair<const char*, std::string*> texts[] = {{"deviceid", &deviceID},
                                                    {"device_id", &deviceID},
                                                    {"device", &device},
                                                    {"qv_game_id", &qv_game_id},
                                                    {"qv_device_id", &qv_device_id},
                                                    {"qv_version", &qv_version},
                                                    {"qv_game_name", &qv_game_name},
                                                    {"GP_ID", &GP_ID},
                                                    {"googleid", &GP_ID},
                                                    {"QV_ID", &QV_ID},
                                                    {"FB_Email", &FB_Email},
                                                    {"FB_PicUrl", &FB_PicUrl},
                                                    {"GP_Email", &GP_Email},
                                                    {"GP_PicUrl", &GP_PicUrl},
                                                    {"Email", &Email},
                                                    {"email", &Email}};
    for (auto& [name, field] : texts)
        if (std::string told = profile::Text(user.attributes, name); !told.empty()) *field = told;
    if (!FB_ID.empty() && FB_PicUrl.empty()) FB_PicUrl = user.picUrl;
    if (!GP_ID.empty() && GP_PicUrl.empty()) GP_PicUrl = user.picUrl;
    name = user.name;

    clanId = profile::Text(user.clanMiscData, "clan_id"), clanName = profile::Text(user.clanMiscData, "clan_name");
    clanRole = profile::Named(profile::Text(user.clanMiscData, "clan_role"), clanRole);
    if (user.HasJoinedClan()) clanId = user.clanId, clanName = user.clanName;
}

bool QV_Login::IsMatched(const std::string& other) const { return QV_SignedIn::IsMatched(userName, other); }
