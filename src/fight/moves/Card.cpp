#include "fight/moves/Card.h"

#include <algorithm>

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(CardCollection)

std::string Card::GetLocalizedCardName() const { return Localize(m_name); }
void Card::InitDamage() { factors = GameVariables::Instance().CardDamageVariables; }

Ptr<Card> Card::GetCopyAsNew() const {
    auto copy = Make<Card>(*this);
    copy->m_cost = 0;
    copy->m_isSpecific = copy->m_isModifierActive = copy->m_isStolenSignature = false;
    copy->InitDamage();
    return copy;
}

// --- Damage

// What the character adds, by kind of move.
struct Card::Bonus {
    const CharacterDetails& robot;
    float base;  // its class, all damage, and a liking for all moves
    float strike = 1, charge = 1, special = 1, signature = 1, submission = 1, noDQ = 1;

    explicit Bonus(const CharacterDetails& details)
        : robot(details), base(details.m_enhanceDamageCharType * details.m_enhanceDamageAll) {
        const CARD_DAMAGE_DATA& r = GameVariables::Instance().CardDamageVariables;
        auto liked = [&](ePreferredMove move, float least, float most) {
            if (robot.m_PreferredMove != move) return 1.0f;
            float rank = robot.MaxRank() > 0 ? float(robot.m_currentRank) / float(robot.MaxRank()) : 1;
            return least + (most - least) * std::clamp(rank, 0.0f, 1.0f);
        };
        base *= liked(ePreferredMove::ALL, r.DAMAGE_PREF_ALL_MIN, r.DAMAGE_PREF_ALL_MAX);
        strike = liked(ePreferredMove::STRIKE, r.DAMAGE_PREF_STRIKE_MIN, r.DAMAGE_PREF_STRIKE_MAX);
        charge = liked(ePreferredMove::CHARGE, r.DAMAGE_PREF_CHARGE_MIN, r.DAMAGE_PREF_CHARGE_MAX);
        special = liked(ePreferredMove::SPECIAL, r.DAMAGE_PREF_SPECIAL_MIN, r.DAMAGE_PREF_SPECIAL_MAX);
        signature = liked(ePreferredMove::SIGNATURE, r.DAMAGE_PREF_SIGNATURE_MIN, r.DAMAGE_PREF_SIGNATURE_MAX);
        submission = liked(ePreferredMove::SUBMISSION, r.DAMAGE_PREF_SUBMISSION_MIN, r.DAMAGE_PREF_SUBMISSION_MAX);
        noDQ = liked(ePreferredMove::NODQ, r.DAMAGE_PREF_NODQ_MIN, r.DAMAGE_PREF_NODQ_MAX);
    }
};

namespace {

// How far a skill has been trained, between two strengths.
float Trained(float least, float most, int applied, int highest) {
    return least + (most - least) * std::clamp(float(applied) / float(std::max(highest, 1)), 0.0f, 1.0f);
}

}  // namespace

float Card::GetDamage(bool a_fixedDamage, bool a_isSubmission, const CharacterDetails& charDetails) const {
    if (a_fixedDamage) return factors.DAMAGE_SP_INIT;
    Bonus bonus(charDetails);
    if (a_isSubmission && m_specialTier >= eCardTier::SP_CHARGE && m_specialTier <= eCardTier::SP_SUPER)
        return SubmissionDamage(bonus);
    const GameVariables& rules = GameVariables::Instance();
    const CARD_DAMAGE_DATA& card = rules.CardDamageVariables;
    if (m_loopDamageMove)
        return bonus.base * factors.DAMAGE_SUBMISSION_TAP * charDetails.m_enhanceDamageSpecial *
               Trained(card.DAMAGE_SMASH_MIN, card.DAMAGE_SMASH_MAX, charDetails.m_iCountAppliedSmashSkill,
                       rules.CharData.MAX_SMASH_SKILL_PER_CHAR);
    if (m_isStolenSignature)
        return bonus.base * factors.DAMAGE_STEAL_SIGNATURE * charDetails.m_enhanceDamageSignature *
               Trained(card.DAMAGE_STEAL_SIG_MIN, card.DAMAGE_STEAL_SIG_MAX, charDetails.m_iCountAppliedStealSkill,
                       rules.CharData.MAX_STEAL_SKILL_PER_CHAR);
    if (m_isTandemTagMove) return bonus.base * factors.DAMAGE_DOUBLE_TEAM * charDetails.m_enhanceDamageSignature;
    if (m_isMatchSpecificMove == eMatchType::MELEE || m_isMatchSpecificMove == eMatchType::SPECIAL_8) return 999;
    switch (m_type) {
        case eMoveType::TAP:
            return bonus.base * charDetails.m_enhanceDamageT2T * bonus.strike * factors.DAMAGE_TAP;
        case eMoveType::SWIPE:
        case eMoveType::SWIPE_FAR:
            return bonus.base * charDetails.m_enhanceDamageT2T * bonus.strike * factors.DAMAGE_SWIPE;
        case eMoveType::CHARGE:
            return bonus.base * charDetails.m_enhanceDamageCharge * bonus.charge * factors.DAMAGE_CHARGE;
        case eMoveType::SPECIAL_MOVE:
        case eMoveType::SIGNATURE:
        case eMoveType::SUPER:
            return SpecialDamage(bonus);
        default:
            return 0;
    }
}

float Card::SubmissionDamage(const Bonus& bonus) const {
    const CharacterDetails& robot = bonus.robot;
    bool isSignature = m_specialTier == eCardTier::SP_SIGNATURE || m_specialTier == eCardTier::SP_SUPER;
    float other = isSignature                             ? robot.m_enhanceDamageSignature
                  : m_specialTier == eCardTier::SP_SHARED ? robot.m_enhanceDamageSpecial
                                                          : robot.m_enhanceDamageCharge;
    return bonus.base * bonus.submission * (isSignature ? factors.DAMAGE_SUBMISSION_SIG : factors.DAMAGE_SUBMISSION) *
           (robot.m_enhanceDamageSubmission > 1 ? robot.m_enhanceDamageSubmission : other);
}

// Props and weapons bring the character's own bonus in once more.
float Card::SpecialDamage(const Bonus& bonus) const {
    const CharacterDetails& robot = bonus.robot;
    float props = 1;
    if (m_isModifierActive || (m_hasModifier && m_alwaysModifierOn))
        props *= bonus.base * bonus.noDQ * factors.DAMAGE_MULTIPLIER_MODIFIED;
    if (m_isWeaponMove) props *= bonus.base * bonus.noDQ * factors.DAMAGE_MULTIPLIER_WEAPON;
    switch (m_specialTier) {
        case eCardTier::SP_CHARGE:
            return bonus.base * robot.m_enhanceDamageCharge * bonus.charge * props * factors.DAMAGE_SP_CHARGE;
        case eCardTier::SP_SHARED:
            return bonus.base * robot.m_enhanceDamageSpecial * bonus.special * props * factors.DAMAGE_SP_SHARED;
        case eCardTier::SP_SIGNATURE:
            return bonus.base * robot.m_enhanceDamageSignature * bonus.signature * props * factors.DAMAGE_SP_SIGNATURE;
        case eCardTier::SP_SUPER:
            return robot.m_enhanceDamageCharType * robot.m_enhanceDamageAll * robot.m_enhanceDamageSuper * props *
                   factors.DAMAGE_SP_SUPER;
        default:
            return 0;
    }
}

// --- The catalogue

void CardCollection::Initialize() {
    if (auto shipped = Resources::Load<CardCollection>("07_CardCollection/Cards/CardCollection"))
        m_cards = shipped->m_cards;
}
Ptr<Card> CardCollection::GetCardBy(eMyButton a_myButton) {
    if (m_cards.empty()) Initialize();
    auto found = std::ranges::find(m_cards, a_myButton, &Card::m_myButton);
    return found == m_cards.end() ? nullptr : found->GetCopyAsNew();
}
