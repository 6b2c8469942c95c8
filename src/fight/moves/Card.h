#pragma once
#include <string>
#include <vector>

#include "characters/CharacterTypes.h"
#include "config/FightBalancing.h"
#include "engine/base/Ptr.h"
#include "fight/moves/CardTypes.h"
#include "progression/MatchTypes.h"

class CharacterDetails;

// One move as a card: what kind it is, and from what its damage comes. The catalogue's cards are never changed; decks
// hold copies.
class Card {
public:
    eMoveGender m_cardGender{};
    std::string m_key;   // by which a deck knows it; "block" is the block
    std::string m_name;  // text key
    float m_cost = 0;    // energy; the deck sets it
    eMoveType m_type{};
    eChargeType m_chargeType{};
    eCardBlockableType m_blockableType{};
    bool m_isSpecific = false;
    eCardTier m_specialTier{};
    eCardIcon m_icon{};
    eLoopType m_loopType{};
    eMyButton m_myButton{};
    ePinType m_pinType{};
    bool m_isSubmission = false, m_isForceSubmission = false, m_isForceQte = false;
    float m_forceQteTime = 0;  // seconds
    float m_damageForSubmissionLoop = 0;
    bool m_isWeaponMove = false;
    eMatchType m_isMatchSpecificMove = eMatchType::NONE;
    bool m_loopDamageMove = false;
    ePinType m_loopDamagePin{};
    float m_loopDamageTime = 0.5f;
    std::string m_spriteName;
    bool m_alwaysModifierOn = false, m_hasModifier = false;
    bool m_isModifierActive = false;  // in this fight
    bool m_isGuestInvolved = false, m_isGuestMale = true;
    std::string m_guestName, m_guestAnimName;
    bool m_isTandemTagMove = false;
    std::string m_tandemTagAnimName;
    eTandemTagCategory m_tandemTagCat{};
    std::vector<eCharacterNames> m_teamMate;  // whom the move needs beside its robot
    FIELDS_SOME(m_cardGender, m_key, m_name, m_cost, m_type, m_chargeType, m_blockableType, m_isSpecific, m_specialTier,
                m_icon, m_loopType, m_myButton, m_pinType, m_isSubmission, m_isForceSubmission, m_isForceQte,
                m_forceQteTime, m_damageForSubmissionLoop, m_isWeaponMove, m_isMatchSpecificMove, m_loopDamageMove,
                m_loopDamagePin, m_loopDamageTime, m_spriteName, m_alwaysModifierOn, m_hasModifier, m_isModifierActive,
                m_isGuestInvolved, m_isGuestMale, m_guestName, m_guestAnimName, m_isTandemTagMove, m_tandemTagAnimName,
                m_tandemTagCat, m_teamMate)

    bool isSpecial() const { return m_specialTier >= eCardTier::SP_CHARGE && m_specialTier <= eCardTier::AUTO_MOVE; }
    void SetIsStolenSignature(bool isStolen) { m_isStolenSignature = isStolen; }
    bool GetIsStolenSignature() const { return m_isStolenSignature; }
    std::string GetLocalizedCardName() const;

    Ptr<Card> GetCopyAsNew() const;  // for a deck, which sets cost and modifier itself
    void InitDamage();               // from the balancing values
    float GetDamage(bool a_fixedDamage, bool a_isSubmission, const CharacterDetails& charDetails) const;

private:
    struct Bonus;
    float SubmissionDamage(const Bonus& bonus) const;
    float SpecialDamage(const Bonus& bonus) const;

    CARD_DAMAGE_DATA factors;
    bool m_isStolenSignature = false;  // taken from the opponent's deck
};

// Every card there is.
class CardCollection {
public:
    std::vector<Card> m_cards;
    FIELDS(m_cards)

    void Initialize();
    Ptr<Card> GetCardBy(eMyButton a_myButton);  // a copy of the first such card, or none
};
