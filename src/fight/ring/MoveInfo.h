#pragma once
#include <string>
#include <vector>

#include "core/CharacterState.h"
#include "engine/base/Fields.h"
#include "fight/ring/Card.h"

// One movement of a ring fight, with whoever it is done to. It shows states of the robots' live moves, or clips of its
// own, which both run for `totalFrames`.
struct MoveInfo {
    static constexpr int fps = 60;

    std::string moveName;
    eReversalResult m_reversalType{};
    eMyButton myButton{};          // the card that plays it
    eLoopType m_sourceLoopType{};  // of holds, and of how one is left
    eChargeType m_chargeType{};
    eCardBlockableType m_blockableType = eCardBlockableType::BLOCKABLE;
    ePinType m_pinType = ePinType::None;
    CharacterState state = CharacterState::Stance, opponentState = CharacterState::Stun;
    std::string clip, opponentClip;  // empty: those of the states
    int totalFrames = 0;
    bool loops = false;
    float distance = 0;  // between the two, beside the room that their bodies take
    float damage = 1;    // times the card's
    bool bHasDamageBarQTE = false;
    float damageBarDuration = 1;
    FIELDS(moveName, m_reversalType, myButton, m_sourceLoopType, m_chargeType, m_blockableType, m_pinType, state,
           opponentState, clip, opponentClip, totalFrames, loops, distance, damage, bHasDamageBarQTE, damageBarDuration)

    float Seconds() const { return float(totalFrames) / fps; }
};

// All of them, in the order in which they are looked up.
struct MoveAssetRepository {
    std::vector<MoveInfo> m_AllMoveList;
    FIELDS(m_AllMoveList)
    static const MoveAssetRepository& Get();
};

// Finds the move for a card. Where none fits, the answer is the first of its kind: a missing row costs variety, never a
// fight.
struct MoveLookUpInfo {
    static const MoveInfo& GetBasicMoveForCard(const Card& card);
    static const MoveInfo& GetInitMoveForCard(const Card& card);
    static const MoveInfo& GetLoopMoveForCard(const Card& card);
    static const MoveInfo& GetReverseMoveForCard(const Card& current);  // out of the hold of that card
    static const MoveInfo& GetLoopDamageMoveForCard(const Card& card);
    static const MoveInfo& GetCounterMoveForCard(const Card& card);  // it has not worked
    static const MoveInfo& GetSuccessMoveForCard(const Card& card);
    static const MoveInfo& GetInitMoveForPin(ePinType type);
};
