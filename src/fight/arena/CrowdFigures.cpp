#include "fight/arena/CrowdFigures.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Mesh.h"

namespace {

enum Part { Shirt, Skin, Trousers, Hair };
enum class Head { Short, Long, Cap, Hood };

// Where the elbow and the hand of a right arm are. For a left arm, x is mirrored.
struct Arm {
    glm::vec3 elbow, hand;
};
constexpr Arm Hangs{{0.27f, 1.12f, -0.02f}, {0.25f, 0.86f, 0.08f}},
    Folded{{0.27f, 1.13f, 0.06f}, {-0.08f, 1.15f, 0.2f}}, OnHip{{0.4f, 1.13f, -0.06f}, {0.2f, 0.98f, 0.06f}},
    Up{{0.33f, 1.6f, 0.02f}, {0.3f, 1.9f, 0.08f}}, UpWide{{0.4f, 1.56f, 0.02f}, {0.52f, 1.86f, 0.04f}},
    Claps{{0.27f, 1.2f, 0.14f}, {0.03f, 1.4f, 0.3f}}, Films{{0.24f, 1.22f, 0.16f}, {0.07f, 1.52f, 0.32f}};

class Tailor {
public:
    Ptr<Mesh> Make(Head head, Arm left, Arm right, float wide, bool hasScarf = false) {
        person_ = ::Make<Mesh>();
        for (float side : {-1.0f, 1.0f}) {
            Limb({side * 0.1f, 0.88f, 0}, {side * 0.12f, 0.06f, -0.02f}, 0.1f, 0.055f, Trousers);
            Add(Mesh::Box({0.1f, 0.08f, 0.26f}), Moved({side * 0.125f, 0.04f, 0.05f}), Hair);
            const Arm& arm = side < 0 ? left : right;
            glm::vec3 mirror(side, 1, 1), shoulder(side * 0.2f * wide, 1.37f, 0);
            Limb(shoulder, arm.elbow * mirror, 0.065f, 0.05f, Shirt);
            Limb(arm.elbow * mirror, arm.hand * mirror, 0.05f, 0.042f, wide > 1 ? Shirt : Skin);
            Ball(arm.hand * mirror, {0.1f, 0.11f, 0.1f}, 6, Skin);
        }
        const glm::vec2 torso[] = {
            {0.155f, 0.82f}, {0.15f, 1.02f}, {0.19f * wide, 1.27f}, {0.16f * wide, 1.42f}, {0.055f, 1.5f}};
        Add(Mesh::Lathe(torso, 9), glm::scale(glm::mat4(1), {1.2f, 1, 0.75f}), Shirt);
        Ball({0, 1.6f, 0.02f}, {0.19f, 0.26f, 0.21f}, 10, head == Head::Hood ? Shirt : Skin);
        Cover(head);
        Face(head == Head::Hood ? 0.145f : 0.12f);
        if (hasScarf) Add(Mesh::Box({0.66f, 0.15f, 0.02f}), Moved({0, Up.hand.y + 0.02f, Up.hand.z}), Shirt);
        return person_;
    }

private:
    static glm::mat4 Moved(glm::vec3 at) { return glm::translate(glm::mat4(1), at); }

    void Add(Ptr<Mesh> solid, const glm::mat4& at, Part part) {
        solid->SetPart(part);
        person_->Add(*solid, at);
    }

    void Limb(glm::vec3 from, glm::vec3 to, float thick, float thin, Part part) {
        glm::vec3 y = glm::normalize(to - from), x = glm::normalize(glm::cross(y, glm::vec3(0, 0.2f, 1)));
        const glm::vec2 profile[] = {{thick, 0}, {thin, glm::distance(from, to)}};
        glm::mat4 at(glm::vec4(x, 0), glm::vec4(y, 0), glm::vec4(glm::cross(x, y), 0), glm::vec4(from, 1));
        Add(Mesh::Lathe(profile, 6), at, part);
    }

    void Ball(glm::vec3 at, glm::vec3 size, int steps, Part part) {
        Add(Mesh::Sphere(1, steps), glm::scale(Moved(at), size), part);
    }

    void Cover(Head head) {
        const glm::vec2 dome[] = {{0.118f, 0}, {0.1f, 0.09f}, {0, 0.14f}};
        glm::mat4 at = Moved({0, 1.62f, 0});
        Part part = head == Head::Cap || head == Head::Hood ? Shirt : Hair;
        Add(Mesh::Lathe(dome, 10), glm::rotate(at, head == Head::Cap ? -0.1f : -0.35f, {1, 0, 0}), part);
        if (head == Head::Cap) Add(Mesh::Box({0.17f, 0.02f, 0.12f}), glm::translate(at, {0, 0.02f, 0.15f}), part);
        if (head == Head::Long) Ball({0, 1.52f, -0.06f}, {0.25f, 0.36f, 0.17f}, 8, Hair);
        if (head == Head::Hood) Ball({0, 1.59f, 0.05f}, {0.16f, 0.2f, 0.19f}, 8, Skin);
    }

    void Face(float forward) {
        for (float side : {-1.0f, 1.0f}) Ball({side * 0.038f, 1.605f, forward}, {0.026f, 0.028f, 0.02f}, 5, Hair);
        Ball({0, 1.535f, forward - 0.015f}, {0.055f, 0.018f, 0.02f}, 5, Hair);
    }

    Ptr<Mesh> person_;
};

CrowdFigures MakeFigures() {
    Tailor tailor;
    auto figure = [&](Head head, float wide, Arm calmLeft, Arm calmRight, Arm cheersLeft, Arm cheersRight,
                      bool hasScarf = false) {
        return CrowdFigures::Figure{tailor.Make(head, calmLeft, calmRight, wide),
                                    tailor.Make(head, cheersLeft, cheersRight, wide, hasScarf)};
    };
    CrowdFigures people;
    people.figures = {figure(Head::Short, 1.08f, Hangs, Hangs, Up, Up, true),
                      figure(Head::Long, 0.9f, Folded, Folded, Claps, Claps),
                      figure(Head::Cap, 1.05f, Folded, Folded, OnHip, Up),
                      figure(Head::Short, 0.95f, OnHip, Hangs, UpWide, UpWide),
                      figure(Head::Hood, 1.1f, Hangs, OnHip, Up, Hangs),
                      figure(Head::Long, 0.92f, Films, Films, Films, Up)};
    people.figures.back().films = true;
    people.screen = Mesh::Box({0.15f, 0.09f, 0.015f});
    people.screen->Reshape([](glm::vec3 at) { return at + glm::vec3(-0.04f, 1.56f, 0.36f); });
    return people;
}

}  // namespace

const CrowdFigures& CrowdFigures::Get() {
    static const CrowdFigures figures = MakeFigures();
    return figures;
}
