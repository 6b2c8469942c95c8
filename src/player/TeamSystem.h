#pragma once
#include <array>

#include "player/Team.h"

struct RobotStats;
enum class eVersusMode : int;

class TeamSystem {
public:
    Team m_storyModeTeam, m_pveEventTeam;
    Team m_pvpRivalDefenseTeam, m_pvpEventTeam, m_pvpRivalTeam;
    Team m_allianceDefenseTeam, m_allianceEventTeam, m_allianceWarAttackTeam;

    void Initialize();
    Team* GetTeam(eGameMode mode);
    Team* GetTeam(eVersusMode mode);
    // The robot's stats, with the help of the other robots if it belongs to the squad for that mode.
    RobotStats StatsIn(eGameMode mode, const CharacterDetails& robot, const CharacterDetails* opponent = nullptr) const;
    // The versus mode in which the robot defends or has a fight under way, so that it can't fight in `mode`. NONE if it
    // is free.
    eGameMode BusyIn(SquadInfo robot, eGameMode mode) const;
    void RemoveCharacter(SquadInfo robot);
    void Reset();

    std::string Pack() const;
    void Load(std::string_view text);

private:
    std::array<Team*, 8> Teams();
};
