// The service object: its life, its frame, pause and the wiring to the backend's outcomes.
#include "online/service/QV_AsyncMultiplayer.h"

#include <cmath>

#include "core/GameClock.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "online/backend/BackendEvents.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_Competition.h"
#include "ui/events/PanelNotificationEvents.h"

using S = QV_AsyncMultiplayer;

Ref<QV_AsyncMultiplayer> S::Instance;
std::string S::userName, S::name;
QV_Login_Type S::loginType = QV_Login_Type::None;
float S::latitude = 0, S::longitude = 0;
bool S::IsNewProfile = false, S::IsUserLoggedIn = false, S::IsTimerInitialized = false, S::IgnoreIndicator = false,
     S::DisableIndicatorEvent = false, S::IsPollNotificationsActive = false, S::IsNotificationsPolledOnce = false,
     S::saveBusy_ = false;
std::int64_t S::APICount = 0, S::savedOn_ = 0;
int S::requestCount_ = 0;
double S::currentTime_ = 0;
TextMap S::savedData_;

S::QV_AsyncMultiplayer() : competition_(std::make_unique<Competition>()) {}
S::~QV_AsyncMultiplayer() = default;

void S::Init() {
    if (!Instance) {
        LoadLogin();
        engine::SceneObject::New("QV_AsyncMultiplayer")->Add<QV_AsyncMultiplayer>();
    } else if (currentTime_ == 0) {
        OBManager::TimeInSeconds = 0;
        Instance->GetCurrentTime("");
    } else {
        OnAsyncSuccessEvent(currentTime_, "");
    }
}

void S::Created() {
    static const bool resets = (engine::OnReset([] {
                                    userName.clear(), name.clear(), savedData_.clear();
                                    loginType = QV_Login_Type::None;
                                    IsNewProfile = IsUserLoggedIn = IsTimerInitialized = saveBusy_ = false;
                                    requestCount_ = 0, currentTime_ = 0, savedOn_ = 0;
                                }),
                                true);
    (void)resets;
    if (Instance) return engine::Destroy(&Object());
    Instance = this;
    Object().KeepAcrossScenes();
    GameClock::SetServer([] { return currentTime_ > 0 ? TimeInSeconds() : LocalTimeInSeconds(); });
    WireErrors(), WireLogin(), WireProfiles(), WireUpdates(), WireSearch(), WireSavedData(), WireScores();
    WireNotices(), WireMatches(), WireLeagues(), WireBoards();
    AddTopics();
}

void S::Start() {
    QV_ServerLayer::Init();
    PlayerDisplaySetting = QV_ServerLayer::DisplayNameSetting;
    if (!QV_ServerLayer::IsEnabled) return OnAsyncFailedEvent(-1, "ASYNC_DISABLED", "");
    GetCurrentTime("");
}

void S::Update() {
    if (!QV_ServerLayer::IsEnabled) return;
    double now = Time::Unscaled();
    if (prevDeltaTime_ > 0) {
        if (double passed = now - prevDeltaTime_; passed > 0.3) {
            prevDeltaTime_ = now;
            AdvanceClock(passed);
            AskAfterSleep();
            if (player) player->Update(passed);
            RunLeagueTimers();
        }
        if (QV_ServerLayer::IsAutoSyncTime && now - prevSyncTime_ > QV_ServerLayer::AutoSyncDuration &&
            IsNetworkAvailable())
            prevSyncTime_ = now, GetCurrentTime("sync");
    }
    if (networkInterval_ > 0 && now - networkChecked_ > networkInterval_) {
        networkChecked_ = now;
        IsNetworkAvailable();
    }
    SendLeaguesAgain();
    if (floatingMessages_.empty()) return;
    PanelNotificationTextEvents::AttemptShowText(floatingMessages_.front(), 3);
    floatingMessages_.erase(floatingMessages_.begin());
}

// An entry that was sent and never confirmed goes out once more, a minute later.
void S::SendLeaguesAgain() {
    if (!isPlayerValid() || !player->leagues || TimeInSeconds() - leaguesSentAgain_ <= 60) return;
    leaguesSentAgain_ = TimeInSeconds();
    List<QV_League> waiting;
    for (auto& league : player->leagues->leagueList)
        if (league->IsProcessing() && league->ProcessingTimestamp < TimeInSeconds() - 60) waiting.push_back(league);
    if (!waiting.empty() && IsNetworkAvailable()) player->AddExistingLeagues(waiting, true);
}

// The program's running time stands still while the machine sleeps, and may fall behind in the background.
void S::HandleApplicationPause(bool paused) {
    if (!QV_ServerLayer::IsEnabled || !IsTimerInitialized || paused == paused_) return;
    paused_ = paused;
    if (paused) pausedAt_ = Time::Wall();
    else if (Time::Wall() - pausedAt_ > 2) GetCurrentTime("pause");
}
void S::AskAfterSleep() {
    double slept = (DateTime::Now() - seenOn_).TotalSeconds() - (Time::Wall() - seenAt_);
    bool first = seenOn_.IsEmpty();
    seenOn_ = DateTime::Now(), seenAt_ = Time::Wall();
    if (!first && std::abs(slept) > 2 && IsTimerInitialized) GetCurrentTime("pause");
}

void S::Quitting() {
    if (player) player->Clear();
    player = nullptr;
    IsUserLoggedIn = false;
}
void S::Destroyed() { player = nullptr; }

// ---- Who is signed in ----

QV_AsyncMultiplayer& QV_AsyncTopic::Service() { return *S::Instance; }
const Ptr<QV_Player>& QV_AsyncTopic::Player() { return Service().player; }
bool QV_AsyncTopic::isPlayerValid() { return Player() && !Player()->userName.empty(); }
Ptr<OBUser> QV_AsyncTopic::UserNamed(Text userName) { return Service().GetUser(QV_Login_Type::UserName, userName); }
bool S::IsInitialized() { return Instance && Instance->player && IsUserLoggedIn; }
bool S::HasMultipleDevices() { return IsInitialized() && Instance->player->devicesData.size() > 1; }
std::string S::OB_ID() { return IsInitialized() ? Instance->player->ob_id : ""; }
Ptr<QV_Clan> S::Clan() const { return player ? player->clan : nullptr; }
bool S::IsPlayers(const OBUser& user) const { return isPlayerValid() && player->IsMatched(user); }
