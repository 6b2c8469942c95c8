#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "ui/events/FightSoundEvents.h"

class AnimationEventAudio : public Component {
public:
    struct AudioConfig {
        eAudioSource source = eAudioSource::NONE;
        std::string key;
    };
    std::vector<AudioConfig> audioConfig;

    void PlaySound(int index);
    void PlayVO(int index);

private:
    // The entry with this number, or the first entry if the number is unknown. Null if there are no entries or no
    // AudioManager.
    const AudioConfig* Entry(int index) const;
};
