#include "ui/UISounds.h"

#include "engine/resources/Settings.h"

Event<const std::string&, bool> UISounds::OnPlay;
Event<const std::string&> UISounds::OnStop;

Event<AudioSwitches::Kind, bool> AudioSwitches::OnMute;

namespace {

const char* KeyOf(AudioSwitches::Kind kind) {
    static constexpr const char* keys[] = {"MuteMusic", "MuteCommentary", "MuteSFX"};
    return keys[int(kind)];
}

}  // namespace

bool AudioSwitches::IsMuted(Kind kind) { return Settings::GetBool(KeyOf(kind)); }
void AudioSwitches::Mute(Kind kind, bool muted) {
    Settings::SetBool(KeyOf(kind), muted);
    OnMute(kind, muted);
}
