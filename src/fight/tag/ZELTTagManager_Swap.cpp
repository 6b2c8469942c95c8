#include "core/AbilityTypes.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/camera/GameCamera.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/UserInputController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"

void ZELTTagManager::SwapRobot(eRobotType type, int robotIndex, CharacterState nextState) {
    bool isPlayer = type == eRobotType::USER_ROBOT;
    ZELTTagTeam& team = *Team(type);
    if (robotIndex == team.GetPlayerIndex() || !team.Member(robotIndex)) return;
    eRobotType otherSide = isPlayer ? eRobotType::OPPONENT_ROBOT : eRobotType::USER_ROBOT;
    if (AreAllDead(otherSide) && Fight::Current().rules.FallsAtZero()) return;

    ZELTTagPlayer& outgoing = *team.GetActiveTagPlayer();
    if (outgoing.HealthMgr()->WillDie()) {
        outgoing.HealthMgr()->ResetHealthToZero();
        FightSoundEvents::OnCommentary(eCommentryTriggerConditions::Knocked_out, 0);
    }
    outgoing.m_contender->CancelAllAbilitiesOnTagOut();
    outgoing.m_controlScript->Opponent()->ContenderRef()->CancelDebuffAbilitiesOnTagOut();

    TagOut(type, robotIndex, nextState);
    ReassignHandlersOnTagInOut();
    TagIn(type);
    GameStateMachine::SetState(ZELTGameState::GetIn_GetOut);

    AnimationController& incoming = *team.GetActivePlayer();
    AnimationController& opponent = *incoming.Opponent();
    incoming.abilities.StartLasting();
    incoming.ContenderRef()->CheckForAbilityTriggers(incoming.playerNum, eAbilityTriggerType::TAG_SUCCESS, false, -1,
                                                     false);
    opponent.ContenderRef()->CheckForAbilityTriggers(opponent.playerNum, eAbilityTriggerType::TAG_SUCCESS, true, -1,
                                                     false);
    CommentaryMemory& memory = Fight::Current().commentary;
    (isPlayer ? memory.isUserTagInOut : memory.isOpponentTagInOut) = true;
    FightSoundEvents::OnCommentary(eCommentryTriggerConditions::TagIn, 0);
}

void ZELTTagManager::TagOut(eRobotType type, int robotIndex, CharacterState nextState) {
    bool isPlayer = type == eRobotType::USER_ROBOT;
    ZELTTagTeam& team = *Team(type);
    AnimationController& outgoing = *team.GetActivePlayer();
    PanelGamePlayerEvents::OnAttemptTagEvent(isPlayer);
    outgoing.footing.DisableRobotColliders();
    outgoing.myMoveSet->SetRootMotion(false);
    outgoing.SetState(nextState, 0);
    if (!isPlayer && outgoing.m_objAIComponent) outgoing.m_objAIComponent->ResetExploitControl();

    ZELTTagPlayer& incoming = *team.Member(robotIndex);
    incoming.SetPlayerObjectState(true);
    team.SetPreviousPlayerIndex(team.GetPlayerIndex());
    team.SetPlayerIndex(robotIndex);
    (isPlayer ? playerSwapLockTime : opponentSwapLockTime) = isPlayer ? PLAYER_SWAP_LOCK_SEC : OPPONENT_SWAP_LOCK_SEC;
    incoming.m_charInfo->HideAllWeapons();
    incoming.m_charInfo->ShowHideMoveSpecificWeaponForRobot(incoming.m_charDetail->m_eNames, eZELTMoveType::Action);
}

void ZELTTagManager::TagIn(eRobotType type) {
    bool isPlayer = type == eRobotType::USER_ROBOT;
    ZELTTagTeam& team = *Team(type);
    AnimationController& incoming = *team.GetActivePlayer();

    glm::vec3 place = team.GetPlayerObjectAtIndex(team.GetPreviousPlayerIndex())->transform.Position();
    place.y = incoming.myPos.y;
    incoming.transform().SetPosition(place);
    incoming.footing.SetDefaultCapsuleRadius();
    // If the robot has fought before, its root motion was switched off when it left. Without root motion, it would walk
    // through its opponent.
    incoming.myMoveSet->SetRootMotion(true);
    incoming.SetState(CharacterState::GetIn, 0);
    incoming.InvokeStateFight();
    if (!isPlayer && incoming.m_objAIComponent) incoming.m_objAIComponent->ResetExploitControl();
    if (auto& camera = incoming.m_objGameCamera) (isPlayer ? camera->Robot1 : camera->Robot2) = &incoming.Object();
    incoming.m_HealthManager->UpdateHealthInstantly();
    incoming.battleGauge->RefreshBattleMeterBar();
    if (UserInputController* input = m_playerTagTeam->GetActiveTagPlayer()->InputContoller(); !isPlayer && input)
        input->ClearInputBuffer();
    m_playerTagTeam->GetActivePlayer()->SetBufferedState(CharacterState::None);
}

void ZELTTagManager::ReassignHandlersOnTagInOut() {
    ZELTTagPlayer& player = *m_playerTagTeam->GetActiveTagPlayer();
    ZELTTagPlayer& opponent = *m_opponentTagTeam->GetActiveTagPlayer();
    AnimationController& p = *player.ControlScript();
    AnimationController& o = *opponent.ControlScript();

    player.m_contender->Face(*opponent.m_charDetail), opponent.m_contender->Face(*player.m_charDetail);
    Fight::Current().rules.Face(p, o);
    if (o.m_objAIComponent) o.m_objAIComponent->AssignOpponent(&p);
    if (p.m_objAIComponent) p.m_objAIComponent->AssignOpponent(&o);  // when the AI plays both sides
    p.UpdateSPReactionNames();
    o.UpdateSPReactionNames();
    player.GetAnimationEventsScript()->CreateAnimationEventsUniqueMoves();
    opponent.GetAnimationEventsScript()->CreateAnimationEventsUniqueMoves();
    p.observer = o.m_objAIComponent.Get(), o.observer = o.m_objAIComponent.Get();
    PanelGamePlayerEvents::OnHealthInitEvent(true, player.m_charDetail, p.m_HealthManager->FactorHealth(),
                                             p.m_HealthManager->m_CurrentHealth);
    PanelGamePlayerEvents::OnHealthInitEvent(false, opponent.m_charDetail, o.m_HealthManager->FactorHealth(),
                                             o.m_HealthManager->m_CurrentHealth);
}
