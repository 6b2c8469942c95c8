#pragma once

namespace engine {

class AudioSource;

// Lets the sources be heard: after each frame it brings the sound card in line with what plays.
class AudioOutput {
public:
    static void Add(AudioSource* source);
    static void Remove(AudioSource* source);

private:
    friend struct AudioDevice;
    static void Update();
    static void Follow(const AudioSource& source, struct Voice& voice);
    static void Start(const AudioSource& source, struct Voice& voice, unsigned buffer);
};

}  // namespace engine
