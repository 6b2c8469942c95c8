#include "online/records/QV_User.h"

#include <algorithm>

#include "online/clan/QV_Clan.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_ProfileScores.h"
#include "online/service/QV_AsyncMultiplayer.h"

QV_User::~QV_User() = default;

Ptr<QV_User> QV_User::Create(Ptr<OBUser> user) {
    if (!user) return nullptr;
    auto made = Make<QV_User>();
    made->CopyFrom(user);
    return made;
}
Ptr<QV_User> QV_User::Create(const std::string& userName, QV_Login_Type loginType) {
    if (loginType == QV_Login_Type::None || userName.empty()) return nullptr;
    auto made = Make<QV_User>();
    made->userName = userName;
    made->name = QV_AsyncMultiplayer::GetName(userName, "", "", "");
    return made;
}

void QV_User::CopyFrom(Ptr<OBUser> user) {
    if (!user) return;
    if (!user->attribs().empty()) {
        obUser_ = user;
        CopyAttributes(*user);
    }
    if (std::string url = user->picture_url(); !url.empty()) picUrl = url;
    if (!roles.empty()) bIsGuest = profile::IsGuest(roles);
    if (profileScores) profileScores->CopyFrom(*user);
    else profileScores = QV_ProfileScores::Create(*user);
    if (user->is_bot) bIsBot = *user->is_bot;
    bDeleted = bDeleted || user->IsDeleted();
    bLocked = bLocked || user->IsLocked();
    if (user->clan) clan = engine::FromJson<Ptr<QV_Clan>>(*user->clan).Or(nullptr);
    if (!user->clan || !clan) return;
    clanId = clan->id, clanName = clan->name;
    if (clan->tellersRole != ::ClanRole::none) clanRole = clan->tellersRole;
    bIsClanOwner = clan->owner && IsMatched(clan->owner->userName);
    if (bIsClanOwner) clanRole = ::ClanRole::owner;
}

void QV_User::ReadFrom(const engine::JsonNode& node, engine::JsonReader&) {
    const Json told = node.Copy();
    Ptr<OBUser> user = OBUser::ReadFlat(told);
    if (const Json& group = told["groups"]["clan"]) user->clan = std::make_shared<const Json>(group);
    CopyFrom(user);
    if (!told.Has("is_owner")) return;  // else he stands in a list of members
    std::string role = told["role"].Text();
    const std::string* noted = clanMiscData.Find("clan_role");  // by his own game
    if (role.empty() && noted && *noted != "owner") role = *noted;
    if (!role.empty()) clanRole = engine::ParseEnum<::ClanRole>(role, ::ClanRole::member);
    bIsClanOwner = ParseBool(told["is_owner"].Text());
    if (bIsClanOwner) clanRole = ::ClanRole::owner;
}
const std::string* QV_User::Attribute(const std::string& name) const {
    return obUser_ ? obUser_->Attribute(name) : nullptr;
}

void QV_User::CopyAttributes(const OBUser& user) {
    customAttributes.clear();
    profile::Take(user, "username", userName);
    profile::Take(user, "first_name", firstName), profile::Take(user, "last_name", lastName);
    profile::Take(user, "email", email), profile::Take(user, "customData", customData);
    profile::Take(user, "extras", extras), profile::Take(user, "roles", roles), profile::Take(user, "group", group);
    profile::Take(user, "country", country), profile::Take(user, "language", language);
    profile::Take(user, "picture_url", picUrl), profile::Take(user, "fbid", FB_ID);
    if (FB_ID.empty()) profile::Take(user, "FB_ID", FB_ID);
    if (const std::string* value = user.Attribute("locked")) bLocked = ParseBool(*value);
    if (const std::string* value = user.Attribute("latitude")) latitude = ParseDouble(*value);
    if (const std::string* value = user.Attribute("longitude")) longitude = ParseDouble(*value);
    profile::ReadMap(profile::Text(user, "existingLeagues"), existingLeagues);
    profile::ReadMap(profile::Text(user, "pastLeagues"), pastLeagues);
    profile::ReadMap(profile::Text(user, "existingEventsData"), existingEventsData);
    profile::ReadMap(profile::Text(user, "clanMiscData"), clanMiscData);
    for (auto& [key, value] : user.attribs()) {
        if (std::string name = profile::After(key, "gameData_"); !name.empty()) {
            if (!gameData) gameData = Make<QV_GameData>();
            gameData->SetAttribute(name, value);
        }
        if (std::string name = profile::After(key, "_custom_"); !name.empty()) customAttributes[name] = value;
    }
    using DisplayName = QV_ServerLayer::DisplayName;
    DisplayName rule = firstName.empty() ? DisplayName::Default : DisplayName::FirstName;
    name = QV_AsyncMultiplayer::GetName(profile::Named(profile::Text(user, "display_name"), rule), userName, firstName,
                                        lastName, email);
}

bool QV_User::IsMatched(const std::string& other) const { return QV_AsyncMultiplayer::IsMatched(userName, other); }

Ptr<QV_Clan> QV_User::GetClan() const {
    if (clan && clan->id == clanId) return clan;
    if (clanId.empty() || clanName.empty()) return nullptr;
    auto named = Make<QV_Clan>();
    named->id = clanId, named->name = clanName;
    return named;
}
Ptr<OBUser> QV_User::GetOBUser() {
    if (!obUser_ || obUser_->id != userName || obUser_->mode != "username") {
        auto known = obUser_;
        obUser_ = Make<OBUser>("username", userName);
        if (known) obUser_->UpdateAttribs(Json::Object({{"attribs", ToJson(known->attribs())}}));
    }
    return obUser_;
}
void QV_User::UpdateAttribute(const std::string& key, const std::string& value, const std::string& tag) {
    GetOBUser()->SetAttribute(key, value);
    obUser_->UpdateProfile(tag);
}
void QV_User::DeleteAttribute(const std::vector<std::string>& names, const std::string& tag) {
    GetOBUser()->DeleteAttrs(names, tag);
}
