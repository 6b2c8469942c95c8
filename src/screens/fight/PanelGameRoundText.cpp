#include "screens/fight/PanelGameRoundText.h"

#include "config/Localization.h"
#include "engine/scene/Time.h"
#include "fight/audio/AnimationEventAudio.h"
#include "screens/fight/ring/PanelGameRingLesson.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(PanelGameRoundText);

namespace {
enum Call { RoundCall, FightCall, KnockOutCall, BellCall };
}

void PanelGameRoundText::InitializePanel() {
    sounds = Object().GetOrAdd<AnimationEventAudio>();
    sounds->audioConfig = {{eAudioSource::VOICE_COMM1, "Round"},
                           {eAudioSource::VOICE_COMM1, "Fight"},
                           {eAudioSource::VOICE_COMM1, "KO"},
                           {eAudioSource::ENVIRONMENT, "Bell"}};
    OnRoundTextDisplayEvent.Add(this, &PanelGameRoundText::OnRoundTextDisplay);
    OnRoundResultDisplayEvent.Add(this, &PanelGameRoundText::OnRoundResultDisplay);
}

void PanelGameRoundText::OnRoundTextDisplay(int round, Callback<> callback) {
    _callback = std::move(callback);
    if (!Active()) Enable(true);
    objResult->SetActive(false);
    objBand->SetActive(true), objWordBand->SetActive(false);
    StopAllRoutines();
    if (round > 0) sounds->PlayVO(RoundCall);
    Say(round < 1 ? Localize("k_INGAME_READY") : Localize("k_ROUND_NUMBER", round),
        round < 1 ? "" : std::to_string(round));
    StartRoutine("DelayedFight", DelayedFight());
}

void PanelGameRoundText::Say(const std::string& words, const std::string& behind) {
    for (auto& label : labelRound) label->SetText(words);
    labelRoundPulse->SetText(behind);
    Strike(*objRound);
}

Routine PanelGameRoundText::DelayedFight() {
    co_await Seconds(TIME_ROUND);
    Say(Localize("k_INGAME_FIGHT"), "");
    FightEffectEvents::OnSetBigScreenTextEvent(Localize("k_BEGIN"), 0.65f);
    objBand->SetActive(false), objWordBand->SetActive(true);
    sounds->PlaySound(FightCall);
    sounds->PlaySound(BellCall);
    // The callback begins the fight. In a lesson, it is called only after the word "FIGHT", which the lesson's text
    // would cover.
    const bool isTaught = TutorialEvents::Active();
    if (!isTaught) std::exchange(_callback, {})();
    for (float shown = 0; shown < TIME_FIGHT; co_await NextFrame()) {
        auto* lesson = FindFirst<PanelGameRingLesson>();
        const bool isRead = lesson && lesson->IsTellingRules();
        objRound->SetActive(!isRead);
        if (!isRead) shown += Time::UnscaledDelta();
    }
    if (isTaught) std::exchange(_callback, {})();
    Disable(true);
}

void PanelGameRoundText::OnRoundResultDisplay(bool win, Callback<> callback) {
    _callback = std::move(callback);
    for (auto& label : labelResult) {
        label->SetText(Localize(win ? "k_INGAME_YOU_WIN" : "k_INGAME_YOU_LOSE"));
        label->SetColor(win ? colorWin : colorLose);
    }
    if (!Active()) Enable(true);
    objRound->SetActive(false);
    SlideIn(*objResult);
    StopAllRoutines();
    CallLater("KO", 0.2f, [this] { sounds->PlayVO(KnockOutCall); });
    StartRoutine("DelayedCallback", DelayedCallback(TIME_RESULT));
}

void PanelGameRoundText::Strike(SceneObject& caption) {
    caption.SetActive(true);
    caption.transform.SetLocalScale({1.25f, 1.25f, 1});
    TweenScale::Begin(&caption, 0.12f, 1)->With(Ease::Out);
    if (!spriteFlash) return;
    spriteFlash->SetAlpha(0.9f);
    TweenAlpha::Begin(&spriteFlash->Object(), 0.5f, 0)->With(Ease::Out, 0.25f);
}

void PanelGameRoundText::SlideIn(SceneObject& caption) {
    caption.SetActive(true);
    caption.transform.SetLocalPosition({40, 0, 0});
    TweenPosition::Begin(&caption, 0.12f, {0, 0, 0})->With(Ease::Out);
}

Routine PanelGameRoundText::DelayedCallback(float time) {
    co_await Seconds(time);
    std::exchange(_callback, {})();
    Disable(true);
}
