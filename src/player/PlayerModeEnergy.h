#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "core/CharacterTypes.h"
#include "engine/base/Event.h"

enum class eGameMode : int;

// The energy of one kind of mode. It refills point by point up to a maximum that grows with the account's level.
class ModeSpecificEnergy {
public:
    explicit ModeSpecificEnergy(eEnergyMode mode = eEnergyMode::DEFAULT);

    static Event<eEnergyMode, int, int> OnPlayerEnergyChangeEvent;  // which, its level, its maximum

    eEnergyMode m_eModeType;
    int m_EnergyLevel = 0, m_MaxEnergyLevel = 0;
    int m_waitSec = 0;  // to the next point; 0 at the maximum

    int EnergyLevel() const { return m_EnergyLevel; }
    void SetEnergyLevel(int level);
    float EnergyFactor() const;
    int GetMaxEnergy() const;
    int GetMaxEnergy(int level) const;  // of the account
    int EnergyFillingSecs() const;      // for one point
    bool AttemptConsumeEnergy(int amount);
    bool GiveBack(int amount);  // false when it has filled up meanwhile
    void Refill();              // by the time that has passed
    void InitializeMaximum();   // for the account's level; a new player starts with full energy

    std::string Pack() const;
    void Load(std::string_view text);

private:
    void FollowClock();
    void CountWait();

    std::int64_t refillStart_ = 0;  // the moment from which the next point counts; 0 when full
    std::int64_t spare_ = 0;        // seconds that had passed towards that point when a gift filled it up
    int each_ = 0;                  // seconds for a point, when they were last asked
    // The clock and the running time, when they were last read, and how far the clock has been set back since the start
    // of the program, or is behind the save.
    std::int64_t seen_ = 0, behind_ = 0;
    double ran_ = 0;
    bool started_ = false;
};

class PlayerModeEnergy {
public:
    PlayerModeEnergy();
    ModeSpecificEnergy* GetModeSpecificEnergy(eEnergyMode mode);  // null for a mode that has none
    ModeSpecificEnergy* GetModeSpecificEnergy(eGameMode mode);
    void Initialize();
    void UpdateEnergyLevel();  // every second in the menus

    std::string Pack() const;
    void Load(std::string_view text);

private:
    std::array<ModeSpecificEnergy, 3> energies_;
};
