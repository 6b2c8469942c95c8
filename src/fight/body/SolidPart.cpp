#include "fight/body/SolidPart.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/Font.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/LineText.h"

namespace {

constexpr float Pi = 3.14159265f;

// A pipe along a line of points. `width` returns its thickness.
Ptr<Mesh> Pipe(const std::vector<glm::vec3>& line, const std::function<float(float)>& width, int sides) {
    std::vector<Mesh::Vertex> vertices;
    std::vector<std::uint32_t> indices;
    auto count = int(line.size());
    glm::vec3 side(0, 0, 1);
    for (int i = 0; i < count; ++i) {
        glm::vec3 along = glm::normalize(line[std::min(i + 1, count - 1)] - line[std::max(i - 1, 0)]);
        side -= along * glm::dot(side, along);
        side = glm::length(side) > 1e-3f ? glm::normalize(side) : glm::normalize(glm::cross(along, {1, 0.1f, 0}));
        glm::vec3 other = glm::cross(along, side);
        for (int j = 0; j <= sides; ++j) {
            float angle = 2 * Pi * j / sides;
            glm::vec3 out = side * std::cos(angle) + other * std::sin(angle);
            float share = float(i) / (count - 1);
            vertices.push_back({line[i] + out * width(share) * 0.5f, out, {float(j) / sides, share}});
        }
    }
    for (int i = 0; i + 1 < count; ++i)
        for (int j = 0; j < sides; ++j) {
            auto a = std::uint32_t(i * (sides + 1) + j), b = a + 1, c = a + sides + 1, d = c + 1;
            indices.insert(indices.end(), {a, b, c, b, d, c});
        }
    for (int end : {0, count - 1}) {
        auto middle = std::uint32_t(vertices.size());
        glm::vec3 out = glm::normalize(line[end] - line[end ? end - 1 : 1]);
        vertices.push_back({line[end], out});
        for (int j = 0; j <= sides; ++j) vertices.push_back({vertices[std::size_t(end * (sides + 1) + j)].place, out});
        for (std::uint32_t j = 0; j < std::uint32_t(sides); ++j)
            indices.insert(indices.end(), {middle, middle + 1 + (end ? j : j + 1), middle + 1 + (end ? j + 1 : j)});
    }
    return Make<Mesh>(std::move(vertices), std::move(indices));
}

Ptr<Mesh> Spring(glm::vec3 size, float wire, float turns) {
    std::vector<glm::vec3> line;
    int steps = int(turns * (SolidPart::IsPlain() ? 11 : 14));
    for (int i = 0; i <= steps; ++i) {
        float share = float(i) / steps, angle = share * turns * 2 * Pi;
        line.emplace_back(std::cos(angle) * size.x / 2, (share - 0.5f) * size.y, std::sin(angle) * size.z / 2);
    }
    return Pipe(
        line, [wire](float) { return wire; }, SolidPart::IsPlain() ? 5 : 7);
}

// A pipe from the origin to `end`, whose middle is moved by `sag`. For a cable, or a horn that becomes thinner.
Ptr<Mesh> Curve(glm::vec3 end, glm::vec3 sag, float from, float to) {
    std::vector<glm::vec3> line;
    for (int i = 0; i <= 12; ++i) {
        float t = i / 12.0f;
        line.push_back(end * t + sag * (4 * t * (1 - t)));
    }
    return Pipe(
        line, [from, to](float t) { return from + (to - from) * t; }, SolidPart::IsPlain() && from < 0.04f ? 5 : 10);
}

std::vector<glm::vec2> GearOutline(float width, int teeth) {
    std::vector<glm::vec2> outline;
    for (int i = 0; i < teeth * 4; ++i) {
        float angle = 2 * Pi * (i + 0.5f) / (teeth * 4), radius = width / 2 * (i % 4 < 2 ? 1 : 0.82f);
        outline.emplace_back(std::cos(angle) * radius, std::sin(angle) * radius);
    }
    return outline;
}

Ptr<Mesh> Scaled(Ptr<Mesh> mesh, glm::vec3 by) {
    auto scaled = Make<Mesh>();
    scaled->Add(*mesh, glm::scale(glm::mat4(1), by));
    return scaled;
}

Ptr<Mesh> Rock(glm::vec3 size, int steps) {
    auto rock = Scaled(Mesh::Sphere(1, steps), size);
    rock->Reshape([size](glm::vec3 p) {
        glm::vec3 q = p / size * 7.0f + size;
        float lumps = std::sin(q.x + 1.7f * std::sin(q.y * 1.3f)) * std::sin(q.y + 1.9f * std::sin(q.z * 1.1f)) +
                      std::abs(std::sin(q.z * 1.7f + 2.3f * std::sin(q.x * 0.9f)));
        return p * (0.82f + 0.2f * lumps);
    });
    return rock;
}

Ptr<Mesh> Ring(float width, float thick, float scale, bool isPlain) {
    // A seam has to be wider to be visible on a ball with fewer corners.
    if (isPlain && thick * scale < 0.015f) width += thick * 0.7f;
    int steps = width * scale > 2 ? 64 : isPlain ? std::min(int(8 + width * scale * 36), 24) : 28;
    return Mesh::Torus(width, thick, steps, !isPlain ? 12 : thick * scale < 0.035f ? 4 : 6);
}

int BoxSteps(float radius, bool isPlain) { return isPlain ? int(radius > 0.05f) : radius < 0.012f ? 1 : 2; }

glm::mat4 Turned(glm::vec3 degrees) {
    glm::vec3 r = glm::radians(degrees);
    glm::mat4 turn = glm::rotate(glm::mat4(1), r.y, {0, 1, 0});
    return glm::rotate(glm::rotate(turn, r.x, {1, 0, 0}), r.z, {0, 0, 1});
}

}  // namespace

bool SolidPart::IsPlain() { return engine::Renderer::GetQuality() == engine::Renderer::Quality::Low; }

bool SolidPart::Read(const engine::TextLine& line, std::size_t first, std::string& wrong) {
    shape = line.Word(first);
    for (std::size_t i = first + 1; i < line.words.size(); ++i)
        if (line.words[i] == "loose") isLoose = true;
        else if (line.words[i] == "hangs") isHanging = true;
        else if (line.words[i] == "both") isBoth = true;
        else if (line.words[i] == "fine") isFine = true;
        else return wrong = line.words[i], false;
    std::pair<std::string_view, std::pair<float*, int>> numbers[] = {
        {"size", {&size.x, 3}},         {"at", {&at.x, 3}},     {"turn", {&turn.x, 3}},   {"step", {&step.x, 3}},
        {"stepturn", {&stepTurn.x, 3}}, {"bend", {&bend.x, 3}}, {"taper", {&taper.x, 2}}, {"span", {&span.x, 2}},
        {"round", {&round, 1}},         {"bulge", {&bulge, 1}}, {"radius", {&radius, 1}}, {"thick", {&thick, 1}},
        {"turns", {&turns, 1}}};
    for (auto& [key, value] : line.values) {
        auto known = std::find_if(std::begin(numbers), std::end(numbers), [&](auto& n) { return n.first == key; });
        int read = 0;
        if (known != std::end(numbers)) {
            if (!engine::ReadNumbers(value, known->second.first, known->second.second, &read))
                return wrong = key + "=" + value, false;
            if (key == "size" && read == 1) size = glm::vec3(size.x);
            if (key == "size" && read == 2) size.z = size.x;
            if (key == "taper" && read == 1) taper.y = taper.x;
        } else if (key == "paint") paint = value;
        else if (key == "text") text = value;
        else if (key == "icon" && !Font::Icon(value).empty()) text = Font::Icon(value);
        else if (key == "n") count = ParseInt(value, 1);
        else if (key == "around") around = ParseInt(value, 1);
        else if (key == "outline") {
            for (const std::string& point : Split(value, ";"))
                if (glm::vec2 p; engine::ReadNumbers(point, &p.x, 2)) outline.push_back(p);
        } else return wrong = key, false;
    }
    hasSpan = line.Value("span"), hasSize = line.Value("size");
    return true;
}

Ptr<Mesh> SolidPart::MakeForm(float scale) const {
    bool isPlain = IsPlain();
    auto steps = [&](float width, int most) {
        return isPlain ? std::clamp(int(6 + width * scale * 36), 6, most)
                       : std::clamp(int(7 + width * scale * 60), 7, most);
    };
    int around = steps(std::max(size.x, size.z), 20);
    float round = isPlain && this->round * scale < 0.008f ? 0 : this->round;
    Ptr<Mesh> mesh;
    if (shape == "box") mesh = Mesh::RoundedBox(size, round, BoxSteps(round * scale, isPlain));
    else if (shape == "ball") mesh = Scaled(Mesh::Sphere(1, std::min(around + isPlain * 2, 18)), size);
    else if (shape == "rock") mesh = Rock(size, isPlain ? 14 : 32);
    else if (shape == "can")
        mesh = Scaled(Mesh::Cylinder(1, size.y, round / size.x, around, isPlain ? 1 : 2), {size.x, 1, size.z});
    else if (shape == "capsule")
        mesh =
            Scaled(Mesh::Capsule(1, std::max(size.y / size.x, 1.01f), std::min(around, 16)), {size.x, size.x, size.z});
    else if (shape == "cone") {
        float low = 0.5f, high = 0.5f * taper.x;
        glm::vec2 profile[] = {{0, -0.5f},    {low * 0.94f, -0.5f}, {low, -0.47f},
                               {high, 0.47f}, {high * 0.9f, 0.5f},  {0, 0.5f}};
        mesh = Scaled(Mesh::Lathe(profile, around), size);
    } else if (shape == "bowl") {
        glm::vec2 profile[] = {{0, -0.5f},    {0.2f, -0.47f}, {0.36f, -0.3f}, {0.5f, 0.5f},
                               {0.46f, 0.5f}, {0.3f, -0.2f},  {0, -0.35f}};
        mesh = Scaled(Mesh::Lathe(profile, around), size);
    } else if (shape == "ring")
        mesh = Scaled(Ring(size.x, thick, scale, isPlain), {1, size.y / size.x, size.z / size.x});
    else if (shape == "spring") mesh = Spring(size, thick, turns);
    else if (shape == "cable") mesh = Curve(size, bend, thick, thick);
    else if (shape == "horn") mesh = Curve(size, bend, thick, thick * taper.x);
    else if (shape == "gear") {
        auto teeth = GearOutline(size.x, std::max(int(turns), 5));
        mesh = Mesh::Extrude(teeth, size.z, std::min(round, size.z * 0.3f));
    } else if (shape == "plate" && outline.size() > 2)
        mesh = Mesh::Extrude(outline, size.z, std::min(round, size.z * 0.4f));
    else if (shape == "sign") mesh = Mesh::Quad({size.x, size.y});
    return mesh;
}

Ptr<Mesh> SolidPart::MakeSolid(float scale) const {
    Ptr<Mesh> mesh = MakeForm(scale);
    bool isDone = shape == "cone" || shape == "cable" || shape == "horn" || shape == "sign";
    if (!mesh || isDone) return mesh;
    if (taper != glm::vec2(1, 1) || bulge != 0 || bend != glm::vec3(0)) {
        float half = std::max((mesh->High().y - mesh->Low().y) / 2, 1e-4f);
        mesh->Reshape([this, half](glm::vec3 p) {
            float up = p.y / half, share = up * 0.5f + 0.5f, swell = 1 + bulge * (1 - up * up);
            p.x *= (1 + (taper.x - 1) * share) * swell;
            p.z *= (1 + (taper.y - 1) * share) * swell;
            return p + bend * (share * share);
        });
    }
    return mesh;
}

const std::vector<SolidPart>* SolidPart::Group(const std::string& name) {
    static const auto groups = [] {
        std::map<std::string, std::vector<SolidPart>> all;
        std::vector<SolidPart>* current = nullptr;
        for (const engine::TextLine& line : engine::ReadLines(Resources::Text("robots/groups"))) {
            if (line.Word(0) == "group") {
                current = &all[line.Word(1)];
                continue;
            }
            SolidPart part;
            std::string wrong;
            if (current && part.Read(line, 0, wrong)) current->push_back(part);
            else Log::Error("Bodies", "groups.txt, line {}: {}", line.number, wrong);
        }
        return all;
    }();
    auto found = groups.find(name);
    return found == groups.end() ? nullptr : &found->second;
}

bool SolidPart::Each(const glm::mat4& from, const std::string& used, const Taker& take, bool withFine) const {
    if (isFine && !withFine) return true;
    const std::vector<SolidPart>* group = Group(shape);
    Ptr<Mesh> solid = group ? nullptr : MakeSolid(glm::length(glm::vec3(from[0])));
    if (!group && !solid) return false;
    int copies = std::max(count, 1) * std::max(around, 1);
    for (int i = 0; i < copies; ++i) {
        float step = float(i / std::max(around, 1));
        glm::mat4 own = from;
        if (around) own = glm::rotate(own, glm::radians(360.0f * float(i % around) / float(around)), {0, 1, 0});
        own = glm::translate(own, at + this->step * step + glm::vec3(0, 0, radius)) * Turned(turn + stepTurn * step);
        if (solid) {
            // Turns the text of a mirrored solid round again, so that it stays readable.
            if (!text.empty() && glm::determinant(own) < 0) own = glm::scale(own, {-1, 1, 1});
            take(*solid, own, used, text);
            continue;
        }
        if (hasSize || hasSpan) own = glm::scale(own, size);
        for (const SolidPart& inner : *group) inner.Each(own, inner.paint.empty() ? used : inner.paint, take, withFine);
    }
    return true;
}
