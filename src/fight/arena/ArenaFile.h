#pragma once
#include <cmath>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "engine/widgets/LineText.h"

// content/arenas/NAME.txt: all that an arena is. docs/bodies.md tells its words.
struct ArenaLine {
    std::string file;
    engine::TextLine line;
};
std::vector<ArenaLine> ReadArena(const std::string& arena);  // with the lines of the arena that it is like

// How it sounds there.
struct ArenaSound {
    float volume = 1, muffle = 0;  // of the speakers: in the open they carry less far, between bare walls they are dull
    float crowd = 0;               // 1: it answers the commentators
    float music = 1;               // the set of pieces that its own are made from

    bool Read(const engine::TextLine& line, std::string& wrong);
    static ArenaSound Of(const std::string& arena);
};

// Where the surroundings begin: what stands there is out of focus, and costs little where no graphics chip draws it.
struct ArenaDepth {
    float behind = 5.4f, beside = 9;  // metres from the middle

    bool Read(const engine::TextLine& line, std::string& wrong);
    static ArenaDepth Of(const std::string& arena);
    bool IsFar(glm::vec3 at) const { return at.z > behind || std::abs(at.x) > beside; }
};

// Where one falls who is thrown out over its ends.
struct ArenaDrop {
    float behind = 0;  // metres: so far behind where robots fight it begins
    float deep = 0;

    bool Read(const engine::TextLine& line, std::string& wrong);
    static ArenaDrop Of(const std::string& arena);
};
