
#include "engine/resources/Settings.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

bool QV_SignedIn::IsInitialized() { return Player() && S::IsUserLoggedIn; }
Ptr<QV_Player> QV_SignedIn::Player() { return S::Instance ? S::Instance->player : nullptr; }
bool QV_SignedIn::isPlayerValid() { return Player() && !Player()->userName.empty(); }
UserId QV_SignedIn::Me() { return isPlayerValid() ? S::Instance->account_ : UserId{}; }
Ptr<QV_Clan> QV_SignedIn::Clan() { return Player() ? Player()->clan : nullptr; }
bool QV_SignedIn::HasClan() { return Player() && Player()->HasJoinedClan(); }
std::string QV_SignedIn::ClanId() { return isPlayerValid() && Player()->HasJoinedClan() ? Player()->clan->id : ""; }
bool QV_SignedIn::HasMultipleDevices() { return IsInitialized() && Player()->devicesData.size() > 1; }
std::string QV_SignedIn::OB_ID() { return IsInitialized() ? Player()->ob_id : ""; }
// A setting from the time before the player had an account is moved to that account.
std::string QV_SignedIn::OwnSetting(const std::string& name) {
    if (OB_ID().empty()) return name;
    const std::string own = name + " " + OB_ID();
    if (Settings::Has(name)) Settings::SetText(own, Settings::GetText(name)), Settings::Delete(name);
    return own;
}

const Ptr<QV_Player>& QV_AsyncTopic::Player() { return S::Instance->player; }
bool QV_AsyncTopic::isPlayerValid() { return QV_SignedIn::isPlayerValid(); }

void S::InitializePlayer(const UserId& user, const QV_User& told) {
    if (!player) player = Make<QV_Player>();
    player->Follow(told, std::exchange(account_, user).id.empty());
    if (user.mode == "username") account_.id = told.userName;  // the profile may have been requested under an old name
    KeepIdentity();
}
void S::FollowProfile(const TextMap& told) {
    player->FollowAttributes(told);
    if (std::string id = profile::Text(told, IdAttribute(account_.mode)); !id.empty()) account_.id = id;
    KeepIdentity();
}
void S::KeepIdentity() {
    player->Initialize();
    if (IsLoginCreated() && player->IsMatched(userName) && name == player->name && !name.empty()) return;
    userName = player->userName, name = player->name;
    if (loginType == QV_Login_Type::None) loginType = QV_Login_Type::UserName;
    KeepLogin();
}
