#include "fight/fighter/CollisionController.h"

#include "fight/moves/CommonFightData.h"
#include "fight/moves/FightTables.h"

CharacterState CollisionController::GetReactionState(CharacterState opponentState, CharacterState myState) {
    const ReactionStateInfo* reaction =
        FightTables::Current().m_CommonFightDataSO->CommonFightData.GetReactionData(opponentState);
    if (!reaction || States::IsTagging(myState)) return CharacterState::None;
    if (myState == CharacterState::DodgeLeft) return reaction->DodgeLeftState;
    if (myState == CharacterState::DodgeRight) return reaction->DodgeRightState;
    bool isLeapingAway = myState == CharacterState::DashBackward && !CanGuardStop(opponentState);
    if (isLeapingAway) return CharacterState::None;  // a leap back escapes every guard breaker
    bool isBlocking = States::IsBlock(myState) || States::IsBlockReaction(myState);
    return isBlocking ? reaction->UpperBlockState : reaction->reactionState;
}

bool CollisionController::CanGuardStop(CharacterState attack) {
    return !States::IsOffensive(attack) ||
           States::IsBlockReaction(GetReactionState(attack, CharacterState::UpperBlock));
}
