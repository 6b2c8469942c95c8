#pragma once
#include <glm/glm.hpp>
#include <vector>

#include "engine/render/Drawable.h"
#include "engine/render/Sky.h"
#include "engine/render/View.h"

namespace engine {

struct SceneLook;

// The lamps as the shaders get them. The fourth number of a place is the lamp's range, or 0 for a sun. That of a colour
// is the cosine of half the cone's angle, or -1 without a cone.
struct Lamps {
    std::vector<glm::vec4> places, colors;
    std::vector<glm::vec3> aims;
    int shadow = -1;  // index of the lamp that casts shadows, or -1
    glm::mat4 toShadow{1};
};

void ClearPlain(const SceneLook& look);  // clears the picture to the background colour, at the Low quality level
void BlendFor(const View& view);

class Solids {
public:
    void Take(const DrawList& list);
    void DrawShadows(const glm::mat4& toShadow);
    void Draw(const View& view, const SceneLook& look, const Lamps& lamps, unsigned shadows, unsigned reflection,
              bool withMirrors);
    bool HasMirror() const { return hasMirror_; }
    int DrawCalls() const { return drawCalls_; }
    unsigned Noise() const { return noise_; }
    unsigned Wear() const { return wear_; }
    void Prepare();

private:
    struct Placed {
        glm::mat4 at;
        glm::vec4 tint, glow;
    };
    struct Group {
        const Mesh* mesh;
        const Material* material;
        int first, count;
        int order;  // 0 for solid objects, 1 for blended or added ones
        bool shadow, mirror;
        bool fades = false;
    };
    struct Program {
        unsigned handle = 0;
        int material = -1;
        bool isSet = false;
    };
    // The first three kinds of programs are sorted from fast to slow, the others need no lamps.
    enum Way { Simple, Patterned, Special, Unlit, Dyed, Seen, Mark, Ways };
    // Four sets of the 11 patterns: for clean surfaces, worn ones, floors and sheets of metal.
    static constexpr int Patterns = 44;
    // Programs for the Low quality level that contain the sky and the lamps of one scene as constants.
    struct PlainSet {
        std::vector<glm::vec4> scene;  // if empty, these values are passed as a uniform
        Program programs[Ways][Patterns];
    };
    static Way WayOf(const Group& group, const View& view);
    Program& Use(const Group& group, const View& view);
    void ChoosePlainSet(std::vector<glm::vec4> now);
    void DrawGroup(const Group& group);
    void DrawDepth(const View& view, bool withMirrors);
    void SetMaterial(const Material& material, int place);

    Sky sky_;
    std::vector<Placed> placed_;
    std::vector<Group> groups_;
    bool hasMirror_ = false;
    int drawCalls_ = 0;
    Program programs_[Ways];
    std::vector<PlainSet> plainSets_;
    std::vector<glm::vec4> scene_;
    int restless_ = 0;  // grows when `scene_` changes, and otherwise shrinks
    unsigned depthProgram_ = 0, array_ = 0, buffer_ = 0, noise_ = 0, wear_ = 0, blank_ = 0, epoch_ = 0;
};

}  // namespace engine
