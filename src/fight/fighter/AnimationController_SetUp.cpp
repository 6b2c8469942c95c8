#include "engine/input/Input.h"
#include "engine/resources/Resources.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/RobotCategory.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/fighter/RobotSpeedInfo.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/vfx/ZELTVFXManager.h"
#include "robots/CharacterDetails.h"

Event<AnimationController*, CharacterState, CharacterState> AnimationController::OnStateChangeEvent;

void AnimationController::SetContender(const Ptr<Contender>& contender) {
    m_ContenderRef = contender;
    m_CharacterDetailsRef = contender->robot;
    categories = Resources::Load<RobotCategoryCollection>(RobotCategoryCollection::ResourcePath);
    robotCategory =
        categories ? categories->GetCategory(RobotCategoryData::Type(m_CharacterDetailsRef->m_robotCategory)) : nullptr;
}

Ref<AnimationController> AnimationController::Opponent() const {
    const ZELTTagManager& teams = Fight::Current().teams;
    return IsUserRobot() ? teams.GetCurrentOpponent() : teams.GetCurrentPlayer();
}

void AnimationController::GetRigidBody() { footing.TakeBody(m_CharacterDetailsRef->m_capsuleRadius); }

void AnimationController::GetHandles() {
    Blows::m_isFirstHitDone = false;
    footing.m_fDashSpeedMultiplier *= robotConfiguration->m_feel.Dash;
    UpdateAnimationSpeed();
}

void AnimationController::SetMySpecialCamera(SpecialCamera* camera) { m_objSpecialCamera = camera; }

namespace {

const AnimationInfo* NumbersOf(eZELTMoveName move) {
    const auto& moves = FightTables::Current().m_MoveDataCollection;
    const ZELTMoveData* data = moves ? moves->GetMoveDataByName(move) : nullptr;
    return data ? &data->m_AnimInfo : nullptr;
}

// Calls `use` for the move and for the reactions to it.
template <class F>
void ForEachState(const ZELTDeckObject& move, F use) {
    use(move.m_StateInfo);
    eZELTMoveType type = move.m_StateInfo.m_StateType;
    bool isAction = type == eZELTMoveType::Action;
    if (move.m_ReactionStateInfo && (isAction || type == eZELTMoveType::Special)) use(*move.m_ReactionStateInfo);
    if (move.m_BlockReactionStateInfo && isAction) use(*move.m_BlockReactionStateInfo);
}

}  // namespace

void AnimationController::AnimationInfoLoader() {
    for (const ZELTDeckObject& move : robotConfiguration->m_CurrentDeck.m_playerDeckList)
        ForEachState(move, [this](const StateInfo& info) {
            if (const AnimationInfo* numbers = NumbersOf(info.m_MoveName)) AddDataToInfoList(*numbers, info);
        });
}

void AnimationController::TakeFeel(AnimationInfo& info) const {
    const DeckFeel& feel = robotConfiguration->m_feel;
    if (States::IsOffensive(info.state)) {
        info.animSpeed *= States::IsLightAttack(info.state) ? feel.Light : feel.Heavy;
        info.hitStopTime *= feel.Stop;
    } else if (States::IsOneOf(info.state, CharacterState::Forward, CharacterState::Backward)) {
        info.animSpeed *= feel.Walk;
    }
}

void AnimationController::AddDataToInfoList(const AnimationInfo& temp, const StateInfo& info) {
    if (int(info.m_State) < 0 || info.m_State >= CharacterState::Last) return;
    auto record = Make<AnimationInfo>(temp);
    record->animName = NameOf(info.m_MoveName);
    record->state = info.m_State;
    record->bCapsuleReduction = false;

    int speed = 0;
    if (const auto& speeds = FightTables::Current().m_RobotSpeedData)
        speed =
            speeds->GetSpeedPercentage(m_CharacterDetailsRef->m_characterRarity, m_CharacterDetailsRef->m_currentRank);
    float normal = temp.animOverFrame_normal, fast = temp.animOverFrame_fast;
    record->animOverFrameTime = (normal - float(speed) * (normal - fast) / 100) / 30;
    record->reactOverFrameTime = float(temp.reactOverFrame) / 30;
    TakeFeel(*record);
    animInfoList[std::size_t(info.m_State)] = std::move(record);
}

void AnimationController::UpdateSPReactionNames() {
    const auto& moves = Opponent()->robotConfiguration->m_CurrentDeck.m_playerDeckList;
    for (auto s = CharacterState::SpecialMove1Reaction; s <= CharacterState::RipOffReaction;
         s = CharacterState(int(s) + 1))
        for (const ZELTDeckObject& move : moves) {
            if (!move.m_ReactionStateInfo || move.m_ReactionStateInfo->m_State != s) continue;
            const StateInfo& reaction = *move.m_ReactionStateInfo;
            auto& record = animInfoList[std::size_t(s)];
            if (record) record->animName = NameOf(reaction.m_MoveName);
            else if (auto* numbers = NumbersOf(reaction.m_MoveName)) AddDataToInfoList(*numbers, reaction);
            break;
        }
}

void AnimationController::UpdateAnimationSpeed() {
    for (auto& record : animInfoList)
        if (record && !record->animName.empty()) myMoveSet->SetAnimationSpeed(record->animName, record->animSpeed);
}

float AnimationController::ClipSeconds() const {
    const ClipRecord* clip = myMoveSet->clips.Current();
    return clip ? clip->secondsPlayed / clip->speed : 0;
}
float AnimationController::SecondsUntilHit() const {
    const ClipRecord* clip = myMoveSet->clips.Current();
    return clip ? (HitFrameTime() - clip->secondsPlayed) / clip->speed : 0;
}
float AnimationController::SecondsUntilReady() const {
    const AnimationInfo* info = Info(state);
    if (bIsReadyToAct || !info || !mechanimanimState) return 0;
    float over = info->animOverFrameTime - ReadyEarly;
    return (over - myMoveSet->GetCurrentAnimationTime()) / mechanimanimState->speed;
}
float AnimationController::HitFrameTime() const {
    const AnimationInfo* info = Info(state);
    return info && state != CharacterState::None ? info->hitFrameTime : 0;
}

bool AnimationController::IsItCinematic(CharacterState s) {
    return States::IsOneOf(s, CharacterState::None, CharacterState::FallDown, CharacterState::Corpse) ||
           States::IsTagging(s) || States::IsVictory(s);
}
bool AnimationController::IsInMovement() const {
    return States::IsOneOf(state, CharacterState::Forward, CharacterState::Stun, CharacterState::MenuStanceLong,
                           CharacterState::Backward, CharacterState::ForwardBlock, CharacterState::BackwardBlock);
}
bool AnimationController::IsDown() const {
    const AnimationInfo* info = Info(state);
    return IsInGetUp() || (info && info->nextState == CharacterState::GetUp);
}
bool AnimationController::isInCenamaticActionOrReaction() const {
    return States::IsStaged(state) ||
           States::IsOneOf(state, CharacterState::Corpse, CharacterState::WeakStance, CharacterState::Win);
}
const DeckFeel& AnimationController::Feel() const { return robotConfiguration->m_feel; }
QuickCharacterController* AnimationController::m_myCharacterController() const {
    return robotConfiguration ? robotConfiguration->m_charController.Get() : nullptr;
}
bool AnimationController::IsCharacterDead() const { return !m_HealthManager || m_HealthManager->m_CurrentHealth <= 0; }
std::string AnimationController::Tag() const {
    return std::string(NameOf(PlayerType())) + " " +
           (robotConfiguration ? robotConfiguration->Robot_Name : Object().name);
}

namespace {
bool IsSkipAsked() { return Input::WasAnyPressed(); }

void StopJets(const SceneObject& robot) {
    for (auto* effect : robot.GetAllInChildren<ZELTVFXObject>())
        if (effect->m_VFXName == eVfxNames::thruster) effect->StopVFX();
}
}  // namespace

bool AnimationController::HasDoneIntro() const {
    const AnimationInfo* intro = Info(CharacterState::Intro);
    return !intro || !myMoveSet->IsAnimationPlaying(intro->animName);
}

bool AnimationController::CheckForSkipIntro() {
    if (HasDoneIntro() || state != CharacterState::Intro || GuidedFight::IsFirst() || !IsSkipAsked()) return false;
    StopJets(Object());
    SetState(CharacterState::Stance, 0);
    return true;
}

void AnimationController::InvokeStateFight() {
    CallLater("SetStateFight", 0.6f, [this] { SetStateFight(); });
}
// Continues the fight after a change of robots. If this robot's opponent was beaten during the change, it falls now.
void AnimationController::SetStateFight() {
    if (GameStateMachine::State != ZELTGameState::GetIn_GetOut) return;
    GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
    AnimationController* other = Opponent().Get();
    if (other && other->ending.IsDue() && other->IsInIdle()) other->SetState(CharacterState::Backward, 0.1f);
}

void AnimationController::ResetForRound() {
    gameOver = ending.isBeatenShown = specials.hasTaunted = false;
    abilities.m_eSavedTriggerForBigDamage = abilities.m_eSavedTriggerForHealth = false;
    blows.ResetForRound();
    FighterCommentary::ResetForRound();
}
