#include "fight/audio/AnimationEventAudio.h"

#include "fight/audio/AudioManager.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightRules.h"

namespace {
bool IsCommentator(eAudioSource source) {
    return source == eAudioSource::VOICE_COMM1 || source == eAudioSource::VOICE_COMM2;
}
}  // namespace

const AnimationEventAudio::AudioConfig* AnimationEventAudio::Entry(int index) const {
    if (audioConfig.empty() || !AudioManager::Instance()) return nullptr;
    bool isKnown = index >= 0 && index < int(audioConfig.size());
    return &audioConfig[isKnown ? std::size_t(index) : 0];
}

void AnimationEventAudio::PlaySound(int index) {
    const AudioConfig* entry = Entry(index);
    if (!entry) return;
    AudioManager& audio = *AudioManager::Instance();
    if (IsCommentator(entry->source))
        audio.PlayVO(entry->source, entry->key, false, false, entry->key == "Fight" ? 0.25f : 0);
    else audio.PlayAudio(entry->source, entry->key, false, 0);
}

void AnimationEventAudio::PlayVO(int index) {
    const AudioConfig* entry = Entry(index);
    if (!entry) return;
    AudioManager& audio = *AudioManager::Instance();
    if (!IsCommentator(entry->source)) return audio.PlayAudio(entry->source, entry->key, false, 0);
    auto say = [&](const std::string& key) { audio.PlayVO(entry->source, key, false, false, 0); };
    const Fight& fight = Fight::Current();
    if (entry->key == "Round") {
        // A fight with timed rounds has no last round: it goes on until a robot falls.
        int round = fight.rounds.m_currentRoundNumber;
        bool isLast = fight.rounds.info.IsBestOfNRoundMatch() && round == fight.rounds.info.m_NoOfRound;
        say(isLast ? "Last_Round" : "Round_" + std::to_string(round));
    }
    if (entry->key != "KO") say(entry->key);
    else if (fight.commentary.TriggerFlowLessVictoryVO) say("Flawless_Victory");
    else if (fight.rules.IsKnockOut()) say(fight.commentary.TriggerPerfectKoVO ? "Perfect_KO" : "KO_1");
}
