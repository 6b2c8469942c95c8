#include "core/StringIdentifier.h"

#include "characters/CharacterDetails.h"

namespace {
std::string CardFolder(bool isMale, const char* decks) {
    return "07_CardCollection/CharacterConfigs/" + StringIdentifier::GetMaleFemaleString(isMale) + decks;
}
}  // namespace

std::string StringIdentifier::Get_Path_PlayerClassDeck(bool isMale) { return CardFolder(isMale, "/BasicDecks/"); }
std::string StringIdentifier::Get_Path_FightSpecificDeck(bool isMale) {
    return CardFolder(isMale, "/FightSpecificDecks/");
}
std::string StringIdentifier::Get_Path_PlayerDeck(bool isMale) { return CardFolder(isMale, "/CharacterDecks/"); }
std::string StringIdentifier::Get_Path_CommonMoveDeck() {
    return "07_ZELTCardCollection/CharacterConfigs/CommonMoveDecks/";
}
std::string StringIdentifier::Get_Path_RobotSpecificDeck() {
    return "07_ZELTCardCollection/CharacterConfigs/CharacterDecks/";
}

std::string StringIdentifier::GetMaleFemaleString(const CharacterDetails& details) {
    return GetMaleFemaleString(details.m_IsMale);
}
