#pragma once
#include <string>
#include <vector>

#include "core/CardTypes.h"
#include "core/CharacterState.h"
#include "engine/base/Fields.h"
#include "fight/ring/RingTypes.h"

class Contender;
enum class eCharacterColors : int;
enum class eMatchType : int;

// One thing that a robot can do in a ring fight. Plain blows are cards, too.
struct Card {
    std::string m_key;
    eMyButton m_myButton{};
    eMoveType m_type{};
    eCardTier m_specialTier = eCardTier::BASIC;
    float m_cost = 0;
    eCardBlockableType m_blockableType = eCardBlockableType::BLOCKABLE;
    eChargeType m_chargeType{};
    eLoopType m_loopType{};  // the hold that the card begins with
    ePinType m_pinType = ePinType::None;
    bool m_loopDamageMove = false;
    bool m_isWeaponMove = false;
    eMatchType m_isMatchSpecificMove{-1};  // the only kind of match that has the card; NONE: all have it
    eCharacterColors m_class{};            // TRANSPERENT: robots of all classes have the card
    CharacterState m_state{};
    FIELDS_SOME(m_key, m_myButton, m_type, m_specialTier, m_cost, m_blockableType, m_chargeType, m_loopType, m_pinType,
                m_loopDamageMove, m_isWeaponMove, m_isMatchSpecificMove, m_class, m_state)
    bool isStolenSignature = false;  // the opponent's signature move, which this robot has learnt to steal

    bool isSpecial() const { return m_specialTier >= eCardTier::SP_CHARGE && m_specialTier <= eCardTier::AUTO_MOVE; }
    bool IsCharge() const { return m_specialTier == eCardTier::SP_CHARGE; }
    bool IsSubmission() const { return m_pinType > ePinType::Generic; }
    bool IsDecider() const;                // throws the other robot out of the ring
    enum class Part { Grab, Move, Hold };  // damage of `Hold`: each second or, if `m_loopDamageMove`, with each twist
    float GetDamage(Part part, const Contender& robot) const;
};

// All cards. A deck is dealt in the order of this list.
struct CardCollection {
    std::vector<Card> m_cards;
    FIELDS(m_cards)

    static const CardCollection& Get();
    const Card* GetCardBy(eMyButton button) const;
};

struct Deck {
    std::vector<Card> m_cards;

    // Deals the cards that the robot has in this match.
    static Deck Of(const Contender& own, const Contender& opponent, eMatchType match);
    std::vector<Card> GetCardsOfType(eMoveType type) const;
    std::vector<Card> GetCardsOfType(eCardTier tier) const;
};
