#include "online/service/QV_AsyncMultiplayer.h"

#include <cmath>

#include "engine/scene/Loop.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "online/backend/Ask.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Player.h"
#include "platform/internet/Online.h"
#include "ui/events/PanelNotificationEvents.h"

using S = QV_AsyncMultiplayer;

void S::Init(const Started& started) {
    whoStarts_ = started;
    if (!Instance) {
        LoadLogin();
        engine::SceneObject::New("QV_AsyncMultiplayer")->Add<QV_AsyncMultiplayer>();
    } else if (!IsTimerInitialized) {
        Instance->GetCurrentTime();
    } else {
        whoStarts_(nullptr);
    }
}

void S::Created() {
    static const bool resets = (engine::OnReset([] {
                                    userName.clear(), name.clear();
                                    loginType = QV_Login_Type::None;
                                    IsNewProfile = IsUserLoggedIn = IsTimerInitialized = false;
                                    requestCount_ = 0, whoStarts_ = {};
                                }),
                                true);
    (void)resets;
    if (Instance) return engine::Destroy(&Object());
    Instance = this;
    Object().KeepAcrossScenes();
    AddTopics();
}

void S::Start() {
    QV_ServerLayer::Init();
    if (!QV_ServerLayer::IsEnabled) {
        OBException disabled{-1, "ASYNC_DISABLED", "ASYNC_DISABLED"};
        return whoStarts_(&disabled);
    }
    GetCurrentTime();
}

void S::Update() {
    if (!QV_ServerLayer::IsEnabled) return;
    double now = Time::Unscaled();
    if (prevDeltaTime_ > 0) {
        if (double passed = now - prevDeltaTime_; passed > 0.3) {
            prevDeltaTime_ = now;
            AskAfterSleep();
            if (player) player->Update(passed);
        }
        if (QV_ServerLayer::IsAutoSyncTime && now - prevSyncTime_ > QV_ServerLayer::AutoSyncDuration && WatchNetwork())
            prevSyncTime_ = now, GetCurrentTime();
    }
    if (isPlayerValid() && now - resentAt_ > 60) {
        resentAt_ = now;
        if (!player->unsentAttributes.empty() && !IsBusy() && Online()) AskService(UpdateProfile::Own({}));
    }
    if (networkInterval_ > 0 && now - networkChecked_ > networkInterval_) {
        networkChecked_ = now;
        WatchNetwork();
    }
    if (floatingMessages_.empty()) return;
    PanelNotificationTextEvents::AttemptShowText(floatingMessages_.front(), 3);
    floatingMessages_.erase(floatingMessages_.begin());
}

// Asks for the time again after a pause, because the program's clock stops while the machine sleeps.
void S::HandleApplicationPause(bool paused) {
    if (!QV_ServerLayer::IsEnabled || !IsTimerInitialized || paused == paused_) return;
    paused_ = paused;
    if (paused) pausedAt_ = Time::Wall();
    else if (Time::Wall() - pausedAt_ > 2) GetCurrentTime();
}
// Asks for the time again if the machine has slept, or if its date was changed by hand.
void S::AskAfterSleep() {
    const double ran = Time::Wall() - std::exchange(seenAt_, Time::Wall());
    const double slept = Time::SinceBoot() - std::exchange(seenSinceBoot_, Time::SinceBoot()) - ran;
    const DateTime before = std::exchange(seenOn_, DateTime::Now());
    const double leapt = (seenOn_ - before).TotalSeconds() - ran;
    if (before.IsEmpty() || (slept <= 2 && std::abs(leapt) <= 2) || !IsTimerInitialized) return;
    hasSlept_ |= slept > 2;
    GetCurrentTime();
}

void S::Quitting() {
    if (player) player->Clear();
    player = nullptr;
    IsUserLoggedIn = false;
}
