#include "fight/camera/BodiesSeen.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>
#include <utility>

#include "engine/render/Mesh.h"
#include "fight/body/RobotBody.h"

namespace {

using S = RobotSkeleton;
constexpr float Far = 1e6f;

BodiesSeen::Part PartOf(int bone) {
    if (bone == S::Head) return BodiesSeen::Head;
    if (bone == S::LHand || bone == S::RHand) return bone == S::LHand ? BodiesSeen::LeftHand : BodiesSeen::RightHand;
    if (bone == S::LFoot || bone == S::RFoot) return BodiesSeen::Foot;
    return bone <= S::Neck ? BodiesSeen::Trunk : BodiesSeen::Limb;
}

// A piece without a joint counts as part of an arm.
int BoneOf(const RobotPiece& piece, const RobotBody& body) {
    for (const SceneObject* at = &piece.Object(); at && at != &body.Object(); at = at->Parent())
        for (int bone = 0; bone < S::BoneCount; ++bone)
            if (body.Joint(bone) == at) return bone;
    return S::LForearm;
}

}  // namespace

BodiesSeen::BodiesSeen(const RobotBody& first, const RobotBody* second, float apart) : apart_(apart) {
    Take(first, 0, apart);
    if (second) Take(*second, 1, apart);
    seen_.resize(points_.size());
    Refresh();
}

// Spreads points evenly over the triangles. Small triangles share a point.
void BodiesSeen::Take(const RobotBody& body, int robot, float apart) {
    float due = 0, scatter = 0;
    for (const RobotPiece* piece : body.Object().GetAllInChildren<RobotPiece>()) {
        if (piece->isLost) continue;
        int bone = BoneOf(*piece, body);
        pieces_.push_back(&piece->Object());
        for (auto& solid : piece->solids) {
            auto& corners = solid.mesh->Vertices();
            auto& order = solid.mesh->Indices();
            for (std::size_t i = 0; i + 2 < order.size(); i += 3) {
                glm::vec3 a = corners[order[i]].place, ab = corners[order[i + 1]].place - a,
                          ac = corners[order[i + 2]].place - a, normal = glm::cross(ab, ac);
                float size = glm::length(normal);
                due += size / 2 / (apart * apart);
                for (; due >= 1; due -= 1) {
                    scatter = std::fmod(scatter + 0.754877f, 1.0f);
                    float u = scatter, v = std::fmod(scatter * 57.31f, 1.0f);
                    if (u + v > 1) u = 1 - u, v = 1 - v;
                    normal = corners[order[i]].normal;
                    points_.push_back({.piece = pieces_.size() - 1,
                                       .local = a + ab * u + ac * v,
                                       .localNormal = normal,
                                       .place = {},
                                       .normal = {},
                                       .robot = static_cast<unsigned char>(robot),
                                       .part = static_cast<unsigned char>(PartOf(bone)),
                                       .isFace = bone == S::Head && normal.z > 0.35f});
                }
            }
        }
    }
}

// Updates the points after the robots have moved. Those on an object that is gone, such as a weapon, are removed.
void BodiesSeen::Refresh() {
    std::erase_if(points_, [&](const Point& point) { return !pieces_[point.piece]; });
    std::size_t piece = pieces_.size();
    glm::mat4 world(1);
    for (Point& point : points_) {
        if (std::exchange(piece, point.piece) != point.piece) world = pieces_[piece]->transform.World();
        point.place = glm::vec3(world * glm::vec4(point.local, 1));
        point.normal = glm::mat3(world) * point.localNormal;
    }
}

unsigned char BodiesSeen::Number(const Point& point) {
    return static_cast<unsigned char>(1 + point.robot * PartCount + point.part);
}

void BodiesSeen::Draw(const Lens& lens) {
    depth_.fill(Far), shown_.fill(0);
    glm::mat3 turn = glm::transpose(glm::mat3_cast(lens.turn));
    float up = Height / 2 / std::tan(glm::radians(lens.view / 2)), across = Width / 2 * up / (Height / 2) / lens.shape;
    for (std::size_t i = 0; i < points_.size(); ++i) {
        const Point& point = points_[i];
        glm::vec3 way = point.place - lens.eye, at = turn * way;
        bool isFaced = at.z > 0.1f && glm::dot(way, point.normal) < 0;
        seen_[i] =
            isFaced ? glm::vec3(Width / 2 + at.x / at.z * across, Height / 2 - at.y / at.z * up, at.z) : glm::vec3(0);
        if (!isFaced) continue;
        float half = apart_ * 0.6f / at.z;
        int left = std::max(int(seen_[i].x - half * across), 0), top = std::max(int(seen_[i].y - half * up), 0);
        int right = std::min(int(seen_[i].x + half * across), Width - 1);
        int low = std::min(int(seen_[i].y + half * up), Height - 1);
        for (int y = top; y <= low; ++y)
            for (int x = left; x <= right; ++x) {
                std::size_t cell = std::size_t(y * Width + x);
                if (at.z < depth_[cell]) depth_[cell] = at.z, shown_[cell] = Number(point);
            }
    }
}

BodiesSeen::Shares BodiesSeen::From(const Lens& lens) {
    Draw(lens);
    constexpr float skin = 0.07f;  // metres; a point so little behind the surface belongs to it
    Shares shares;
    std::array<std::array<float, PartCount>, 2> faced{};
    std::array<float, 2> faces{}, all{};
    for (std::size_t i = 0; i < points_.size(); ++i) {
        const Point& point = points_[i];
        glm::vec3 at = seen_[i];
        all[point.robot] += at.z > 0, faces[point.robot] += point.isFace;
        if (at.z <= 0) continue;
        bool isInside = at.x >= 0 && at.x < Width && at.y >= 0 && at.y < Height;
        std::size_t cell = isInside ? std::size_t(int(at.y) * Width + int(at.x)) : 0;
        bool isFree = isInside && (at.z < depth_[cell] + skin || shown_[cell] == Number(point));
        faced[point.robot][point.part] += 1, shares.free[point.robot][point.part] += isFree;
        shares.whole[point.robot] += isInside;
        shares.face[point.robot] += point.isFace && isFree;
    }
    auto divide = [](float& part, float by) { part = by > 0 ? part / by : 0; };
    for (std::size_t robot : {0u, 1u}) {
        for (std::size_t part = 0; part < PartCount; ++part) divide(shares.free[robot][part], faced[robot][part]);
        divide(shares.face[robot], faces[robot]), divide(shares.whole[robot], all[robot]);
    }
    return shares;
}

float BodiesSeen::Apart(Part ofFirst, Part ofSecond, glm::vec3 weight) const {
    std::vector<glm::vec3> places[2];
    for (const Point& point : points_)
        if (point.part == (point.robot ? ofSecond : ofFirst)) places[point.robot].push_back(point.place * weight);
    float least = Far;
    for (glm::vec3 one : places[0])
        for (glm::vec3 two : places[1]) least = std::min(least, glm::distance(one, two));
    return least;
}

// Divides the space into thin columns, and compares where each robot begins and ends in a column.
float BodiesSeen::Shared() const {
    const float cell = 1.5f * apart_;
    std::map<std::pair<int, int>, std::array<glm::vec2, 2>> columns;
    for (const Point& point : points_) {
        auto at = std::pair(int(std::floor(point.place.x / cell)), int(std::floor(point.place.y / cell)));
        auto& column = columns.try_emplace(at, std::array{glm::vec2(Far), glm::vec2(Far)}).first->second[point.robot];
        column = glm::min(column, glm::vec2(point.place.z, -point.place.z));
    }
    float litres = 0;
    for (auto& [at, both] : columns) {
        // The depths from which the column is inside both robots, and up to which it is (as a negative number).
        glm::vec2 within = glm::max(both[0], both[1]);
        if (within.x < Far) litres += std::max(-within.y - within.x, 0.0f) * cell * cell * 1000;
    }
    return litres;
}

BodiesSeen::Lens BodiesSeen::Around(glm::vec3 from, float view, float shape, glm::vec2 edges, float lowest) const {
    glm::vec3 ahead = -glm::normalize(from), right = glm::normalize(glm::cross(glm::vec3(0, 1, 0), ahead));
    glm::mat3 turn(right, glm::cross(ahead, right), ahead);
    float half = std::tan(glm::radians(view / 2));
    glm::vec2 slope = glm::vec2(half * shape, half) * edges, high(-Far), low(-Far);
    for (const Point& point : points_) {
        if (point.place.y < lowest) continue;
        glm::vec3 at = point.place * turn;  // vector * matrix: the same as transpose(turn) * vector
        high = glm::max(high, glm::vec2(at) - slope * at.z), low = glm::max(low, -glm::vec2(at) - slope * at.z);
    }
    glm::vec2 away = -(high + low) / (2.0f * slope), middle = (high - low) / 2.0f;
    float nearest = std::min(away.x, away.y);
    return {turn * glm::vec3(middle, nearest), glm::quat_cast(turn), view, shape, (away.x - nearest) * slope.x};
}

int BodiesSeen::At(glm::vec2 place) const {
    glm::ivec2 cell(int((place.x + 1) / 2 * Width), int((1 - place.y) / 2 * Height));
    bool isInside = cell.x >= 0 && cell.y >= 0 && cell.x < Width && cell.y < Height;
    int shown = isInside ? shown_[std::size_t(cell.y * Width + cell.x)] : 0;
    return shown == 0 ? 0 : (shown - 1) % PartCount >= Foot ? 2 : 1;
}

float BodiesSeen::Filled() const {
    return float(std::ranges::count_if(shown_, [](int shown) { return shown > 0; })) / float(shown_.size());
}
