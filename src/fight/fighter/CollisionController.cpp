#include "fight/fighter/CollisionController.h"

#include "fight/moves/CommonFightData.h"
#include "fight/moves/FightTables.h"

CharacterState CollisionController::CollisionDetection(const AnimationController& robot) {
    const AnimationController& other = *robot.Opponent();
    // The robot has leapt back from a delayed guard breaker in time. The ropes may have shortened its leap.
    if (other.blows.charge > 0 && other.footing.hasOpponentLeaptBack && !robot.IsInOffense())
        return CharacterState::None;
    CharacterState blow = other.blows.BlowState(), reaction = GetReactionState(blow, robot.state);
    // The robot's arms may still be crossed, although it has begun to lower its guard.
    bool isGuarded = States::IsAttackReaction(reaction) && robot.blows.HasGuardUp();
    return isGuarded ? GetReactionState(blow, CharacterState::UpperBlock) : reaction;
}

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
