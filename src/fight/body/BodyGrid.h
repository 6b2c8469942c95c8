#pragma once
#include <algorithm>
#include <array>
#include <cstddef>
#include <glm/glm.hpp>

#include "engine/render/Mesh.h"
#include "fight/body/RobotSkeleton.h"

// The space around a robot at rest, divided into cells. The outermost cells are always empty. Orbs that float beside
// the robot are left out.
class BodyGrid {
public:
    template <class Pieces>
    BodyGrid(const RobotSkeleton& skeleton, const Pieces& pieces, float cell) : cell_(cell) {
        for (int bone = 0; bone < RobotSkeleton::BoneCount; ++bone) {
            int above = RobotSkeleton::Parent(bone);
            joints_[bone] = skeleton.rest[bone] + (above == RobotSkeleton::None ? glm::vec3(0) : joints_[above]);
        }
        glm::vec3 low(1e9f), high(-1e9f);
        for (auto& piece : pieces) {
            if (piece.bone >= RobotSkeleton::BoneCount) continue;
            low = glm::min(low, JointAt(piece.bone) + piece.mesh->Low());
            high = glm::max(high, JointAt(piece.bone) + piece.mesh->High());
        }
        low_ = low - cell_ * 1.01f, size_ = glm::ivec3((high - low_) / cell_) + 3;
    }

    float Cell() const { return cell_; }
    glm::vec3 JointAt(int bone) const { return joints_[std::size_t(bone)]; }
    std::size_t Count() const { return std::size_t(size_.x) * size_.y * size_.z; }
    std::size_t Index(glm::ivec3 at) const { return std::size_t((at.z * size_.y + at.y) * size_.x + at.x); }
    std::size_t IndexAt(glm::vec3 place) const { return Index(glm::ivec3((place - low_) / cell_)); }
    bool Contains(glm::vec3 place) const {
        return !glm::any(glm::lessThan(place, low_)) &&
               !glm::any(glm::greaterThanEqual(glm::ivec3((place - low_) / cell_), size_));
    }

    // Calls `take` for each cell that the surface of a solid touches, often more than once.
    template <class Take>
    void EachCell(const Mesh& solid, int bone, const Take& take) const {
        auto& faces = solid.Indices();
        auto corner = [&](std::size_t i) { return JointAt(bone) + solid.Vertices()[faces[i]].place; };
        for (std::size_t i = 0; i + 2 < faces.size(); i += 3) EachCell({corner(i), corner(i + 1), corner(i + 2)}, take);
    }

private:
    // Goes through a triangle in rows that are as long as its shortest edge, because most triangles are long and thin.
    template <class Take>
    void EachCell(std::array<glm::vec3, 3> face, const Take& take) const {
        auto edge = [&](int i) { return glm::distance(face[i], face[(i + 1) % 3]); };
        int first = edge(0) < edge(1) ? (edge(0) < edge(2) ? 0 : 2) : (edge(1) < edge(2) ? 1 : 2);
        std::ranges::rotate(face, face.begin() + first);
        auto& [a, b, c] = face;
        int rows = 1 + int(std::max(edge(1), edge(2)) / cell_ * 1.3f);
        for (int row = 0; row <= rows; ++row) {
            glm::vec3 from = glm::mix(a, c, float(row) / float(rows)), to = glm::mix(b, c, float(row) / float(rows));
            int steps = 1 + int(glm::distance(from, to) / cell_ * 1.3f);
            for (int i = 0; i <= steps; ++i) take(IndexAt(glm::mix(from, to, float(i) / float(steps))));
        }
    }

    float cell_;
    std::array<glm::vec3, RobotSkeleton::BoneCount> joints_{};
    glm::vec3 low_;
    glm::ivec3 size_;
};
