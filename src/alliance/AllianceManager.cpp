#include "alliance/AllianceManager.h"

#include <algorithm>

#include "alliance/AllianceRating.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "config/ClanRulesData.h"
#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/LaunchEvents.h"
#include "core/PauseLeft.h"
#include "core/SaveChanges.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UILabel.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/chat/QV_ChatHandler.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_AsyncSavedData.h"
#include "platform/internet/Online.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/items/InboxMessage.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"

namespace {

const ClanRulesData& Rules() { return ClanRulesData::Instance(); }
int TogglePause() { return std::max(300, Rules().InviteReceiveRefreshTime); }
int InvitePause() { return std::max(120, Rules().InviteRefreshTime); }
constexpr double TimeToSend = 3;
void AllianceChanged() { SaveChanges::Changed(SaveChanges::ALLIANCE); }
void TellPlayedElsewhere() {
    QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) { chat.GoOnElsewhere(); });
}
void TellPlayedHere(std::int64_t saidAt) {
    QV_AsyncChat::TellOthers([=](QV_ChatHandler& chat) { chat.GoOnHere(saidAt); });
}
constexpr const char* SaidHere = "GoesOnHere";

}  // namespace

using S = QV_AsyncMultiplayer;

AllianceManager::AllianceManager()
    : rating_(std::make_unique<AllianceRating>()), announcedAt_(ParseLong(Settings::GetText(SaidHere))) {
    Settings::Delete(SaidHere);
    QV_AsyncChat::OnChatMultipleConnectionFound.Add(this, [this] {
        if (!GameSwitches::Now().m_SingleSignOn) return;
        const bool isNews = !IsMultipleConnectionDetected || goesOnAt_ > 0;
        if (goesOnAt_ > 0 && !asksOtherDevice_) PanelConnectingEvents::OnHideConnectEvent();
        // The account is in use on another device, which continues until the player decides otherwise.
        goesOnAt_ = 0, asksOtherDevice_ = false;
        if (!IsMultipleConnectionDetected) SaveChanges::Write(SaveTo::ServiceNow);
        IsMultipleConnectionDetected = true;
        TellPlayedElsewhere();
        if (isNews) OnMultipleConnectionDetected();
    });
    QV_AsyncChat::OnChatOtherDeviceAsked.Add(this, [this] {
        if (!GameSwitches::Now().m_SingleSignOn || IsMultipleConnectionDetected) return;
        // For some seconds, this device saves nothing, and waits for the other one's answer or last save.
        IsMultipleConnectionDetected = true;
        asksOtherDevice_ = announcedAt_ == 0;
        goesOnAt_ = Time::Unscaled() + TimeToSend;
        asksOtherDevice_ ? TellPlayedElsewhere() : TellPlayedHere(announcedAt_);
    });
    // When the player changes to another device, the old one may send its final save after the new one has begun. Then
    // the new device loads that save.
    QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent.Add(this, [] {
        if (IsMultipleConnectionDetected) QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) { chat.SendLastSave(); });
    });
    QV_AsyncChat::OnChatOtherDeviceSaved.Add(this, [] {
        if (!IsMultipleConnectionDetected) QV_AsyncSavedData::Instance->GetUserSavedData();
    });
    QV_AsyncChat::OnJoinChatServerSuccessEvent.Add(this, [](auto&&) {
        QV_ChatChannel::usualLimit = Rules().displayAmt;  // must be set before the alliance's chat channel is created
    });
    LaunchEvents::OnGameInitializationCompleted.Add(this,
                                                    [] { IsRCAEnabled = GameSwitches::Now().m_RestrictsClanActions; });
    ListenToMembership(), ListenToChanges();
}
AllianceManager::~AllianceManager() {
    ExpireMark();
    IsMultipleConnectionDetected = false, IsRCAEnabled = true;
}

void AllianceManager::Load(const std::string& saved) { data_ = engine::FromJson<AllianceData>(saved).Or({}); }
std::string AllianceManager::Pack() const { return engine::PrintJson(data_); }

bool AllianceManager::IsInAlliance() { return QV_SignedIn::HasClan(); }
bool AllianceManager::HasViewedAlliance() { return AccountLevel::HasOpened(eGameMode::ALLIANCE_EVENT); }

std::string AllianceManager::GetLockedProfileUsername(std::string_view errorMsg) {
    constexpr std::string_view before = "'username'='";
    std::size_t at = errorMsg.find(before), end = errorMsg.rfind('\'');
    if (at == errorMsg.npos || end < at + before.size()) return {};
    return std::string(Trim(errorMsg.substr(at + before.size(), end - at - before.size())));
}

std::vector<std::string> AllianceManager::GetSeasonInfoKeys() {
    std::vector<std::string> keys;
    for (std::size_t i = 1; i <= GetSeasonInfoTextures().size(); ++i)
        keys.push_back("k_POP_AL_SEASON_INFO_" + std::to_string(i));
    return keys;
}
std::vector<std::string> AllianceManager::GetSeasonInfoTextures() {
    return {"AllianceSeasonInfoSeason",     "AllianceSeasonInfoPoints",   "AllianceSeasonInfoRank",
            "AllianceSeasonInfoEligible",   "AllianceSeasonInfoComplete", "AllianceSeasonInfoQuest",
            "AllianceSeasonInfoMultiplier", "AllianceSeasonInfoActivate", "AllianceSeasonInfoEnergy",
            "AllianceSeasonInfoCoop",       "FeatureHeadlinerInfo"};
}

bool AllianceManager::AllianceChatNotify() { return Settings::GetBool("ChatNotify", true); }
void AllianceManager::SetAllianceChatNotify(bool heard) { Settings::SetBool("ChatNotify", heard); }

bool AllianceManager::GetJoinRequestExpired(Text clanId) const {
    const std::int64_t* end = data_.requests.Find(clanId);
    return end && PauseLeft(*end, Rules().requestExpiryTimeInSeconds) == 0;
}
bool AllianceManager::WaitsFor(const QV_Clan& clan) const {
    return clan.privacy != ::ClanPrivacy::open && GetJoinRequestValid(clan.id) && !GetJoinRequestExpired(clan.id);
}
void AllianceManager::AttemptAddJoinRequest(Text clanId) {
    const auto known = data_.requests;
    for (auto& [id, end] : known)
        if (GetJoinRequestExpired(id)) data_.requests.erase(id);
    data_.requests[clanId] = GameClock::Seconds() + Rules().requestExpiryTimeInSeconds;
    AllianceChanged();
}
bool AllianceManager::AttemptRemoveJoinRequest(Text clanId) {
    if (!data_.requests.erase(clanId)) return false;
    AllianceChanged();
    return true;
}
void AllianceManager::ResetRequestsInvites() {
    data_.requests.clear(), data_.invites.clear();
    AllianceChanged();
}

bool AllianceManager::GetAddInviteValid(Text userName) const {
    const std::int64_t* end = data_.invites.Find(userName);
    return !end || PauseLeft(*end, Rules().inviteExpiryTimeInSeconds) == 0;
}
// Remembers an invitation that has been sent. A failed one isn't remembered, so that the player may try again at once.
void AllianceManager::AttemptAddInvite(Text userName) {
    data_.invites[userName] = GameClock::Seconds() + Rules().inviteExpiryTimeInSeconds;
    AllianceChanged();
}
bool AllianceManager::AttemptRemoveInvite(Text userName) {
    if (!data_.invites.erase(userName)) return false;
    AllianceChanged();
    return true;
}

std::int64_t AllianceManager::ReceiveInviteToggleRemainingTime() const {
    return GameClock::Past(nextToggle_ - TogglePause()) + TogglePause() - GameClock::Seconds();
}

// Tells the player that the setting couldn't be changed. Errors of the connection are shown elsewhere, and so are
// errors of the service if the developers' switch for that is on.
static void TellToggleFailed(const OBException& error) {
    const bool isTold = error.err_code == OBException::NoNetwork ||
                        (error.err_code == OBException::ServerError && GameSwitches::Now().m_TellsServerErrors);
    if (!isTold) PopupManager::TellNow(Localize("k_POP_ERROR_HEADER"), Localize("k_POP_ERROR_MISC"));
}

// Other players may send invitations while "x8", the number of waiting ones, is below the limit. For a player who wants
// none, "x8" is set to the limit.
void AllianceManager::SetReceiveInvites(bool receives) {
    if (!CanToggleReceiveInvites()) return;
    if (!S::IsInitialized())
        return data_.ReceiveInvites = receives, AllianceChanged(), OnUpdateReceiveInvitesToggleEvent();
    const QV_Player& player = *S::Instance->player;
    int waiting = receives ? player.clanInvites ? player.clanInvites->PendingReplies() : 0
                           : GameVariables::Instance().m_allianceData.m_MaxInviteLimitPerPlayer;
    nextToggle_ = GameClock::Seconds() + TogglePause();
    PanelConnectingEvents::ShowWaiting();
    AskService(UpdateProfileScores::Own({{"x8", std::to_string(waiting)}}),
               {this, [=, this](auto& now) {
                    PanelConnectingEvents::OnHideConnectEvent();
                    if (now) data_.ReceiveInvites = receives;
                    else nextToggle_ = 0, TellToggleFailed(now.Error());
                    AllianceChanged();
                    OnUpdateReceiveInvitesToggleEvent();
                }});
}

void AllianceManager::GoOnHereAfterStart() { Settings::SetText(SaidHere, NumberText(GameClock::Seconds())); }

void AllianceManager::Update(std::int64_t now) {
    constexpr double Step = 0.3;
    if (Time::Unscaled() - updatedAt_ < Step) return;
    updatedAt_ = Time::Unscaled();
    constexpr std::int64_t LongestAction = 60;
    if (goesOnAt_ > 0) return GoOnHere();
    if (asksAgainAt_ > 0 && Time::Unscaled() >= asksAgainAt_) AskForActionLock();
    if (IsMultipleConnectionDetected && S::IsInitialized()) return ShowIllegalAccessPopUp();
    if (action_ != RestrictedClanAction::None && now - (lock_ ? lock_->startTimeStamp : askedForLock_) > LongestAction)
        return ReleaseActionLock();
    // If this switch is off, the game still notices that the account is in use on another device.
    bool hasAlliances = GameSwitches::Now().AllowAlliance;
    if (hasAlliances && LaunchEvents::State() == eGameState::MENU && S::IsInitialized()) RefreshWhatIsDue(now);
}

// Returns whether the time `next` has come. If so, `next` is set to `pause` seconds from now.
static bool IsDue(std::int64_t& next, int pause) {
    if (PauseLeft(next, pause) > 0) return false;
    next = GameClock::Seconds() + pause;
    return true;
}

// Sends at most one request in each update, and none before missed notices have been read: the player may have been
// removed from the alliance.
void AllianceManager::RefreshWhatIsDue(std::int64_t now) {
    if (!QV_AsyncNotices::Instance->HasRead()) return;
    if (IsInAlliance() && ClanActivityManager::Instance->IsActivitiesPolledOnce) {
        if (IsDue(nextInventory_, std::max(120, Rules().InventoryRefreshUpdateTime)))
            return QV_AsyncInventory::Instance->LoadUserInventory();
        if (AsyncAlliance::CanAcceptClanJoinRequest() && IsDue(nextJoin_, Rules().join_req_refresh_time_sec))
            return AskService(GetClanJoinRequests{ClanCall::Own()});
        if (IsDue(nextBoosts_, Rules().refresh_boost_time_sec)) return AllianceBoostManager::RefreshBoostItems();
    }
    bool wantsInvites = InboxMessage::TakesInvites() && data_.ReceiveInvites;
    if (!wantsInvites || !HasViewedAlliance() || !Inbox::Instance().isAsked) return;
    if (PauseLeft(nextInvite_, InvitePause()) > 0) return;
    ResetRefreshInvite(now);
    AskService(GetPendingClanInvites{S::Me()});
}
void AllianceManager::ResetRefreshInvite(std::int64_t now) { nextInvite_ = now + InvitePause(); }

// The account is in use on another device. The popup stays until the player continues here with that device's progress,
// or signs out.
void AllianceManager::ShowIllegalAccessPopUp() {
    auto* popups = PopupManager::Instance.Get();
    if (!popups || (std::exchange(isPlayedElsewhereShown_, true) && popups->PopupActive())) return;
    auto decide = [this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        if (!Online()) return;
        PopupManager::Instance->DeactivatePopup(popup);
        if (button == PopupButtonClick::LeftButtonClick) return AsyncSocialLogin::Instance->SignOut();
        AnnounceThisDevice();
        TellPlayedHere(announcedAt_);
        goesOnAt_ = Time::Unscaled() + TimeToSend;
        PanelConnectingEvents::ShowWaiting();
    };
    const std::string owner = AsyncSocialLogin::NameBefore();
    PopupTexts texts{.title = Localize("k_POP_ILLEGAL_ACCESS_TITLE"),
                     .body = Localize("k_POP_ILLEGAL_ACCESS_DESC"),
                     .blockBackKey = true,
                     .enterSaysYes = true,  // Enter must not sign the player out
                     .inFront = true};
    if (!owner.empty()) {
        texts.body = Localize("k_POP_ILLEGAL_ACCESS_OUT", UILabel::Plain(owner));
        texts.left = Localize("k_SOCIAL_OUT"), texts.right = Localize("k_POP_ILLEGAL_ACCESS_GO_ON");
    }
    PopupManager::Ask(owner.empty() ? "PanelPopupOk" : "PanelPopupYesNo", "ILLEGAL_ACCESS", texts, {this, decide});
}

// Tells the other devices that the player continues here. The time in this message must be later than in theirs, even
// if this device's clock is behind.
void AllianceManager::AnnounceThisDevice() {
    announcedAt_ = GameClock::Seconds();
    QV_AsyncChat::TellOthers(
        [this](QV_ChatHandler& chat) { announcedAt_ = std::max(announcedAt_, chat.SaidThere() + 1); });
}

void AllianceManager::GoOnHere() {
    if (Time::Unscaled() < goesOnAt_) return;
    if (std::exchange(asksOtherDevice_, false)) AnnounceThisDevice();
    goesOnAt_ = 0, isPlayedElsewhereShown_ = IsMultipleConnectionDetected = false;
    PanelConnectingEvents::OnHideConnectEvent();
    TellPlayedHere(announcedAt_);
    QV_AsyncSavedData::Instance->GetUserSavedData();
}

static constexpr const char* RestrictedActionTag = "|<RCA>|-";

bool AllianceManager::IsActionLockAcquired() const { return lock_ && lock_->IsValid(); }

bool AllianceManager::AcquireActionLock(RestrictedClanAction action, OnLockSuccess successCallback) {
    constexpr std::int64_t Patience = 30;
    if (!IsRCAEnabled) return true;
    if (IsActionLockAcquired()) return action_ = action, true;  // one lock serves all actions
    bool isStale = lock_ ? !lock_->IsValid() : GameClock::Seconds() - askedForLock_ > Patience;
    if (isStale) ForgetAction();
    if (action_ != RestrictedClanAction::None || !IsInAlliance() || !Online()) return false;
    action_ = action, whenLocked_ = std::move(successCallback), askedForLock_ = GameClock::Seconds();
    PanelConnectingEvents::ShowWaiting();
    AskForActionLock();
    return false;
}

void AllianceManager::AskForActionLock() {
    constexpr std::int64_t LockSeconds = 120;
    asksAgainAt_ = 0;
    AskService(AcquireClanLock::Own(RestrictedActionTag, LockSeconds),
               {this, [this](auto& lock) { OnActionLock(lock ? nullptr : &lock.Error()); }});
}

void AllianceManager::ForgetAction() {
    action_ = RestrictedClanAction::None, asksAgainAt_ = 0;
    whenLocked_ = {}, lock_ = nullptr, askedForLock_ = 0;
}
void AllianceManager::ReleaseActionLock() {
    bool isHeld = IsActionLockAcquired();
    ForgetAction();
    if (isHeld) QV_AsyncClanData::ReleaseLock(RestrictedActionTag);
}

void AllianceManager::OnActionLock(const OBException* error) {
    // Seconds for which the game keeps asking for the lock. Another member who holds it has usually finished by then.
    constexpr std::int64_t OthersTurn = 5;
    const bool isAsked = action_ != RestrictedClanAction::None;
    if (error && !error->IsLost() && isAsked && GameClock::Seconds() - askedForLock_ < OthersTurn)
        return void(asksAgainAt_ = Time::Unscaled() + 1);
    PanelConnectingEvents::OnHideConnectEvent();
    if (error) {
        ForgetAction();
        if (error->IsLost()) return;
        PopupManager::TellNow(Localize("k_POP_RCA_TITLE"), Localize("k_POP_RCA_DESC"));
        return;
    }
    if (action_ == RestrictedClanAction::None)  // the action was cancelled meanwhile
        return QV_AsyncClanData::ReleaseLock(RestrictedActionTag);
    lock_ = IsInAlliance() ? S::Instance->Clan()->GetLock(RestrictedActionTag) : nullptr;
    if (auto act = std::exchange(whenLocked_, {})) act();
}
