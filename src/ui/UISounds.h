#pragma once
#include <string>

#include "engine/base/Event.h"

struct UISounds {
    static Event<const std::string& /*key*/, bool /*loop*/> OnPlay;
    static Event<const std::string& /*key*/> OnStop;
    // Plays this music in place of the menu's. An empty text brings the menu's music back.
    static Event<const std::string& /*name*/> OnMusic;
    static void Play(const std::string& key, bool loop = false) { OnPlay(key, loop); }
    static void Stop(const std::string& key) { OnStop(key); }
};

// Plays a sound as long as it exists. Create it as a local variable in the routine that counts a number up.
struct CountingSound {
    CountingSound() { UISounds::Play("Numbers", true); }
    ~CountingSound() { UISounds::Stop("Numbers"); }
    CountingSound(const CountingSound&) = delete;
    CountingSound& operator=(const CountingSound&) = delete;
};

struct AudioSwitches {
    enum class Kind { Music, Commentary, Effects };
    static bool IsMuted(Kind kind);
    static void Mute(Kind kind, bool muted);
    static float Volume(Kind kind);  // 0 to 1
    static void SetVolume(Kind kind, float volume);
    static float Loudness(Kind kind);  // factor for the sound's amplitude; 0 while muted
    static Event<Kind> OnChange;
};
