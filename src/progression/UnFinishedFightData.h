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

// The robots of the fight in progress. When the program ends in the middle of it, they pay for that at the next start.
class UnFinishedFightData {
public:
    std::vector<SquadInfo> m_squad;
    eGameMode m_gameMode{};
    std::string m_eventID;                                   // of a versus fight
    static constexpr const char* ChallengeID = "challenge";  // between friends, and only just begun: they may try again
    static constexpr const char* LostChallengeID = "lost challenge";
    std::int64_t m_restsSince = 0;  // from when on a versus fight's robots rest; 0: it costs no rest
    bool m_relaunchFromForceQuit = false;
    bool m_isBeforeFirstBlow = false;  // a fight on a map that ends now costs nothing yet
    // Paid for a place on a war's map, where no blow has landed yet. That map doesn't outlive the program: the next
    // start gives it back.
    int m_paidWarEnergy = 0;
    std::string m_untold;  // what the last one has cost him, in words that he has yet to read

    void AddSquad(SquadInfo robot, eGameMode mode);
    bool IsVersus() const;
    void ResetSquad() { Reset(); }  // the fight has ended
    void Reset() { *this = {.m_untold = std::move(m_untold)}; }
    void UpdateCharactersForUnFinishedFights();
    // With the name of who fights on a map, and the health in percent that the program's end now leaves him at most;
    // the key ends in "_TEAM" for more than one. Empty when it costs them nothing.
    std::string TextOfHealth(std::string key) const;

    std::string Pack() const;
    void Load(std::string_view text);

private:
    std::vector<Ptr<COwnedCharacter>> Fighters() const;
    float HealthLeft(const CharacterDetails& robot) const;
};
