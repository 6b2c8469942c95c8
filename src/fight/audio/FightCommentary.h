#pragma once
#include <string>

#include "engine/scene/Component.h"

class AnimationController;
class AudioManager;
enum class eCommentryTriggerConditions : int;

// Decides whether and how the commentators comment on what has happened. An urgent line interrupts the other one, and
// any other line waits or is dropped.
class FightCommentary : public Component {
public:
    void PlayCommentry(eCommentryTriggerConditions cond, int player);  // `player`: the side that it is about, or 0

    void Created() override;
    void Update() override;

private:
    void PlayMatchStartCommentry(eCommentryTriggerConditions cond);
    void PlayCountDownLine();
    void PlayTagInLine();
    void PlayKnockOutLine();
    void PlayIdleLines();

    void PlayFighterLine(eCommentryTriggerConditions cond, AnimationController& robot);
    void PlayBlockLine(AnimationController& robot);
    void PlaySpecialFailLine(const AnimationController& robot);
    void PlayCounterLine(const AnimationController& robot);
    void PlaySpecialLine(const AnimationController& robot);
    void PlayRipOffLine(const AnimationController& robot);
    void PlayDashLine();
    void PlayBlowLine(const AnimationController& victim);
    void PlayFirstAttackLine();
    void PlayComboLine(AnimationController& attacker);
    void PlayHandsUpLine(AnimationController& attacker);
    void PlayWeaknessLine(AnimationController& attacker);
    void PlayPraise(AnimationController& attacker);

    void OnPlayVO(const std::string& key, float delay);
    void Say(const std::string& key, float delay = 0, bool force = false);
    void SaySecond(const std::string& key, float delay);
    void SayWhenQuiet(const std::string& key, float delay);
    void OnMatchEnd(AnimationController* winner, float delay);
    bool IsSpeaking() const;
    Routine PlayDelayedVO(std::string key, float delay);  // spoken by the first commentator, after the current line
    Routine PlayNextVO(std::string key, float wait);
    Routine PlayAbility(std::string key, float delay);  // spoken by the second commentator, after all current lines
    // Spoken by the second commentator. Dropped if it would have to wait for too long.
    Routine PlayQuickTimeLine(std::string key);
    Routine PlayVOAfterCurrent(Ref<AnimationController> winner, float delay);
    Routine PlayVoAtMatchEnd(Ref<AnimationController> anim, float delay, bool waitForCurrentVO);

    Ref<AudioManager> audio;
    std::string arena;
};
