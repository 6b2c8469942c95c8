#include "fight/vfx/EffectBook.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/Light.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Time.h"
#include "engine/widgets/LineText.h"
#include "ui/settings/QualityLevel.h"

namespace {

using Look = engine::ParticleLook;

constexpr std::string_view ShapeNames[] = {"soft", "spark", "smoke", "ring", "shard", "star"};

// Reads a shape, then its numbers. "color=FFE0A0;FF8020;80100000" are the first, the middle and the last colour.
bool ReadCloud(const engine::TextLine& line, Look& look, std::string& wrong) {
    auto shape = std::find(std::begin(ShapeNames), std::end(ShapeNames), line.Word(0));
    if (shape == std::end(ShapeNames)) return wrong = line.Word(0), false;
    look.shape = Look::Shape(shape - std::begin(ShapeNames));
    look.additive = look.shape != Look::Shape::Smoke && look.shape != Look::Shape::Shard;
    float burst = 0;
    std::pair<std::string_view, std::pair<float*, int>> numbers[] = {
        {"duration", {&look.duration, 1}}, {"rate", {&look.rate, 1}},       {"burst", {&burst, 1}},
        {"life", {&look.life.x, 2}},       {"speed", {&look.speed.x, 2}},   {"angle", {&look.angle, 1}},
        {"radius", {&look.radius, 1}},     {"size", {&look.size.x, 2}},     {"grow", {&look.endSize, 1}},
        {"spin", {&look.spin.x, 2}},       {"gravity", {&look.gravity, 1}}, {"drag", {&look.drag, 1}},
        {"bounce", {&look.bounce, 1}},     {"stretch", {&look.stretch, 1}}, {"bright", {&look.brightness, 1}}};
    for (auto& [key, value] : line.values) {
        bool good = false;
        for (auto& [name, place] : numbers)
            if (name == key) good = engine::ReadNumbers(value, place.first, place.second);
        if (key == "color") {
            auto colors = Split(value, ';');
            good = colors.size() == 3 && Color::Parse(colors[0], look.color) &&
                   Color::Parse(colors[1], look.midColor) && Color::Parse(colors[2], look.endColor);
        }
        if (!good) return wrong = key + "=" + value, false;
    }
    look.burst = int(burst);
    look.loops = line.Word(1) == "loop";
    return true;
}

bool ReadManner(const engine::TextLine& line, EffectBook::Effect& effect, std::string& wrong) {
    constexpr std::string_view known[] = {"sticky", "stiff", "steady", "centred", "grounded"};
    for (std::size_t i = 2; i < line.words.size(); ++i) {
        if (std::ranges::find(known, line.words[i]) == std::end(known)) return wrong = line.words[i], false;
        effect.manner.push_back(line.words[i]);
    }
    return true;
}

bool ReadFlash(const engine::TextLine& line, EffectBook::Flash& flash) {
    for (auto& [key, value] : line.values) {
        bool good = key == "color" ? Color::Parse(value, flash.color)
                                   : engine::ReadNumbers(value,
                                                         key == "power"     ? &flash.power
                                                         : key == "seconds" ? &flash.seconds
                                                                            : &flash.range,
                                                         1);
        if (!good) return false;
    }
    return true;
}

}  // namespace

EffectBook::EffectBook(std::string_view text) {
    Effect* effect = nullptr;
    for (const engine::TextLine& line : engine::ReadLines(text)) {
        std::string wrong = line.Word(0);
        Look look;
        if (line.Word(0) == "effect") {
            effect = &effects_[line.Word(1)];
            if (ReadManner(line, *effect, wrong)) continue;
        } else if (effect && line.Word(0) == "light" && ReadFlash(line, effect->flash)) {
            continue;
        } else if (effect && ReadCloud(line, look, wrong)) {
            effect->clouds.push_back(look);
            continue;
        }
        Log::Error("Effects", "effects.txt, line {}: {}", line.number, wrong);
    }
}

const EffectBook& EffectBook::Get() {
    static const EffectBook book(Resources::Text("effects/effects"));
    return book;
}

float EffectBook::Effect::Length() const {
    float length = flash.seconds;
    for (const Look& cloud : clouds) length = std::max(length, (cloud.rate > 0 ? cloud.duration : 0) + cloud.life.y);
    return length;
}

const EffectBook::Effect* EffectBook::Find(std::string_view name) const {
    auto found = effects_.find(name);
    return found == effects_.end() ? nullptr : &found->second;
}

SceneObject* EffectBook::Build(std::string_view name, SceneObject* parent) const {
    const Effect* effect = Find(name);
    if (!effect) return nullptr;
    SceneObject* object = SceneObject::NewInactive(std::string(name), parent);
    for (Look cloud : effect->clouds) {
        if (QualityLevel::m_bDisableVFX) cloud.rate /= 2, cloud.burst = (cloud.burst + 1) / 2;
        object->Add<Particles>(cloud);
    }
    if (effect->flash.power > 0 && !QualityLevel::m_bDisableVFX) {
        object->Add<engine::Light>(engine::Light::Kind::Point, effect->flash.color, 0)->range = effect->flash.range;
        object->Add<EffectFlash>(effect->flash);
    }
    return object;
}

void EffectFlash::Enabled() { age_ = 0; }

void EffectFlash::Update() {
    auto* light = Get<engine::Light>();
    float left = std::max(1 - age_ / flash_.seconds, 0.0f);
    if (light) light->intensity = flash_.power * left * left;
    age_ += Time::Delta();
}
