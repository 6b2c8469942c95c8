
#include "config/QVCountryUtil.h"
#include "core/GameClock.h"
#include "engine/base/Guid.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "online/backend/Ask.h"
#include "online/backend/OBException.h"
#include "online/backend/WireText.h"
#include "online/records/ProfileCalls.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/ScoreCalls.h"
#include "online/records/WalletCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncSavedData.h"
#include "platform/native/DeviceInfoManager.h"

using S = QV_AsyncMultiplayer;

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

bool QV_SignedIn::IsMatched(const std::string& name1, const std::string& name2) {
    return QV_ServerLayer::IgnoreUserNameCase ? engine::EqualsIgnoreCase(name1, name2) : name1 == name2;
}
bool QV_SignedIn::IsNumeric(const std::string& text) {
    return !text.empty() && text.find_first_not_of("0123456789") == std::string::npos;
}
std::string QV_SignedIn::GetName(const std::string& user, const std::string& first, const std::string& last,
                                 const std::string& email) {
    return GetName(QV_ServerLayer::DisplayNameSetting, user, first, last, email);
}
std::string QV_SignedIn::GetName(QV_ServerLayer::DisplayName rule, const std::string& user, const std::string& first,
                                 const std::string& last, const std::string& email) {
    using DisplayName = QV_ServerLayer::DisplayName;
    std::string shown = rule == DisplayName::FirstName                    ? first
                        : rule == DisplayName::FirstName_LastName         ? Trim(first + " " + last)
                        : rule == DisplayName::Email                      ? email
                        : rule == DisplayName::Default && IsNumeric(user) ? first
                                                                          : user;
    return shown.empty() ? user : shown;
}
std::string S::GetUniqueID() {
    // One of these replaces each "-", at which the chat would cut the name.
    constexpr std::string_view signs = "_+:<>.(){}[]";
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

static UserId Account(const std::string& user, QV_Login_Type type) { return {ToLower(engine::NameOf(type)), user}; }

void S::Login(Text user, QV_Login_Type type, const Failed& failed) {
    bool isNamed = type != QV_Login_Type::None && !user.empty();
    if (isNamed) loginType = type;
    UserId who = Account(isNamed ? user : userName, loginType);
    auto enter = [=, this](auto& profile) {
        if (!profile) return failed(profile.Error());
        OnLogin(who, **profile);
    };
    AskService(LoginProfile{who}, {this, [=, this](auto& login) {
                                       if (login) AskService(GetProfile{who}, {this, enter});
                                       else failed(login.Error());
                                   }});
}

void S::CreateLogin(Text user, QV_Login_Type type, const NewProfile& profile, const Failed& failed) {
    if (user.empty() || type == QV_Login_Type::None) return;
    loginType = type;
    CreateProfile call{Account(user, type), ProfileNames(profile.details)};
    if (!profile.details.empty()) FillIdentity(call.attributes);
    if (profile.gameData)
        for (auto& [key, value] : profile.gameData->attribs) call.attributes["gameData_" + key] = value;
    if (!profile.customData.empty()) call.attributes["customData"] = profile.customData;
    if (!profile.extras.empty()) call.attributes["extras"] = profile.extras;
    if (!profile.roles.empty()) call.attributes["roles"] = Join(profile.roles, ",");
    call.attributes[IdAttribute(call.user.mode)] = call.attributes["username"] = user;
    AskService(call, {this, [=, this, skipAutoLogin = profile.skipAutoLogin](auto& made) {
                          if (!made) return failed(made.Error());
                          OnCreated(call.user, call.attributes);
                          if (skipAutoLogin || !isPlayerValid()) return;
                          // The new account signs in by its user name, whatever login type has created it.
                          StartAccount(), Login(user, QV_Login_Type::UserName, failed);
                      }});
}

void S::OnCreated(const UserId& user, const TextMap& attributes) {
    IsNewProfile = true;
    QV_User told;
    told.ReadAttributes(attributes);
    InitializePlayer(user, told);
    if (isPlayerValid()) OnCreateLoginSuccessEvent(player);
}

void S::StartAccount() {
    for (int i = 1; i <= 4; ++i) player->wallet->AddNewCurrency("currency_" + std::to_string(i), 0);
    AskService(CreditWallet{Me(), player->wallet->currencies});
    TextMap scores{{"rank", "0"}};
    for (int i = 1; i <= 20; ++i) scores["x" + std::to_string(i)] = "0.0";
    SendProfileScores(scores);
}

void S::OnLogin(const UserId& user, const QV_User& told) {
    if (!player || IsNewProfile) {
        InitializePlayer(user, told);
        // Initialize copies the login time into the player's scores.
        player->loggedInOn = GameClock::Seconds(), player->Initialize();
        player->login->prev_qv_version = player->login->qv_version;
        if (player->latitude != 0 && player->longitude != 0) {
            latitude = float(player->latitude), longitude = float(player->longitude);
            KeepLogin();
        }
    }
    IsUserLoggedIn = true;
    OnLoginSuccessEvent(player);
    if (!isPlayerValid()) return;  // a listener may have signed out
    // Asks for the time, which is unknown after a sign-out, or if the service didn't answer at the start.
    if (!IsTimerInitialized) GetCurrentTime();
    RefreshIdentity();
    QV_AsyncSavedData::Instance->GetUserSavedData();
}

void S::RefreshIdentity() {
    using DisplayName = QV_ServerLayer::DisplayName;
    QV_AsyncSavedData::Instance->updateDeviceData();
    QV_ServerLayer::DisplayName& rule = QV_ServerLayer::DisplayNameSetting;
    if (player->display_name.empty()) rule = player->firstName.empty() ? DisplayName::Default : DisplayName::FirstName;
    TextMap now{{"language", DeviceInfoManager::GetLanguage()},
                {"event_group_id", player->event_group_id.empty() ? "0" : player->event_group_id},
                {"display_name", std::string(engine::NameOf(rule))}};
    if (std::string country = QVCountryUtil::GetCountryCode(); !country.empty()) now["country"] = country;
    FillIdentity(now);
    const std::string* named = player->attributes.Find("name");
    if (!named || (!player->IsFBLinked() && !player->IsGPLinked() && player->name != player->userName))
        now["name"] = player->name;
    TextMap changes;
    for (auto& [attribute, value] : now)
        if (profile::Text(player->attributes, attribute) != value) changes[attribute] = value;
    if (changes.empty()) return;
    AskService(UpdateProfile::Own(changes));
    player->FollowAttributes(changes);
}

void S::Logout() {
    for (const char* key : {"QV_AM_userName", "QV_AM_loginType", "QV_AM_name", "QV_AM_Latitude", "QV_AM_Longitude",
                            "QV_AM_FB_Expiry", "QV_AM_GP_Expiry"})
        Settings::Delete(key);
    Settings::Save();
    if (player) player->Clear();
    player = nullptr, account_ = {}, ++signIn_;
    for (QV_AsyncTopic* topic : Object().GetAll<QV_AsyncTopic>()) topic->SignedOut();
    userName.clear(), name.clear(), loginType = QV_Login_Type::None;
    IsNewProfile = IsUserLoggedIn = false;
    IsTimerInitialized = false;
    GameClock::SetServer(0);
    prevDeltaTime_ = -1, prevSyncTime_ = 0, mayRetryTime_ = true;
    paused_ = false, resentAt_ = 0;
    floatingMessages_.clear();
}
