#include "fight/fighter/MoveSetScriptZELT.h"

#include "fight/moves/ZELTDeck.h"

void MoveSetScriptZELT::SetDefaultMove(const ZELTDeckObjectCollection& deck) {
    if (auto* stance = deck.Find(CharacterState::Stance))
        clips.SetDefault(std::string(NameOf(stance->m_StateInfo.m_MoveName)), isMirrored);
}

void MoveSetScriptZELT::attachAnimation(const Ptr<const AnimationClip>& clip, const std::string& animName, float speed,
                                        WrapMode wrapMode, bool applyRootMotion) {
    clips.Register(clip, animName, speed, wrapMode, clip->Length, applyRootMotion);
}

bool MoveSetScriptZELT::PlayAnimation(const std::string& animationName, float blendingTime, float normalizedTime,
                                      bool bIsMirrorBypass) {
    return clips.Play(animationName, blendingTime, normalizedTime, isMirrored && !bIsMirrorBypass);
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
