#include "ui/UISounds.h"

#include "engine/resources/Settings.h"

Event<const std::string&, bool> UISounds::OnPlay;
Event<const std::string&> UISounds::OnStop, UISounds::OnMusic;

Event<AudioSwitches::Kind, bool> AudioSwitches::OnMute;

namespace {

const char* KeyOf(AudioSwitches::Kind kind) {
    static constexpr const char* keys[] = {"muteMusic", "muteCommentary", "muteSFX"};
    return keys[int(kind)];
}

}  // namespace

bool AudioSwitches::IsMuted(Kind kind) { return Settings::GetInt(KeyOf(kind)) == 1; }
void AudioSwitches::Mute(Kind kind, bool muted) {
    Settings::SetInt(KeyOf(kind), muted);
    OnMute(kind, muted);
}
