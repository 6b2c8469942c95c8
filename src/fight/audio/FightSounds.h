#pragma once
#include <string>

#include "engine/scene/Component.h"

class AudioManager;
class AudioManagerSource;
enum class eAudioSource : int;
enum class eMusicLayers : int;

// Lets a fight be heard: hands what it asks for to the audio manager beside it, and carries crowd and music on from one
// piece to the next.
class FightSounds : public Component {
public:
    void Created() override;

    // Each waits until the source is silent, then plays what follows.
    Routine DelayedUpdateCrowd(Ref<AudioManagerSource> source);
    Routine DelayedResultMusic(Ref<AudioManagerSource> source);

private:
    void Listen();
    void ListenToMixers();
    void OnPlayAudio(eAudioSource source, const std::string& key, bool loop, float delay);
    void OnPlayMusic(eMusicLayers layer);
    void FollowHealth();
    void OnLoadAudioGroups(const std::string& path);
    void OnUnloadAudio();

    Ref<AudioManager> audio;
    int intensity_ = 0;  // of the music
};
