// Operations that a robot's animation clips can call: sounds, and comments on special moves and rip-offs.
#include "config/GameVariables.h"
#include "engine/base/Random.h"
#include "fight/audio/AudioManager.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/audio/CommentaryTuning.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"

namespace {

using Condition = eCommentryTriggerConditions;

// Adds an operation that does nothing without an AudioManager or a text.
bool Add(std::string_view name, void (*call)(AnimationEvents&, AudioManager&, const std::string&)) {
    return AnimationEvents::AddOperation(name, [call](AnimationEvents& events, const std::string& text) {
        AudioManager* audio = AudioManager::Instance();
        if (audio && events.animController && !text.empty()) call(events, *audio, text);
    });
}

void Say(AudioManager& audio, const std::string& key, bool force = false, float delay = 0) {
    audio.PlayVO(eAudioSource::VOICE_COMM1, key, false, force, delay);
}

Routine SayAfterSecond(AudioManager& audio, std::string key) {
    while (audio.VOICE_COMMENTARY_2->IsPlaying()) co_await NextFrame();
    Say(audio, key);
}

void PlaySoundEffect(AnimationEvents& events, AudioManager& audio, const std::string& key) {
    audio.PlaySoundAtPoint(events.animController->playerNum, key, events.transform().Position(), 0);
}
void PlayRobotSpecificSound(AnimationEvents& events, AudioManager& audio, const std::string& key) {
    const AnimationController& robot = *events.animController;
    audio.PlaySoundBaseOnRobotSize(robot.playerNum, robot.m_CharacterDetailsRef->m_eRobotSize, key,
                                   events.transform().Position(), 0);
}
void PlayOwn(AnimationEvents& events, AudioManager& audio, const std::string& name, const std::string& moment) {
    bool isUser = events.animController->IsUserRobot();
    audio.PlayResourcesAudio(isUser ? eAudioSource::ENEMY : eAudioSource::ENEMY_STATE,
                             name + (isUser ? "_Player_" : "_Opponent_") + moment,
                             "14_AudioAssets/" + moment + "/" + name);
}

const bool sounds = [] {
    Add("PlaySoundEffect", PlaySoundEffect);
    Add("PlayRobotSpecificSound", PlayRobotSpecificSound);
    Add("playLoopSound", [](AnimationEvents&, AudioManager& audio, const std::string& key) {
        audio.PlayAudio(eAudioSource::PLAYER, key, true, 0);
    });
    AnimationEvents::AddOperation("stopLoopSound", [](AnimationEvents&, const std::string&) {
        if (AudioManager::Instance()) AudioManager::Instance()->StopAudio(eAudioSource::PLAYER);
    });
    Add("PlayIntroSFX", [](AnimationEvents& events, AudioManager& audio, const std::string& name) {
        PlayOwn(events, audio, name, "Intro");
    });
    return Add("PlayWinSFX", [](AnimationEvents& events, AudioManager& audio, const std::string& name) {
        PlayOwn(events, audio, name, "Win");
    });
}();

void PlaySpecialVOAtStart(AnimationEvents& events, AudioManager& audio, const std::string& key) {
    if (std::exchange(Fight::Current().commentary.T2T_OutOfNowhereIsPlaying, false)) return;
    if (key != "Special_Init" && Commentary::Chance(Commentary::Tuning().UniqueSpecialInitProbability))
        return Say(audio, key, true);
    if (events.Opponent()) events.Opponent()->PlayCommentry(Condition::SpecialSucess);
}
void PlayRipOffVOAtStart(AnimationEvents& events, AudioManager& audio, const std::string& key) {
    if (key != "Ripoff_Init" && Commentary::Chance(Commentary::Tuning().UniqueRipOffInitProbability))
        return Say(audio, key);
    if (events.Opponent()) events.Opponent()->PlayCommentry(Condition::RipOffSucess);
}
void PlayRipOffVOAtMiddle(AnimationEvents&, AudioManager& audio, const std::string& key) {
    Say(audio, key, true, audio.VOICE_COMMENTARY_1->IsPlaying() ? 0.2f : 0);
}
void PlayRipOffVOAtEnd(AnimationEvents& events, AudioManager& audio, const std::string& key) {
    if (!events.Opponent()) return;
    const AnimationController& winner = *events.Opponent();
    if (!Fight::Current().IsDecidedBy(winner.PlayerType())) return;
    float health = winner.m_HealthManager->GetHealthPercentage();
    std::string line = health >= 90 ? "Match_End_Destroy" : health <= 20 ? "Match_End_Barely" : key;
    if (Fight::Current().setup.IsTitleFight()) line = "Match_End_Title";
    if (GuidedFight::IsFirst()) line = "Ripoff_End_Generic";
    Say(audio, line);
}

const bool lines = [] {
    Add("PlaySpecialVOAtStart", PlaySpecialVOAtStart);
    Add("PlaySpecialVOAtMiddle", [](AnimationEvents&, AudioManager& audio, const std::string& key) {
        if (Commentary::Chance(10)) audio.StartRoutine("SayAfterSecond", SayAfterSecond(audio, key));
    });
    Add("PlaySpecialVOAtEnd", [](AnimationEvents&, AudioManager& audio, const std::string& key) {
        audio.StartRoutine("SayAfterSecond", SayAfterSecond(audio, key));
    });
    Add("PlayRipOffVOAtStart", PlayRipOffVOAtStart);
    Add("PlayRipOffVOAtMiddle", PlayRipOffVOAtMiddle);
    Add("PlayRipOffVOAtEnd", PlayRipOffVOAtEnd);
    return true;
}();

}  // namespace
