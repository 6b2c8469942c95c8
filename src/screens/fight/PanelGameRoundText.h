#pragma once
#include "fight/events/PanelGameRoundTextEvents.h"
#include "ui/PanelBase.h"

class AnimationEventAudio;

// Shows "ROUND 2" before a round and "YOU WIN" after it.
class PanelGameRoundText : public PanelBase, public PanelGameRoundTextEvents {
public:
    // Seconds for which the word "FIGHT" and the result of a round are shown.
    static constexpr float TIME_FIGHT = 0.8f, TIME_RESULT = 2.75f;

private:
    WIDGET(SceneObject, objRound);
    WIDGET(SceneObject, objBand);      // dark band behind the words, until the robots may move
    WIDGET(SceneObject, objWordBand);  // dark band behind the words, from the moment when the robots may move
    WIDGETS(UILabel, labelRound);
    WIDGET(UILabel, labelRoundPulse);
    WIDGET(SceneObject, objResult);
    WIDGETS(UILabel, labelResult);
    WIDGET(UIWidget, spriteFlash, Optional);
    VALUE(Color, colorWin);
    VALUE(Color, colorLose);

    void InitializePanel() override;
    void PrepareDisablePanel(bool) override { objRound->SetActive(false), objResult->SetActive(false); }

    void OnRoundTextDisplay(int round, Callback<> callback);
    void OnRoundResultDisplay(bool win, Callback<> callback);
    void Strike(SceneObject& caption);
    static void SlideIn(SceneObject& caption);
    void Say(const std::string& words, const std::string& behind);
    Routine DelayedFight();
    Routine DelayedCallback(float time);
    Callback<> _callback;
    Ref<AnimationEventAudio> sounds;
};
