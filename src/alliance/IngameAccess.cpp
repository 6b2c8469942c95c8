#include "alliance/IngameAccess.h"

#include "alliance/AllianceManager.h"
#include "config/GameSwitches.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "online/backend/Ask.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

static std::string LockKey() { return "Gameplay::" + S::userName; }

static bool IsChecked() {
    return GameSwitches::Now().m_ChecksAccess && S::IsInitialized() && AllianceManager::IsInAlliance();
}
std::int64_t IngameAccess::LockSeconds() {
    int minutes = GameSwitches::Now().m_AccessLockMinutes;
    return 60 * (minutes < 1 ? 10 : minutes);
}

static void Remember(std::int64_t expiry) { Settings::SetText(LockKey(), NumberText(expiry)); }

IngameAccess& IngameAccess::Instance() {
    static std::unique_ptr<IngameAccess, void (*)(IngameAccess*)> instance(nullptr,
                                                                           [](IngameAccess* old) { delete old; });
    static const bool resets = (engine::OnReset([] { instance.reset(); }), true);
    (void)resets;
    if (!instance) instance.reset(new IngameAccess);
    return *instance;
}

void IngameAccess::GetAccess(Callback<bool> answer) {
    if (!isBusy_ && !IsChecked()) return answer(true);
    answer_ = std::move(answer);
    if (std::exchange(isBusy_, true)) return;
    std::int64_t expected = GameClock::Seconds() + LockSeconds();
    AskService(AcquireClanLock::Own(LockKey(), LockSeconds()),
               {this, [this, expected](auto& granted) {
                    isBusy_ = false;
                    const Callback<bool> answer = std::exchange(answer_, {});
                    const OBException& error = granted.Error();
                    std::int64_t own = ParseLong(Settings::GetText(LockKey()));
                    Ptr<QV_Clan> clan = S::Instance->Clan();
                    Ptr<QV_ClanLock> lock = clan ? clan->GetLock(LockKey()) : nullptr;
                    // Of the service's refusals, only one prevents the fight: another device holds the lock.
                    if (!granted) {
                        const bool isTaken = AcquireClanLock::IsTaken(error);
                        const bool isLetIn = !isTaken && error.err_code != error.NoNetwork;
                        if (!isLetIn) OnRefused({isTaken ? lock : nullptr, own, error.err_code, error.err_str});
                        // The service may have granted the lock in spite of its error. Then it belongs to this device.
                        if (isLetIn && own <= GameClock::Seconds()) Remember(expected);
                        return answer(isLetIn);
                    }
                    bool isOurs = !lock || IsOurs(*lock);
                    if (!isOurs) OnRefused({lock, own});
                    answer(isOurs);
                }});
}

// Whether a granted lock belongs to this device. The service grants the lock to the account, even when its other device
// holds it. So if there are several devices, a lock that isn't new must be the one that this device remembers.
bool IngameAccess::IsOurs(const QV_ClanLock& lock) {
    constexpr std::int64_t Tolerance = 10;  // seconds
    std::int64_t known = ParseLong(Settings::GetText(LockKey()));
    bool isWhole = lock.startTimeStamp >= 1 && lock.expiryTimeStamp > lock.startTimeStamp;
    bool isKnown = std::abs(known - lock.expiryTimeStamp) < Tolerance;
    bool isOurs = lock.IsNew || !isWhole || isKnown || !S::HasMultipleDevices();
    if (isOurs) Remember(isWhole ? lock.expiryTimeStamp : GameClock::Seconds() + LockSeconds());
    return isOurs;
}

// The lock is remembered until the service confirms that it is free. A lock that has expired is only forgotten, because
// the other device may hold a new one.
void IngameAccess::ReleaseAccess() {
    std::int64_t own = ParseLong(Settings::GetText(LockKey()));
    if (!IsChecked() || !Settings::Has(LockKey())) return;
    if (own <= GameClock::Seconds()) return Settings::Delete(LockKey());
    QV_AsyncClanData::ReleaseLock(LockKey(), {this, [own](bool isFree) {
                                                  bool isSame = ParseLong(Settings::GetText(LockKey())) == own;
                                                  if (isFree && isSame) Settings::Delete(LockKey());
                                              }});
}
