#include "fight/body/FloatingParts.h"

#include <cstdint>
#include <map>

#include "fight/body/BodyGrid.h"
#include "fight/body/RobotLook.h"

namespace {

// Cells with a surface that touch each other belong to one body. The largest body is the robot, and the others float.
class Bodies {
public:
    explicit Bodies(const RobotLook& look)
        : look_(look), grid_(look.skeleton, look.pieces, look.height / 350), bodies_(grid_.Count()) {
        for (std::size_t i = 0; i < ways_.size(); ++i)
            ways_[i] = grid_.Index({i % 3, i / 3 % 3, i / 9}) - grid_.Index({1, 1, 1});
        std::size_t most = 0;
        for (std::size_t cell : Take(0))
            if (bodies_[cell] == Unknown)
                if (std::size_t size = Fill(cell, ++last_); size > most) most = size, robot_ = last_;
    }

    // Finds what floats in the loose part with this number, or for 0 in the fixed parts.
    std::vector<FloatingPart> Floating(int loose) {
        std::vector<std::size_t> added = loose ? Take(loose) : std::vector<std::size_t>{};
        auto isHeld = [&](std::size_t cell) {
            return std::ranges::any_of(ways_, [&](std::size_t way) { return bodies_[cell + way] == robot_; });
        };
        for (std::size_t cell : added)
            if (bodies_[cell] == Unknown && isHeld(cell)) Fill(cell, robot_);
        for (std::size_t cell : added)
            if (bodies_[cell] == Unknown) Fill(cell, ++last_);
        std::vector<FloatingPart> found = Measure(loose);
        for (std::size_t cell : added) bodies_[cell] = Air;
        return found;
    }

private:
    // Unknown: a surface that doesn't belong to a numbered body yet.
    static constexpr std::uint16_t Air = 0, Unknown = 1;

    template <class Use>
    void EachPiece(int loose, const Use& use) const {
        for (const RobotLook::Piece& piece : look_.pieces)
            if (piece.bone < RobotSkeleton::BoneCount && piece.loose == loose) use(piece);
    }

    std::vector<std::size_t> Take(int loose) {
        std::vector<std::size_t> taken;
        EachPiece(loose, [&](const RobotLook::Piece& piece) {
            grid_.EachCell(*piece.mesh, piece.bone, [&](std::size_t cell) {
                if (bodies_[cell] == Air) bodies_[cell] = Unknown, taken.push_back(cell);
            });
        });
        return taken;
    }

    std::size_t Fill(std::size_t from, std::uint16_t body) {
        std::vector<std::size_t> cells{from};
        bodies_[from] = body;
        for (std::size_t i = 0; i < cells.size(); ++i)
            for (std::size_t way : ways_)
                if (std::size_t beside = cells[i] + way; bodies_[beside] == Unknown)
                    bodies_[beside] = body, cells.push_back(beside);
        return cells.size();
    }

    // Whether this place can be seen from any side. Inside of the robot, nobody sees that a part floats.
    bool IsSeen(glm::vec3 place) const {
        for (int side = 0; side < 6; ++side) {
            glm::vec3 at = place, step(0);
            step[side / 2] = side % 2 ? grid_.Cell() : -grid_.Cell();
            while (grid_.Contains(at) && bodies_[grid_.IndexAt(at)] != robot_) at += step;
            if (!grid_.Contains(at)) return true;
        }
        return false;
    }

    std::vector<FloatingPart> Measure(int loose) const {
        std::map<std::pair<int, int>, std::pair<glm::vec3, glm::vec3>> boxes;  // low and high corner, by body and joint
        EachPiece(loose, [&](const RobotLook::Piece& piece) {
            for (auto& corner : piece.mesh->Vertices()) {
                glm::vec3 place = grid_.JointAt(piece.bone) + corner.place;
                int body = bodies_[grid_.IndexAt(place)];
                if (body == robot_ || !IsSeen(place)) continue;
                auto& [low, high] = boxes.try_emplace({body, piece.bone}, corner.place, corner.place).first->second;
                low = glm::min(low, corner.place), high = glm::max(high, corner.place);
            }
        });
        std::vector<FloatingPart> found;
        for (auto& [of, box] : boxes)
            found.push_back({of.second, loose, (box.first + box.second) / look_.height,
                             (box.second - box.first) * 2.0f / look_.height});
        return found;
    }

    const RobotLook& look_;
    BodyGrid grid_;
    std::vector<std::uint16_t> bodies_;
    std::array<std::size_t, 27> ways_;
    std::uint16_t last_ = Unknown, robot_ = 0;
};

}  // namespace

std::vector<FloatingPart> FindFloatingParts(const RobotLook& look) {
    Bodies bodies(look);
    std::vector<FloatingPart> all;
    for (int loose = 0; loose <= look.looseParts; ++loose)
        for (const FloatingPart& part : bodies.Floating(loose)) all.push_back(part);
    return all;
}
