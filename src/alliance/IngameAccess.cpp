#include "alliance/IngameAccess.h"

#include "alliance/AllianceManager.h"
#include "app/GameSwitches.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

static std::string LockKey() { return "Gameplay::" + S::userName; }

static bool IsChecked() {
    return GameSwitches::Now().m_ChecksAccess && S::IsInitialized() && AllianceManager::IsInAlliance();
}
static std::int64_t LockSeconds() {
    int minutes = GameSwitches::Now().m_AccessLockMinutes;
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

void IngameAccess::GetAccess(Callback<bool> answer) {
    if (isBusy_) return;
    if (!IsChecked()) return answer(true);
    isBusy_ = true;
    AskService(AcquireClanLock::Own(LockKey(), LockSeconds()),
               {this, [this, answer](auto& granted) {
                    isBusy_ = false;
                    const OBException& error = granted.Error();
                    std::int64_t own = ParseLong(Settings::GetText(LockKey()));
                    Ptr<QV_Clan> clan = S::Instance->Clan();
                    Ptr<QV_ClanLock> lock = clan ? clan->GetLock(LockKey()) : nullptr;
                    // Held by another is the only refusal that keeps a player from his fight.
                    if (!granted) {
                        OnRefused({nullptr, own, error.err_code, error.err_msg});
                        return answer(!AcquireClanLock::IsTaken(error) && error.err_code != error.NoNetwork);
                    }
                    bool isOurs = !lock || IsOurs(*lock);
                    if (!isOurs) OnRefused({lock, own});
                    answer(isOurs);
                }});
}

// The service gives the lock to the account, also when its other device holds it: one that is not new has to be the one
// that this device remembers. Without its times nobody can tell.
bool IngameAccess::IsOurs(const QV_ClanLock& lock) {
    constexpr std::int64_t Tolerance = 10;  // seconds
    std::int64_t known = ParseLong(Settings::GetText(LockKey()));
    bool isWhole = lock.startTimeStamp >= 1 && lock.expiryTimeStamp > lock.startTimeStamp;
    bool isKnown = std::abs(known - lock.expiryTimeStamp) < Tolerance;
    bool isOurs = lock.IsNew || !isWhole || isKnown || !S::HasMultipleDevices();
    if (isOurs) Settings::SetText(LockKey(), NumberText(lock.expiryTimeStamp));
    return isOurs;
}

void IngameAccess::ReleaseAccess() {
    if (!IsChecked() || !Settings::Has(LockKey())) return;
    Settings::Delete(LockKey());
    QV_AsyncClanData::ReleaseLock(LockKey());
}
