#pragma once
#include <cmath>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "engine/widgets/LineText.h"

// A line of content/arenas/NAME.txt, which describes an arena. See docs/bodies.md.
struct ArenaLine {
    std::string file;
    engine::TextLine line;
};
std::vector<ArenaLine> ReadArena(const std::string& arena);  // includes the lines of the arena on which it is based

struct ArenaSound {
    float volume = 1, muffle = 0;  // of the commentators' voices
    float crowd = 0;               // above 0: the commentators may mention the crowd when the fight begins
    float music = 1;               // the number of a set of music; nothing uses it

    bool Read(const engine::TextLine& line, std::string& wrong);
    static ArenaSound Of(const std::string& arena);
};

struct ArenaDepth {
    // Metres from the middle; at low quality, what is further behind or beside it is drawn as background.
    float behind = 5.4f, beside = 9;

    bool Read(const engine::TextLine& line, std::string& wrong);
    static ArenaDepth Of(const std::string& arena);
    bool IsFar(glm::vec3 at) const { return at.z > behind || std::abs(at.x) > beside; }
};

// Where a robot falls that is thrown out of the arena.
struct ArenaDrop {
    float behind = 0;  // metres from the wall (`RingHalfLength`) to the edge over which the robot is thrown
    float deep = 0;

    bool Read(const engine::TextLine& line, std::string& wrong);
    static ArenaDrop Of(const std::string& arena);
};
