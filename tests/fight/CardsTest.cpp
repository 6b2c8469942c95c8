#include "Test.h"
#include "characters/CharacterDetails.h"
#include "fight/moves/Card.h"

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
