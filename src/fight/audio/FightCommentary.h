#pragma once
#include <string>

#include "engine/scene/Component.h"

class AnimationController;
class AudioManager;
enum class eCommentryTriggerConditions : int;

// The two commentators of a fight. Other code reports what has happened. This class decides whether they comment on it,
// with which line, and who has to wait. An urgent line interrupts the other commentator, and any other line waits or is
// dropped. Some lines of robots' clips don't pass through this class, and don't wait.
class FightCommentary : public Component {
public:
    void PlayCommentry(eCommentryTriggerConditions cond, int player);  // `player`: the side that it is about, or 0

    void Created() override;
    void Update() override;

private:
    // --- comments on the match
    void PlayMatchStartCommentry(eCommentryTriggerConditions cond);
    void PlayCountDownLine();
    void PlayTagInLine();
    void PlayKnockOutLine();
    void PlayIdleLines();

    // --- comments on one robot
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

    // --- speaking
    void OnPlayVO(const std::string& key, float delay);
    void Say(const std::string& key, float delay = 0, bool force = false);
    void SaySecond(const std::string& key, float delay);
    void SayWhenQuiet(const std::string& key, float delay);
    void OnMatchEnd(AnimationController* winner, float delay);
    bool IsSpeaking() const;
    Routine PlayDelayedVO(std::string key, float delay);  // first commentator, after the current line
    Routine PlayNextVO(std::string key, float wait);
    Routine PlayAbility(std::string key, float delay);  // second commentator, after all current lines
    // Second commentator. The line is dropped if it has to wait for too long.
    Routine PlayQuickTimeLine(std::string key);
    Routine PlayVOAfterCurrent(Ref<AnimationController> winner, float delay);
    Routine PlayVoAtMatchEnd(Ref<AnimationController> anim, float delay, bool waitForCurrentVO);

    Ref<AudioManager> audio;
    std::string arena;
};
