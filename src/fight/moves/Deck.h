#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "fight/moves/CardTypes.h"

class Card;
enum class eCharacterNames : int;
enum class eMatchType : int;
enum class eRarity : int;

// The cards that a fighter of the card fight brings. Lists come in the deck's order, and are empty when nothing fits; a
// single card is drawn by chance.
class Deck {
public:
    using Cards = std::vector<Ptr<Card>>;
    using Tiers = std::vector<eCardTier>;
    OrderedMap<std::string, Ptr<Card>> m_cardDict;  // by the card's key

    Cards GetCardsOfType(eMoveType a_moveType) const;
    Cards GetCardsOfType(bool a_isSpecial) const;
    Cards GetCardsOfType(bool a_isSpecial, eMoveType a_moveType) const;
    Cards GetCardsOfType(bool a_isSpecial, eCardTier a_cardTier) const;
    Cards GetTauntCards() const { return GetCardsOfType(eMoveType::TAUNT); }
    Cards GetExclusiveCardsForTire(const Cards& a_cards, eCardTier a_cardTier) const;
    Cards GetReverseCardListByTier(const Tiers& a_tierList) const;

    Ptr<Card> GetExclusiveCard(const Cards& a_cards) const;  // a special one that is not among these
    Ptr<Card> GetExclusiveCard(const Cards& a_cards, eCardTier a_cardTier) const;
    Ptr<Card> GetExclusiveCard(const Cards& a_cards, eMoveType a_type, eLoopType a_loopType) const;  // NONE: any hold
    Ptr<Card> GetReverseCardByTier(const Tiers& a_tierList) const;
    Ptr<Card> GetCardOfLoopType(eLoopType a_loopType) const;
    Ptr<Card> GetStolenSignature() const;

private:
    template <class Test>
    Cards Where(Test test) const;
};

// A card as a character's deck asks for it.
struct DeckObject {
    int m_indexValue = 0;
    eMyButton m_cardType{};
    eChargeType m_chargeType{};
    eCardBlockableType m_blockableType{};
    float m_cost = 0;
    eCardTier m_tier{};
    std::vector<eRarity> m_rarityList;  // whose decks it is in
    bool m_isSmashingSkillMove = false;
    eTandemTagCategory m_tandemTagCat{};
    std::vector<eCharacterNames> m_teamMate;
    eMatchType m_overrideMatchSpecific = eMatchType(-1);
    FIELDS(m_indexValue, m_cardType, m_chargeType, m_blockableType, m_cost, m_tier, m_rarityList, m_isSmashingSkillMove,
           m_tandemTagCat, m_teamMate, m_overrideMatchSpecific)

    void CardNameCallBack(std::string_view a_result) { m_cardType = ParseEnum(a_result, eMyButton::MAX); }
    void TeamMateNameCallBack(std::string_view a_result, std::size_t charIndex);
};

struct DeckObjectCollection {
    eCharacterNames m_name{};
    std::vector<DeckObject> m_playerDeckList;
    FIELDS(m_name, m_playerDeckList)
};
