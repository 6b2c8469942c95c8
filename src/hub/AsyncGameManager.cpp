#include "hub/AsyncGameManager.h"

#include "config/ClanRulesData.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/PluginsManager.h"
#include "engine/base/Text.h"
#include "engine/resources/Seats.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "hub/AsyncAllianceNotices.h"
#include "hub/AsyncChatNotices.h"
#include "hub/AsyncFriendNotices.h"
#include "hub/AsyncLoginHandler.h"
#include "hub/AsyncSaveData.h"
#include "hub/AsyncUserInventory.h"
#include "hub/GameManager.h"
#include "hub/ShortcutManager.h"
#include "online/backend/OBException.h"
#include "online/frontend/AsyncMatchMaking.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/frontend/SocialBridge.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/Ask.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/internet/Online.h"
#include "player/AsyncProfileScores.h"
#include "player/PlayerInventory.h"
#include "save/PlayerSaveData.h"
#include "save/SyncInfo.h"
#include "ui/events/UIManagerEvents.h"

using S = QV_AsyncMultiplayer;

Ref<AsyncGameManager> AsyncGameManager::Instance;

AsyncGameManager::AsyncGameManager() = default;
AsyncGameManager::~AsyncGameManager() = default;

void AsyncGameManager::Created() {
    if (Instance) return engine::Destroy(&Object());
    Instance = this;
    Object().KeepAcrossScenes();
}

void AsyncGameManager::Start() {
    loginHandler_ = std::make_unique<AsyncLoginHandler>(loginsettings);
    socialLogin_ = std::make_unique<AsyncSocialLogin>(
        AsyncSocialLogin::Profiles{.asksToSignIn = [this] { return playsHere_ && (AskToSignIn(), true); },
                                   .create = {&*loginHandler_, &AsyncLoginHandler::CreateNamed},
                                   .offer = {this, &AsyncGameManager::SyncSocialAccount},
                                   .leave = {this, [this] { RestartRoutine("leave", SignOut()); }}});
    saveData_ = std::make_unique<AsyncSaveData>();
    matchMaking_ = std::make_unique<AsyncMatchMaking>();
    profileScores_ = std::make_unique<AsyncProfileScores>();
    userInventory_ = std::make_unique<AsyncUserInventory>();
    chatNotices_ = std::make_unique<AsyncChatNotices>();
    allianceNotices_ = std::make_unique<AsyncAllianceNotices>();
    friendNotices_ = std::make_unique<AsyncFriendNotices>();
    ListenToRequests();
    StartRoutine("start", StartService());
    StartRoutine("chat", JoinChat());
}

// The service answers faster than the game loads: what it says about the save must find one.
Routine AsyncGameManager::StartService() {
    co_await engine::Until([] { return GameManager::State() >= eGameState::INITIALIZATION; });
    ConfigureSettings();
    PlayerSaveData::Instance->RegisterCallbacks();
    RememberLogin();
    S::Init({this, &AsyncGameManager::OnServiceStarted});
}

// Who has lost his settings is still known by his save.
void AsyncGameManager::RememberLogin() {
    std::unique_ptr<SyncInfo> saved = PlayerSaveData::Instance->GetLocalSyncInfo();
    if (saved && !Settings::Has("QV_AM_userName")) S::SaveLogin(saved->userName, "", QV_Login_Type::UserName);
}

void AsyncGameManager::OnServiceStarted(const OBException* error) {
    S::Instance->StartAutoNetworkCheck(networkCheckIntervals);
    if (!error) return loginHandler_->OnAsyncSuccess();
    if (!GameManager::Instance) return;
    S::TellFailure(*error);
    if (S::IsLoginCreated())  // his account may be further than this machine
        return AsyncErrorHandler::OnAsyncNetworkErrorEvent(AsyncErrorHandler::AsyncErrorTypes::serverError,
                                                           error->err_msg);
    GameManager::IsLocalProfile = true;
    GameManager::Instance->InitializationComplete();
}

bool AsyncGameManager::CanPlayHere() {
    if (!Instance || !S::Instance || !S::IsLoginCreated() || GameManager::State() < eGameState::INITIALIZATION)
        return false;
    std::unique_ptr<SyncInfo> saved = PlayerSaveData::Instance->GetLocalSyncInfo();
    return saved && S::IsMatched(saved->userName, S::userName);
}

// What the service may still answer is nobody's from now on. At the next start he signs in as always, and there it is
// settled which save counts.
void AsyncGameManager::PlayHere() {
    std::string user = S::userName;
    S::Instance->Logout();
    S::SaveLogin(user, "", QV_Login_Type::UserName);
    S::userName = user, S::loginType = QV_Login_Type::UserName;  // his saves say whose they are
    playsHere_ = GameManager::IsLocalProfile = true;
    GameManager::Instance->InitializationComplete();
}

// In the chat others ring when they have done something that concerns the player. Elsewhere he looks himself, and once
// more when he comes in.
Routine AsyncGameManager::JoinChat() {
    constexpr int Look = 5;  // seconds
    bool wasThere = false;
    for (int second = 0;; ++second, co_await engine::RealSeconds(1)) {
        chatNotices_->Update();
        bool isThere = QV_AsyncChat::IsConnected(), isDue = isThere ? !wasThere : second % Look == 0;
        wasThere = isThere;
        if (isDue && IsNoTGuest()) QV_AsyncNotices::Instance->PollNotificationsOnce();
        if (GameManager::Instance && GameManager::Instance->CanJoinChatServer())
            QV_AsyncChat::Instance->JoinChatServer({QV_ChatChannel::EventRoom});
    }
}

void AsyncGameManager::Destroyed() {
    friendNotices_.reset(), allianceNotices_.reset(), chatNotices_.reset(), userInventory_.reset(),
        profileScores_.reset(), matchMaking_.reset(), saveData_.reset(), socialLogin_.reset(), loginHandler_.reset();
}

void AsyncGameManager::ConfigureSettings() {
    using L = QV_ServerLayer;
    const GameSwitches& switches = GameSwitches::Now();
    L::IsChatEnabled = L::IsClanEnabled = true;
    L::IsGiftingEnabled = true;  // friends ask each other for things
    L::IsEnabledResetClanRolesCounts = switches.m_RecountsMembers;
    L::ProfanityReplaceBy = "****";
    L::ChatHistoryLimit = switches.m_ChatHistory;
    L::LocalChatHistoryLimit = switches.m_LocalChatHistory;
    L::LocalChatHistoryExpirySeconds = switches.m_LocalChatSeconds;
    L::ClanActivityBeforeSeconds = switches.m_ClanActivitySeconds;
    if (GameManager::Instance) {
        L::ClanActivityPollInterval = ClanRulesData::Instance().activity_refresh_time_sec;
        L::ClanActivityPollMsgLimit = ClanRulesData::Instance().activity_poll_size;
        L::NotificationPollInterval = ClanRulesData::Instance().notifications_poll_time_sec;
    }
    L::AutoSyncDuration = switches.m_AutoSyncSeconds;
    L::IgnoreUserNameCase = true;
    L::GlobalLeaderboardId = switches.m_GlobalBoard;
}

void AsyncGameManager::OnLoggedIn() {
    // His mail waits until his newest save is there: it comes only once (GameManager::BeginOnlineSession).
    friendNotices_->OnLoggedIn();
    socialLogin_->OnLoggedIn();
    AsyncMessageManager::AsyncUserNameEvent(GetUserName());
}

// ---- Who plays ----

std::string AsyncGameManager::User(const QV_Login& login) {
    return login.IsGuest && login.FB_ID.empty() ? Localize("k_POP_LOGIN_GUEST") : login.name;
}

bool AsyncGameManager::IsLoginCreated(Callback<> whenNamed) {
    if (IsNoTGuest()) return true;
    if (S::IsInitialized() || GameManager::IsLocalProfile) loginHandler_->ShowLoginPopUp(whenNamed, false);
    return false;
}
void AsyncGameManager::ShowLoginPopUp(bool hideFacebookButton) {
    loginHandler_->ShowLoginPopUp({}, hideFacebookButton);
}

bool AsyncGameManager::CheckNetworkAvailable() {
    if (Online()) return true;
    AsyncErrorHandler::OnAsyncNetworkErrorEvent(AsyncErrorHandler::AsyncErrorTypes::Offline, "NETWORK NULL");
    return false;
}

// ---- Starting anew ----

// Who has signed in on one of these pages wanted to play there.
static void ComeBackHere() {
    using enum UIManagerEvents::MenuState;
    auto page = UIManagerEvents::StateMenu();
    if (page == ALLIANCE || page == EVENTS || page == VERSUS) ShortcutManager::SetLaunchScreen(NameOf(page));
}

void AsyncGameManager::RestartGame(const std::string& userName) {
    if (!userName.empty()) {
        RestartRoutine("leave", LeaveFor(userName));
        return;
    }
    PlayerSaveData::Instance->ClearAll(false);
    PluginsManager::DeleteQVPluginsData();
    Settings::DeleteAll();
    Relaunch("");
}

// What the one who leaves has achieved goes to the service first, if it answers within a moment.
Routine AsyncGameManager::SendWhatIsDone() {
    UIManagerEvents::OnShowLoadingEvent(true);
    PlayerSaveData& save = *PlayerSaveData::Instance;
    save.Save(SaveTo::ServiceNow);
    double patience = Time::Unscaled() + 5;
    co_await engine::Until([&] { return !save.IsSending() || Time::Unscaled() > patience; });
}

// Another one plays in a folder of his own: what lies in this one stays as it is. He is in once he sits there, and
// without room for that nothing has changed.
Routine AsyncGameManager::LeaveFor(std::string userName) {
    co_await SendWhatIsDone();
    const std::string folder = PlayerSaveData::FolderOf(userName);
    if (folder == Seats::Folder()) {
        Relaunch(userName);
        co_return;
    }
    PlayerInventory::ForgetLuck();
    Result<void> sits = Settings::LayFor(folder, AsyncSocialLogin::SettingsOf(userName));
    if (sits) sits = Seats::SitDown(folder);
    if (!sits) AskService(SocialBridge::Leaving(true));
    SocialBridge::Logout();
    if (sits) {
        ComeBackHere(), GameManager::Instance->RelaunchGame();
        co_return;
    }
    UIManagerEvents::OnShowLoadingEvent(false);
    PopupManager::TellNow(Localize("k_SOCIAL_TITLE"), Localize("k_SOCIAL_NO_ROOM", sits.Error()));
}

// Without an answer he stays: else this machine could still speak for him. Should the program end before he has got up,
// the service refuses him at the next start, and then he gets up.
Routine AsyncGameManager::SignOut() {
    co_await SendWhatIsDone();
    LeaveSocial leaving = SocialBridge::Leaving(true);
    if (S::Player()) leaving.user = {"fb", S::Player()->FB_ID};  // also when his token has ended, or is lost
    const bool isIn = !leaving.user.id.empty();
    Asking left(leaving);
    if (isIn) co_await left;
    if (isIn && left->IsLost()) {
        UIManagerEvents::OnShowLoadingEvent(false);
        PopupManager::TellNow(Localize("k_SOCIAL_TITLE"), Localize("k_SOCIAL_FAILED"));
        co_return;
    }
    SocialBridge::Logout(), Seats::GetUp();
    GameManager::Instance->RelaunchGame();
}

void AsyncGameManager::Relaunch(const std::string& userName) {
    PlayerSaveData& save = *PlayerSaveData::Instance;
    if (!userName.empty()) save.Save(SaveTo::Disk);
    save.Close();  // after the logout nobody could tell whose it is
    S::Instance->Logout();
    if (!userName.empty()) S::SaveLogin(userName, "", QV_Login_Type::UserName), ComeBackHere();
    Settings::Save();
    GameManager::Instance->RelaunchGame();
}
