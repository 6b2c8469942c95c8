#pragma once

struct GAMEPLAY_VARIABLES;
enum class eMatchType : int;

// What a kind of match asks for, where kinds differ.
struct RingKind {
    eMatchType match;
    const char* endWord = "";                    // the text that the arena shows when it is decided
    const char* goal = nullptr;                  // the text for who can grab an opponent without health
    bool hasPins = false;                        // who is weak is pinned, and counted out
    bool hasSubmissions = false;                 // every hold of a card may make him give up
    bool hasLadder = false;                      // both work towards the belt above the ring
    float GAMEPLAY_VARIABLES::*clock = nullptr;  // seconds; then who has more health left has won

    const char* furniture = nullptr;  // that stands in the arena

    static const RingKind& Of(eMatchType match);
};
