#pragma once
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"

class AudioManager;
class AudioManagerSource;
enum class eAudioSource : int;
enum class eMusicLayers : int;

class FightSounds : public Component {
public:
    void Created() override;

    // Each of these waits until the source is silent. Then the usual noise of the crowd begins, or the music for the
    // fight's result.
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
    int intensity_ = 0;
};

class MenuSounds : public Component {
public:
    void Created() override;

private:
    void Play(const std::string& key, bool loop);
    void OnSceneLoaded(const std::string& scene, engine::LoadMode mode);
    void EnterMenu();
    void ChangeMusic(const std::string& set);
    void StartMusic();

    Ref<AudioManager> audio;
    std::string musicSet;  // the file with the current screen's own music; empty: the normal menu music
};
