#include "online/records/QV_Player.h"

#include <cmath>

#include "core/GameClock.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Rewards.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_Wallet.h"
#include "online/records/ScoreFields.h"

QV_Player::QV_Player() = default;
QV_Player::~QV_Player() = default;

bool QV_Player::IsGPLinked() const { return login && !login->GP_ID.empty(); }

std::string QV_Player::ShownName() const { return QV_SignedIn::GetName(userName, firstName, lastName, email); }
void QV_Player::Initialize() {
    auto make = [&](auto& record) {
        if (!record) record = Make<typename std::remove_cvref_t<decltype(record)>::element_type>();
        record->userName = userName;
    };
    make(login), make(profileScores), make(sessions), make(wallet), make(rewards), make(leagues), make(gameData);
    if (!wallet->currencies.contains("QV_currency")) wallet->AddNewCurrency("QV_currency", 0);
    profileScores->name = name, profileScores->country = country;
    profileScores->loggedInOn = NumberText(loggedInOn), profileScores->days = joinedDays;
}

// `told` is the player's profile on the service. Only the first answer sets the lists of leagues, the progress in
// events and the notes about the alliance: later they may be newer here than on the service.
void QV_Player::Follow(const QV_User& told, bool isFirst) {
    customAttributes.clear();
    if (isFirst) {
        existingLeagues = told.existingLeagues, pastLeagues = told.pastLeagues;
        existingEventsData = told.existingEventsData, clanMiscData = told.clanMiscData;
    }
    if (!told.ob_id.empty()) ob_id = told.ob_id;
    bIsBot = told.bIsBot, bDeleted = told.bDeleted;
    if (told.profileScores && profileScores) {
        CopyScoreFields(told.toldScores, *profileScores);
        profileScores->days = told.profileScores->days;
    } else if (told.profileScores) {
        profileScores = told.profileScores;
    }
    FollowAttributes(told.attributes);
    if (told.wallet) wallet ? wallet->CopyFrom(*told.wallet) : void(wallet = told.wallet);
    if (joinedTimestamp == 0) joinedTimestamp = told.joinedTimestamp ? told.joinedTimestamp : GameClock::Seconds();
    joinedDays = std::max(0.0, std::floor(double(GameClock::Seconds() - joinedTimestamp) / 86400));
    if (told.clan) InitializeClan(*told.clan);
}
void QV_Player::FollowAttributes(const TextMap& told) {
    ReadAttributes(told);
    event_group_id = profile::Text(attributes, "event_group_id");
    display_name = profile::Text(attributes, "display_name");
    QV_ServerLayer::DisplayName& rule = QV_ServerLayer::DisplayNameSetting;
    rule = profile::Named(display_name, rule);
    name = ShownName();
    if (std::string before = profile::Text(told, "prev_username"); !before.empty() && before != userName)
        prevUserName = before;
    if (!login) login = Make<QV_Login>();
    login->CopyFrom(*this);
}

void QV_Player::InitializeClan(const QV_Clan& from) {
    if (clan && clan->id != from.id) clan->Clear(), clan = nullptr;
    if (!clan) clan = Make<QV_Clan>();
    clan->CopyFrom(from);
    clanId = clan->IsValid() ? clan->id : "", clanName = clan->name;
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
    clan = nullptr, clanId.clear(), clanName.clear();
    clanRole = ::ClanRole::none;
    bIsClanOwner = false;
    recentClanJoinedTimestamp = clanJoinedTimeStamp = 0;
}

void QV_Player::Update(double seconds) {
    if (leagues) leagues->Update(seconds);
    if (clanInvites) clanInvites->Update(seconds);
    OnUpdated(*this);
    if (clan) clan->activities->Update();
}

void QV_Player::Clear() {
    QV_Player fresh;  // the list of devices and the notes about the alliance are kept
    fresh.clanMiscData = std::move(clanMiscData), fresh.devicesData = std::move(devicesData);
    *this = std::move(fresh);
}
