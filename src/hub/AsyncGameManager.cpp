#include "hub/AsyncGameManager.h"

#include "config/ClanRulesData.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/PluginsManager.h"
#include "engine/base/Text.h"
#include "engine/resources/Seats.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "hub/AsyncAllianceNotices.h"
#include "hub/AsyncChatNotices.h"
#include "hub/AsyncFriendNotices.h"
#include "hub/AsyncLoginHandler.h"
#include "hub/AsyncSaveData.h"
#include "hub/AsyncUserInventory.h"
#include "hub/GameManager.h"
#include "hub/ShortcutManager.h"
#include "online/backend/Ask.h"
#include "online/backend/OBException.h"
#include "online/frontend/AsyncMatchMaking.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/frontend/SocialBridge.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/internet/Online.h"
#include "player/AsyncProfileScores.h"
#include "player/items/ItemInventory.h"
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
    StartRoutine("account", ReplaceLostAccount());
}

Routine AsyncGameManager::ReplaceLostAccount() {
    co_await engine::Until([] {
        return UIManagerEvents::InitializationComplete &&
               UIManagerEvents::StateMenu() == UIManagerEvents::MenuState::HOME && PopupManager::Instance &&
               !PopupManager::Instance->PopupActive();
    });
    socialLogin_->ReplaceLostAccount();
}

// The service's answer about the saved data needs a loaded save, so the service only starts afterwards.
Routine AsyncGameManager::StartService() {
    co_await engine::Until([] { return GameManager::State() >= eGameState::INITIALIZATION; });
    ConfigureSettings();
    PlayerSaveData::Instance->RegisterCallbacks();
    RememberLogin();
    S::Init({this, &AsyncGameManager::OnServiceStarted});
}

// If the settings are lost, takes the player's name from the save.
void AsyncGameManager::RememberLogin() {
    std::unique_ptr<SyncInfo> saved = PlayerSaveData::Instance->GetLocalSyncInfo();
    if (saved && !Settings::Has("QV_AM_userName")) S::SaveLogin(saved->userName, "", QV_Login_Type::UserName);
}

void AsyncGameManager::OnServiceStarted(const OBException* error) {
    S::Instance->StartAutoNetworkCheck(networkCheckIntervals);
    if (!error) return loginHandler_->OnAsyncSuccess();
    if (!GameManager::Instance) return;
    S::TellFailure(*error);
    if (S::IsLoginCreated())  // reports an error, because the account may have more progress than this machine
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

// Signs the player out and continues with the local save. The next start signs the player in again.
void AsyncGameManager::PlayHere() {
    std::string user = S::userName;
    S::Instance->Logout();
    S::SaveLogin(user, "", QV_Login_Type::UserName);
    S::userName = user, S::loginType = QV_Login_Type::UserName;  // sets the name again, because saving needs it
    playsHere_ = GameManager::IsLocalProfile = true;
    GameManager::Instance->InitializationComplete();
}

// Without the chat, the game asks the service for notices every few seconds, and once more when the chat is connected.
Routine AsyncGameManager::JoinChat() {
    constexpr int Look = 5;  // seconds between two requests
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
    L::IsGiftingEnabled = true;  // friends can ask each other for items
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
    // Items that other players have sent aren't fetched here, because the newest save must be loaded first.
    friendNotices_->OnLoggedIn();
    socialLogin_->OnLoggedIn();
    AsyncMessageManager::AsyncUserNameEvent(GetUserName());
}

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

// Sends the progress of the leaving player to the service, but waits for at most a few seconds.
Routine AsyncGameManager::SendWhatIsDone() {
    UIManagerEvents::OnShowLoadingEvent(true);
    PlayerSaveData& save = *PlayerSaveData::Instance;
    save.Save(SaveTo::ServiceNow);
    double patience = Time::Unscaled() + 5;
    co_await engine::Until([&] { return !save.IsSending() || Time::Unscaled() > patience; });
}

// Another player gets a separate folder on this machine, and this player's folder stays as it is. If the new folder
// can't be written, this player continues.
Routine AsyncGameManager::LeaveFor(std::string userName) {
    co_await SendWhatIsDone();
    const std::vector<PlayerSaveData::PlayerHere> players = PlayerSaveData::PlayersHere();
    std::string folder;
    for (auto& player : players)
        if (folder.empty() && S::IsMatched(player.userName, userName)) folder = player.folder;
    // If the player's name has changed, the save in the folder may still have the old one, which the service knows,
    // too.
    for (std::size_t i = 0; folder.empty() && i < players.size(); ++i) {
        Asking known(GetProfile::Of(players[i].userName));
        co_await known;
        if (*known && (**known)->IsMatched(userName)) folder = players[i].folder;
    }
    if (folder.empty()) folder = PlayerSaveData::NewFolder(userName);
    if (folder == Seats::Folder()) {
        Relaunch(userName);
        co_return;
    }
    ItemInventory::ForgetLuck();
    Result<void> sits = Settings::LayFor(folder, AsyncSocialLogin::SettingsOf(userName));
    if (sits) sits = Seats::SitDown(folder);
    if (sits) {
        SocialBridge::Logout();
        ComeBackHere(), GameManager::Instance->RelaunchGame();
        co_return;
    }
    SocialBridge::Leave();
    UIManagerEvents::OnShowLoadingEvent(false);
    PopupManager::TellNow(Localize("k_SOCIAL_TITLE"), Localize("k_SOCIAL_NO_ROOM", sits.Error()));
}

// Signs a visitor out, and gives the machine back to its owner. If the service doesn't answer, this machine signs the
// visitor out there later (see AsyncSocialLogin::SignOthersOut).
Routine AsyncGameManager::SignOut() {
    co_await SendWhatIsDone();
    SocialAccount account = SocialBridge::Account();
    if (S::Player()) account.id = S::Player()->FB_ID;  // the stored account may have expired or be lost
    Asking left(SocialBridge::Leaving(account));
    co_await left;
    auto getUp = [] { Seats::GetUp(), GameManager::Instance->RelaunchGame(); };
    if (!left->IsLost()) {
        SocialBridge::Logout(), getUp();
        co_return;
    }
    UIManagerEvents::OnShowLoadingEvent(false);
    PopupManager::Ask(
        "PanelPopupOk", "SignedOut",
        {.title = Localize("k_SOCIAL_TITLE"), .body = Localize("k_SOCIAL_LEAVES_LATER"), .blockBackKey = true},
        PopupCallback(this, [getUp](const std::string&, PopupButtonClick, PopUpBase*) { getUp(); }));
}

void AsyncGameManager::Relaunch(const std::string& userName) {
    PlayerSaveData& save = *PlayerSaveData::Instance;
    if (!userName.empty()) save.Save(SaveTo::Disk);
    save.Close();  // after the logout, the save's owner would be unknown
    S::Instance->Logout();
    if (!userName.empty()) S::SaveLogin(userName, "", QV_Login_Type::UserName), ComeBackHere();
    Settings::Save();
    GameManager::Instance->RelaunchGame();
}
