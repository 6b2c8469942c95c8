#include "player/PlayerModeEnergy.h"

#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "online/backend/QV_SignedIn.h"
#include "player/AccountLevel.h"
#include "player/items/SeasonPass.h"

Event<eEnergyMode, int, int> ModeSpecificEnergy::OnPlayerEnergyChangeEvent;

ModeSpecificEnergy::ModeSpecificEnergy(eEnergyMode mode) : m_eModeType(mode) {}

// The player never waits longer for the next point of energy than announced, even if the clock is set back, or if new
// rules make energy refill more slowly.
void ModeSpecificEnergy::FollowClock() {
    const std::int64_t now = GameClock::Seconds(), since = now - std::exchange(lastClock_, now);
    const double running = Time::Unscaled(), ran = running - std::exchange(lastRunning_, running);
    const std::int64_t ahead = since - std::int64_t(ran);
    const std::int64_t shift = since < 0 ? since : std::clamp<std::int64_t>(ahead, 0, clockLag_);
    clockLag_ -= shift;
    const int each = EnergyFillingSecs(), before = std::exchange(secondsPerPoint_, each);
    if (refillStart_ != 0) refillStart_ += shift - (before > 0 ? std::max(each - before, 0) : 0);
}

void ModeSpecificEnergy::CountWait() {
    m_waitSec = refillStart_ != 0 ? int(std::max<std::int64_t>(refillStart_ + secondsPerPoint_ - lastClock_, 1)) : 0;
}

void ModeSpecificEnergy::SetEnergyLevel(int level) {
    FollowClock();
    m_EnergyLevel = std::clamp(level, 0, m_MaxEnergyLevel);
    if (m_EnergyLevel < m_MaxEnergyLevel) {
        if (refillStart_ == 0) refillStart_ = lastClock_ - std::exchange(keptWait_, 0);
    } else if (refillStart_ != 0) {
        keptWait_ = std::clamp<std::int64_t>(lastClock_ - std::exchange(refillStart_, 0), 0, secondsPerPoint_ - 1);
    }
    CountWait();
    OnPlayerEnergyChangeEvent(m_eModeType, m_EnergyLevel, m_MaxEnergyLevel);
}

float ModeSpecificEnergy::EnergyFactor() const {
    return m_MaxEnergyLevel > 0 ? float(m_EnergyLevel) / float(m_MaxEnergyLevel) : 0;
}

int ModeSpecificEnergy::GetMaxEnergy() const { return GetMaxEnergy(AccountLevel::OfPlayer()); }

int ModeSpecificEnergy::GetMaxEnergy(int level) const {
    const std::vector<PLAYER_ENERGY>& rows = GameVariables::Instance().m_PlayerEnergy;
    for (auto row = rows.rbegin(); row != rows.rend(); ++row)
        if (row->PlayerXPLevel <= level)
            return m_eModeType == eEnergyMode::DEFAULT ? row->PlayerEnergy : row->AllianceEventEnergy;
    return 10;
}

int ModeSpecificEnergy::EnergyFillingSecs() const {
    const GameVariables& rules = GameVariables::Instance();
    bool usual = m_eModeType == eEnergyMode::DEFAULT;
    int seconds = usual ? rules.EnergyFillingTimeInSec : rules.AllianceEnergyFillingTimeInSec;
    if (m_eModeType == eEnergyMode::ALLIANCE_WAR)
        // The energy for alliance wars refills much more slowly, and a season pass doesn't change that.
        return std::max(20 * seconds, 1);
    const SeasonPassVariable& pass = rules.m_SeasonPassVariable;
    if (SeasonPass::IsOwned())
        seconds = int(float(seconds) * (usual ? pass.m_DefaultEnergyFastRecharge : pass.m_AllianceEnergyFastRecharge));
    return std::max(seconds, 1);
}

bool ModeSpecificEnergy::AttemptConsumeEnergy(int amount) {
    amount = std::max(amount, 0);
    if (m_EnergyLevel < amount) return false;
    SetEnergyLevel(m_EnergyLevel - amount);
    return true;
}

bool ModeSpecificEnergy::GiveBack(int amount) {
    const int before = m_EnergyLevel;
    SetEnergyLevel(before + amount);
    return m_EnergyLevel > before;
}

void ModeSpecificEnergy::Refill() {
    // A higher account level may have raised the maximum.
    const int before = std::exchange(m_MaxEnergyLevel, GetMaxEnergy());
    if (before > 0 && m_EnergyLevel == before && before < m_MaxEnergyLevel) SetEnergyLevel(m_MaxEnergyLevel);
    if (m_EnergyLevel >= m_MaxEnergyLevel) {
        refillStart_ = 0, m_waitSec = 0;
        return;
    }
    // The energy of alliance modes follows only the service's clock, because the machine's clock may be ahead.
    if (m_eModeType != eEnergyMode::DEFAULT && !QV_SignedIn::IsTimerInitialized) return;
    FollowClock();
    if (refillStart_ == 0) refillStart_ = lastClock_;
    if (const std::int64_t points = (lastClock_ - refillStart_) / secondsPerPoint_; points > 0) {
        refillStart_ += points * secondsPerPoint_;
        SetEnergyLevel(int(std::min<std::int64_t>(m_EnergyLevel + points, m_MaxEnergyLevel)));
        keptWait_ = 0;  // the energy came by waiting, so no waiting time is left over
    }
    CountWait();
}

void ModeSpecificEnergy::InitializeMaximum() {
    bool wasFull = !std::exchange(started_, true) || refillStart_ == 0;
    if (wasFull) m_EnergyLevel = GetMaxEnergy();
    Refill();
}

// If the clock was ahead, `refillStart_` is in the future, and no energy would come until then. So the saved start is
// never later than now.
std::string ModeSpecificEnergy::Pack() const {
    return fmt::format("{};{}", m_EnergyLevel, std::min(refillStart_, GameClock::Seconds()));
}

void ModeSpecificEnergy::Load(std::string_view text) {
    std::vector<std::string> fields = Split(text, ';');
    if (fields.size() < 2) return;
    m_EnergyLevel = std::max(ParseInt(fields[0]), 0);
    refillStart_ = lastClock_ = std::max<std::int64_t>(ParseLong(fields[1]), 0);
    started_ = true;
}

PlayerModeEnergy::PlayerModeEnergy()
    : energies_{ModeSpecificEnergy(eEnergyMode::DEFAULT), ModeSpecificEnergy(eEnergyMode::ALLIANCE_EVENTS),
                ModeSpecificEnergy(eEnergyMode::ALLIANCE_WAR)} {}

ModeSpecificEnergy* PlayerModeEnergy::GetModeSpecificEnergy(eEnergyMode mode) {
    int index = Number(mode);
    return index >= 0 && index < int(energies_.size()) ? &energies_[std::size_t(index)] : nullptr;
}

ModeSpecificEnergy* PlayerModeEnergy::GetModeSpecificEnergy(eGameMode mode) {
    return GetModeSpecificEnergy(mode == eGameMode::ALLIANCE_EVENT ? eEnergyMode::ALLIANCE_EVENTS
                                 : mode == eGameMode::ALLIANCE_WAR ? eEnergyMode::ALLIANCE_WAR
                                                                   : eEnergyMode::DEFAULT);
}

void PlayerModeEnergy::Initialize() {
    for (ModeSpecificEnergy& energy : energies_) energy.InitializeMaximum();
}

void PlayerModeEnergy::UpdateEnergyLevel() {
    for (ModeSpecificEnergy& energy : energies_) energy.Refill();
}

std::string PlayerModeEnergy::Pack() const {
    return fmt::format("{}|{}|{}", energies_[0].Pack(), energies_[1].Pack(), energies_[2].Pack());
}

void PlayerModeEnergy::Load(std::string_view text) {
    std::vector<std::string> fields = Split(text, '|');
    for (std::size_t i = 0; i < energies_.size() && i < fields.size(); ++i) energies_[i].Load(fields[i]);
}
