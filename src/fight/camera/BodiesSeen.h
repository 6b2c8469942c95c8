#pragma once
#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/scene/SceneObject.h"

class RobotBody;

// What a lens sees of two robots: a small picture made of points on their surfaces, each of which knows whose it is.
// It is quick enough to try many places for the lens at once.
class BodiesSeen {
public:
    struct Lens {
        glm::vec3 eye{0};
        glm::quat turn{1, 0, 0, 0};
        float view = 40;  // upright, in degrees
        float shape = 16.0f / 9;
        float free = 0;  // metres that it may go aside without losing anybody
    };
    enum Part { Trunk, Limb, Foot, LeftHand, RightHand, Head, PartCount };
    struct Shares {
        std::array<std::array<float, PartCount>, 2> free{};  // of what faces the lens: no other part lies over it
        std::array<float, 2> face{}, whole{};  // of the face, turned to the lens or not; of all of him, in the picture
    };

    // `apart`: metres between points. There may be no second one.
    BodiesSeen(const RobotBody& first, const RobotBody* second, float apart);
    void Refresh();  // after they have moved
    Shares From(const Lens& lens);
    // Metres; with a `weight` of 0 that direction doesn't matter.
    float Apart(Part ofFirst, Part ofSecond, glm::vec3 weight = glm::vec3(1)) const;
    float Shared() const;  // litres that both take up
    // From that side, as near as shows all of both; the edges are shares of the picture's half.
    // What is lower than `lowest` may be cut off.
    Lens Around(glm::vec3 from, float view, float shape, glm::vec2 edges, float lowest = -1) const;

    // What the last picture shows at a place, -1 to 1 from its centre: 0 nothing, 1 a body, 2 a fist, a foot or a head.
    int At(glm::vec2 place) const;
    float Filled() const;  // by bodies, of the picture

private:
    struct Point {
        std::size_t piece;
        glm::vec3 local, localNormal, place, normal;
        unsigned char robot, part;
        bool isFace;
    };
    void Take(const RobotBody& body, int robot, float apart);
    static unsigned char Number(const Point& point);
    void Draw(const Lens& lens);

    static constexpr int Width = 128, Height = 72;
    std::vector<Ref<SceneObject>> pieces_;
    std::vector<Point> points_;
    std::vector<glm::vec3> seen_;  // each point across, up and away from the lens; away is 0 where it faces away
    std::array<float, Width * Height> depth_{};
    std::array<unsigned char, Width * Height> shown_{};  // 0, or 1 and the number of the part
    float apart_;
};
