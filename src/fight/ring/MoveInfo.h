#pragma once
#include <string>
#include <vector>

#include "core/CharacterState.h"
#include "engine/base/Fields.h"
#include "fight/ring/Card.h"

// One movement of a ring fight, as both robots show it.
struct MoveInfo {
    static constexpr int fps = 60;

    std::string moveName;
    eReversalResult m_reversalType{};
    eMyButton myButton{};
    eLoopType m_sourceLoopType{};  // the hold that the movement shows, or from which it begins
    eChargeType m_chargeType{};
    eCardBlockableType m_blockableType = eCardBlockableType::BLOCKABLE;
    ePinType m_pinType = ePinType::None;
    CharacterState state = CharacterState::Stance, opponentState = CharacterState::Stun;
    std::string clip, opponentClip;  // empty: the clips of the states
    int totalFrames = 0;
    bool loops = false;
    float distance = 0;  // metres between the robots, beyond `ControlsScript::Room`
    float damage = 1;    // factor on the card's damage, for a blow
    bool bHasDamageBarQTE = false;
    float damageBarDuration = 1;
    FIELDS(moveName, m_reversalType, myButton, m_sourceLoopType, m_chargeType, m_blockableType, m_pinType, state,
           opponentState, clip, opponentClip, totalFrames, loops, distance, damage, bHasDamageBarQTE, damageBarDuration)

    float Seconds() const { return float(totalFrames) / fps; }
};

// All movements of ring fights. A search takes the first one that fits.
struct MoveAssetRepository {
    std::vector<MoveInfo> m_AllMoveList;
    FIELDS(m_AllMoveList)
    static const MoveAssetRepository& Get();
};

// Finds the movement for a card. If none fits, returns the first one with the same `m_reversalType`.
struct MoveLookUpInfo {
    static const MoveInfo& GetBasicMoveForCard(const Card& card);
    static const MoveInfo& GetInitMoveForCard(const Card& card);
    static const MoveInfo& GetLoopMoveForCard(const Card& card);
    // The movement by which the held robot answers the hold that `current` has begun.
    static const MoveInfo& GetReverseMoveForCard(const Card& current);
    static const MoveInfo& GetLoopDamageMoveForCard(const Card& card);
    static const MoveInfo& GetCounterMoveForCard(const Card& card);
    static const MoveInfo& GetSuccessMoveForCard(const Card& card);
    static const MoveInfo& GetInitMoveForPin(ePinType type);
};
