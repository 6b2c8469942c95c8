#include "fight/body/BodyShade.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <glm/glm.hpp>

#include "engine/render/Mesh.h"
#include "fight/body/RobotLook.h"

namespace {

// One hangs on the other, with at most one joint between them: what else is beside it comes and goes as they move.
bool AreNear(int a, int b) {
    auto above = [](int bone) { return bone == RobotSkeleton::None ? bone : RobotSkeleton::Parent(bone); };
    for (int i = 0; i < 2; ++i, std::swap(a, b))
        if (a == b || above(a) == b || above(above(a)) == b) return true;
    return false;
}

// Which joints' solids stand in each cell, a bit for each joint, while the robot is at rest.
class Cells {
public:
    explicit Cells(const RobotLook& look) : cell_(look.height / 110) {
        for (int bone = 0; bone < RobotSkeleton::BoneCount; ++bone) {
            int above = RobotSkeleton::Parent(bone);
            places_[bone] = look.skeleton.rest[bone] + (above == RobotSkeleton::None ? glm::vec3(0) : places_[above]);
            for (int other = 0; other < RobotSkeleton::BoneCount; ++other) near_[bone] |= AreNear(bone, other) << other;
        }
        glm::vec3 low(1e9f), high(-1e9f);
        for (const RobotLook::Piece& piece : look.pieces) {
            if (piece.bone >= RobotSkeleton::BoneCount) continue;
            low = glm::min(low, places_[piece.bone] + piece.mesh->Low());
            high = glm::max(high, places_[piece.bone] + piece.mesh->High());
        }
        low_ = low - cell_, size_ = glm::ivec3((high - low_) / cell_) + 2;
        cells_.resize(std::size_t(size_.x) * size_.y * size_.z);
        for (const RobotLook::Piece& piece : look.pieces)
            if (piece.bone < RobotSkeleton::BoneCount) Fill(*piece.mesh, piece.bone);
    }

    // 0 to 1, for a point on a solid of that joint.
    float Light(glm::vec3 place, glm::vec3 facing, int bone) const {
        constexpr int reach = 8;  // cells
        glm::vec3 from = places_[bone] + place + facing * (1.5f * cell_);
        float all = 0, lost = 0;
        for (int i = 0; i < 27; ++i) {
            glm::vec3 way(i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1);
            if (i == 13 || glm::dot(way = glm::normalize(way), facing) < 0.15f) continue;
            float share = glm::dot(way, facing);
            all += share;
            for (int step = 0; step < reach; ++step)
                if (SolidsAt(from + way * (float(step) * cell_)) & near_[bone]) {
                    lost += share * (1 - float(step) / reach);
                    break;
                }
        }
        return all > 0 ? 1 - lost / all : 1;
    }

private:
    std::size_t Index(glm::ivec3 at) const { return std::size_t((at.z * size_.y + at.y) * size_.x + at.x); }
    std::uint32_t SolidsAt(glm::vec3 place) const {
        glm::ivec3 at((place - low_) / cell_);
        bool isOutside = glm::any(glm::lessThan(place, low_)) || glm::any(glm::greaterThanEqual(at, size_));
        return isOutside ? 0 : cells_[Index(at)];
    }
    void Fill(const Mesh& solid, int bone) {
        auto& corners = solid.Vertices();
        auto& faces = solid.Indices();
        for (std::size_t i = 0; i + 2 < faces.size(); i += 3) {
            glm::vec3 a = corners[faces[i]].place, b = corners[faces[i + 1]].place - a,
                      c = corners[faces[i + 2]].place - a;
            int steps = 1 + int(std::max({glm::length(b), glm::length(c), glm::length(b - c)}) / cell_ * 1.3f);
            for (int u = 0; u <= steps; ++u)
                for (int v = 0; u + v <= steps; ++v) {
                    glm::vec3 at = places_[bone] + a + (b * float(u) + c * float(v)) / float(steps);
                    cells_[Index(glm::ivec3((at - low_) / cell_))] |= 1u << bone;
                }
        }
    }

    float cell_;
    std::array<glm::vec3, RobotSkeleton::BoneCount> places_{};
    std::array<std::uint32_t, RobotSkeleton::BoneCount> near_{};
    glm::vec3 low_;
    glm::ivec3 size_;
    std::vector<std::uint32_t> cells_;
};

}  // namespace

void BakeShade(const RobotLook& look) {
    Cells cells(look);
    for (const RobotLook::Piece& piece : look.pieces) {
        if (piece.paint->GetTexture("_MainTex") || piece.paint->GetFloat("_Soft") > 0) continue;
        auto light = [&](const Mesh::Vertex& corner) {
            bool isOnBody = piece.bone < RobotSkeleton::BoneCount;
            return isOnBody ? cells.Light(corner.place, corner.normal, piece.bone) : 1;
        };
        piece.mesh->SetShade(light, piece.loose || piece.bone == RobotSkeleton::Head);  // small parts have no seams
    }
}
