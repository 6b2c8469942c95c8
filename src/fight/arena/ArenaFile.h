#pragma once
#include <cmath>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "engine/widgets/LineText.h"

// A line of content/arenas/NAME.txt, which describes an arena. docs/bodies.md explains the words.
struct ArenaLine {
    std::string file;
    engine::TextLine line;
};
std::vector<ArenaLine> ReadArena(const std::string& arena);  // includes the lines of the arena on which it is based

// How an arena sounds.
struct ArenaSound {
    float volume = 1, muffle = 0;  // of the speakers: quieter in the open, muffled between bare walls
    float crowd = 0;               // 1: the commentators mention the crowd
    float music = 1;               // which of the sets of music is played

    bool Read(const engine::TextLine& line, std::string& wrong);
    static ArenaSound Of(const std::string& arena);
};

// Where an arena's background begins. It is out of focus, and drawn with less detail at low quality.
struct ArenaDepth {
    float behind = 5.4f, beside = 9;  // metres from the middle

    bool Read(const engine::TextLine& line, std::string& wrong);
    static ArenaDepth Of(const std::string& arena);
    bool IsFar(glm::vec3 at) const { return at.z > behind || std::abs(at.x) > beside; }
};

// Where a robot falls that is thrown over the end of the arena.
struct ArenaDrop {
    float behind = 0;  // metres beyond RingHalfLength
    float deep = 0;

    bool Read(const engine::TextLine& line, std::string& wrong);
    static ArenaDrop Of(const std::string& arena);
};
