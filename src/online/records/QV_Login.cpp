#include "online/records/QV_Login.h"

#include "online/backend/WireText.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/QV_SignedIn.h"

Ptr<QV_Login> QV_Login::Create(const OBUser& user) {
    if (user.attribs().empty()) return nullptr;
    auto login = Make<QV_Login>();
    login->CopyFrom(user);
    return login;
}

void QV_Login::CopyFrom(const OBUser& user) {
    if (user.attribs().empty()) return;
    auto take = [&](const char* name, std::string& field) { profile::Take(user, name, field); };
    auto takeIfEmpty = [&](const char* name, std::string& field) {
        if (field.empty()) profile::Take(user, name, field);
    };
    userName = user.UserName();
    take("email", Email), take("deviceid", deviceID), take("device_id", deviceID), take("device", device);
    take("qv_game_id", qv_game_id), take("qv_device_id", qv_device_id), take("qv_version", qv_version);
    take("qv_game_name", qv_game_name), take("first_name", firstName), take("last_name", lastName),
        take("roles", roles);
    take("fbid", FB_ID), takeIfEmpty("FB_ID", FB_ID), take("googleid", GP_ID), takeIfEmpty("GP_ID", GP_ID);
    if (!roles.empty()) IsGuest = profile::IsGuest(roles);
    IsBot = user.IsBot(), IsDeleted = user.IsDeleted(), IsLocked = user.IsLocked();
    name = QV_SignedIn::GetName(userName, firstName, lastName, Email);
    if (!FB_ID.empty()) FB_PicUrl = user.picture_url();
    if (!GP_ID.empty()) GP_PicUrl = user.picture_url();
    take("FB_Email", FB_Email), take("FB_PicUrl", FB_PicUrl), take("GP_Email", GP_Email), take("GP_PicUrl", GP_PicUrl);
    take("QV_ID", QV_ID), takeIfEmpty("Email", Email);
    if (profileScores) profileScores->CopyFrom(user);
    else profileScores = QV_ProfileScores::Create(user);

    TextMap clan;
    profile::ReadMap(profile::Text(user, "clanMiscData"), clan);
    if (auto* id = clan.Find("clan_id")) clanId = *id;
    if (auto* title = clan.Find("clan_name")) clanName = *title;
    if (auto* role = clan.Find("clan_role")) clanRole = profile::Named(*role, clanRole);
    if (user.clan) clanId = GuidDigits((*user.clan)["id"].Text()), clanName = (*user.clan)["name"].Text();
}

bool QV_Login::IsMatched(const std::string& other) const { return QV_SignedIn::IsMatched(userName, other); }

Ptr<QV_User> QV_Login::CreateUser() const {
    auto user = Make<QV_User>();
    user->userName = userName, user->roles = roles, user->firstName = firstName, user->lastName = lastName;
    user->name = QV_SignedIn::GetName(userName, firstName, lastName, Email);
    user->clanId = clanId, user->clanName = clanName, user->clanRole = clanRole;
    user->bIsClanOwner = clanRole == ::ClanRole::owner;
    user->bLocked = IsLocked, user->bIsGuest = IsGuest, user->bIsBot = IsBot, user->picUrl = picUrl();
    user->profileScores = profileScores;
    return user;
}
