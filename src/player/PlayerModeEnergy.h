#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "core/CharacterTypes.h"
#include "engine/base/Event.h"

enum class eGameMode : int;

// The energy of one kind of mode. It refills point by point up to a maximum.
class ModeSpecificEnergy {
public:
    explicit ModeSpecificEnergy(eEnergyMode mode = eEnergyMode::DEFAULT);

    static Event<eEnergyMode, int, int> OnPlayerEnergyChangeEvent;  // arguments: the kind, its energy, its maximum

    eEnergyMode m_eModeType;
    int m_EnergyLevel = 0, m_MaxEnergyLevel = 0;
    int m_waitSec = 0;  // seconds until the next point of energy; 0 at the maximum

    int EnergyLevel() const { return m_EnergyLevel; }
    void SetEnergyLevel(int level);
    float EnergyFactor() const;
    int GetMaxEnergy() const;
    int GetMaxEnergy(int level) const;
    int EnergyFillingSecs() const;  // seconds that it takes to refill one point of energy
    bool AttemptConsumeEnergy(int amount);
    bool GiveBack(int amount);  // false if the energy was full already
    void Refill();
    // Adapts the maximum to the account's level. Full energy stays full, and a new player starts with full energy.
    void InitializeMaximum();

    std::string Pack() const;
    void Load(std::string_view text);

private:
    void FollowClock();
    void CountWait();

    std::int64_t refillStart_ = 0;  // seconds since 1970 at which the wait for the next point began; 0 when full
    std::int64_t keptWait_ = 0;  // seconds already waited for the next point when the energy became full in another way
    int secondsPerPoint_ = 0;
    // The clock's time when it was last read, and the seconds by which it was set back since the program's start and
    // hasn't caught up.
    std::int64_t lastClock_ = 0, clockLag_ = 0;
    double lastRunning_ = 0;
    bool started_ = false;
};

class PlayerModeEnergy {
public:
    PlayerModeEnergy();
    ModeSpecificEnergy* GetModeSpecificEnergy(eEnergyMode mode);  // null for an unknown mode
    ModeSpecificEnergy* GetModeSpecificEnergy(eGameMode mode);
    void Initialize();
    void UpdateEnergyLevel();

    std::string Pack() const;
    void Load(std::string_view text);

private:
    std::array<ModeSpecificEnergy, 3> energies_;
};
