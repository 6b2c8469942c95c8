#include "fight/audio/FightCommentary.h"

#include "config/GameVariables.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "fight/arena/ArenaFile.h"
#include "fight/audio/AudioManager.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/audio/CommentaryTuning.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"

using Condition = eCommentryTriggerConditions;

void FightCommentary::Created() {
    audio = Get<AudioManager>();
    FightSoundEvents::OnCommentary.Add(this, &FightCommentary::PlayCommentry);
    FightSoundEvents::OnPlayVO.Add(this, &FightCommentary::OnPlayVO);
    FightSoundEvents::OnPlayNextVO.Add(this, [this](const std::string& key, float wait) {
        StopRoutine("PlayNextVO");
        StartRoutine("PlayNextVO", PlayNextVO(key, wait));
    });
    FightSoundEvents::OnMatchEndCommentary.Add(this, &FightCommentary::OnMatchEnd);
    FightSoundEvents::OnSetVoiceSnapshot.Add(this, [this](const std::string& name) { arena = name; });
    FightSoundEvents::OnUnloadAudio.Add(this, [this] { StopAllRoutines(); });
}

void FightCommentary::PlayCommentry(eCommentryTriggerConditions cond, int player) {
    if (!Fight::Current().IsInRing()) return;
    if (player == 0) return PlayMatchStartCommentry(cond);
    const ZELTTagManager& teams = Fight::Current().teams;
    AnimationController* robot = player == 1 ? teams.GetCurrentPlayer() : teams.GetCurrentOpponent();
    if (robot && robot->Opponent()) PlayFighterLine(cond, *robot);
}

void FightCommentary::PlayMatchStartCommentry(eCommentryTriggerConditions cond) {
    switch (cond) {
        case Condition::PlayerIntro:
            return Say("Match_Start_Intro", 1);
        case Condition::CountDownFinish:
            return PlayCountDownLine();
        case Condition::TagIn:
            StopRoutine("NoTag");
            return PlayTagInLine();
        case Condition::Knocked_out:
            StopRoutine("NoTag");
            return PlayKnockOutLine();
        // Comes at most once a round for each side, so it isn't dropped, but waits for silence.
        case Condition::Tagteam_NoTag:
            return void(StartRoutine("NoTag", PlayDelayedVO("TagTeam_No_Tag", 0)));
        case Condition::T2T_More_Interesting:
            return SayWhenQuiet("T2T_MoreInteresting", 0.5f);
        case Condition::T2T_RoundLossCatastrophic:
            return SayWhenQuiet("T2T_RoundLossCatastrophic", 0.5f);
        default:
            return;
    }
}

void FightCommentary::PlayCountDownLine() {
    const ZELTTagManager& teams = Fight::Current().teams;
    const AnimationController &player = *teams.GetCurrentPlayer(), &opponent = *teams.GetCurrentOpponent();
    bool isTaunt = Commentary::Chance(Commentary::Tuning().T2T_Dazzler_VOTriggerProbability) &&
                   CharacterDetails::checkClassBonus(player.m_CharacterDetailsRef->m_characterColors,
                                                     opponent.m_CharacterDetailsRef->m_characterColors) == -1;
    float share = player.m_HealthManager->m_CurrentHealth / opponent.m_HealthManager->m_CurrentHealth * 100;
    if (isTaunt && 100 - share >= Commentary::Tuning().T2T_Dazzler_HealthDifference)
        return SayWhenQuiet("T2T_Dazzler", 0);
    bool hasCrowd = ArenaSound::Of(arena).crowd > 0;
    SayWhenQuiet(hasCrowd ? "Match_Start_CountDownFinish_Crowd" : "Match_Start_CountDownFinish", 0);
}

void FightCommentary::PlayTagInLine() {
    int& count = Fight::Current().commentary.TagInAttemptCount;
    if (++count < Commentary::Tuning().TagInAttemptCount) return;
    count = 0;
    Say("TagTeam_Generic");
}

void FightCommentary::PlayKnockOutLine() {
    const ZELTTagManager& teams = Fight::Current().teams;
    int own = teams.GetAliveRobotCount(eRobotType::USER_ROBOT);
    int others = teams.GetAliveRobotCount(eRobotType::OPPONENT_ROBOT);
    if (own == 1 && others == 2 && Commentary::Chance(Commentary::Tuning().TagTeam_1v2VOProbability))
        return Say("TagTeam_1v2");
    if (own == 1 && others == 1 && Commentary::Chance(Commentary::Tuning().TagTeam_1v1VOProbability))
        return Say("TagTeam_1v1");
    if (Commentary::Chance(Commentary::Tuning().KnockedOutVOProbability)) Say("TagTeam_KnockOut");
}

void FightCommentary::Update() {
    if (Fight::Current().IsGoingOn() && GameStateMachine::State == ZELTGameState::Fight_With_AI) PlayIdleLines();
}
void FightCommentary::PlayIdleLines() {
    CommentaryMemory& memory = Fight::Current().commentary;
    const ZELTTagManager& teams = Fight::Current().teams;
    if (!teams.GetCurrentPlayer() || !teams.GetCurrentOpponent() || GuidedFight::IsFirst() || GuidedFight::IsSecond())
        return;
    // The holds of a ring fight have comments of their own, so the commentators don't complain about a lack of action.
    if (RingMatch* match = RingMatch::Current(); match && match->Exchange().IsOn()) {
        memory.m_fidelTime = 0;
        return;
    }
    const AnimationController &player = *teams.GetCurrentPlayer(), &opponent = *teams.GetCurrentOpponent();
    if (player.IsInSpecialMoveBlockReaction() || player.IsInRipOffAction() || player.IsInRipOffReaction() ||
        player.state == CharacterState::WeakStance || opponent.state == CharacterState::WeakStance ||
        States::IsOneOf(player.state, CharacterState::SpecialMove1Fail, CharacterState::SpecialMove2Fail,
                        CharacterState::SpecialMove3Fail))
        return;
    memory.m_fidelTime += Time::Delta();
    if (memory.m_fidelTime >= Commentary::Tuning().Lack_Of_Action_ShortTime && !memory.isShortTimeIdelVoTrigger) {
        memory.isShortTimeIdelVoTrigger = true;
        Say("Lack_Of_Action");
    } else if (memory.m_fidelTime >= Commentary::Tuning().Lack_Of_Action_LongTime) {
        memory.ResetIdelVoTriggerData();
        Say("Lack_Of_Action_Long");
    }
}

bool FightCommentary::IsSpeaking() const {
    return audio->VOICE_COMMENTARY_1->IsPlaying() || audio->VOICE_COMMENTARY_2->IsPlaying();
}

void FightCommentary::Say(const std::string& key, float delay, bool force) {
    if (key.empty()) return;
    if (audio->VOICE_COMMENTARY_2->IsPlaying()) {
        if (!force) return;
        audio->FadeVO(eAudioSource::VOICE_COMM2, 0.1f);
    }
    audio->PlayVO(eAudioSource::VOICE_COMM1, key, false, force, delay);
}
void FightCommentary::SayWhenQuiet(const std::string& key, float delay) {
    if (IsSpeaking()) StartRoutine("PlayDelayedVO", PlayDelayedVO(key, delay));
    else Say(key);
}
Routine FightCommentary::PlayDelayedVO(std::string key, float delay) {
    while (IsSpeaking()) co_await NextFrame();
    Say(key, delay);
}
Routine FightCommentary::PlayNextVO(std::string key, float wait) {
    co_await Seconds(wait);
    co_await PlayDelayedVO(key, 0);
}

// The key decides which of the two commentators speaks.
void FightCommentary::OnPlayVO(const std::string& key, float delay) {
    if (key.empty() || key == "NONE") return;
    if (audio->HasGroup(eAudioSource::VOICE_COMM2, key)) return SaySecond(key, delay);
    bool advises = key.starts_with("Use_") || key.starts_with("Tap_");
    if (advises) RestartRoutine("Advise", PlayDelayedVO(key, delay));
    else if (key == "T2T_SavedByBell" || key == "MoreRounds") SayWhenQuiet(key, 0.7f);
    else if (key == "Combo_Success_1") SayWhenQuiet(key, delay);
    else Say(key, delay);
}
void FightCommentary::SaySecond(const std::string& key, float delay) {
    if (key.starts_with("Maximum_") || key.starts_with("Minimum_"))
        StartRoutine("PlayQuickTimeLine", PlayQuickTimeLine(key));
    else StartRoutine("PlayAbility", PlayAbility(key, delay));
}
Routine FightCommentary::PlayAbility(std::string key, float delay) {
    if (delay > 0) co_await Seconds(delay);
    bool waits = IsSpeaking();
    while (IsSpeaking()) co_await NextFrame();
    audio->PlayVO(eAudioSource::VOICE_COMM2, key, false, false, waits ? 0.2f : 0);
}
Routine FightCommentary::PlayQuickTimeLine(std::string key) {
    float waited = 0;
    while (IsSpeaking()) {
        waited += Time::Delta();
        co_await NextFrame();
    }
    if (waited <= 2.5f && GameStateMachine::State == ZELTGameState::Fight_With_AI)
        audio->PlayVO(eAudioSource::VOICE_COMM2, key, false, false, 0);
}

void FightCommentary::OnMatchEnd(AnimationController* winner, float delay) {
    StartRoutine("PlayVoAtMatchEnd", PlayVoAtMatchEnd(winner, delay, true));
}
Routine FightCommentary::PlayVOAfterCurrent(Ref<AnimationController> winner, float delay) {
    co_await Seconds(delay);
    while (IsSpeaking()) co_await NextFrame();
    if (winner) StartRoutine("PlayVoAtMatchEnd", PlayVoAtMatchEnd(winner, 0.5f, false));
}
Routine FightCommentary::PlayVoAtMatchEnd(Ref<AnimationController> anim, float delay, bool waitForCurrentVO) {
    if (!Fight::Current().IsDecidedBy(anim->PlayerType())) co_return;
    float health = anim->m_HealthManager->GetHealthPercentage();
    const char* key = health >= 90 ? "Match_End_Destroy" : health <= 20 ? "Match_End_Barely" : "Ripoff_End_Generic";
    if (Fight::Current().setup.IsTitleFight()) key = "Match_End_Title";
    while (waitForCurrentVO && IsSpeaking()) co_await NextFrame();
    Say(key, delay);
}
