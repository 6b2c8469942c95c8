#include "online/records/QV_Player.h"

#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanPerformanceRewards.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Rewards.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/records/QV_Wallet.h"
#include "online/service/QV_AsyncMultiplayer.h"

QV_Player::QV_Player() = default;
QV_Player::~QV_Player() = default;

bool QV_Player::HasJoinedClan() const { return clan && clan->IsValid(); }
bool QV_Player::IsFBLinked() const { return login && !login->FB_ID.empty(); }
bool QV_Player::IsGPLinked() const { return login && !login->GP_ID.empty(); }

std::string QV_Player::ShownName() const { return QV_AsyncMultiplayer::GetName(userName, firstName, lastName, email); }
void QV_Player::Initialize() {
    auto make = [&](auto& record) {
        if (!record) record = Make<typename std::remove_cvref_t<decltype(record)>::element_type>();
        record->userName = userName;
    };
    make(login), make(profileScores), make(sessions), make(wallet), make(rewards), make(leagues), make(gameData);
    profileScores->name = QV_AsyncMultiplayer::GetName(userName, firstName, lastName, login->Email);
}

Ptr<QV_User> QV_Player::CreateUser() {
    if (!tempUser_) tempUser_ = Make<QV_User>();
    QV_User& user = *tempUser_;
    user.userName = userName, user.group = group, user.roles = roles;
    user.firstName = firstName, user.lastName = lastName, user.country = country, user.language = language;
    user.name = QV_AsyncMultiplayer::GetName(userName, firstName, lastName, login ? login->Email : email);
    user.latitude = latitude, user.longitude = longitude, user.picUrl = picUrl;
    user.bLocked = bIsLocked, user.bIsGuest = bIsGuest, user.bIsBot = bIsBot, user.bIsClanOwner = bIsClanOwner;
    user.gameData = gameData, user.profileScores = profileScores;
    user.customData = customData, user.extras = extras;
    user.existingLeagues = existingLeagues, user.pastLeagues = pastLeagues;
    user.existingEventsData = existingEventsData;
    user.clanMiscData = clanMiscData, user.customAttributes = customAttributes;
    return tempUser_;
}

bool QV_Player::IsMatched(const std::string& other) const { return QV_AsyncMultiplayer::IsMatched(userName, other); }
bool QV_Player::IsMatched(const OBUser& user) const {
    return !user.attribs().empty() && !user.UserName().empty() && IsMatched(user.UserName());
}

bool QV_Player::IsJoinedToClan(const std::string& clanId) const {
    return !clanId.empty() && HasJoinedClan() && clan->id == clanId;
}
void QV_Player::InitializeClan(const QV_Clan& from) {
    if (clan && clan->id != from.id) clan->Clear(), clan = nullptr;
    bool first = !clan;
    if (first) clan = Make<QV_Clan>();
    clan->CopyFrom(from);
    if (first) clan->rewards->Initialize(*clan);
    UpdateClanRole();
}
void QV_Player::UpdateClanRole() {
    if (!HasJoinedClan()) return;
    bIsClanOwner = clan->owner && IsMatched(clan->owner->userName);
    if (bIsClanOwner) clanRole = ::ClanRole::owner;
    else if (clan->you) clanRole = clan->you->clanRole;
    clanMiscData["clan_role"] = engine::NameOf(clanRole);
}
void QV_Player::ClearClan() {
    if (clan) clan->Clear();
    clan = nullptr;
    clanRole = ::ClanRole::none;
    bIsClanOwner = false;
    recentClanJoinedTimestamp = clanJoinedTimeStamp = 0;
    if (auto* service = QV_AsyncMultiplayer::Instance.Get(); service && service->currentPlayerUser)
        service->currentPlayerUser->clan = nullptr;
}

void QV_Player::Update(double seconds) {
    if (leagues) leagues->Update(seconds);
    if (clanInvites) clanInvites->Update(seconds);
    if (clan) clan->activities->Update(), clan->rewards->Update();
}

void QV_Player::Clear() {
    QV_Player fresh;  // the device records and what the alliance left behind stay
    fresh.clanMiscData = std::move(clanMiscData), fresh.devicesData = std::move(devicesData);
    *this = std::move(fresh);
}

// ---- The public profile ----

Ptr<OBUser> QV_Player::GetOBUser() {
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    if (service && service->currentPlayerUser && IsMatched(*service->currentPlayerUser))
        return service->currentPlayerUser;
    if (!obUser_ || obUser_->id != userName) obUser_ = Make<OBUser>("username", userName);
    return obUser_;
}
void QV_Player::UpdateAttribute(const std::string& key, const std::string& value, const std::string& tag) {
    UpdateAttributes({{key, value}}, tag);
}
void QV_Player::UpdateAttributes(const TextMap& attributes, const std::string& tag) {
    if (attributes.empty()) return;
    Ptr<OBUser> user = GetOBUser();
    for (auto& [key, value] : attributes) user->SetAttribute(key, value);
    user->UpdateProfile(tag);
}
void QV_Player::DeleteAttributes(const std::vector<std::string>& names, const std::string& tag) {
    GetOBUser()->DeleteAttrs(names, tag);
}
