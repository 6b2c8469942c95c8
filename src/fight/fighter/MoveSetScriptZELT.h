#pragma once
#include <string>

#include "engine/scene/Component.h"
#include "fight/fighter/ClipPlayer.h"

struct ZELTDeckObjectCollection;

class MoveSetScriptZELT : public Component {
public:
    void SetDefaultMove(const ZELTDeckObjectCollection& deck);  // plays the stance; call it when the clips are loaded

    void attachAnimation(const Ptr<const AnimationClip>& clip, const std::string& animName, float speed,
                         WrapMode wrapMode, bool applyRootMotion);

    bool PlayAnimation(const std::string& animationName, float blendingTime, bool bIsMirrorBypass) {
        return PlayAnimation(animationName, blendingTime, 0, bIsMirrorBypass);
    }
    bool PlayAnimation(const std::string& animationName, float blendingTime, float normalizedTime,
                       bool bIsMirrorBypass);
    ClipRecord* GetAnimationData(const std::string& clipName) { return clips.Find(clipName); }
    bool AnimationExists(const std::string& animationName) const { return clips.Find(animationName); }
    bool IsAnimationPlaying(const std::string& animationName) const { return clips.IsPlaying(animationName); }
    bool IsAnimationPlaying() const { return clips.IsPlaying(); }
    float GetCurrentAnimationTime() const { return clips.Current() ? clips.Current()->secondsPlayed : 0; }

    void SetAnimationSpeed(float speed);
    void SetAnimationSpeed(const std::string& animationName, float speed);
    float GetAnimationSpeed() const { return clips.Speed(); }
    void RestoreAnimationSpeed();

    // Off: the clip moves the robot freely. On: the opponent and the walls stop it, except in the intro and after
    // a victory.
    void SetRootMotion(bool on) { isRootMotionOn = on; }

    bool isMirrored = false;  // the clips are mirrored, for a robot on the opponent's side
    ClipPlayer clips;
    bool animationPaused = false;
    bool isRootMotionOn = true;
};
