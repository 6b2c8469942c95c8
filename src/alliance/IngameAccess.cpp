#include "alliance/IngameAccess.h"

#include "alliance/AllianceManager.h"
#include "app/GameManager.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "online/backend/OBException.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "plugins/manager/PluginsManager.h"

using S = QV_AsyncMultiplayer;
using Text = const std::string&;

static std::string LockKey() { return "Gameplay::" + S::userName; }

static bool IsChecked() {
    std::string checked = PluginsManager::GetVariableValue("INGAME_ACCESS_CHECK");
    return (checked.empty() || checked == "1") && S::IsInitialized() && AllianceManager::IsInAlliance();
}
static std::int64_t LockSeconds() {
    int minutes = ParseInt(PluginsManager::GetVariableValue("INGAME_ACCESS_LOCK_MIN"), 10);
    return 60 * (minutes < 1 ? 10 : minutes);
}

IngameAccess& IngameAccess::Instance() {
    static std::unique_ptr<IngameAccess, void (*)(IngameAccess*)> instance(nullptr,
                                                                           [](IngameAccess* old) { delete old; });
    static const bool resets = (engine::OnReset([] { instance.reset(); }), true);
    (void)resets;
    if (!instance) instance.reset(new IngameAccess);
    return *instance;
}

IngameAccess::IngameAccess() {
    QV_AsyncClanData::OnAcquireClanLockSuccessEvent.Add(this, [this](Ptr<QV_ClanLock> lock, Text key, Text) {
        if (answer_ && key == LockKey()) OnGranted(*lock);
    });
    // Held by another is the only refusal that keeps a player from his fight.
    QV_AsyncClanData::OnAcquireClanLockFailureEvent.Add(this, [this](Ptr<QV_ClanLock>, int, Text error, Text tag) {
        if (answer_ && tag == LockKey())
            Answer(error != "E_GROUP_STATE_LOCK_FAILED" && GameManager::IsNetworkConnected());
    });
    S::OnNetworkFailureEvent.Add(this, [this](int, Text, Text tag) {
        if (answer_ && tag == LockKey()) Answer(false);
    });
    S::OnServerErrorEvent.Add(this, [this](int, Text, Text tag) {
        if (answer_ && tag == LockKey()) Answer(true);
    });
}

void IngameAccess::GetAccess(Callback<bool> answer) {
    if (IsBusy()) return;
    if (!IsChecked()) return answer(true);
    answer_ = std::move(answer);
    QV_AsyncClanData::Instance->AcquireLock(LockKey(), LockSeconds(), LockKey());
}

// The service gives the lock to the account, also when its other device holds it: one that is not new has to be the one
// that this device remembers.
void IngameAccess::OnGranted(const QV_ClanLock& lock) {
    constexpr std::int64_t Tolerance = 10;  // seconds
    std::int64_t known = ParseLong(Settings::GetText(LockKey()));
    bool isOurs = lock.IsNew || std::abs(known - lock.expiryTimeStamp) < Tolerance || !S::HasMultipleDevices();
    if (isOurs) Settings::SetText(LockKey(), NumberText(lock.expiryTimeStamp));
    Answer(isOurs);
}

void IngameAccess::Answer(bool granted) { std::exchange(answer_, {})(granted); }

void IngameAccess::ReleaseAccess() {
    if (!IsChecked() || !Settings::Has(LockKey())) return;
    Settings::Delete(LockKey());
    QV_AsyncClanData::Instance->ReleaseLock(LockKey(), true, LockKey());
}
