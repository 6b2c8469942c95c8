#include "fight/ring/Card.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "engine/resources/RecordAsset.h"
#include "fight/fighter/Contender.h"
#include "fight/match/MatchKinds.h"
#include "robots/CharacterDetails.h"

RECORD_ASSET(CardCollection)

namespace {

// Damage factor of the robot's preferred kind of move; 1 for any other kind.
float Preference(const CharacterDetails& robot, ePreferredMove move) {
    if (robot.m_PreferredMove != move) return 1;
    using Data = CARD_DAMAGE_DATA;
    constexpr std::pair<float Data::*, float Data::*> ranges[] = {
        {&Data::DAMAGE_PREF_ALL_MIN, &Data::DAMAGE_PREF_ALL_MAX},
        {&Data::DAMAGE_PREF_STRIKE_MIN, &Data::DAMAGE_PREF_STRIKE_MAX},
        {&Data::DAMAGE_PREF_CHARGE_MIN, &Data::DAMAGE_PREF_CHARGE_MAX},
        {&Data::DAMAGE_PREF_SPECIAL_MIN, &Data::DAMAGE_PREF_SPECIAL_MAX},
        {&Data::DAMAGE_PREF_SIGNATURE_MIN, &Data::DAMAGE_PREF_SIGNATURE_MAX},
        {&Data::DAMAGE_PREF_SUBMISSION_MIN, &Data::DAMAGE_PREF_SUBMISSION_MAX},
        {&Data::DAMAGE_PREF_NODQ_MIN, &Data::DAMAGE_PREF_NODQ_MAX}};
    auto [least, most] = ranges[int(move) - int(ePreferredMove::ALL)];
    const Data& n = GameVariables::Instance().CardDamageVariables;
    float rank = robot.MaxRank() > 0 ? float(robot.m_currentRank) / float(robot.MaxRank()) : 0;
    return std::lerp(n.*least, n.*most, std::clamp(rank, 0.0f, 1.0f));
}

}  // namespace

bool Card::IsDecider() const {
    return m_isMatchSpecificMove == eMatchType::MELEE || m_isMatchSpecificMove == eMatchType::SPECIAL_8;
}

static float EnhancementOf(eCardTier tier, const Contender& robot) {
    switch (tier) {
        case eCardTier::SP_CHARGE:
            return robot.m_enhanceDamageCharge;
        case eCardTier::SP_SHARED:
            return robot.m_enhanceDamageSpecial;
        case eCardTier::SP_SIGNATURE:
        case eCardTier::TAG_TRANSITION:
            return robot.m_enhanceDamageSignature;
        case eCardTier::SP_SUPER:
            return robot.m_enhanceDamageSuper;
        default:
            return robot.m_enhanceDamageT2T;
    }
}

float Card::GetDamage(Part part, const Contender& robot) const {
    const bool isStart = part == Part::Grab, isSubmission = part == Part::Hold;
    const CARD_DAMAGE_DATA& n = GameVariables::Instance().CardDamageVariables;
    if (isStart && !IsCharge()) return n.DAMAGE_SP_INIT;
    auto ofTier = [&] {
        if (isStolenSignature)
            return n.DAMAGE_STEAL_SIGNATURE * robot.robot->Skill(eItemCategory::SKILL_MATERIAL_STEAL).Factor();
        switch (m_specialTier) {
            case eCardTier::SP_CHARGE:
                return (isStart ? n.DAMAGE_CHARGE : n.DAMAGE_SP_CHARGE) *
                       Preference(*robot.robot, ePreferredMove::CHARGE) *
                       robot.WithAbilities(eAbilityCategoryType::DAMAGE_CHARGE, 1);
            case eCardTier::SP_SHARED:
                return n.DAMAGE_SP_SHARED * Preference(*robot.robot, ePreferredMove::SPECIAL);
            case eCardTier::SP_SIGNATURE:
                return n.DAMAGE_SP_SIGNATURE * Preference(*robot.robot, ePreferredMove::SIGNATURE);
            case eCardTier::SP_SUPER:
                return n.DAMAGE_SP_SUPER;
            case eCardTier::TAG_TRANSITION:
                return n.DAMAGE_DOUBLE_TEAM;
            default:
                return (m_type == eMoveType::TAP ? n.DAMAGE_TAP : n.DAMAGE_SWIPE) *
                       Preference(*robot.robot, ePreferredMove::STRIKE) *
                       robot.WithAbilities(eAbilityCategoryType::DAMAGE_T2T, 1);
        }
    };
    float all = robot.m_enhanceDamageCharType * robot.m_enhanceDamageAll;
    if (isSubmission || m_specialTier != eCardTier::SP_SUPER) all *= Preference(*robot.robot, ePreferredMove::ALL);
    // `all` already contains some of these factors, so they count twice.
    if (m_isWeaponMove && !isSubmission && !isStolenSignature)
        all *= robot.m_enhanceDamageCharType * robot.m_enhanceDamageAll * n.DAMAGE_MULTIPLIER_WEAPON *
               Preference(*robot.robot, ePreferredMove::ALL) * Preference(*robot.robot, ePreferredMove::NODQ);
    float enhanced = EnhancementOf(m_specialTier, robot);
    if (!isSubmission) return all * enhanced * ofTier();
    float hold = m_loopDamageMove                           ? n.DAMAGE_SUBMISSION_TAP
                 : m_specialTier >= eCardTier::SP_SIGNATURE ? n.DAMAGE_SUBMISSION_SIG
                                                            : n.DAMAGE_SUBMISSION;
    return all * enhanced * hold * Preference(*robot.robot, ePreferredMove::SUBMISSION);
}

const CardCollection& CardCollection::Get() {
    static const CardCollection none;
    auto loaded = Resources::Load<CardCollection>("07_CardCollection/Cards/CardCollection");
    return loaded ? *loaded : none;  // the resources keep the collection, so the reference stays valid
}

const Card* CardCollection::GetCardBy(eMyButton button) const {
    auto found = std::ranges::find(m_cards, button, &Card::m_myButton);
    return found == m_cards.end() ? nullptr : &*found;
}

namespace {

bool Has(const Contender& robot, eCharacterAbility ability) { return robot.GetAbilityActive(ability); }

eCharacterColors ClassOf(const CharacterDetails& robot) {
    return robot.m_characterColors == eCharacterColors::TRANSPERENT ? eCharacterColors::ZADUZOD
                                                                    : robot.m_characterColors;
}

// The card that throws the opponent out stays, whatever abilities the opponent has.
bool IsForbidden(const Card& card, const Contender& opponent) {
    using A = eCharacterAbility;
    if (card.IsDecider()) return false;
    return (card.m_specialTier == eCardTier::SP_SUPER && Has(opponent, A::DECK_NO_SUPER)) ||
           (card.m_specialTier == eCardTier::SP_SIGNATURE && Has(opponent, A::DECK_NO_SIGNATURE)) ||
           (card.m_specialTier == eCardTier::SP_SHARED && Has(opponent, A::DECK_NO_SPECIAL));
}

}  // namespace

Deck Deck::Of(const Contender& own, const Contender& opponent, eMatchType match) {
    constexpr float Cheaper = 0.75f, Dearer = 1.25f;
    using A = eCharacterAbility;
    Deck deck;
    auto deal = [&](const Card& known, bool isStolen) {
        bool isOfMatch = known.m_isMatchSpecificMove == eMatchType::NONE || known.m_isMatchSpecificMove == match;
        if (!isOfMatch || IsForbidden(known, opponent)) return;
        Card& card = deck.m_cards.emplace_back(known);
        card.isStolenSignature = isStolen;
        if (Has(own, A::DECK_REDUCE_COST)) card.m_cost *= Cheaper;
        if (Has(opponent, A::DECK_INCREASE_COST)) card.m_cost *= Dearer;
        card.m_isWeaponMove = card.m_isWeaponMove && Has(own, A::DECK_NODQ);
    };
    for (const Card& known : CardCollection::Get().m_cards) {
        if (known.m_class == eCharacterColors::TRANSPERENT || known.m_class == ClassOf(*own.robot)) deal(known, false);
        if (known.m_specialTier == eCardTier::SP_SIGNATURE && known.m_class == ClassOf(*opponent.robot) &&
            own.robot->m_iCountAppliedStealSkill > 0)
            deal(known, true);
    }
    // The card that throws the opponent out takes the place of the signature card.
    if (std::ranges::any_of(deck.m_cards, &Card::IsDecider))
        std::erase_if(deck.m_cards, [](const Card& card) {
            return card.m_specialTier == eCardTier::SP_SIGNATURE && !card.IsDecider();
        });
    return deck;
}

namespace {
template <class Value>
std::vector<Card> Those(const std::vector<Card>& cards, Value Card::*member, Value value) {
    std::vector<Card> found;
    std::ranges::copy_if(cards, std::back_inserter(found), [&](const Card& card) { return card.*member == value; });
    return found;
}
}  // namespace

std::vector<Card> Deck::GetCardsOfType(eMoveType type) const { return Those(m_cards, &Card::m_type, type); }
std::vector<Card> Deck::GetCardsOfType(eCardTier tier) const { return Those(m_cards, &Card::m_specialTier, tier); }
