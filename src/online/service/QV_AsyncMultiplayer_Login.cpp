// Making accounts, signing in and out, and the names that players have and show.
#include <cmath>

#include "core/GameClock.h"
#include "engine/base/Guid.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBUser.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/records/WalletCalls.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncProfiles.h"
#include "online/service/QV_AsyncSavedData.h"
#include "plugins/native/DeviceInfoManager.h"

using S = QV_AsyncMultiplayer;

// ---- The last login, kept across runs ----

void S::LoadLogin() {
    userName = Settings::GetText("QV_AM_userName");
    loginType = QV_Login_Type(Settings::GetInt("QV_AM_loginType"));
    name = Settings::GetText("QV_AM_name");
    latitude = Settings::GetFloat("QV_AM_Latitude"), longitude = Settings::GetFloat("QV_AM_Longitude");
}
void S::KeepLogin() {
    Settings::SetFloat("QV_AM_Latitude", latitude), Settings::SetFloat("QV_AM_Longitude", longitude);
    SaveLogin(userName, name, loginType);
    Settings::Save();
}
void S::SaveLogin(Text user, Text displayName, QV_Login_Type type) {
    if (type == QV_Login_Type::None || user.empty()) return;
    Settings::SetText("QV_AM_userName", user);
    Settings::SetInt("QV_AM_loginType", int(type));
    Settings::SetText("QV_AM_name", displayName);
}

// ---- Names ----

bool QV_SignedIn::IsMatched(const std::string& name1, const std::string& name2) {
    return QV_ServerLayer::IgnoreUserNameCase ? engine::EqualsIgnoreCase(name1, name2) : name1 == name2;
}
bool S::IsMatched(const OBUser& user, Text other) {
    std::string own = user.attribs().empty() ? "" : user.UserName();
    return !own.empty() && IsMatched(own, other.empty() ? userName : other);
}
bool QV_SignedIn::IsNumeric(const std::string& text) {
    return !text.empty() && text.find_first_not_of("0123456789") == std::string::npos;
}
std::string QV_SignedIn::GetName(const std::string& user, const std::string& first, const std::string& last,
                                 const std::string& email) {
    return S::GetName(QV_ServerLayer::DisplayNameSetting, user, first, last, email);
}
std::string S::GetName(QV_ServerLayer::DisplayName rule, Text user, Text first, Text last, Text email) {
    using DisplayName = QV_ServerLayer::DisplayName;
    std::string shown = rule == DisplayName::FirstName                    ? first
                        : rule == DisplayName::FirstName_LastName         ? Trim(first + " " + last)
                        : rule == DisplayName::Email                      ? email
                        : rule == DisplayName::Default && IsNumeric(user) ? first
                                                                          : user;
    return shown.empty() ? user : shown;
}
std::string S::GetUniqueID() {
    constexpr std::string_view signs = "_-+:<>.(){}[]";
    std::string id = engine::NewGuid(), sign(1, signs[std::size_t(Random::Show.Range(0, int(signs.size())))]);
    return engine::Replace(id, "-", sign);
}

std::string S::GetMappedLanguageCode(Text language) {
    auto has = [&](const char* word) { return language.find(word) != std::string::npos; };
    if (has("Chinese")) return has("Simplified") ? "zh-CN" : "zh";
    if (has("Portuguese")) return has("Brazil") ? "pt-BR" : "pt";
    if (has("Japanese")) return "ja";
    static const OrderedMap<std::string, std::string> codes{{"French", "fr"},  {"German", "de"},  {"Italian", "it"},
                                                            {"Russian", "ru"}, {"Spanish", "es"}, {"Korean", "ko"}};
    const std::string* code = codes.Find(language);
    return code ? *code : "en";
}

Ptr<OBUser> S::GetUser(QV_Login_Type type, Text user) {
    if (type == QV_Login_Type::None || user.empty()) return nullptr;
    if (currentPlayerUser && player && player->IsMatched(user) && IsMatched(*currentPlayerUser, user))
        return currentPlayerUser;
    return Make<OBUser>(ToLower(engine::NameOf(type)), user);
}

// ---- Signing in ----

void S::Login(Text user, QV_Login_Type type, Tag tag) {
    bool known = type == QV_Login_Type::None || user.empty();
    if (!known) loginType = type;
    Ptr<OBUser> who = known ? GetUser(loginType, userName) : GetUser(type, user);
    if (who && InitialCheck(tag)) who->Login("", tag);
}

namespace {

// What the profile table of a new account says, under the names of the service.
TextMap ProfileAttributes(const TextMap& details) {
    TextMap attributes;
    auto put = [&](const char* from, std::initializer_list<const char*> names) {
        if (const std::string* value = details.Find(from))
            for (const char* to : names) attributes[to] = *value;
    };
    put("firstName", {"first_name"}), put("lastName", {"last_name"}), put("email", {"email"});
    put("QV_ID", {"QV_ID"});
    put("GP_ID", {"googleid", "GP_ID"}), put("GP_Email", {"GP_Email"});
    if (details.contains("GP_ID")) put("GP_PicUrl", {"GP_PicUrl", "picture_url"});
    put("FB_ID", {"fbid", "FB_ID"}), put("FB_Email", {"FB_Email"});
    if (details.contains("FB_ID")) put("FB_PicUrl", {"FB_PicUrl", "picture_url"});
    for (const char* same : {"Email", "latitude", "longitude", "language", "country"}) put(same, {same});
    if (const std::string* language = details.Find("language"))
        attributes["lang"] = S::GetMappedLanguageCode(*language);
    return attributes;
}

}  // namespace

void S::CreateLogin(Text user, QV_Login_Type type, const NewProfile& profile, Tag tag) {
    if (user.empty() || type == QV_Login_Type::None || !InitialCheck(tag)) return;
    loginType = type;
    TextMap attributes;
    if (!profile.details.empty()) {
        attributes = ProfileAttributes(profile.details);
        QV_AsyncProfiles::FillIdentity(attributes);
    }
    if (profile.gameData)
        for (auto& [key, value] : profile.gameData->attribs) attributes["gameData_" + key] = value;
    if (!profile.customData.empty()) attributes["customData"] = profile.customData;
    if (!profile.extras.empty()) attributes["extras"] = profile.extras;
    if (!profile.roles.empty()) attributes["roles"] = Join(profile.roles, ",");
    skipAutoLogin_ = profile.skipAutoLogin;
    OBUser::Create(ToLower(engine::NameOf(type)), user, attributes, tag);
}

void S::ListenToLogins() {
    using Events::UserProfile;
    UserProfile::OnProfileCreated.Add(this, [this](Ptr<OBUser> user, Tag tag) { OnCreated(user, tag); });
    UserProfile::OnLoginSucceeded.Add(this, [this](Ptr<OBUser> user, Tag tag) { OnLogin(user, tag); });
    Forward(UserProfile::OnProfileCreationFailed, OnCreateLoginFailureEvent);
    Forward(UserProfile::OnLoginFailed, OnLoginFailureEvent);
}

void S::OnCreated(Ptr<OBUser> user, Tag tag) {
    IsNewProfile = true;
    InitializePlayer(user);
    OnSuccess(tag);
    if (!isPlayerValid()) return;
    OnCreateLoginSuccessEvent(player, tag);
    if (skipAutoLogin_) return;
    for (int i = 1; i <= 4; ++i) player->wallet->AddNewCurrency("currency_" + std::to_string(i), 0);
    AskService(CreditWallet{Me(), player->wallet->currencies});
    TextMap scores{{"rank", "0"}};
    for (int i = 1; i <= 20; ++i) scores["x" + std::to_string(i)] = "0.0";
    SendProfileScores(scores);
    Login(player->userName, QV_Login_Type::UserName, tag);
}

void S::OnLogin(Ptr<OBUser> user, Tag tag) {
    if (!player || !currentPlayerUser || IsNewProfile) {
        InitializePlayer(user);
        player->loggedInOn = GameClock::Seconds();
        player->login->prev_qv_version = player->login->qv_version;
        if (player->latitude != 0 && player->longitude != 0) {
            latitude = player->latitude, longitude = player->longitude;
            player->profileScores->latitude = latitude, player->profileScores->longitude = longitude;
            KeepLogin();
        }
    }
    IsUserLoggedIn = true;
    OnSuccess(tag);
    if (!isPlayerValid()) return;
    OnLoginSuccessEvent(player, tag);
    if (!isPlayerValid()) return;  // a listener signed out
    RefreshIdentity();
    QV_AsyncSavedData::Instance->GetUserSavedData(player->userName, {}, "", tag);
}

// The account learns on which device and with which version it is played now.
void S::RefreshIdentity() {
    using DisplayName = QV_ServerLayer::DisplayName;
    QV_Login& login = *player->login;
    TextMap now, changed;
    QV_AsyncProfiles::FillIdentity(now);
    std::pair<const char*, std::string*> known[] = {
        {"device_id", &login.deviceID},    {"device", &login.device},
        {"qv_game_id", &login.qv_game_id}, {"qv_device_id", &login.qv_device_id},
        {"qv_version", &login.qv_version}, {"qv_game_name", &login.qv_game_name}};
    for (auto& [key, field] : known)
        if (*field != now.at(key)) changed[key] = *field = now.at(key);
    QV_AsyncSavedData::Instance->updateDeviceData();
    if (std::string language = DeviceInfoManager::GetLanguage(); player->language != language)
        changed["language"] = player->language = language, changed["lang"] = GetMappedLanguageCode(language);
    const std::string* named = currentPlayerUser->Attribute("name");
    bool linked = player->IsFBLinked() || player->IsGPLinked();
    if (!player->name.empty() && (!named || (!linked && *named != player->name && player->name != player->userName)))
        changed["name"] = player->name;
    if (player->event_group_id.empty()) changed["event_group_id"] = player->event_group_id = "0";
    auto& rule = QV_ServerLayer::DisplayNameSetting;
    if (player->display_name.empty()) rule = player->firstName.empty() ? DisplayName::Default : DisplayName::FirstName;
    if (player->display_name != engine::NameOf(rule))
        changed["display_name"] = player->display_name = engine::NameOf(rule);
    if (!changed.empty()) QV_AsyncProfiles::Instance->UpdateProfile(changed, "");
}

void S::Logout() {
    for (const char* key : {"QV_AM_userName", "QV_AM_loginType", "QV_AM_name", "QV_AM_Latitude", "QV_AM_Longitude",
                            "QV_AM_FB_Expiry", "QV_AM_GP_Expiry"})
        Settings::Delete(key);
    Settings::Save();
    if (player) player->Clear();
    player = nullptr, currentPlayerUser = nullptr, ++signIn_;
    for (QV_AsyncTopic* topic : Object().GetAll<QV_AsyncTopic>()) topic->SignedOut();
    userName.clear(), name.clear(), loginType = QV_Login_Type::None;
    IsNewProfile = IsUserLoggedIn = false;
    IsTimerInitialized = false;
    GameClock::SetServer(0);
    prevDeltaTime_ = -1, prevSyncTime_ = 0, mayRetryTime_ = true;
    paused_ = false;
    floatingMessages_.clear();
    OBManager::User = nullptr;
}
