#pragma once
#include <functional>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Mesh;
struct TextLine;
}  // namespace engine

// One solid, or one named group of solids, from a line in the file of a robot or an arena. See docs/bodies.md.
struct SolidPart {
    std::string shape, paint, text;
    glm::vec3 size{0.1f, 0.1f, 0.1f}, at{0, 0, 0}, turn{0, 0, 0}, step{0, 0, 0}, stepTurn{0, 0, 0}, bend{0, 0, 0};
    glm::vec2 taper{1, 1}, span{0, 0};
    float round = 0.02f, bulge = 0, radius = 0, thick = 0.02f, turns = 5;
    int count = 1, around = 0;
    bool hasSize = false, hasSpan = false, isLoose = false, isBoth = false;
    bool isFine = false;     // left out of arenas at low quality
    bool isHanging = false;  // comes off together with the loose solid before it
    std::vector<glm::vec2> outline;

    // Reads a line, beginning with the shape at word `first`. Returns false if a word is wrong; `wrong` is that word.
    bool Read(const engine::TextLine& line, std::size_t first, std::string& wrong);

    // Calls `take` for each single solid, with its position and its paint. False for an unknown shape.
    using Taker = std::function<void(const engine::Mesh&, const glm::mat4& at, const std::string& paint,
                                     const std::string& text)>;
    bool Each(const glm::mat4& at, const std::string& paint, const Taker& take, bool withFine = !IsPlain()) const;
    static bool IsPlain();  // at low quality, solids have fewer corners

private:
    Ptr<engine::Mesh> MakeForm(float scale) const;
    Ptr<engine::Mesh> MakeSolid(float scale) const;  // rounder if it is large; null if the shape isn't a single solid
    static const std::vector<SolidPart>* Group(const std::string& name);  // from content/robots/groups.txt
};
