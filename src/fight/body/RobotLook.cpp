#include "fight/body/RobotLook.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Log.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/LineText.h"
#include "fight/body/BodyShade.h"
#include "fight/body/BodySurface.h"
#include "fight/body/SolidPart.h"

namespace {

using B = RobotSkeleton;

// The words for joints in a robot's file. For a limb, the word means both sides, or one side with L or R before it.
constexpr std::pair<std::string_view, int> BoneWords[] = {
    {"Pelvis", B::Pelvis},   {"Belly", B::Spine1},       {"Chest", B::Spine2},       {"Neck", B::Neck},
    {"Head", B::Head},       {"Shoulder", B::RClavicle}, {"UpperArm", B::RUpperArm}, {"Forearm", B::RForearm},
    {"Hand", B::RHand},      {"Thigh", B::RThigh},       {"Calf", B::RCalf},         {"Foot", B::RFoot},
    {"Orb", RobotLook::ROrb}};

int BoneOf(std::string_view word) {
    for (auto& [name, bone] : BoneWords)
        if (name == word) return bone;
    return B::None;
}
bool IsSided(int bone) { return bone >= B::LClavicle; }
int LeftOf(int rightBone) {
    return rightBone == RobotLook::ROrb ? int(RobotLook::LOrb) : rightBone - (rightBone >= B::RThigh ? 3 : 4);
}

// The distance from a joint to the next one. It is negative if that joint is lower.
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

}  // namespace

struct RobotLook::Part : SolidPart {
    std::string bone, on;  // `on`: the side of the body on which the part lies
    bool IsWorn() const { return !on.empty() || shape == "band"; }
};

Ptr<const RobotLook> RobotLook::Find(const std::string& name) {
    static std::map<std::string, Ptr<const RobotLook>> looks;
    auto& known = looks[name];
    if (!known) {
        std::size_t plus = std::min(name.find('+'), name.size());
        const std::string& text = Resources::Text("robots/" + name.substr(0, plus));
        if (text.empty() && name != "platzhalter") known = Find("platzhalter");
        else if (plus == name.size()) known = Make<RobotLook>(name, text);
        else known = Make<RobotLook>(name, text, Resources::Text("outfits/" + name.substr(plus + 1)));
    }
    return known;
}

RobotLook::RobotLook(std::string n, std::string_view text, std::string_view outfit) : name(std::move(n)), paints(name) {
    temper.Set(Pose::Extra, {0, 0, 0});
    skeleton.Make(height, {});
    for (auto& [paint, color, metal, rough] : {std::tuple("main", Color{0.6f, 0.6f, 0.62f}, 0.1f, 0.45f),
                                               std::tuple("second", Color{0.3f, 0.3f, 0.35f}, 0.1f, 0.5f),
                                               std::tuple("trim", Color{0.8f, 0.7f, 0.4f}, 0.6f, 0.35f),
                                               std::tuple("steel", Color{0.55f, 0.56f, 0.6f}, 1.0f, 0.3f),
                                               std::tuple("dark", Color{0.16f, 0.16f, 0.18f}, 0.6f, 0.45f),
                                               std::tuple("rubber", Color{0.07f, 0.07f, 0.075f}, 0.0f, 0.75f),
                                               std::tuple("light", Color{0.02f, 0.02f, 0.02f}, 0.0f, 0.4f)})
        paints.Add(paint, color, metal, rough);
    Read(text, 0);
    painted_.clear();
    Read(outfit, 0);
    auto worn = std::stable_partition(parts_.begin(), parts_.end(), [](auto& p) { return !p.IsWorn(); });
    std::for_each(parts_.begin(), worn, [this](const Part& part) { Place(part); });
    PlaceOnBody({worn, parts_.end()});
    parts_.clear();
    MeasureDepths(), MeasureBulks(), MeasureHeels();
    BakeShade(*this);
    glm::vec3 shine(paints.All().at("light")->GetVector("_Emission"));
    if (float most = std::max({shine.x, shine.y, shine.z}); most > 0)
        shine = glm::pow(shine / most, glm::vec3(1 / 2.2f));
    light = {shine.x, shine.y, shine.z};
}

// Measures how deep the body is at each joint, but only near the middle, because ornaments at the sides are in nobody's
// way.
void RobotLook::MeasureDepths() {
    constexpr float Solid = 0.7f;  // the share of a shield or a fan that hides what is behind it
    for (const Piece& piece : pieces)
        if (piece.bone < RobotSkeleton::BoneCount) {
            float& spread = spreads_[std::size_t(piece.bone)];
            spread = std::max({spread, -Solid * piece.mesh->Low().z, Solid * piece.mesh->High().z});
        }
    for (const Piece& piece : pieces) {
        if (piece.bone >= RobotSkeleton::BoneCount || piece.loose) continue;
        float& depth = depths_[std::size_t(piece.bone)];
        bool isHand = piece.bone == RobotSkeleton::LHand || piece.bone == RobotSkeleton::RHand;
        for (auto& vertex : piece.mesh->Vertices())
            if (std::abs(vertex.place.x) < 0.05f * height)
                depth = std::max(depth, isHand ? std::min(-vertex.place.y, 0.12f * height) : vertex.place.z);
    }
}

// Measures each part of the body along lines through its middle. Solids beside these lines are only ornaments.
void RobotLook::MeasureBulks() {
    using S = RobotSkeleton;
    for (int bone : {S::Pelvis, S::Spine, S::Spine1, S::Spine2, S::Neck, S::Head, S::LThigh, S::RThigh}) {
        BodySurface surface(SolidsAt(bone), height / 2, false);
        float up = bone == S::Head ? 0.12f : skeleton.rest[std::size_t(bone) + 1].y / height;
        glm::vec3 middle(0, up, 0);
        auto extent = [&](glm::vec3 way) {
            float there = surface.Reach(middle, way).value_or(0), back = surface.Reach(middle, -way).value_or(0);
            middle += way * (there - back) / 2.0f;
            return (there + back) / 2;
        };
        glm::vec3 half;
        half.y = extent({0, 1, 0}), half.z = extent({0, 0, 1}), half.x = extent({1, 0, 0});
        bulks_[std::size_t(bone)] = {middle * height / 2.0f, half * height / 2.0f};
    }
}

void RobotLook::MeasureHeels() {
    std::array<float, std::tuple_size_v<decltype(skeleton.heelLifts)>> lows{};
    for (const Piece& piece : pieces)
        if (piece.bone == RobotSkeleton::RFoot && !piece.loose)
            for (auto& vertex : piece.mesh->Vertices())
                for (std::size_t i = 0; i < lows.size(); ++i) {
                    float turn = glm::radians(15.0f * float(i));
                    lows[i] = std::max(lows[i], vertex.place.z * std::sin(turn) - vertex.place.y * std::cos(turn));
                }
    for (std::size_t i = 0; i < lows.size(); ++i) skeleton.heelLifts[i] = lows[i] - lows[0];
}

float RobotLook::HeightOf(int bone) const {
    float high = 0;
    for (; bone != RobotSkeleton::None; bone = RobotSkeleton::Parent(bone)) high += skeleton.rest[std::size_t(bone)].y;
    return high;
}

float RobotLook::Top() const {
    float top = height;
    for (const Piece& piece : pieces)
        if (piece.bone < RobotSkeleton::BoneCount) top = std::max(top, piece.mesh->High().y + HeightOf(piece.bone));
    return top;
}

// Reads the lines that docs/bodies.md explains. A line that begins with a joint is a solid; its numbers are for a robot
// that is two metres tall.
void RobotLook::Read(std::string_view text, int depth) {
    bool isMeant = true;
    for (engine::TextLine& line : engine::ReadLines(text)) {
        std::string first = line.Word(0), wrong = first;
        bool good = true;
        // "for all", "for NAME ..", "not NAME ..": the robots to which the next lines apply.
        if (first == "for" || first == "not") {
            std::string own = name.substr(0, name.find('+'));
            bool isNamed = std::ranges::find(line.words, own) != line.words.end() || line.Word(1) == "all";
            isMeant = isNamed == (first == "for");
        } else if (!isMeant) continue;
        else if (first == "tone") Tone(line);
        else if (first == "clothe") Clothe(line);
        else if (first == "robot") good = ReadRobot(line, wrong);
        else if (first == "point") good = ReadPoint(line);
        else if (first == "kind") kind = line.Word(1);
        else if (first == "manner") good = ReadManner(line, wrong);
        else if (first == "paint") good = ReadPaint(line, wrong);
        else if (first == "like" && depth < 4) Read(Resources::Text("robots/" + line.Word(1)), depth + 1);
        else if (first == "temper") {
            for (auto& [key, value] : line.values)
                if (!temper.Read(key, value)) good = false, wrong = key + "=" + value;
        } else if (first == "drop") {
            for (std::size_t i = 1; i < line.words.size(); ++i)
                std::erase_if(parts_, [&](const Part& part) { return part.bone == line.words[i]; });
        } else {
            Part part;
            part.bone = first;
            if (const std::string* on = line.Value("on")) part.on = *on;
            std::erase_if(line.values, [](auto& value) { return value.first == "on"; });
            bool sided = first.size() > 1 && (first[0] == 'L' || first[0] == 'R') && BoneOf(first.substr(1)) >= 0;
            good = (sided || BoneOf(first) >= 0) && part.Read(line, 1, wrong);
            if (good) parts_.push_back(std::move(part));
        }
        if (!good) Log::Error("Robots", "{}.txt, line {}: {}", name, line.number, wrong);
    }
}

bool RobotLook::ReadPaint(engine::TextLine& line, std::string& wrong) {
    painted_.insert(line.Word(1));
    if (const std::string* other = line.Value("as")) as_.emplace_back(line.Word(1), *other);
    std::erase_if(line.values, [](auto& value) { return value.first == "as"; });
    return paints.Read(line, wrong);
}

bool RobotLook::ReadRobot(const engine::TextLine& line, std::string& wrong) {
    std::pair<std::string_view, float*> numbers[] = {
        {"height", &height},    {"leg", &build_.leg},      {"torso", &build_.torso},
        {"neck", &build_.neck}, {"arm", &build_.arm},      {"shoulders", &build_.shoulders},
        {"hips", &build_.hips}, {"foot", &build_.foot},    {"tempo", &tempo},
        {"breath", &breath},    {"lowerarms", &lowerArms}, {"beak", &beak}};
    for (auto& [key, value] : line.values) {
        auto known = std::find_if(std::begin(numbers), std::end(numbers), [&](auto& n) { return n.first == key; });
        if (known == std::end(numbers) || !engine::ReadNumbers(value, known->second, 1)) return wrong = key, false;
    }
    skeleton.Make(height, build_);
    return true;
}

bool RobotLook::ReadManner(const engine::TextLine& line, std::string& wrong) {
    for (auto& [key, value] : line.values) {
        float* number = manner.Find(key);
        if (!number || !engine::ReadNumbers(value, number, 1)) return wrong = key, false;
    }
    stance = manner.Stance();
    return true;
}

// Reads "point NAME JOINT at=..". For a limb, the joint has its side, such as LHand.
bool RobotLook::ReadPoint(const engine::TextLine& line) {
    std::string joint = line.Word(2);
    bool isLeft = joint[0] == 'L', isSided = isLeft || joint[0] == 'R';
    int bone = BoneOf(isSided ? joint.substr(1) : joint);
    glm::vec3 at(0);
    const std::string* place = line.Value("at");
    if (bone < 0 || (place && !engine::ReadNumbers(*place, &at.x, 3))) return false;
    points.push_back({line.Word(1), isLeft ? LeftOf(bone) : bone, at * (height / 2)});
    return true;
}

void RobotLook::Place(const Part& part) {
    std::string_view word = part.bone;
    char side = BoneOf(word) < 0 ? word[0] : 0;
    int bone = BoneOf(side ? word.substr(1) : word);
    float unit = height / 2;
    Part placed = part;
    if (part.hasSpan) {
        float length = LengthOf(skeleton, bone, height) / unit;
        placed.size.y = std::abs((part.span.y - part.span.x) * length);
        placed.at.y += (part.span.x + part.span.y) / 2 * length;
    }
    glm::mat4 scale = glm::scale(glm::mat4(1), glm::vec3(unit)), mirror = glm::scale(glm::mat4(1), {-1, 1, 1});
    if (side != 'L') Add(placed, scale, bone, LooseNumber(part, false));
    if (IsSided(bone) && side != 'R') Add(placed, mirror * scale, LeftOf(bone), LooseNumber(part, true));
    if (!IsSided(bone) && part.isBoth) Add(placed, mirror * scale, bone, LooseNumber(part, true));
}

// The number of the loose part to which a solid belongs, because it is loose itself or hangs on a loose one. 0: it is
// fixed.
int RobotLook::LooseNumber(const Part& part, bool isMirrored) {
    if (part.isLoose) lastLoose_[isMirrored] = ++looseParts;
    if (part.isLoose && !isMirrored) lastLoose_[1] = looseParts;
    return part.isLoose || part.isHanging ? lastLoose_[isMirrored] : 0;
}

std::vector<Ptr<Mesh>> RobotLook::SolidsAt(int bone) const {
    std::vector<Ptr<Mesh>> solids;
    for (const Piece& piece : pieces)
        if (piece.bone == bone && !piece.loose) solids.push_back(piece.mesh);
    return solids;
}

void RobotLook::PlaceOnBody(const std::vector<Part>& parts) {
    std::vector<Part> placed;
    for (const Part& part : parts) {
        char side = BoneOf(part.bone) < 0 ? part.bone[0] : 0;
        int bone = BoneOf(side ? std::string_view(part.bone).substr(1) : part.bone);
        for (char now : {'R', 'L'}) {
            if (side ? side != now : now == 'L' && !IsSided(bone)) continue;
            BodySurface surface(SolidsAt(now == 'L' ? LeftOf(bone) : bone), height / 2, now == 'L');
            for (int i = 0; i < part.count; ++i) {
                Part own = part;
                if (IsSided(bone)) own.bone = now + part.bone.substr(side ? 1 : 0);
                own.at += part.step * float(i), own.count = 1;
                if (part.shape == "band" ? surface.Wrap(own) : surface.Lay(own, own.on)) placed.push_back(own);
            }
        }
    }
    for (const Part& part : placed) Place(part);
}

// "clothe Chest UpperArm main=shirt": solids at these joints with the paint "main" get the paint "shirt".
void RobotLook::Clothe(const engine::TextLine& line) {
    for (Part& part : parts_) {
        bool isSided = BoneOf(part.bone) < 0;
        if (std::ranges::find(line.words, part.bone.substr(isSided)) == line.words.end()) continue;
        if (const std::string* paint = line.Value(part.paint.empty() ? "main" : part.paint)) part.paint = *paint;
    }
}

// "tone #DARK #LIGHT share=0.8": moves paints towards a colour between these two, by their lightness.
void RobotLook::Tone(const engine::TextLine& line) {
    Color dark, light;
    float share = 1;
    if (const std::string* value = line.Value("share")) engine::ReadNumbers(*value, &share, 1);
    if (!Color::Parse(line.Word(1), dark) || !Color::Parse(line.Word(2), light)) return;
    for (auto& [paint, other] : as_)
        if (painted_.contains(other) && painted_.insert(paint).second)
            *paints.All().at(paint) = *paints.All().at(other);
    for (auto& [paint, material] : paints.All()) {
        if (painted_.contains(paint) || glm::length(glm::vec3(material->GetVector("_Emission"))) > 0) continue;
        for (const char* key : {"_Color", "_SecondColor"}) {
            if (!material->Has(key)) continue;
            Color own = material->GetColor(key);
            float bright = own.r * 0.3f + own.g * 0.6f + own.b * 0.1f;
            material->Set(key, Lerp(own, Lerp(dark, light, bright), share));
        }
    }
}

void RobotLook::Add(const Part& part, const glm::mat4& at, int bone, int loose) {
    auto take = [&](const Mesh& solid, const glm::mat4& place, const std::string& paintName, const std::string& text) {
        Ptr<engine::Material> paint = paints.Find(paintName, text);
        auto piece = std::find_if(pieces.begin(), pieces.end(), [&](const Piece& p) {
            return p.bone == bone && p.loose == loose && p.paint == paint;
        });
        if (piece == pieces.end()) piece = pieces.insert(piece, {bone, loose, paint, Make<Mesh>()});
        piece->mesh->Add(solid, place);
    };
    if (!part.Each(at, part.paint.empty() ? "main" : part.paint, take, true))
        Log::Error("Robots", "{}: no shape {}", name, part.shape);
}
