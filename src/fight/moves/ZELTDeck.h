#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/CharacterState.h"
#include "core/MoveTypes.h"
#include "engine/base/Fields.h"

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

// One move of a robot, and what the robot that it hits plays then.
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

// How much quicker, further or harder than others the robots of a deck do what all of them do.
struct DeckFeel {
    float Light = 1, Heavy = 1;  // pace of their blows
    float Walk = 1, Dash = 1;    // how fast, and how far
    float Stop = 1, Push = 1;    // of a blow: how long both stand still, how far it throws back
    float Weight = 1;            // how little they are thrown back themselves
    // When the computer plays them: the chance in percent that another blow follows one that has landed, and the
    // seconds for which they watch once none does.
    float Runs = 0, Rest = 0;
    FIELDS(Light, Heavy, Walk, Dash, Stop, Push, Weight, Runs, Rest)
};

// The moves of every robot, or those of one kind of robot. Its first collection counts.
struct ZELTDeck {
    static constexpr const char* RobotsFolder = "07_ZELTCardCollection/CharacterConfigs/CharacterDecks/";

    std::vector<ZELTDeckObjectCollection> m_characterDeckCollection;
    std::string m_like;  // the deck that has what is missing here
    DeckFeel m_feel;
    FIELDS(m_characterDeckCollection, m_like, m_feel)
};
