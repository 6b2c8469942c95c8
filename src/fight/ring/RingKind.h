#pragma once

struct GAMEPLAY_VARIABLES;
enum class eMatchType : int;

struct RingKind {
    eMatchType match;
    const char* endWord = "";     // text key of what the arena's screens usually say at the end
    const char* goal = nullptr;   // text key that tells the player to end the fight now; null: no grab ends it
    bool hasPins = false;         // a weak robot can be pinned for a count of three
    bool hasSubmissions = false;  // a robot can give up in a hold
    bool hasLadder = false;       // a robot wins by climbing to the belt above the ring
    // Time limit in seconds; null: no limit.
    float GAMEPLAY_VARIABLES::*clock = nullptr;

    const char* furniture = nullptr;  // what this match adds to the arena

    static const RingKind& Of(eMatchType match);
};
