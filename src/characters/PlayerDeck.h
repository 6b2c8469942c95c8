#pragma once
#include "engine/base/Ptr.h"

class CharacterDetails;
class Deck;

class PlayerDeck {
public:
    // None when the robot has no deck.
    static Ptr<Deck> GetDeckForKey(const Ptr<CharacterDetails>& character, bool isPlayer, bool checkMatch,
                                   const Ptr<CharacterDetails>& oppCharacter);
    static void LoadAllCardsFromDeck(const Ptr<Deck>& deck);
};
