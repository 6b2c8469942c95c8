#include "fight/body/RobotLook.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Log.h"
#include "engine/render/Font.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "fight/body/RobotPart.h"

namespace {

using B = RobotSkeleton;

// The words for the joints; those of limbs stand for both sides, or for one with L or R before them.
constexpr std::pair<std::string_view, int> BoneWords[] = {
    {"Pelvis", B::Pelvis}, {"Belly", B::Spine1},       {"Chest", B::Spine2},       {"Neck", B::Neck},
    {"Head", B::Head},     {"Shoulder", B::RClavicle}, {"UpperArm", B::RUpperArm}, {"Forearm", B::RForearm},
    {"Hand", B::RHand},    {"Thigh", B::RThigh},       {"Calf", B::RCalf},         {"Foot", B::RFoot}};

int BoneOf(std::string_view word) {
    for (auto& [name, bone] : BoneWords)
        if (name == word) return bone;
    return B::None;
}
bool IsSided(int bone) { return bone >= B::LClavicle; }
int LeftOf(int rightBone) { return rightBone - (rightBone >= B::RThigh ? 3 : 4); }

// How far it is from a joint to the next one, downwards as a negative number.
float LengthOf(const RobotSkeleton& s, int bone, float height) {
    switch (bone) {
        case B::Pelvis:
            return s.rest[B::Spine].y;
        case B::Spine1:
            return s.rest[B::Spine2].y;
        case B::Spine2:
            return s.rest[B::Neck].y;
        case B::Neck:
            return s.rest[B::Head].y;
        case B::Head:
            return height * 0.13f;
        case B::RUpperArm:
            return s.rest[B::RForearm].y;
        case B::RForearm:
            return s.rest[B::RHand].y;
        case B::RHand:
            return -height * 0.07f;
        case B::RThigh:
            return s.rest[B::RCalf].y;
        case B::RCalf:
            return s.rest[B::RFoot].y;
        case B::RFoot:
            return -s.footHeight;
        default:
            return 0;
    }
}

glm::mat4 Turned(glm::vec3 degrees) {
    glm::vec3 r = glm::radians(degrees);
    glm::mat4 turn = glm::rotate(glm::mat4(1), r.y, {0, 1, 0});
    return glm::rotate(glm::rotate(turn, r.x, {1, 0, 0}), r.z, {0, 0, 1});
}

}  // namespace

Ptr<const RobotLook> RobotLook::Find(const std::string& name) {
    static std::map<std::string, Ptr<const RobotLook>> looks;
    auto& known = looks[name];
    if (!known) {
        const std::string& text = Resources::Text("robots/" + name);
        if (text.empty() && name != "platzhalter") known = Find("platzhalter");
        else known = Make<RobotLook>(name, text);
    }
    return known;
}

RobotLook::RobotLook(std::string n, std::string_view text) : name(std::move(n)) {
    temper.Set(Pose::Extra, {0, 0, 0});
    skeleton.Make(height, {});
    for (auto& [paint, color, metal, rough] : {std::tuple("main", Color{0.6f, 0.6f, 0.62f}, 0.1f, 0.45f),
                                               std::tuple("second", Color{0.3f, 0.3f, 0.35f}, 0.1f, 0.5f),
                                               std::tuple("trim", Color{0.8f, 0.7f, 0.4f}, 0.6f, 0.35f),
                                               std::tuple("steel", Color{0.55f, 0.56f, 0.6f}, 1.0f, 0.3f),
                                               std::tuple("dark", Color{0.16f, 0.16f, 0.18f}, 0.6f, 0.45f),
                                               std::tuple("rubber", Color{0.07f, 0.07f, 0.075f}, 0.0f, 0.75f),
                                               std::tuple("light", Color{0.02f, 0.02f, 0.02f}, 0.0f, 0.4f)})
        paints[paint] = Material::Make(name + "_" + paint, color, metal, rough);
    Read(text, 0);
    for (const Part& part : parts_) Place(part);
    parts_.clear();
}

// "robot height=..", "paint NAME #COLOUR ..", "like FILE", "drop JOINT ..", "temper hips=..", and a line for each
// solid: the joint, the shape, and its numbers for a robot two metres tall.
void RobotLook::Read(std::string_view text, int depth) {
    for (const engine::TextLine& line : engine::ReadLines(text)) {
        std::string first = line.Word(0), wrong = first;
        bool good = true;
        if (first == "robot") ReadRobot({line});
        else if (first == "paint") ReadPaint({line});
        else if (first == "like" && depth < 4) Read(Resources::Text("robots/" + line.Word(1)), depth + 1);
        else if (first == "temper") {
            for (auto& [key, value] : line.values)
                if (!temper.Read(key, value)) good = false, wrong = key + "=" + value;
        } else if (first == "drop") {
            for (std::size_t i = 1; i < line.words.size(); ++i)
                std::erase_if(parts_, [&](const Part& part) { return part.bone == line.words[i]; });
        } else {
            Part part;
            part.bone = first, part.shape = line.Word(1);
            bool sided = first.size() > 1 && (first[0] == 'L' || first[0] == 'R') && BoneOf(first.substr(1)) >= 0;
            good = (sided || BoneOf(first) >= 0) && part.Read(line, wrong);
            if (good) parts_.push_back(std::move(part));
        }
        if (!good) Log::Error("Robots", "{}.txt, line {}: {}", name, line.number, wrong);
    }
}

void RobotLook::ReadRobot(const LookLine& line) {
    static RobotSkeleton::Build build;
    if (line.Value("height")) build = {};
    std::pair<std::string_view, float*> numbers[] = {{"height", &height},     {"leg", &build.leg},
                                                     {"torso", &build.torso}, {"neck", &build.neck},
                                                     {"arm", &build.arm},     {"shoulders", &build.shoulders},
                                                     {"hips", &build.hips},   {"foot", &build.foot},
                                                     {"tempo", &tempo},       {"breath", &breath}};
    for (auto& [key, value] : line.values) {
        bool known = false;
        for (auto& [name, number] : numbers)
            if (name == key) known = engine::ReadNumbers(value, number, 1);
        if (!known) Log::Error("Robots", "{}.txt, line {}: {}", name, line.number, key);
    }
    skeleton.Make(height, build);
}

void RobotLook::ReadPaint(const LookLine& line) {
    Ptr<Material>& paint = paints[line.Word(1)];
    if (!paint) paint = Material::Make(name + "_" + line.Word(1), Color::White, 0.1f, 0.5f);
    Color color;
    if (Color::Parse(line.Word(2), color)) paint->Set("_Color", color);
    static const std::map<std::string_view, std::string_view> words = {
        {"metal", "_Metal"}, {"rough", "_Rough"},     {"wear", "_Wear"},
        {"dirt", "_Dirt"},   {"pattern", "_Pattern"}, {"scale", "_PatternScale"}};
    for (auto& [key, value] : line.values) {
        float number = 0;
        if (key == "second" && Color::Parse(value, color)) paint->Set("_SecondColor", color);
        else if (key == "glow" && engine::ReadNumbers(value, &number, 1)) {
            Color shown = paint->GetColor("_Color");
            glm::vec3 shine = glm::pow(glm::vec3(shown.r, shown.g, shown.b), glm::vec3(2.2f)) * number;
            paint->Set("_Emission", glm::vec4(shine, 1)).Set("_Color", Color{0.02f, 0.02f, 0.02f});
            if (line.Word(1) == "light") light = shown;
        } else if (auto known = words.find(key); known != words.end() && engine::ReadNumbers(value, &number, 1))
            paint->Set(known->second, number);
        else Log::Error("Robots", "{}.txt, line {}: {}", name, line.number, key);
    }
}

void RobotLook::Place(const Part& part) {
    std::string_view word = part.bone;
    char side = BoneOf(word) < 0 ? word[0] : 0;
    int bone = BoneOf(side ? word.substr(1) : word);
    int loose = part.isLoose ? ++looseParts : 0;
    float unit = height / 2;
    Part placed = part;
    if (part.hasSpan) {
        float length = LengthOf(skeleton, bone, height) / unit;
        placed.size.y = std::abs((part.span.y - part.span.x) * length);
        placed.at.y += (part.span.x + part.span.y) / 2 * length;
    }
    glm::mat4 scale = glm::scale(glm::mat4(1), glm::vec3(unit)), mirror = glm::scale(glm::mat4(1), {-1, 1, 1});
    std::string paint = part.paint.empty() ? "main" : part.paint;
    if (side != 'L') Add(placed, scale, bone, false, paint, loose);
    if (IsSided(bone) && side != 'R') Add(placed, mirror * scale, LeftOf(bone), true, paint, loose ? ++looseParts : 0);
    if (!IsSided(bone) && part.isBoth) Add(placed, mirror * scale, bone, true, paint, loose ? ++looseParts : 0);
}

void RobotLook::Add(const Part& part, const glm::mat4& at, int bone, bool mirrored, const std::string& paint,
                    int loose) {
    const std::vector<Part>* group = Part::Group(part.shape);
    Ptr<Mesh> solid = group ? nullptr : part.MakeSolid();
    std::string used = paint;
    if (!part.text.empty()) {  // letters painted on it
        Picture letters = Font::Find("BebasNeue-Bold")->Paint(part.text, 120);
        used = paint + " " + part.text;
        Ptr<Material>& sign = paints[used];
        if (!sign) {
            sign = Make<Material>(*paints[paint]);
            sign->SetTexture("_MainTex", Make<Texture>(std::move(letters)));
        }
    }
    if (!group && !solid) {
        Log::Error("Robots", "{}: no shape {}", name, part.shape);
        return;
    }
    if (!paints.contains(used)) {
        Log::Error("Robots", "{}: no paint {}", name, used);
        used = "main";
    }
    int copies = std::max(part.count, 1) * std::max(part.around, 1);
    for (int i = 0; i < copies; ++i) {
        float step = float(i / std::max(part.around, 1));
        glm::mat4 own = at;
        if (part.around) own = glm::rotate(own, glm::radians(360.0f * float(i % part.around) / part.around), {0, 1, 0});
        own = glm::translate(own, part.at + part.step * step + glm::vec3(0, 0, part.radius));
        own *= Turned(part.turn + part.stepTurn * step);
        if (group) {
            if (part.hasSize) own = glm::scale(own, part.size);
            for (const Part& inner : *group)
                Add(inner, own, bone, mirrored, inner.paint.empty() ? paint : inner.paint, loose);
            continue;
        }
        auto piece = std::find_if(pieces.begin(), pieces.end(), [&](const Piece& p) {
            return p.bone == bone && p.loose == loose && p.paint == used;
        });
        if (piece == pieces.end()) piece = pieces.insert(piece, {bone, loose, used, Make<Mesh>()});
        piece->mesh->Add(*solid, own);
    }
}
