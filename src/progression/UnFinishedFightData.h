#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Ptr.h"
#include "robots/SquadInfo.h"

class CharacterDetails;
class COwnedCharacter;
enum class eGameMode : int;

// The robots of the fight in progress. If the game is closed during the fight, they may lose health at the next start.
class UnFinishedFightData {
public:
    std::vector<SquadInfo> m_squad;
    eGameMode m_gameMode{};
    std::string m_eventID;  // id of the versus event; in a duel for points, ChallengeID or LostChallengeID
    // `m_eventID` has this value in the first seconds of a duel for points, when closing the game costs nothing. After
    // that, it is LostChallengeID, and closing the game loses the duel.
    static constexpr const char* ChallengeID = "challenge";
    static constexpr const char* LostChallengeID = "lost challenge";
    std::int64_t m_restsSince = 0;  // time from which the robots of a versus fight rest; 0: they don't
    bool m_relaunchFromForceQuit = false;
    bool m_isBeforeFirstBlow = false;  // in a fight on a map: closing the game costs nothing yet
    // Energy that was paid for a node of a war's map, as long as no hit has landed there. The step to that node isn't
    // saved, so the next start of the game gives the energy back.
    int m_paidWarEnergy = 0;
    std::string m_untold;  // text about what closing the game in a fight has cost, until the player has read it

    void AddSquad(SquadInfo robot, eGameMode mode);
    bool IsVersus() const;
    void ResetSquad() { Reset(); }
    void Reset() { *this = {.m_untold = std::move(m_untold)}; }
    void UpdateCharactersForUnFinishedFights();
    // Text with the robot's name, and the health in percent that it would keep if the game were closed now. With
    // several robots, the key ends in "_TEAM". Empty if it would cost nothing.
    std::string TextOfHealth(std::string key) const;

    std::string Pack() const;
    void Load(std::string_view text);

private:
    std::vector<Ptr<COwnedCharacter>> Fighters() const;
    float HealthLeft(const CharacterDetails& robot) const;
};
