#pragma once
#include <glm/glm.hpp>
#include <vector>

#include "engine/render/Drawable.h"
#include "engine/render/Sky.h"

namespace engine {

struct SceneLook;

// The lamps as the shader wants them; the sources say what the fourth numbers mean.
struct Lamps {
    std::vector<glm::vec4> places, colors;
    std::vector<glm::vec3> aims;
    int shadow = -1;  // which of them has shadows
    glm::mat4 toShadow{1};
};

struct View {
    glm::mat4 viewProjection{1};
    glm::vec3 eye{0, 0, 0};
    glm::ivec2 size{1, 1};
    float floorCut = -1000;  // nothing below that height
    bool mirrored = false;
    bool isPlain = false;   // ready for the screen, without scratches, grime and shadows: no graphics chip draws it
    int lamps = 4;          // for how many a plain picture has room
    unsigned backdrop = 0;  // a picture of what stands behind all of it, in place of the sky
    unsigned ground = 0;    // and one of the floor, for the material's _Seen
    glm::mat4 backdropFrom{1}, groundFrom{1};  // the views that those were drawn for
    glm::vec4 Behind(glm::vec2 corner) const;  // of the picture, from -1 to 1: a place some metres behind the fighters
};

void ClearPlain(const SceneLook& look);  // the ground of a plain picture
void BlendFor(const View& view);         // what is see-through or adds light

// Draws a list of solids: equal ones in one call.
class Solids {
public:
    void Take(const DrawList& list);  // sorts and uploads it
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
        int order;  // 0 solid, 1 mixed or added
        bool shadow, mirror;
        bool fades = false;
    };
    struct Program {
        unsigned handle = 0;
        int material = -1;
        bool isSet = false;  // with what holds for the whole picture
    };
    // From cheap to costly, then what needs no light.
    enum Way { Simple, Patterned, Special, Unlit, Dyed, Seen, Mark, Ways };
    static constexpr int Patterns = 44;  // a quarter each for what is new, what is worn, floors, and robots
    // Programs for plain pictures of one place, with its sky and lamps written into them.
    struct PlainSet {
        std::vector<glm::vec4> scene;  // empty: handed on as a uniform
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
    Program programs_[Ways];           // made when first needed
    std::vector<PlainSet> plainSets_;  // the one used last stands first
    std::vector<glm::vec4> scene_;     // of the plain picture: `scene` of its programs
    int restless_ = 0;                 // grows with each change of it, and sinks again with each picture
    unsigned depthProgram_ = 0, array_ = 0, buffer_ = 0, noise_ = 0, wear_ = 0, blank_ = 0, epoch_ = 0;
};

}  // namespace engine
