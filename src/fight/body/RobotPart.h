#pragma once
#include "engine/widgets/LineText.h"
#include "fight/body/RobotLook.h"

struct LookLine : engine::TextLine {};

// One solid, or one named group of solids, as a line of a robot's file gives it.
struct RobotLook::Part {
    std::string bone, shape, paint, text;
    glm::vec3 size{0.1f, 0.1f, 0.1f}, at{0, 0, 0}, turn{0, 0, 0}, step{0, 0, 0}, stepTurn{0, 0, 0}, bend{0, 0, 0};
    glm::vec2 taper{1, 1}, span{0, 0};
    float round = 0.02f, bulge = 0, radius = 0, thick = 0.02f, turns = 5;
    int count = 1, around = 0;
    bool hasSize = false, hasSpan = false, isLoose = false, isBoth = false;
    std::vector<glm::vec2> outline;

    // False, with the word that is wrong, when a value cannot be read.
    bool Read(const engine::TextLine& line, std::string& wrong);

    Ptr<Mesh> MakeSolid() const;                                     // null when the shape is no plain solid
    static const std::vector<Part>* Group(const std::string& name);  // from content/robots/groups.txt
};
