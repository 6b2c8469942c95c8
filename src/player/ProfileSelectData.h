#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "robots/SquadInfo.h"

enum class eShowType : int;

// A short summary of a player, for leaderboards and for choosing between two profiles.
class ProfileSelectData {
public:
    int m_playerLevel = 0;
    std::int64_t m_goldCurrency = 0;
    int m_characterCount = 0;
    SquadInfo m_bestCharacter;
    eShowType m_TeamSelectShowType{-1};
    int m_prestige = 0;
    int m_numCharactersUsedForPrestige = 0;
    std::int64_t m_sumCharacterRatingForPrestige = 0;

    std::string Pack() const;
    void Load(std::string_view text);
};
