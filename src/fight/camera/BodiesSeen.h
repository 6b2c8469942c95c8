#pragma once
#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/scene/SceneObject.h"

class RobotBody;

// Calculates what a camera sees of one or two robots, by means of points on their surfaces.
class BodiesSeen {
public:
    struct Lens {
        glm::vec3 eye{0};
        glm::quat turn{1, 0, 0, 0};
        float view = 40;  // vertical angle, in degrees
        float shape = 16.0f / 9;
        float free = 0;  // metres that the camera can move sideways without losing a robot from the picture
    };
    enum Part { Trunk, Limb, Foot, LeftHand, RightHand, Head, PartCount };
    struct Shares {
        // For each part of each robot: the share of its points facing the camera that are visible in the picture.
        std::array<std::array<float, PartCount>, 2> free{};
        // Share of the face that is visible; share of the robot's near side that is in the picture.
        std::array<float, 2> face{}, whole{};
    };

    // `apart`: metres between the points. `second` may be null.
    BodiesSeen(const RobotBody& first, const RobotBody* second, float apart);
    void Refresh();  // call this after the robots have moved
    Shares From(const Lens& lens);
    // The smallest distance between two parts, in metres. A `weight` of 0 ignores that direction.
    float Apart(Part ofFirst, Part ofSecond, glm::vec3 weight = glm::vec3(1)) const;
    float Shared() const;  // about how many litres of space are inside both robots
    // A camera in the direction `from`, as near as possible with both robots in the picture. They fill at most the
    // share `edges` of it. Whatever is lower than `lowest` may be cut off.
    Lens Around(glm::vec3 from, float view, float shape, glm::vec2 edges, float lowest = -1) const;

    // What the last picture shows at a position, from -1 to 1: 0 nothing, 1 a body, 2 a fist, a foot or a head.
    int At(glm::vec2 place) const;
    float Filled() const;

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
    std::vector<glm::vec3> seen_;  // for each point: x and y in the picture, and its distance, or 0 if it faces away
    std::array<float, Width * Height> depth_{};
    std::array<unsigned char, Width * Height> shown_{};  // 0, or a number for robot and part
    float apart_;
};
