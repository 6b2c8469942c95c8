#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "ui/events/FightSoundEvents.h"

// Sounds and calls of the fight's other animations: count-down, rounds, knock-out. Their clips name an entry by number.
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
    const AudioConfig* Entry(int index) const;  // the first for a number that has none
};
