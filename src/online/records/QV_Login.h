#pragma once
#include <string>

#include "engine/base/Fields.h"
#include "online/records/QV_Types.h"

class QV_User;
struct QV_ProfileScores;

// An account at its last login: its device, the game's version, and the linked accounts.
class QV_Login {
public:
    std::string type = "QV_Async.QV_Login";
    std::string userName, firstName, lastName, name;
    std::string deviceID, device;
    std::string qv_game_id, qv_device_id, qv_version, qv_game_name, prev_qv_version;
    std::string roles;
    bool IsBot = false, IsGuest = false, IsLocked = false, IsDeleted = false;
    std::string QV_ID, FB_ID, FB_Email, FB_PicUrl, GP_ID, GP_Email, GP_PicUrl, Email;
    std::string clanId, clanName;
    ::ClanRole clanRole = ::ClanRole::none;
    Ptr<QV_ProfileScores> profileScores;
    FIELDS_SOME(type, userName, firstName, lastName, name, deviceID, device, qv_game_id, qv_device_id, qv_version,
                qv_game_name, prev_qv_version, roles, IsBot, IsGuest, IsLocked, IsDeleted, QV_ID, FB_ID, FB_Email,
                FB_PicUrl, GP_ID, GP_Email, GP_PicUrl, Email, clanId, clanName, clanRole)

    const std::string& picUrl() const { return FB_PicUrl.empty() ? GP_PicUrl : FB_PicUrl; }
    void CopyFrom(const QV_User& user);
    bool IsMatched(const std::string& userName) const;
};
