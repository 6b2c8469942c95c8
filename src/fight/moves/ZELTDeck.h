#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/CharacterState.h"
#include "core/MoveTypes.h"
#include "engine/base/Fields.h"

enum class eCharacterNames : int;

struct StateInfo {
    CharacterState m_State{};
    eZELTMoveType m_StateType{};
    eZELTMoveName m_MoveName{};
    eZELTMoveNameLocalizationAlt m_eLocalizationAltName{};
    FIELDS(m_State, m_StateType, m_MoveName, m_eLocalizationAltName)
};

struct ZELTDeckObject {
    StateInfo m_StateInfo;
    std::optional<StateInfo> m_ReactionStateInfo;  // how the other robot reacts, for moves of type Action and Special
    std::optional<StateInfo> m_BlockReactionStateInfo;  // how a guarding robot reacts, for moves of type Action
    FIELDS(m_StateInfo, m_ReactionStateInfo, m_BlockReactionStateInfo)
};

struct ZELTDeckObjectCollection {
    eCharacterNames m_name{};
    std::vector<ZELTDeckObject> m_playerDeckList;
    FIELDS(m_name, m_playerDeckList)

    const ZELTDeckObject* Find(CharacterState action) const;  // the first move for that state, or null
};

// How one kind of robot differs in the moves that all robots share.
struct DeckFeel {
    float Light = 1, Heavy = 1;  // speed of light and heavy attacks
    float Walk = 1, Dash = 1;    // walking speed; length of a dash
    float Stop = 1, Push = 1;    // hit stop of its attacks; how far they push the victim back
    float Weight = 1;            // divides how far the robot itself is pushed back
    // For the AI that plays these robots. `Runs`: percent added to its chance to continue a combo after a hit, at the
    // highest difficulty only half as much. `Rest`: seconds for which it stays defensive if it doesn't continue.
    float Runs = 0, Rest = 0;
    FIELDS(Light, Heavy, Walk, Dash, Stop, Push, Weight, Runs, Rest)
};

// The moves of one kind of robot. Only the first collection is used.
struct ZELTDeck {
    static constexpr const char* RobotsFolder = "07_ZELTCardCollection/CharacterConfigs/CharacterDecks/";

    std::vector<ZELTDeckObjectCollection> m_characterDeckCollection;
    std::string m_like;  // name of the deck that supplies the moves missing here
    DeckFeel m_feel;
    FIELDS(m_characterDeckCollection, m_like, m_feel)
};
