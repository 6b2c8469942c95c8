#include "fight/fighter/MoveSetScriptZELT.h"

#include "fight/fighter/AnimationController.h"
#include "fight/fighter/RobotConfig.h"

void MoveSetScriptZELT::SetControlScript() {
    controlsScript = Get<AnimationController>();
    controlsScript->myMoveSet = this;
    controlsScript->m_mirror = controlsScript->playerNum == 1 ? -1 : 1;
}

void MoveSetScriptZELT::SetDefaultMove() {
    if (auto* stance = controlsScript->robotConfiguration->m_CurrentDeck.Find(CharacterState::Stance))
        clips.SetDefault(std::string(NameOf(stance->m_StateInfo.m_MoveName)), controlsScript->m_mirror > 0);
}

void MoveSetScriptZELT::attachAnimation(const Ptr<const AnimationClip>& clip, const std::string& animName, float speed,
                                        WrapMode wrapMode, bool applyRootMotion) {
    clips.Register(clip, animName, speed, wrapMode, clip->Length, applyRootMotion);
}

bool MoveSetScriptZELT::PlayAnimation(const std::string& animationName, float blendingTime, float normalizedTime,
                                      bool bIsMirrorBypass) {
    bool isMirrored = !bIsMirrorBypass && controlsScript->m_mirror > 0;
    return clips.Play(animationName, blendingTime, normalizedTime, isMirrored);
}

void MoveSetScriptZELT::SetAnimationSpeed(float speed) {
    if (speed < 1) animationPaused = true;
    clips.SetSpeed(speed);
}
void MoveSetScriptZELT::SetAnimationSpeed(const std::string& animationName, float speed) {
    if (ClipRecord* clip = clips.Find(animationName)) clip->speed = clip->baseSpeed = speed;
}
void MoveSetScriptZELT::RestoreAnimationSpeed() {
    clips.RestoreSpeed();
    animationPaused = false;
}
