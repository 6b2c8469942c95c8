#include "online/service/QV_AsyncProfiles.h"

#include <algorithm>

#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"

using S = QV_AsyncMultiplayer;

// ---- Asking for profiles ----

void QV_AsyncProfiles::GetProfile(Text user, Tag tag, bool forced) {
    if (!forced && !isPlayerValid()) return;
    std::string wanted = user.empty() && Player() ? Player()->userName : user;
    std::string marked = QV_Route{QV_Route::Profile, forced ? "forced" : "", tag}.Text();
    if (!wanted.empty() && InitialCheck(tag)) UserNamed(wanted)->RefreshProfile(marked);
}

void QV_AsyncProfiles::Created() {
    using Events::UserProfile;
    UserProfile::OnProfileRetrieved.Add(this, [this](Ptr<OBUser> user, Tag tag) { OnProfile(user, tag); });
    UserProfile::OnProfileRetrievalFailed.Add(this, [this](const OBException& error, Tag tag) {
        QV_Route route = QV_Route::Read(tag);
        OnFaliure(error, route.tag);
        // Without the mark it is the second half of a login.
        (route.kind ? OnGetProfileFailureEvent : S::OnLoginFailureEvent)(error.err_code, error.err_str, route.tag);
    });
    Forward(UserProfile::OnProfileAttrsDeleted, OnDeleteProfileAttributesSuccessEvent, [this](Ptr<OBUser> user, Tag) {
        if (IsPlayers(*user)) Service().InitializePlayer(user);
        return Player();
    });
    UserProfile::OnProfileUpdated.Add(this, [this](Ptr<OBUser> user, Tag tag) { OnUpdated(user, tag); });
    UserProfile::OnProfileUpdateFailed.Add(this, [this](const OBException& error, Tag tag) { OnRefused(error, tag); });
    Forward(UserProfile::OnProfileAttrsDeletionFailed, OnDeleteProfileAttributesFailureEvent);
}

void QV_AsyncProfiles::OnProfile(Ptr<OBUser> user, Tag marked) {
    QV_Route route = QV_Route::Read(marked);
    bool forced = route.detail == "forced";
    if (!forced && !isPlayerValid()) return OnSuccess(route.tag);  // signed out meanwhile
    bool own = IsPlayers(*user);
    Ptr<QV_User> result = own ? nullptr : QV_User::Create(user);
    if (own) {
        if (!user->clan) Player()->ClearClan();
        Service().InitializePlayer(user);
        result = Player()->CreateUser();
    }
    OnSuccess(route.tag);
    OnGetProfileSuccessEvent(result, route.tag);
}

// ---- Changing it ----

// What an update was for, when more is told of it than that the profile has changed.
static constexpr const char *GameData = "gameData", *DeviceId = "deviceId", *DisplayName = "displayName",
                            *UserName = "userName";

void QV_AsyncProfiles::FillIdentity(TextMap& attributes) {
    const std::pair<const char*, std::string> identity[] = {{"device_id", S::DeviceID()},
                                                            {"device", "Android"},
                                                            {"qv_game_id", QV_ServerLayer::QV_GameID},
                                                            {"qv_device_id", QV_ServerLayer::QV_DeviceID},
                                                            {"qv_version", QV_ServerLayer::QV_Version},
                                                            {"qv_game_name", QV_ServerLayer::QV_GameName}};
    for (auto& [key, value] : identity)
        if (!attributes.contains(key)) attributes[key] = value;
}

static TextMap WholeProfile(const QV_Player& p) {
    TextMap all;
    auto put = [&](const char* key, const std::string& value) {
        if (!value.empty()) all[key] = value;
    };
    if (p.latitude != 0) put("latitude", NumberText(p.latitude));
    if (p.longitude != 0) put("longitude", NumberText(p.longitude));
    if (!p.language.empty()) all["lang"] = S::GetMappedLanguageCode(p.language);
    put("language", p.language), put("event_group_id", p.event_group_id), put("customData", p.customData);
    put("roles", p.roles), put("extras", p.extras);
    for (auto& [key, value] : p.gameData->attribs) all["gameData_" + key] = value;
    put("existingLeagues", PrintJson(p.existingLeagues)), put("pastLeagues", PrintJson(p.pastLeagues));
    put("existingEventsData", PrintJson(p.existingEventsData)), put("clanMiscData", PrintJson(p.clanMiscData));
    return all;
}

void QV_AsyncProfiles::SendProfileUpdate(OBUser& user, Text purpose, Tag tag) {
    user.UpdateProfile(QV_Route{QV_Route::Update, purpose, tag}.Text());
}

void QV_AsyncProfiles::UpdateProfile(const TextMap& attributes, Tag tag) {
    if (!isPlayerValid() || !S::IsUserLoggedIn || !InitialCheck(tag)) return;
    static const OrderedMap<std::string, std::vector<std::string>> wireNames{
        {"firstName", {"first_name"}},
        {"lastName", {"last_name"}},
        {"FB_ID", {"FB_ID", "fbid"}},
        {"GP_ID", {"GP_ID", "googleid"}},
        {"FB_PicUrl", {"FB_PicUrl", "picture_url"}},
        {"GP_PicUrl", {"GP_PicUrl", "picture_url"}}};
    TextMap sent;
    for (auto& [key, value] : attributes.empty() ? WholeProfile(*Player()) : attributes) {
        if (auto* names = wireNames.Find(key))
            for (const std::string& name : *names) sent[name] = value;
        else sent[engine::Replace(key, "gameData:", "gameData_")] = value;
    }
    FillIdentity(sent);
    Player()->name = Player()->ShownName();
    if (!sent.contains("name")) sent["name"] = Player()->name;
    if (!Player()->prevUserName.empty() && !sent.contains("prev_username"))
        sent["prev_username"] = Player()->prevUserName;
    if (!Player()->display_name.empty() && !sent.contains("display_name"))
        sent["display_name"] = Player()->display_name;
    for (auto& [key, value] : sent) PlayerUser()->SetAttribute(key, value);
    SendProfileUpdate(*PlayerUser(), "", tag);
}

void QV_AsyncProfiles::UpdateDeviceID(Text deviceId, Text user, QV_Login_Type type, Tag tag) {
    Ptr<OBUser> who = isPlayerValid() ? Service().GetUser(type, user) : nullptr;
    if (!who || !InitialCheck(tag)) return;
    TextMap changed{{"device_id", deviceId}};
    if (user == S::userName) FillIdentity(changed);
    for (auto& [key, value] : changed) who->SetAttribute(key, value);
    SendProfileUpdate(*who, DeviceId, tag.empty() ? deviceId : tag);
}

void QV_AsyncProfiles::UpdateUserName(Text newName, Tag tag) {
    if (!isPlayerValid() || newName.empty() || newName == S::userName || !InitialCheck(tag)) return;
    // On a handle of its own: when the name is taken, the player's stays as it is.
    auto renamed = Make<OBUser>(PlayerUser()->mode, PlayerUser()->id);
    renamed->SetAttribute("username", newName);
    renamed->SetAttribute("prev_username", S::userName);
    if (profile::IsGuest(Player()->roles)) renamed->SetAttribute("roles", profile::WithoutGuest(Player()->roles));
    SendProfileUpdate(*renamed, UserName, tag);
}

void QV_AsyncProfiles::UpdateGameData(Tag tag) {
    if (!isPlayerValid() || Player()->gameData->attribs.empty() || !InitialCheck(tag)) return;
    for (auto& [key, value] : Player()->gameData->attribs) PlayerUser()->SetAttribute("gameData_" + key, value);
    SendProfileUpdate(*PlayerUser(), GameData, tag);
}

// ---- Its outcome ----

void QV_AsyncProfiles::OnUpdated(Ptr<OBUser> user, Tag marked) {
    QV_Route route = QV_Route::Read(marked);
    std::string oldName = S::userName, shown = Player() ? Player()->name : "";
    bool wasGuest = Player() && Player()->bIsGuest, renamed = route.detail == UserName;
    if (renamed && isPlayerValid()) {
        for (auto& [key, value] : user->attribs()) PlayerUser()->SetAttribute(key, value);
        PlayerUser()->id = user->id;
        user = PlayerUser();
        Player()->userName = user->UserName();
    }
    if (IsPlayers(*user)) Service().InitializePlayer(user);
    OnSuccess(route.tag);
    if (isPlayerValid()) OnUpdateProfileSuccessEvent(Player(), route.tag);
    if (!isPlayerValid()) return;
    if (route.detail == GameData) OnUpdateGameDataSuccessEvent(Player()->gameData, route.tag);
    if (route.detail == DeviceId) OnUpdateDeviceIDSuccessEvent(route.tag);
    if (route.detail == DisplayName) {
        auto& rule = QV_ServerLayer::DisplayNameSetting;
        rule = engine::ParseEnum<QV_ServerLayer::DisplayName>(Player()->display_name, rule);
        Player()->name = Player()->ShownName();
        OnUpdateDisplayNameSuccessEvent(route.tag);
    }
    if (!renamed) return;
    OnUpdateUserNameSuccessEvent(Player()->userName, oldName, wasGuest, route.tag);
    if (isPlayerValid() && shown != Player()->name) UpdateProfile({{"name", Player()->name}}, "");
}

void QV_AsyncProfiles::OnRefused(const OBException& error, Tag marked) {
    QV_Route route = QV_Route::Read(marked);
    OnFaliure(error, route.tag);
    OnUpdateProfileFailureEvent(error.err_code, error.err_str, route.tag);
    std::pair<std::string_view, FailureEvent*> told[] = {{GameData, &OnUpdateGameDataFailureEvent},
                                                         {DeviceId, &OnUpdateDeviceIDFailureEvent},
                                                         {DisplayName, &OnUpdateDisplayNameFailureEvent},
                                                         {UserName, &OnUpdateUserNameFailureEvent}};
    for (auto& [purpose, event] : told)
        if (route.detail == purpose) (*event)(error.err_code, error.err_str, route.tag);
}
