#pragma once
#include <string>
#include <vector>

#include "fight/moves/Card.h"
#include "fight/moves/Deck.h"

// One character's cards and decks in a file of their own, as the tools for the card fight keep them.
struct NewDeck {
    std::vector<Card> m_cardList;
    eCharacterNames m_setName = eCharacterNames::None;
    std::vector<DeckObjectCollection> m_characterDeckCollection;
    FIELDS(m_cardList, m_setName, m_characterDeckCollection)

    void Load(const std::string& name, bool a_isMale);  // a missing file changes nothing
};
