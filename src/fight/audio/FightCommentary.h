#pragma once
#include <string>

#include "engine/scene/Component.h"

class AnimationController;
class AudioManager;
enum class eCommentryTriggerConditions : int;

// Decides whether and how the commentators comment on what has happened. While one of them speaks, an urgent line
// interrupts, and any other waits or is dropped.
class FightCommentary : public Component {
public:
    // `player`: 1 for the player's robot, 2 for the opponent's, 0 for neither.
    void PlayCommentry(eCommentryTriggerConditions cond, int player);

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
    Routine PlayDelayedVO(std::string key, float delay);  // spoken by the first commentator once both are silent
    Routine PlayNextVO(std::string key, float wait);
    Routine PlayAbility(std::string key, float delay);  // spoken by the second commentator once both are silent
    // Spoken by the second commentator once both are silent. Dropped if that takes more than 2.5 seconds.
    Routine PlayQuickTimeLine(std::string key);
    Routine PlayVOAfterCurrent(Ref<AnimationController> winner, float delay);
    Routine PlayVoAtMatchEnd(Ref<AnimationController> anim, float delay, bool waitForCurrentVO);

    Ref<AudioManager> audio;
    std::string arena;
};
