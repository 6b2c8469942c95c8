#pragma once
#include <string>

#include "engine/scene/Component.h"

class AnimationController;
class AudioManager;
enum class eCommentryTriggerConditions : int;

// The two voices that talk over a fight. The fight tells what happens; here it is decided whether that is worth a line,
// which one, and who has to wait. The voices never talk at the same time: a line that must be heard now ends the
// other's, any other is dropped or waits.
class FightCommentary : public Component {
public:
    void PlayCommentry(eCommentryTriggerConditions cond, int player);  // the player concerned, 0 none

    void Created() override;
    void Update() override;

private:
    // what happened to the match
    void PlayMatchStartCommentry(eCommentryTriggerConditions cond);
    void PlayCountDownLine();
    void PlayTagInLine();
    void PlayKnockOutLine();
    void PlayIdleLines();

    // what a robot did, or had done to it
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

    // saying it
    void OnPlayVO(const std::string& key, float delay);
    void Say(const std::string& key, float delay = 0, bool force = false);
    void SaySecond(const std::string& key, float delay);
    void SayWhenQuiet(const std::string& key, float delay);
    void OnMatchEnd(AnimationController* winner, float delay);
    bool IsSpeaking() const;
    Routine PlayDelayedVO(std::string key, float delay);  // first voice, after the line that plays
    Routine PlayNextVO(std::string key, float wait);
    Routine PlayAbility(std::string key, float delay);  // second voice, after both
    Routine PlayQuickTimeLine(std::string key);         // the same, unless that takes too long
    Routine PlayVOAfterCurrent(Ref<AnimationController> winner, float delay);
    Routine PlayVoAtMatchEnd(Ref<AnimationController> anim, float delay, bool waitForCurrentVO);

    Ref<AudioManager> audio;
    std::string arena;
};
