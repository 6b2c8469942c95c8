// Who is signed in: the player's record, filled from what the backend tells.
#include <cmath>

#include "core/GameClock.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Wallet.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

bool QV_SignedIn::IsInitialized() { return Player() && S::IsUserLoggedIn; }
Ptr<QV_Player> QV_SignedIn::Player() { return S::Instance ? S::Instance->player : nullptr; }
bool QV_SignedIn::isPlayerValid() { return Player() && !Player()->userName.empty(); }
UserId QV_SignedIn::Me() {
    const OBUser* user = isPlayerValid() ? S::Instance->currentPlayerUser.Get() : nullptr;
    return user ? UserId{user->mode, user->id} : UserId{};
}
Ptr<QV_Clan> QV_SignedIn::Clan() { return Player() ? Player()->clan : nullptr; }
std::string QV_SignedIn::ClanId() { return isPlayerValid() && Player()->HasJoinedClan() ? Player()->clan->id : ""; }
bool QV_SignedIn::HasMultipleDevices() { return IsInitialized() && Player()->devicesData.size() > 1; }
std::string QV_SignedIn::OB_ID() { return IsInitialized() ? Player()->ob_id : ""; }

QV_AsyncMultiplayer& QV_AsyncTopic::Service() { return *S::Instance; }
const Ptr<QV_Player>& QV_AsyncTopic::Player() { return Service().player; }
bool QV_AsyncTopic::isPlayerValid() { return QV_SignedIn::isPlayerValid(); }
bool QV_AsyncTopic::IsPlayers(const OBUser& user) { return isPlayerValid() && Player()->IsMatched(user); }
const Ptr<OBUser>& QV_AsyncTopic::PlayerUser() { return Service().currentPlayerUser; }
Ptr<OBUser> QV_AsyncTopic::UserNamed(Text userName) { return Service().GetUser(QV_Login_Type::UserName, userName); }

namespace {

template <class Record, class Source>
void CopyOrCreate(Ptr<Record>& record, const Source& source) {
    if (record) record->CopyFrom(source);
    else record = Record::Create(source);
}

void ReadAttribute(QV_Player& p, const std::string& key, const std::string& value, bool withMaps) {
    std::pair<std::string_view, std::string*> texts[] = {
        {"first_name", &p.firstName},      {"last_name", &p.lastName}, {"email", &p.email},
        {"customData", &p.customData},     {"extras", &p.extras},      {"roles", &p.roles},
        {"country", &p.country},           {"language", &p.language},  {"event_group_id", &p.event_group_id},
        {"display_name", &p.display_name}, {"picture_url", &p.picUrl}};
    for (auto& [name, field] : texts)
        if (key == name) *field = value;
    if (key == "locked") p.bIsLocked = ParseBool(value);
    if (key == "latitude") p.latitude = ParseFloat(value);
    if (key == "longitude") p.longitude = ParseFloat(value);
    if (key == "prev_username" && !value.empty() && value != p.userName) p.prevUserName = value;
    if (std::string name = profile::After(key, "gameData_"); !name.empty()) p.gameData->SetAttribute(name, value);
    if (std::string name = profile::After(key, "_custom_"); !name.empty()) p.customAttributes[name] = value;
    if (!withMaps) return;  // what is here may be newer than what the service has
    std::pair<std::string_view, TextMap*> maps[] = {{"existingLeagues", &p.existingLeagues},
                                                    {"pastLeagues", &p.pastLeagues},
                                                    {"existingEventsData", &p.existingEventsData},
                                                    {"clanMiscData", &p.clanMiscData}};
    for (auto& [name, map] : maps)
        if (key == name) profile::ReadMap(value, *map);
    auto& rule = QV_ServerLayer::DisplayNameSetting;
    if (key == "display_name" && !value.empty()) rule = engine::ParseEnum<QV_ServerLayer::DisplayName>(value, rule);
}

void ReadProfile(QV_Player& player, const OBUser& user, bool withMaps) {
    auto joined = DateTime::Parse(user.joined);
    if (player.joinedTimestamp == 0) player.joinedTimestamp = joined ? joined->UnixSeconds() : GameClock::Seconds();
    player.joinedDays = std::floor(double(GameClock::Seconds() - player.joinedTimestamp) / 86400);
    if (!player.gameData) player.gameData = Make<QV_GameData>();
    player.customAttributes.clear();
    player.userName = user.UserName();
    for (auto& [key, value] : user.attribs()) ReadAttribute(player, key, value, withMaps);
    CopyOrCreate(player.login, user);
    player.name = player.ShownName();
}

}  // namespace

void S::InitializePlayer(Ptr<OBUser> user) {
    if (!player) player = Make<QV_Player>();
    bool first = !currentPlayerUser;
    currentPlayerUser = user;
    if (!user->ob_id.empty()) player->ob_id = user->ob_id;
    if (!user->attribs().empty()) ReadProfile(*player, *user, first);
    CopyOrCreate(player->profileScores, *user);
    player->profileScores->loggedInOn = NumberText(player->loggedInOn);
    player->profileScores->days = player->joinedDays;
    if (std::string url = user->picture_url(); !url.empty()) player->picUrl = url;
    if (!player->roles.empty()) player->bIsGuest = profile::IsGuest(player->roles);
    player->bIsBot = user->is_bot.value_or(player->bIsBot);
    player->bIsDeleted = user->deleted.value_or(player->bIsDeleted);
    player->bIsLocked = user->locked.value_or(player->bIsLocked);
    if (auto told = std::exchange(user->clan, nullptr))  // once: it grows old
        if (auto clan = engine::FromJson<Ptr<QV_Clan>>(*told)) player->InitializeClan(**clan);
    player->Initialize();
    player->wallet->CopyFrom(user->wallet);
    if (IsLoginCreated() && player->IsMatched(userName) && name == player->name && !name.empty()) return;
    userName = player->userName, name = player->name;
    if (loginType == QV_Login_Type::None) loginType = QV_Login_Type::UserName;
    KeepLogin();
}
