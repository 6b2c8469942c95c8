#include "fight/arena/CrowdCards.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"
#include "fight/arena/CrowdFigures.h"

namespace {

constexpr int Finer = 2;  // factor by which a picture is drawn larger at first, for smooth edges
constexpr int Wide = 108, High = 188;
constexpr float PointsAMetre = 85, BelowFeet = 0.03f;

// Draws pictures of spectators. The red of a pixel says how much of the clothes' colour it has, the green how much of
// the skin's colour, and the blue how much it shines. All three are stored as square roots, to keep dark shades apart.
class Photographer {
public:
    engine::Picture Take(const engine::Mesh& person, const engine::Mesh* screen, float degrees) {
        picture_ = engine::Picture(Wide * Finer, High * Finer);
        depths_.assign(std::size_t(Wide * High * Finer * Finer), -1e9f);
        turn_ = glm::mat3(glm::rotate(glm::mat4(1), glm::radians(degrees), {0, 1, 0}));
        Draw(person, false);
        if (screen) Draw(*screen, true);
        return picture_.Resized(Wide, High);
    }

private:
    struct Corner {
        glm::vec3 place, normal;  // x and y of `place` are in pixels; z points to the viewer
    };

    void Draw(const engine::Mesh& solid, bool shines) {
        const auto& corners = solid.Vertices();
        const auto& faces = solid.Indices();
        for (std::size_t i = 0; i + 2 < faces.size(); i += 3) {
            Corner face[3];
            for (int c = 0; c < 3; ++c) face[c] = Seen(corners[faces[i + c]]);
            Fill(face, shines ? Screen : int(std::lround(corners[faces[i]].uv.x / -100)));
        }
    }

    Corner Seen(const engine::Mesh::Vertex& corner) const {
        constexpr float scale = PointsAMetre * Finer;
        glm::vec3 at = turn_ * corner.place;
        return {{Wide * Finer / 2 - at.x * scale, High * Finer - (at.y + BelowFeet) * scale, at.z},
                turn_ * corner.normal};
    }

    void Fill(const Corner (&face)[3], int part) {
        glm::vec3 low = glm::min(face[0].place, glm::min(face[1].place, face[2].place));
        glm::vec3 high = glm::max(face[0].place, glm::max(face[1].place, face[2].place));
        glm::vec2 a = face[0].place, ab = glm::vec2(face[1].place) - a, ac = glm::vec2(face[2].place) - a;
        float area = ab.x * ac.y - ab.y * ac.x;
        if (std::abs(area) < 1e-6f) return;
        for (int y = std::max(int(low.y), 0); y <= std::min(int(high.y), High * Finer - 1); ++y)
            for (int x = std::max(int(low.x), 0); x <= std::min(int(high.x), Wide * Finer - 1); ++x) {
                glm::vec2 to = glm::vec2(x + 0.5f, y + 0.5f) - a;
                float b = (to.x * ac.y - to.y * ac.x) / area, c = (ab.x * to.y - ab.y * to.x) / area;
                if (b < 0 || c < 0 || b + c > 1) continue;
                float depth = face[0].place.z * (1 - b - c) + face[1].place.z * b + face[2].place.z * c;
                float& nearest = depths_[std::size_t(y) * Wide * Finer + x];
                if (depth <= nearest) continue;
                nearest = depth;
                Light(x, y, face[0].normal * (1 - b - c) + face[1].normal * b + face[2].normal * c, part);
            }
    }

    void Light(int x, int y, glm::vec3 normal, int part) {
        // Brightness of shirt, skin, trousers and hair, as in `PartColor` in Shaders.h.
        constexpr float shares[] = {1, 1, 0.3f, 0.15f};
        normal = glm::normalize(normal);
        float lamp = std::max(glm::dot(normal, glm::normalize(glm::vec3(0.5f, 0.8f, 0.6f))), 0.0f);
        float behind = std::max(glm::dot(normal, glm::normalize(glm::vec3(-0.9f, 0.4f, -0.1f))), 0.0f);
        float height = (High * Finer - float(y)) / (PointsAMetre * Finer);
        float light = (0.22f + 0.6f * lamp + 0.45f * behind * behind) * (0.45f + 0.55f * std::min(height / 1.1f, 1.0f));
        float root = part == Screen ? 1 : std::sqrt(std::min(light * shares[part], 1.0f));
        bool isClothes = part == 0 || part == 2, isSkin = part == 1 || part == 3;
        picture_.Set(x, y, {isClothes ? root : 0, isSkin ? root : 0, part == Screen ? root : 0, 1});
    }

    static constexpr int Screen = 4;
    engine::Picture picture_;
    std::vector<float> depths_;
    glm::mat3 turn_{1};
};

// Returns a rectangle with the picture of a person. It is no larger than the person, because empty pixels cost time as
// well.
Ptr<engine::Mesh> SolidCard(const engine::Picture& person, int left) {
    glm::ivec2 low(Wide, High), high(0, 0);
    for (int y = 0; y < High; ++y)
        for (int x = 0; x < Wide; ++x)
            if (person.At(x, y)[3] > 127) low = glm::min(low, {x, y}), high = glm::max(high, {x + 1, y + 1});
    auto corner = [&](int x, int y) {
        return engine::Mesh::Vertex{
            {(Wide / 2 - float(x)) / PointsAMetre, float(High - y) / PointsAMetre - BelowFeet, 0},
            {0, 0, 1},
            {left + x, y}};
    };
    return Make<engine::Mesh>(
        std::vector{corner(low.x, high.y), corner(high.x, high.y), corner(low.x, low.y), corner(high.x, low.y)},
        std::vector<std::uint32_t>{0, 2, 1, 1, 2, 3});
}

CrowdCards MakeCards() {
    const CrowdFigures& figures = CrowdFigures::Get();
    engine::Picture all(Wide * 2 * int(figures.figures.size()), High);
    int left = 0;
    Photographer photographer;
    CrowdCards cards;
    for (const CrowdFigures::Figure& figure : figures.figures) {
        CrowdCards::Person& person = cards.people.emplace_back();
        float degrees = float(cards.people.size() % 3) * 20 - 20;
        for (bool cheers : {false, true}) {
            const engine::Mesh* screen = figure.films && !cheers ? figures.screen.Get() : nullptr;
            engine::Picture taken = photographer.Take(cheers ? *figure.cheering : *figure.calm, screen, degrees);
            (cheers ? person.cheering : person.calm) = SolidCard(taken, left);
            all.Put(taken, std::exchange(left, left + Wide), 0);
        }
    }
    auto picture = Make<engine::Texture>(std::move(all));
    for (auto& paint : cards.paints) {
        paint = engine::Material::Make("crowdcards", Color::White);
        paint->Set("_Dyed", 1).SetTexture("_MainTex", picture);
    }
    return cards;
}

}  // namespace

const CrowdCards& CrowdCards::Get() {
    static const CrowdCards cards = MakeCards();
    return cards;
}
