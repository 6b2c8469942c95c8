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

// A robot's body as its file describes it, built once: solids on a skeleton, in its paints. docs/bodies.md tells the
// words.
class RobotLook {
public:
    // What hangs on one joint in one paint.
    struct Piece {
        int bone;
        int loose;  // 0: fixed; else the number of the part that comes off
        Ptr<engine::Material> paint;
        Ptr<Mesh> mesh;
    };
    // A named place on a joint, where a weapon fires or flames come out.
    struct Point {
        std::string name;
        int bone;
        glm::vec3 at;
    };
    // What floats beside the chest hangs on these, as on joints.
    enum Orb { LOrb = RobotSkeleton::BoneCount, ROrb, Holders };

    // By the name of its file in content/robots: "karvanth", or in an outfit: "karvanth+gala". Never null: the
    // cardboard robot stands in.
    static Ptr<const RobotLook> Find(const std::string& name);

    // How far it comes forward at a joint; of a hand, to its end.
    float Depth(int bone) const { return depths_[std::size_t(bone)]; }

    // What a part of its trunk, its head or a thigh takes up at its joint, without ornaments.
    struct Bulk {
        glm::vec3 middle{0}, half{0};
    };
    const Bulk& BulkOf(int bone) const { return bulks_[std::size_t(bone)]; }

    std::string name;
    float Top() const;               // in metres, with hats and horns
    float HeightOf(int bone) const;  // upright
    float height = 2;
    RobotSkeleton skeleton;
    Pose temper;       // added to its movements: how this one stands
    std::string kind;  // whose movements it has, where they differ from all others'
    RobotManner manner;
    Pose stance;  // what its manner adds to the guard
    float tempo = 1, breath = 1;
    Color light;
    std::vector<Piece> pieces;
    std::vector<Point> points;
    float beak = 0;       // degrees by which its struck head looks past who looks on: a beak is seen from the side
    float lowerArms = 0;  // degrees by which a second pair stands off; 0: it has none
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

    std::array<float, RobotSkeleton::BoneCount> depths_{};
    std::array<Bulk, RobotSkeleton::BoneCount> bulks_{};
    RobotSkeleton::Build build_;
    std::vector<Part> parts_;
    std::array<int, 2> lastLoose_{};                       // as placed, and mirrored
    std::set<std::string, std::less<>> painted_;           // by the outfit
    std::vector<std::pair<std::string, std::string>> as_;  // paints that an outfit treats as another one
};
