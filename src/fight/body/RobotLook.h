#pragma once
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "fight/body/RobotPose.h"
#include "fight/body/RobotSkeleton.h"

// A robot's body as its file describes it, built once: solids on a skeleton, in its paints. Docs of the files' words:
// docs/robots.md.
class RobotLook {
public:
    // What hangs on one joint in one paint.
    struct Piece {
        int bone;
        int loose;  // 0: fixed; else the number of the part that comes off
        std::string paint;
        Ptr<Mesh> mesh;
    };
    // By the name of its file in content/robots: "karvanth". Never null: the cardboard robot stands in.
    static Ptr<const RobotLook> Find(const std::string& name);

    std::string name;
    float height = 2;
    RobotSkeleton skeleton;
    Pose temper;  // added to its movements: how this one stands
    float tempo = 1, breath = 1;
    Color light;
    std::vector<Piece> pieces;
    std::map<std::string, Ptr<Material>, std::less<>> paints;
    int looseParts = 0;

    struct Part;  // one line of a file
    RobotLook(std::string name, std::string_view text);

private:
    void Read(std::string_view text, int depth);
    void ReadRobot(const struct LookLine& line);
    void ReadPaint(const struct LookLine& line);
    void Add(const Part& part, const glm::mat4& at, int bone, bool mirrored, const std::string& paint, int loose);
    void Place(const Part& part);

    std::vector<Part> parts_;
};
