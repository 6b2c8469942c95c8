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

// One thing that a robot can do in a ring fight, and what it does to the other one. Plain blows are cards too; those
// that the player sees, and pays for, are special.
struct Card {
    std::string m_key;
    eMyButton m_myButton{};
    eMoveType m_type{};
    eCardTier m_specialTier = eCardTier::BASIC;
    float m_cost = 0;
    eCardBlockableType m_blockableType = eCardBlockableType::BLOCKABLE;  // whether a guard stops its grip
    eChargeType m_chargeType{};
    eLoopType m_loopType{};  // the hold that it begins with
    ePinType m_pinType = ePinType::None;
    bool m_loopDamageMove = false;         // that hold hurts twist by twist, not all the time
    bool m_isWeaponMove = false;           // with the robot's own weapon, where weapons are allowed
    eMatchType m_isMatchSpecificMove{-1};  // the only kind of match that knows it; NONE: all
    eCharacterColors m_class{};            // whose robots have it; TRANSPERENT: all
    CharacterState m_state{};              // the move of the robot's own deck that it plays
    FIELDS_SOME(m_key, m_myButton, m_type, m_specialTier, m_cost, m_blockableType, m_chargeType, m_loopType, m_pinType,
                m_loopDamageMove, m_isWeaponMove, m_isMatchSpecificMove, m_class, m_state)
    bool isStolenSignature = false;  // the opponent's, by a robot that has learned to steal it

    bool isSpecial() const { return m_specialTier >= eCardTier::SP_CHARGE && m_specialTier <= eCardTier::AUTO_MOVE; }
    bool IsCharge() const { return m_specialTier == eCardTier::SP_CHARGE; }
    bool IsSubmission() const { return m_pinType > ePinType::Generic; }
    bool IsDecider() const;  // it ends the fight when nobody answers it
    // As a factor of the robot's own damage. `isStart`: of the grip alone; `isSubmission`: a second in its hold, or a
    // twist.
    float GetDamage(bool isStart, bool isSubmission, const Contender& robot) const;
};

// Every card of the game, in the order in which decks are dealt.
struct CardCollection {
    std::vector<Card> m_cards;
    FIELDS(m_cards)

    static const CardCollection& Get();
    const Card* GetCardBy(eMyButton button) const;  // null for one that has no card
};

// What one robot may play in one fight.
struct Deck {
    std::vector<Card> m_cards;

    // Those of its class and of the kind of match, with what its abilities and the opponent's do to them.
    static Deck Of(const Contender& own, const Contender& opponent, eMatchType match);
    std::vector<Card> GetCardsOfType(eMoveType type) const;
    std::vector<Card> GetCardsOfType(eCardTier tier) const;
};
