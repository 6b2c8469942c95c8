#include "fight/ring/MoveMapBase.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "fight/ring/RingTuning.h"

void MoveMapBase::Init(const Deck& deck) {
    using M = eMoveType;
    constexpr std::pair<eButton, M> basic[] = {
        {eButton::TAP, M::TAP},       {eButton::RIGHT_SWIPE, M::SWIPE},
        {eButton::CHARGE, M::CHARGE}, {eButton::DASH_BACK, M::DASH_BACKWARD},
        {eButton::BLOCK, M::BLOCK},   {eButton::DASH_FORWARD_FAR, M::DASH_FORWARD_FAR},
        {eButton::TAUNT, M::TAUNT},   {eButton::TAG, M::TAG_TRANSITION}};
    constexpr std::pair<eButton, eCardTier> special[] = {{eButton::MOVE_1, eCardTier::SP_SUPER},
                                                         {eButton::MOVE_2, eCardTier::SP_SIGNATURE},
                                                         {eButton::MOVE_3, eCardTier::SP_SHARED}};
    for (auto [button, type] : basic) slots_[std::size_t(button)] = deck.GetCardsOfType(type);
    // The cards keep the order of the catalogue, so that the player knows with which one a match begins.
    for (auto [button, tier] : special) slots_[std::size_t(button)] = deck.GetCardsOfType(tier);
}

const Card* MoveMapBase::GetCard(eButton button, std::size_t index) const {
    if (button >= eButton::MAX) return nullptr;
    auto& slot = slots_[std::size_t(button)];
    return index < slot.size() ? &slot[index] : nullptr;
}

void MoveMapBase::RemoveUsedButton(eButton button) {
    auto& slot = slots_[std::size_t(button)];
    if (IsCard(button) && slot.size() > 1) std::ranges::rotate(slot, slot.begin() + 1);
}

eCardTier MoveRelation::GetReversalTierFor(eCardTier tier) {
    switch (tier) {
        case eCardTier::SP_CHARGE:
        case eCardTier::SP_SHARED:
            return eCardTier::SP_SHARED;
        case eCardTier::SP_SIGNATURE:
        case eCardTier::SP_SUPER:
            return tier;
        case eCardTier::TAG_TRANSITION:
            return RingNumbers().m_IsNewTagReversible ? eCardTier::SP_SHARED : eCardTier::NONE;
        default:
            return eCardTier::NONE;
    }
}

bool MoveRelation::Answers(const Card& answer, const Card& held) {
    eCardTier least = GetReversalTierFor(held.m_specialTier);
    return least != eCardTier::NONE && answer.m_specialTier >= least && answer.m_specialTier <= eCardTier::SP_SUPER;
}
