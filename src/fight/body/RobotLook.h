#pragma once
#include <array>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"
#include "engine/render/Mesh.h"
#include "fight/body/PaintBox.h"
#include "fight/body/RobotManner.h"
#include "fight/body/RobotPose.h"
#include "fight/body/RobotSkeleton.h"

// A robot's body as its file describes it: solids on a skeleton, and their paints. docs/bodies.md explains the words.
class RobotLook {
public:
    struct Piece {
        int bone;
        int loose;  // 0: fixed; otherwise the number of the loose part
        Ptr<engine::Material> paint;
        Ptr<Mesh> mesh;
    };
    // A named point on the body, for example where a weapon fires.
    struct Point {
        std::string name;
        int bone;
        glm::vec3 at;
    };
    enum Orb { LOrb = RobotSkeleton::BoneCount, ROrb, Holders };

    // `name`: the file in content/robots, such as "karvanth", or with an outfit "karvanth+gala". Never null: for an
    // unknown name, it is the cardboard robot.
    static Ptr<const RobotLook> Find(const std::string& name);

    // How far the body extends forwards at a joint; for a hand, the length to its end.
    float Depth(int bone) const { return depths_[std::size_t(bone)]; }

    // How far a part extends to the front or back, with what it carries, such as fans and shields.
    float Spread(int bone) const { return spreads_[std::size_t(bone)]; }

    // The space that a part of the trunk, the head or a thigh fills at its joint, without ornaments.
    struct Bulk {
        glm::vec3 middle{0}, half{0};
    };
    const Bulk& BulkOf(int bone) const { return bulks_[std::size_t(bone)]; }

    std::string name;
    float Top() const;  // in metres, including hats and horns
    float HeightOf(int bone) const;
    float height = 2;
    RobotSkeleton skeleton;
    Pose temper;       // added to poses of this robot
    std::string kind;  // robots of one kind have some movements of their own; empty: none
    RobotManner manner;
    Pose stance;
    float tempo = 1, breath = 1;
    Color light;
    std::vector<Piece> pieces;
    std::vector<Point> points;
    // Degrees by which the head turns aside in some poses; a beak can only be recognised from the side.
    float beak = 0;
    float lowerArms = 0;  // degrees by which a second pair of arms is turned; 0: there is none
    PaintBox paints;
    int looseParts = 0;

    RobotLook(std::string name, std::string_view text, std::string_view outfit = "");

private:
    struct Part;
    void Read(std::string_view text, int depth);
    bool ReadRobot(const engine::TextLine& line, std::string& wrong);
    bool ReadPoint(const engine::TextLine& line);
    bool ReadManner(const engine::TextLine& line, std::string& wrong);
    void Place(const Part& part);
    int LooseNumber(const Part& part, bool isMirrored);
    std::vector<Ptr<Mesh>> SolidsAt(int bone) const;
    void PlaceOnBody(const std::vector<Part>& parts);
    void Add(const Part& part, const glm::mat4& at, int bone, int loose);
    bool ReadPaint(engine::TextLine& line, std::string& wrong);
    void Tone(const engine::TextLine& line);
    void Clothe(const engine::TextLine& line);

    void MeasureDepths();
    void MeasureBulks();
    void MeasureHeels();

    std::array<float, RobotSkeleton::BoneCount> depths_{}, spreads_{};
    std::array<Bulk, RobotSkeleton::BoneCount> bulks_{};
    RobotSkeleton::Build build_;
    std::vector<Part> parts_;
    std::array<int, 2> lastLoose_{};  // number of the last loose part; the second is for mirrored copies
    std::set<std::string, std::less<>> painted_;
    // A paint, and the one whose look it takes if an outfit changes only that one.
    std::vector<std::pair<std::string, std::string>> as_;
};
