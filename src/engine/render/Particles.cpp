#include "engine/render/Particles.h"

#include <glm/glm.hpp>

#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"

namespace engine {
namespace {

constexpr std::size_t MostLiving = 2000;

std::vector<Particles*>& Emitters() {
    static auto* all = new std::vector<Particles*>;
    return *all;
}

float Between(glm::vec2 range) { return range.x + (range.y - range.x) * Random::Show.Range(0.0f, 1.0f); }

glm::vec3 InCone(float degrees) {
    float least = std::cos(glm::radians(std::min(degrees, 180.0f)));
    float z = Between({least, 1}), around = Between({0, 6.2831853f}), side = std::sqrt(std::max(0.0f, 1 - z * z));
    return {side * std::cos(around), side * std::sin(around), z};
}

}  // namespace

Particles::Particles(ParticleLook l) : look(std::move(l)) { Emitters().push_back(this); }
Particles::~Particles() { std::erase(Emitters(), this); }
const std::vector<Particles*>& Particles::All() { return Emitters(); }

void Particles::Play() {
    clock_ = 0, due_ = 0, emitting_ = true;
    Emit(look.burst);
}
void Particles::Stop() { emitting_ = false; }
void Particles::Clear() { living_.clear(); }

void Particles::Emit(int count) {
    while (count-- > 0 && living_.size() < MostLiving) Add();
}

void Particles::Add() {
    Particle p;
    float scale = transform().Scale().x;
    glm::quat turn = transform().Rotation();
    p.place = transform().Position() + InCone(180) * (look.radius * scale * std::cbrt(Between({0, 1})));
    p.speed = turn * InCone(look.angle) * Between(look.speed) * scale;
    p.age = 0, p.life = std::max(Between(look.life), 0.01f), p.size = Between(look.size) * scale;
    p.turn = Between({0, 360}), p.spin = Between(look.spin);
    p.seed = std::uint32_t(Random::Show.Range(0, 1 << 30));
    living_.push_back(p);
}

void Particles::Enabled() { Play(); }

void Particles::Update() {
    float step = Time::Delta();
    clock_ += step;
    if (emitting_) {
        due_ += look.rate * step;
        Emit(int(due_));
        due_ -= std::floor(due_);
        if (clock_ >= look.duration && !look.loops) emitting_ = false;
    }
    float keep = std::max(0.0f, 1 - look.drag * step);
    for (Particle& p : living_) {
        p.age += step;
        p.speed = p.speed * keep - glm::vec3(0, look.gravity * step, 0);
        p.place += p.speed * step;
        p.turn += p.spin * step;
        if (look.bounce >= 0 && p.place.y < 0.01f && p.speed.y < 0) {
            p.place.y = 0.01f;
            p.speed *= glm::vec3(0.7f, -look.bounce, 0.7f);
        }
    }
    std::erase_if(living_, [](const Particle& p) { return p.age >= p.life; });
}

}  // namespace engine
