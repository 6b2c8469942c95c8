#pragma once
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"

class AudioManager;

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
