#include "ui/UISounds.h"

#include <algorithm>

#include "engine/resources/Settings.h"

Event<const std::string&, bool> UISounds::OnPlay;
Event<const std::string&> UISounds::OnStop, UISounds::OnMusic;

Event<AudioSwitches::Kind> AudioSwitches::OnChange;

namespace {

const char* KeyOf(AudioSwitches::Kind kind) {
    static constexpr const char* keys[] = {"muteMusic", "muteCommentary", "muteSFX"};
    return keys[int(kind)];
}
const char* VolumeKeyOf(AudioSwitches::Kind kind) {
    static constexpr const char* keys[] = {"volumeMusic", "volumeCommentary", "volumeSFX"};
    return keys[int(kind)];
}

}  // namespace

bool AudioSwitches::IsMuted(Kind kind) { return Settings::GetInt(KeyOf(kind)) == 1; }
void AudioSwitches::Mute(Kind kind, bool muted) {
    Settings::SetInt(KeyOf(kind), muted);
    OnChange(kind);
}
float AudioSwitches::Volume(Kind kind) { return std::clamp(Settings::GetFloat(VolumeKeyOf(kind), 1), 0.0f, 1.0f); }
void AudioSwitches::SetVolume(Kind kind, float volume) {
    Settings::SetFloat(VolumeKeyOf(kind), volume);
    OnChange(kind);
}
// Squares the volume, because a slider's middle should sound half as loud.
float AudioSwitches::Loudness(Kind kind) { return IsMuted(kind) ? 0 : Volume(kind) * Volume(kind); }
