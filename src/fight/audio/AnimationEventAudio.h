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
    const AudioConfig* Entry(int index) const;  // the first entry if there is none with this number
};
