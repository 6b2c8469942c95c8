#include "fight/fighter/CollisionController.h"

#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/moves/CommonFightData.h"
#include "fight/moves/FightTables.h"

void CollisionController::Created() { myAnimController = Get<AnimationController>(); }

bool CollisionController::CollisionDetection() {
    const AnimationController& other = *myAnimController->Opponent();
    CharacterState blow = other.blows.BlowState();
    // The robot has leapt back from a delayed guard breaker in time. The ropes may have shortened its leap.
    if (other.blows.charge > 0 && other.footing.hasOpponentLeaptBack && !myAnimController->IsInOffense()) return false;
    if (myAnimController->blows.Endure(blow)) return true;
    CharacterState reaction = GetReactionState(blow, myAnimController->state);
    // The robot's arms may still be crossed, although it has begun to lower its guard.
    if (States::IsAttackReaction(reaction) && myAnimController->blows.HasGuardUp())
        reaction = GetReactionState(blow, CharacterState::UpperBlock);
    return reaction != CharacterState::None && myAnimController->SetState(reaction, 0.1f);
}

CharacterState CollisionController::GetReactionState(CharacterState opponentState, CharacterState myState, bool) {
    const ReactionStateInfo* reaction =
        Fight::Current().tables.m_CommonFightDataSO->CommonFightData.GetReactionData(opponentState);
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
