#include "fight/moves/Deck.h"

#include <algorithm>

#include "characters/CharacterTypes.h"
#include "engine/base/Random.h"
#include "fight/moves/Card.h"

namespace {

Ptr<Card> Draw(const Deck::Cards& cards) { return cards.empty() ? nullptr : Random::Game.Pick(cards); }
bool Has(const auto& list, const auto& value) { return std::ranges::find(list, value) != list.end(); }

}  // namespace

template <class Test>
Deck::Cards Deck::Where(Test test) const {
    Cards found;
    for (auto& [key, card] : m_cardDict)
        if (test(*card)) found.push_back(card);
    return found;
}

Deck::Cards Deck::GetCardsOfType(eMoveType a_moveType) const {
    return Where([=](const Card& card) { return card.m_type == a_moveType; });
}
Deck::Cards Deck::GetCardsOfType(bool a_isSpecial) const {
    return Where([=](const Card& card) { return card.isSpecial() == a_isSpecial; });
}
Deck::Cards Deck::GetCardsOfType(bool a_isSpecial, eMoveType a_moveType) const {
    return Where([=](const Card& card) { return card.isSpecial() == a_isSpecial && card.m_type == a_moveType; });
}
Deck::Cards Deck::GetCardsOfType(bool a_isSpecial, eCardTier a_cardTier) const {
    return Where([=](const Card& card) { return card.isSpecial() == a_isSpecial && card.m_specialTier == a_cardTier; });
}
Deck::Cards Deck::GetExclusiveCardsForTire(const Cards& a_cards, eCardTier a_cardTier) const {
    Cards left = GetCardsOfType(true, a_cardTier);
    std::erase_if(left, [&](const Ptr<Card>& card) { return Has(a_cards, card); });
    return left;
}
Deck::Cards Deck::GetReverseCardListByTier(const Tiers& a_tierList) const {
    return Where([&](const Card& card) { return card.isSpecial() && Has(a_tierList, card.m_specialTier); });
}

Ptr<Card> Deck::GetExclusiveCard(const Cards& a_cards) const {
    Cards left = GetCardsOfType(true);
    std::erase_if(left, [&](const Ptr<Card>& card) { return Has(a_cards, card); });
    return Draw(left);
}
Ptr<Card> Deck::GetExclusiveCard(const Cards& a_cards, eCardTier a_cardTier) const {
    return Draw(GetExclusiveCardsForTire(a_cards, a_cardTier));
}
Ptr<Card> Deck::GetExclusiveCard(const Cards& a_cards, eMoveType a_type, eLoopType a_loopType) const {
    bool isAnyLoop = a_loopType == eLoopType::NONE || a_loopType == eLoopType::MAX;
    Cards left = GetCardsOfType(true, a_type);
    std::erase_if(left, [&](const Ptr<Card>& card) {
        return Has(a_cards, card) || (!isAnyLoop && card->m_loopType != a_loopType);
    });
    return Draw(left);
}
Ptr<Card> Deck::GetReverseCardByTier(const Tiers& a_tierList) const {
    return Draw(GetReverseCardListByTier(a_tierList));
}
Ptr<Card> Deck::GetCardOfLoopType(eLoopType a_loopType) const {
    return Draw(Where([=](const Card& card) { return card.isSpecial() && card.m_loopType == a_loopType; }));
}
Ptr<Card> Deck::GetStolenSignature() const {
    Cards stolen = Where(
        [](const Card& card) { return card.m_specialTier == eCardTier::SP_SIGNATURE && card.GetIsStolenSignature(); });
    return stolen.empty() ? nullptr : stolen.front();
}

void DeckObject::TeamMateNameCallBack(std::string_view a_result, std::size_t charIndex) {
    m_teamMate.at(charIndex) = ParseEnum(a_result, eCharacterNames::MAX);
}
