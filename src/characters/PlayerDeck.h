#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class Card;
class CharacterDetails;

// The cards that a fighter of the card fight brings.
struct Deck {
    OrderedMap<std::string, Ptr<Card>> m_cardDict;  // by the card's key, in the order of the deck
};

class PlayerDeck {
public:
    // None when the robot has no deck.
    static Ptr<Deck> GetDeckForKey(const Ptr<CharacterDetails>& character, bool isPlayer, bool checkMatch,
                                   const Ptr<CharacterDetails>& oppCharacter);
    static void LoadAllCardsFromDeck(const Ptr<Deck>& deck);
};
