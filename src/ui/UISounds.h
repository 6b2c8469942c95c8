#pragma once
#include <string>

#include "engine/base/Event.h"

// Sounds of the screens, by their key. The audio manager plays them on the source of the screens.
struct UISounds {
    static Event<const std::string& /*key*/, bool /*loop*/> OnPlay;
    static Event<const std::string& /*key*/> OnStop;
    static Event<const std::string& /*set*/> OnMusic;  // a place with music of its own; empty: the menu's again
    static void Play(const std::string& key, bool loop = false) { OnPlay(key, loop); }
    static void Stop(const std::string& key) { OnStop(key); }
};

// Heard while a number counts. A variable of the routine that counts: when that is cut short, it ends, too.
struct CountingSound {
    CountingSound() { UISounds::Play("Numbers", true); }
    ~CountingSound() { UISounds::Stop("Numbers"); }
    CountingSound(const CountingSound&) = delete;
    CountingSound& operator=(const CountingSound&) = delete;
};

// What the player has switched off or turned down. The audio manager listens.
struct AudioSwitches {
    enum class Kind { Music, Commentary, Effects };
    static bool IsMuted(Kind kind);
    static void Mute(Kind kind, bool muted);
    static float Volume(Kind kind);  // 0 to 1
    static void SetVolume(Kind kind, float volume);
    static float Loudness(Kind kind);  // of what is heard: none while muted
    static Event<Kind> OnChange;
};
