#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;

// The teams of the older fight engine. No menu starts such a fight; screens that fill or empty them find them here.
class TagManager {
public:
    struct Team {
        std::vector<Ptr<CharacterDetails>> m_playerList;
    };
    void Clear() { m_playerTagTeam.m_playerList.clear(), m_opponentTagTeam.m_playerList.clear(); }

    Team m_playerTagTeam, m_opponentTagTeam;
};
