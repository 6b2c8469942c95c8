#include "fight/audio/PreFightScreenAudioController.h"

#include "fight/audio/AudioManager.h"

namespace {
void Play(eAudioSource source, const std::string& key) {
    if (AudioManager* audio = AudioManager::Instance()) audio->PlayAudio(source, key, false, 0);
}
}  // namespace

void PreFightScreenAudioController::OnVEXAPanelIntroTransition() {
    Play(audioSource, vexaPanelTransitionIntroSFXIdentifier);
}
void PreFightScreenAudioController::OnCharacterEnter() { Play(audioSource, characterTransitionEntrySFXIdentifier); }
void PreFightScreenAudioController::OnCharacterSwitching() { Play(eAudioSource::UI, characterTransitionSFXIdentifier); }
