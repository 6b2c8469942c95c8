#pragma once
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"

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

// Lets the screens be heard: their buttons, what they ask for by key, and the menu's music. Keeps what the player has
// switched off.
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
    std::string musicSet;  // of the place; empty: the menu's own
};
