#include "fight/arena/ArenaStage.h"

#include <glm/glm.hpp>

#include "core/CharacterTypes.h"
#include "core/ShowTypes.h"
#include "engine/base/Log.h"
#include "engine/render/Drawable.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Time.h"
#include "fight/arena/ArenaCrowd.h"
#include "fight/arena/ArenaFile.h"
#include "fight/arena/ArenaRope.h"
#include "fight/arena/ArenaScreen.h"
#include "fight/body/SolidPart.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/vfx/EffectBook.h"
#include "fight/vfx/VFXTypes.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/settings/QualityCheck.h"

namespace {

ArenaStage* current = nullptr;

bool ReadColor(const std::string& text, Color& color) { return Color::Parse(text, color); }

// The words that a line of an arena's file may have, and the variables that take their numbers and colours.
struct Words {
    std::vector<std::pair<std::string_view, std::pair<float*, int>>> numbers;
    std::vector<std::pair<std::string_view, Color*>> colors;

    // Returns false at the first value with an unknown name or an unreadable text, and puts it into `wrong`.
    bool Read(const engine::TextLine& line, std::string& wrong) const {
        for (auto& [key, value] : line.values) {
            bool good = false;
            for (auto& [name, place] : numbers)
                if (name == key) good = engine::ReadNumbers(value, place.first, place.second);
            for (auto& [name, place] : colors)
                if (name == key) good = ReadColor(value, *place);
            if (!good) return wrong = key + "=" + value, false;
        }
        return true;
    }
};

bool HasWord(const engine::TextLine& line, std::string_view word) {
    return std::find(line.words.begin(), line.words.end(), word) != line.words.end();
}

// Adds a visible cone of light to a lamp, as in dusty air.
void AddBeam(SceneObject& lamp, const Color& color, float length, float angle, float strength) {
    float wide = std::tan(glm::radians(angle / 2)) * length * 0.8f;
    glm::vec2 profile[] = {{wide, -length}, {0.12f, 0}};
    auto paint = engine::Material::Make("beam", color);
    paint->Set("_Unlit", 1).Set("_Additive", 1).Set("_Soft", 1).Set("_Fade", strength);
    SceneObject* beam = SceneObject::New("Beam", &lamp);
    beam->transform.SetLocalAngles({-90, 0, 0});  // the cone's mesh points down, but the lamp shines forwards
    beam->Add<engine::MeshRenderer>(Mesh::Lathe(profile, 28), paint)->castsShadow = false;
    beam->Add<LowEndDisable>(3);
}

float Blotch(glm::vec2 at) {
    auto corner = [](glm::vec2 p) {
        return glm::fract(std::sin(glm::dot(p, glm::vec2(12.9898f, 78.233f))) * 43758.5f);
    };
    glm::vec2 cell = glm::floor(at), t = at - cell;
    t = t * t * (3.0f - 2.0f * t);
    return glm::mix(glm::mix(corner(cell), corner(cell + glm::vec2(1, 0)), t.x),
                    glm::mix(corner(cell + glm::vec2(0, 1)), corner(cell + glm::vec2(1, 1)), t.x), t.y);
}

// A floor of plates that differ slightly; see `Wear` in the shaders. Only the part between `low` and `high` is built.
Ptr<Mesh> WornFloor(glm::vec3 size, glm::vec2 low, glm::vec2 high, float wet) {
    std::vector<Mesh::Vertex> corners;
    std::vector<std::uint32_t> faces;
    // Where the floor is divided: more finely in the middle, where the robots fight.
    auto lines = [](float length, float from, float to) {
        std::vector<float> at{0};
        for (float step = 1.2f; at.back() < length / 2; step *= at.back() > 6 ? 1.7f : 1)
            at.push_back(std::min(at.back() + step, length / 2));
        std::size_t half = at.size();
        for (std::size_t i = 1; i < half; ++i) at.push_back(-at[i]);
        for (float& line : at) line = std::clamp(line, from, to);
        std::ranges::sort(at);
        return at;
    };
    std::vector<float> xs = lines(size.x, low.x, high.x), zs = lines(size.z, low.y, high.y);
    for (std::size_t i = 0; i + 1 < xs.size(); ++i)
        for (std::size_t j = 0; j + 1 < zs.size(); ++j) {
            auto first = std::uint32_t(corners.size());
            glm::vec2 plate = glm::floor(glm::vec2(xs[i], zs[j]) / 1.8f + 0.01f);
            float plateTone = 1 - 0.2f * Blotch(plate * 7.3f);
            for (glm::vec2 at :
                 {glm::vec2(xs[i], zs[j]), {xs[i + 1], zs[j]}, {xs[i], zs[j + 1]}, {xs[i + 1], zs[j + 1]}}) {
                float pool = glm::smoothstep(0.35f, 0.7f, Blotch(at * 0.33f + 31.0f));
                float tone = plateTone * glm::mix(1.4f, 0.75f, glm::smoothstep(1.5f, 8.0f, glm::length(at)));
                corners.push_back({{at.x, size.y / 2, at.y}, {0, 1, 0}, {std::min(wet * (0.5f + pool), 1.0f), tone}});
            }
            for (std::uint32_t corner : {0, 2, 1, 1, 2, 3}) faces.push_back(first + corner);
        }
    return Make<Mesh>(std::move(corners), std::move(faces));
}

// Whether a part is so large and flat that it belongs to the background, as the floor does.
bool LiesOnFloor(const SolidPart& part) {
    return part.at.y < 0.02f && part.at.y >= 0 && part.size.y < 0.02f && std::min(part.size.x, part.size.z) > 3;
}

class Descent : public Component {
public:
    void Created() override {
        Object().transform.SetLocalPosition({0, Height, 0});
        FightSoundEvents::OnLoadAudioGroups("Hit_SFX/Heavy");
    }
    void Update() override {
        constexpr float wait = 1, lasts = 3;
        seconds_ += Time::Delta();
        float left = std::clamp(1 - (seconds_ - wait) / lasts, 0.0f, 1.0f);
        Object().transform.SetLocalPosition({0, Height * left * left * (3 - 2 * left), 0});
        if (left > 0) return;
        FightSoundEvents::OnPlayHitSound(1, eRobotSize::HEAVY_WEIGHT, "Fall_Impact_Metal",
                                         Object().transform.Position());
        SetEnabled(false);
    }

private:
    static constexpr float Height = 9;  // metres from which the objects come down
    float seconds_ = 0;
};

}  // namespace

ArenaStage* ArenaStage::Current() { return current; }

ArenaStage::ArenaStage(const std::string& arena) : before_(current), paints_(arena), depth_(ArenaDepth::Of(arena)) {
    current = this;
    paints_.Add("floor", {0.3f, 0.3f, 0.33f}, 0.1f, 0.4f);
    Renderer::Look() = {};
    Build(arena);
}

void ArenaStage::Build(const std::string& arena) {
    for (const auto& [file, line] : ReadArena(arena))
        if (std::string wrong = line.Word(0); !ReadLine(line, wrong))
            Log::Error("Arenas", "{}.txt, line {}: {}", file, line.number, wrong);
    for (const SolidPart& floor : std::exchange(floors_, {})) {
        auto paint = Make<engine::Material>(*paints_.Find("floor", ""));
        paint->Set("_Worn", 1);
        auto seen = Make<engine::Material>(*paint);
        seen->Set("_Seen", 1);
        // The floor is built twice: all of it for the background, and its near part again for the foreground.
        for (bool isFar : {false, true}) {
            SceneObject* object = SceneObject::New("floor", &Object());
            object->transform.SetLocalPosition(floor.at);
            glm::vec2 middle(floor.at.x, floor.at.z), high(depth_.beside, depth_.behind);
            auto mesh = isFar ? WornFloor(floor.size, glm::vec2(-1000), glm::vec2(1000), paint->GetFloat("_Mirror"))
                              : WornFloor(floor.size, -glm::vec2(high.x, 1000) - middle, high - middle,
                                          paint->GetFloat("_Mirror"));
            auto* drawn = object->Add<engine::MeshRenderer>(mesh, isFar ? paint : seen);
            drawn->castsShadow = false, drawn->isFar = isFar;
        }
    }
}

void ArenaStage::Furnish(const std::string& file) {
    solids_.clear();
    furniture_ = SceneObject::New("Furniture", &Object());
    furniture_->Add<Descent>();
    Build(file);
}

void ArenaStage::TakeBelt() {
    if (!furniture_) return;
    for (auto* part : furniture_->GetAllInChildren<engine::MeshRenderer>())
        if (part->Object().name.find("_belt") != std::string::npos) part->Object().SetActive(false);
}

std::optional<glm::vec3> ArenaStage::TopOfBelt() const {
    std::optional<glm::vec3> top;
    if (!furniture_) return top;
    for (auto* part : furniture_->GetAllInChildren<engine::MeshRenderer>()) {
        if (part->Object().name.find("_belt") == std::string::npos) continue;
        const glm::vec3 low = part->mesh->Low(), high = part->mesh->High();
        const glm::vec3 there = part->transform().ToWorld({(low.x + high.x) / 2, high.y, (low.z + high.z) / 2});
        if (!top || there.y > top->y) top = there;
    }
    return top;
}

ArenaStage::~ArenaStage() {
    if (current == this) current = before_.Get();
}

bool ArenaStage::ReadLine(const engine::TextLine& line, std::string& wrong) {
    std::string first = line.Word(0);
    if (first == "look") return ReadLook(line, wrong);
    if (first == "lamp") return ReadLamp(line, wrong);
    if (first == "paint") return paints_.Read(line, wrong);
    if (first == "crowd") return ReadCrowd(line, wrong);
    if (first == "rope") return ReadRope(line, wrong);
    if (first == "screen") return ReadScreen(line, wrong);
    if (first == "effect") return ReadEffect(line, wrong);
    if (first == "dock") return ReadDock(line, wrong);
    if (first == "sound") return ArenaSound().Read(line, wrong);
    if (first == "drop") return ArenaDrop().Read(line, wrong);
    if (first == "far") return ArenaDepth().Read(line, wrong);
    if (first != "solid") return false;
    wrong.clear();
    AddSolid(line, wrong);
    return wrong.empty();
}

bool ArenaStage::ReadLook(const engine::TextLine& line, std::string& wrong) {
    engine::SceneLook& look = Renderer::Look();
    return Words{{{"fogstart", {&look.fogStart, 1}},
                  {"fogend", {&look.fogEnd, 1}},
                  {"exposure", {&look.exposure, 1}},
                  {"plain", {&look.plain, 1}},
                  {"bloom", {&look.bloom, 1}},
                  {"vignette", {&look.vignette, 1}},
                  {"saturation", {&look.saturation, 1}},
                  {"shadows", {&look.shadowSize, 1}},
                  {"stars", {&look.stars, 1}},
                  {"clouds", {&look.clouds, 1}},
                  {"moon", {&look.moon.x, 3}},
                  {"rays", {&look.raysFrom.x, 3}}},
                 {{"top", &look.skyTop},
                  {"side", &look.skySide},
                  {"bottom", &look.skyBottom},
                  {"background", &look.background},
                  {"fog", &look.fogColor},
                  {"horizon", &look.horizon},
                  {"zenith", &look.zenith},
                  {"studio", &look.studio},
                  {"darks", &look.darks},
                  {"lights", &look.lights}}}
        .Read(line, wrong);
}

bool ArenaStage::ReadLamp(const engine::TextLine& line, std::string& wrong) {
    glm::vec3 at(0, 6, 0), aim(0, 1, 0);
    float power = 6, range = 20, angle = 50, beam = 0;
    Color color;
    Words words{{{"at", {&at.x, 3}},
                 {"aim", {&aim.x, 3}},
                 {"power", {&power, 1}},
                 {"range", {&range, 1}},
                 {"angle", {&angle, 1}},
                 {"beam", {&beam, 1}}},
                {{"color", &color}}};
    if (!words.Read(line, wrong)) return false;
    auto kind = HasWord(line, "sun")    ? engine::Light::Kind::Sun
                : HasWord(line, "spot") ? engine::Light::Kind::Spot
                                        : engine::Light::Kind::Point;
    SceneObject* object = SceneObject::New("Lamp", &Object());
    object->transform.SetPosition(at);
    object->transform.LookAt(aim);
    if (power > 0) {
        auto* light = object->Add<engine::Light>(kind, color, power);
        light->range = range, light->angle = angle, light->shadows = HasWord(line, "shadows");
        if (light->shadows) object->Add<ShadowSettings>();
    }
    if (beam > 0) AddBeam(*object, color, glm::distance(at, aim), angle, beam);
    return true;
}

void ArenaStage::AddSolid(const engine::TextLine& line, std::string& wrong) {
    SolidPart part;
    if (!part.Read(line, 1, wrong)) return;
    bool isPlain = SolidPart::IsPlain();
    bool isFar = isPlain && !furniture_ &&
                 (LiesOnFloor(part) || depth_.IsFar(part.at + part.step * (float(part.count - 1) / 2)));
    auto take = [&](const Mesh& solid, const glm::mat4& at, const std::string& name, const std::string& text) {
        Ptr<engine::Material> paint = paints_.Find(name, text);
        constexpr float middle = 10.5f;  // half the width of the arena's middle part, in metres
        int end = isPlain ? (at[3].x > middle) - (at[3].x < -middle) : 0;
        Ptr<Mesh>& joined = solids_[{paint.Get(), end + 3 * isFar}];
        if (!joined) {
            joined = Make<Mesh>();
            auto* drawn = SceneObject::New(paint->name, furniture_ ? furniture_.Get() : &Object())
                              ->Add<engine::MeshRenderer>(joined, paint);
            drawn->castsShadow = !isPlain, drawn->isFar = isFar;
        }
        joined->Add(solid, at);
    };
    glm::mat4 mirror(1);
    mirror[0][0] = -1;
    std::string paint = part.paint.empty() ? "floor" : part.paint;
    if (isPlain && paint == "floor" && part.shape == "box" && part.size.x >= 12 && part.size.y <= 0.2f)
        return floors_.push_back(part);
    if (!part.Each(glm::mat4(1), paint, take)) wrong = part.shape;
    else if (part.isBoth) part.Each(mirror, paint, take);
}

bool ArenaStage::ReadCrowd(const engine::TextLine& line, std::string& wrong) {
    ArenaCrowd::Block block;
    float rows = 6;
    Words words{{{"from", {&block.from.x, 3}},
                 {"to", {&block.to.x, 3}},
                 {"rows", {&rows, 1}},
                 {"step", {&block.step.x, 3}},
                 {"gap", {&block.gap, 1}},
                 {"share", {&block.share, 1}}},
                {{"dark", &block.dark}, {"bright", &block.bright}}};
    if (!words.Read(line, wrong)) return false;
    block.rows = int(rows);
    crowds_.push_back(SceneObject::New("Crowd", &Object())->Add<ArenaCrowd>(block));
    crowds_.back()->isFar = SolidPart::IsPlain();
    return true;
}

bool ArenaStage::ReadRope(const engine::TextLine& line, std::string& wrong) {
    glm::vec3 from(0, 1, 0), to(0, 1, 0);
    float thick = 0.055f;
    std::string paint = "floor", ofShow;  // `ofShow` replaces `paint` in fights of live events
    engine::TextLine numbers = line;
    std::erase_if(numbers.values, [&](const auto& word) {
        if (word.first == "paint") return paint = word.second, true;
        return word.first == "showpaint" && (ofShow = word.second, true);
    });
    if (!ofShow.empty() && Fight::Current().setup.show >= eShowType::ANNIVERSARY) paint = ofShow;
    if (!Words{{{"from", {&from.x, 3}}, {"to", {&to.x, 3}}, {"thick", {&thick, 1}}}, {}}.Read(numbers, wrong))
        return false;
    for (float side : {1.0f, -1.0f}) {
        if (side < 0 && !HasWord(line, "both")) break;
        glm::vec3 mirror(side, 1, 1);
        SceneObject* rope = SceneObject::New("Rope", &Object());
        ropes_.push_back(rope->Add<ArenaRope>(from * mirror, to * mirror, thick, paints_.Find(paint, "")));
    }
    return true;
}

bool ArenaStage::ReadScreen(const engine::TextLine& line, std::string& wrong) {
    glm::vec3 at(0, 8, 14), turn(0, 180, 0);
    glm::vec2 size(8, 4.5f);
    if (!Words{{{"at", {&at.x, 3}}, {"turn", {&turn.x, 3}}, {"size", {&size.x, 2}}}, {}}.Read(line, wrong))
        return false;
    SceneObject* object = SceneObject::New("Screen", &Object());
    object->transform.SetPosition(at);
    object->transform.SetAngles(turn);
    screens_.push_back(object->Add<ArenaScreen>(size));
    screens_.back()->isFar = SolidPart::IsPlain() && depth_.IsFar(at);
    return true;
}

bool ArenaStage::ReadDock(const engine::TextLine& line, std::string& wrong) {
    glm::vec3 at(0, 0, 0), turn(0, 0, 0);
    auto dock = ParseEnum(line.Word(1), eVFXArenaDocks::MAX);
    if (dock == eVFXArenaDocks::MAX) return wrong = line.Word(1), false;
    if (!Words{{{"at", {&at.x, 3}}, {"turn", {&turn.x, 3}}}, {}}.Read(line, wrong)) return false;
    for (float side : {1.0f, -1.0f}) {
        if (side < 0 && !HasWord(line, "both")) break;
        SceneObject* place = SceneObject::New(line.Word(1), &Object());
        place->transform.SetPosition(at * glm::vec3(side, 1, 1));
        place->transform.SetAngles(turn * glm::vec3(1, side, side));
        docks_.emplace_back(dock, place);
    }
    return true;
}

bool ArenaStage::ReadEffect(const engine::TextLine& line, std::string& wrong) {
    glm::vec3 at(0, 0, 0), turn(-90, 0, 0);
    float size = 1;
    if (!Words{{{"at", {&at.x, 3}}, {"turn", {&turn.x, 3}}, {"size", {&size, 1}}}, {}}.Read(line, wrong)) return false;
    SceneObject* effect = EffectBook::Get().Build(line.Word(1), &Object());
    if (!effect) return wrong = line.Word(1), false;
    effect->transform.SetPosition(at);
    effect->transform.SetAngles(turn);
    effect->transform.SetLocalScale(glm::vec3(size));
    effect->SetActive(true);
    effect->Add<LowEndDisable>(3);
    return true;
}

void ArenaStage::Excite(float amount) { excitement_ = std::min(excitement_ + amount, 1.0f); }

void ArenaStage::TouchRopes(glm::vec3 ball, float radius) {
    for (auto& rope : ropes_)
        if (rope) rope->Touch(ball, radius);
}

void ArenaStage::ShakeRopes(float metres) {
    for (auto& rope : ropes_)
        if (rope) rope->Shake(metres);
}

std::vector<Ref<SceneObject>> ArenaStage::GetDockTransforms(eVFXArenaDocks a_dock) const {
    std::vector<Ref<SceneObject>> places;
    for (auto& [dock, place] : docks_)
        if (dock == a_dock) places.push_back(place);
    return places;
}

void ArenaStage::Update() {
    paints_.Step(Time::Now());
    excitement_ += (calm_ - excitement_) * std::min(Time::Delta() * 0.35f, 1.0f);
    for (auto& crowd : crowds_)
        if (crowd) crowd->excitement = excitement_;
}
