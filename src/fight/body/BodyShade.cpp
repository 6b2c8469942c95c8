#include "fight/body/BodyShade.h"

#include <array>
#include <cstdint>
#include <glm/glm.hpp>

#include "fight/body/BodyGrid.h"
#include "fight/body/RobotLook.h"

namespace {

// Whether two joints are the same, or one is the parent or grandparent of the other.
bool AreNear(int a, int b) {
    auto above = [](int bone) { return bone == RobotSkeleton::None ? bone : RobotSkeleton::Parent(bone); };
    for (int i = 0; i < 2; ++i, std::swap(a, b))
        if (a == b || above(a) == b || above(above(a)) == b) return true;
    return false;
}

class Cells {
public:
    explicit Cells(const RobotLook& look)
        : grid_(look.skeleton, look.pieces, look.height / 110), solids_(grid_.Count()) {
        for (int bone = 0; bone < RobotSkeleton::BoneCount; ++bone)
            for (int other = 0; other < RobotSkeleton::BoneCount; ++other) near_[bone] |= AreNear(bone, other) << other;
        for (const RobotLook::Piece& piece : look.pieces)
            if (piece.bone < RobotSkeleton::BoneCount)
                grid_.EachCell(*piece.mesh, piece.bone, [&](std::size_t cell) { solids_[cell] |= 1u << piece.bone; });
    }

    // How much light reaches a point on a solid of this joint, from 0 to 1.
    float Light(glm::vec3 place, glm::vec3 facing, int bone) const {
        constexpr int reach = 8;  // cells
        glm::vec3 from = grid_.JointAt(bone) + place + facing * (1.5f * grid_.Cell());
        float all = 0, lost = 0;
        for (int i = 0; i < 27; ++i) {
            glm::vec3 way(i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1);
            if (i == 13 || glm::dot(way = glm::normalize(way), facing) < 0.15f) continue;
            float share = glm::dot(way, facing);
            all += share;
            for (int step = 0; step < reach; ++step)
                if (SolidsAt(from + way * (float(step) * grid_.Cell())) & near_[bone]) {
                    lost += share * (1 - float(step) / reach);
                    break;
                }
        }
        return all > 0 ? 1 - lost / all : 1;
    }

private:
    std::uint32_t SolidsAt(glm::vec3 place) const { return grid_.Contains(place) ? solids_[grid_.IndexAt(place)] : 0; }

    BodyGrid grid_;
    std::vector<std::uint32_t> solids_;
    std::array<std::uint32_t, RobotSkeleton::BoneCount> near_{};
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
        // The head and loose parts are drawn without the seams of metal sheets.
        piece.mesh->SetShade(light, piece.loose || piece.bone == RobotSkeleton::Head);
    }
}
