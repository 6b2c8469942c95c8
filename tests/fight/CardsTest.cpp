#include "Test.h"
#include "characters/CharacterDetails.h"
#include "fight/moves/Card.h"
#include "fight/moves/Deck.h"

TEST(Cards, DamageByKindAndCharacter) {
    CharacterDetails robot;
    robot.m_characterRankList.resize(2);
    robot.m_currentRank = 1;
    robot.m_PreferredMove = ePreferredMove::SPECIAL;
    robot.m_enhanceDamageAll = 2;
    auto damage = [&](eMoveType type, eCardTier tier, bool isSubmission = false,
                      const std::function<void(Card&)>& change = {}) {
        Card card;
        card.m_type = type, card.m_specialTier = tier;
        card.InitDamage();
        if (change) change(card);
        return card.GetDamage(false, isSubmission, robot);
    };
    EXPECT_FLOAT_EQ(damage(eMoveType::TAP, eCardTier::BASIC), 2 * 0.2f);
    EXPECT_FLOAT_EQ(damage(eMoveType::SPECIAL_MOVE, eCardTier::SP_SHARED), 2 * 1.75f * 1.35f);
    EXPECT_FLOAT_EQ(damage(eMoveType::SUPER, eCardTier::SP_SUPER), 2 * 5);
    EXPECT_FLOAT_EQ(damage(eMoveType::TAUNT, eCardTier::BASIC), 0);
    EXPECT_FLOAT_EQ(damage(eMoveType::TAP, eCardTier::BASIC, true), 2 * 0.2f);  // nothing to submit to
    robot.m_enhanceDamageSignature = 3;
    EXPECT_FLOAT_EQ(damage(eMoveType::SIGNATURE, eCardTier::SP_SIGNATURE, true), 2 * 0.4f * 3);
    robot.m_enhanceDamageSubmission = 1.5f;
    EXPECT_FLOAT_EQ(damage(eMoveType::SIGNATURE, eCardTier::SP_SIGNATURE, true), 2 * 0.4f * 1.5f);
    auto ofLadder = [](Card& card) { card.m_isMatchSpecificMove = eMatchType::MELEE; };
    EXPECT_EQ(damage(eMoveType::TAP, eCardTier::BASIC, false, ofLadder), 999);
}

TEST(Cards, ADeckAnswersInItsOrder) {
    Deck deck;
    auto add = [&](const char* key, eMoveType type, eCardTier tier, eLoopType loop = eLoopType::NONE) {
        auto card = Make<Card>();
        card->m_key = key, card->m_type = type, card->m_specialTier = tier, card->m_loopType = loop;
        return deck.m_cardDict[key] = card;
    };
    add("tap", eMoveType::TAP, eCardTier::BASIC);
    auto throwing = add("throw", eMoveType::SPECIAL_MOVE, eCardTier::SP_SHARED);
    auto whip = add("whip", eMoveType::SPECIAL_MOVE, eCardTier::SP_CHARGE, eLoopType::IRISH_WHIP);
    EXPECT_EQ(deck.GetCardsOfType(true), (Deck::Cards{throwing, whip}));
    EXPECT_EQ(deck.GetExclusiveCard({throwing}), whip);
    EXPECT_EQ(deck.GetExclusiveCard({}, eMoveType::SPECIAL_MOVE, eLoopType::IRISH_WHIP), whip);
    EXPECT_FALSE(deck.GetExclusiveCard({throwing, whip}));
    EXPECT_TRUE(deck.GetTauntCards().empty());
    EXPECT_FALSE(deck.GetStolenSignature());
    whip->m_specialTier = eCardTier::SP_SIGNATURE;
    whip->SetIsStolenSignature(true);
    EXPECT_EQ(deck.GetStolenSignature(), whip);
    EXPECT_FALSE(whip->GetCopyAsNew()->GetIsStolenSignature());
}
