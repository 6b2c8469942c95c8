#pragma once
#include <optional>
#include <vector>

#include "engine/base/Fields.h"
#include "fight/CharacterState.h"
#include "fight/moves/MoveTypes.h"

enum class eCharacterNames : int;
enum class eRarity : int;

// A state, and the move that a robot plays in it.
struct StateInfo {
    CharacterState m_State{};
    eZELTMoveType m_StateType{};
    eZELTMoveName m_MoveName{};
    eZELTMoveNameLocalizationAlt m_eLocalizationAltName{};
    FIELDS(m_State, m_StateType, m_MoveName, m_eLocalizationAltName)
};

// One move of a robot, and what whoever it hits plays then.
struct ZELTDeckObject {
    StateInfo m_StateInfo;
    std::optional<StateInfo> m_ReactionStateInfo;       // of actions and specials
    std::optional<StateInfo> m_BlockReactionStateInfo;  // of actions
    std::vector<eRarity> m_rarityList;
    FIELDS(m_StateInfo, m_ReactionStateInfo, m_BlockReactionStateInfo, m_rarityList)
};

struct ZELTDeckObjectCollection {
    eCharacterNames m_name{};
    std::vector<ZELTDeckObject> m_playerDeckList;
    FIELDS(m_name, m_playerDeckList)

    const ZELTDeckObject* Find(CharacterState action) const;  // the first whose own state that is, or null
};

// The moves of every robot, or those of one kind of robot. Its first collection counts.
struct ZELTDeck {
    static constexpr const char* RobotsFolder = "07_ZELTCardCollection/CharacterConfigs/CharacterDecks/";

    std::vector<ZELTDeckObjectCollection> m_characterDeckCollection;
    FIELDS(m_characterDeckCollection)
};
