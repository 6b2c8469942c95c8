/*
 * Creates, moves and draws the particles of a theme's effect. Play() adds a burst at once, and
 * Update() adds more at the effect's rate until its time is over or Stop() is called. Particles
 * already living carry on after that, unless Stop() clears them.
 */
#include "engine/widgets/UIParticles.h"

#include <cmath>
#include <glm/trigonometric.hpp>

#include "engine/base/Random.h"
#include "engine/render/Canvas.h"
#include "engine/scene/Time.h"

namespace engine {

bool UIParticles::SetEffect(std::string_view name) {
    const ThemeEffect* found = Theme::FindEffect(name);
    // An unknown name leaves the earlier effect in place.
    if (found) effect_ = *found;
    return found;
}

void UIParticles::Play() {
    playing_ = true;
    played_ = due_ = 0;
    for (int i = 0; i < effect_.burst; ++i) Add();
}

void UIParticles::Stop(bool clear) {
    playing_ = false;
    if (clear) living_.clear();
}

void UIParticles::Add() {
    auto draw = [](glm::vec2 range) { return Random::Show.Range(range.x, range.y); };
    // Spreads evenly to both sides: direction 90 with spread 40 gives 70 to 110 degrees.
    float angle = glm::radians(effect_.direction + draw({-effect_.spread / 2, effect_.spread / 2}));
    glm::vec2 way(std::cos(angle), std::sin(angle)), origin(transform().Position());
    // Starts up to `radius` away, along its own direction of flight. The life is at least 0.01,
    // because Draw() divides by it.
    living_.push_back({origin + way * draw({0, effect_.radius}), way * draw(effect_.speed), 0,
                       std::max(draw(effect_.life), 0.01f), draw(effect_.size), angle, draw(effect_.spin)});
}

void UIParticles::Update() {
    float delta = Time::UnscaledDelta();
    if (playing_) {
        played_ += delta;
        due_ += effect_.rate * delta;
        // The fraction stays for the next frame: a rate of 30 over 0.05 seconds gives 1.5, so one
        // particle now and half a one saved.
        for (; due_ >= 1; --due_) Add();
        if (effect_.time > 0 && played_ >= effect_.time) playing_ = false;
    }
    for (Particle& particle : living_) {
        particle.age += delta;
        // The exponential slows particles equally at any frame rate.
        particle.speed *= std::exp(-effect_.drag * delta);
        particle.speed.y -= effect_.gravity * delta;
        particle.place += particle.speed * delta;
        particle.angle += glm::radians(particle.spin) * delta;
    }
    std::erase_if(living_, [](const Particle& particle) { return particle.age >= particle.life; });
}

void UIParticles::Draw(Canvas& canvas) {
    const Sprite* sprite = living_.empty() ? nullptr : Theme::FindSprite(effect_.sprite);
    if (!sprite) return;
    for (const Particle& particle : living_) {
        // `endSize` is a factor: size 20 with 0.5 is 15 wide at half its life, so `half` is 7.5.
        float part = particle.age / particle.life, half = particle.size * (1 + (effect_.endSize - 1) * part) / 2;
        float c = std::cos(particle.angle), s = std::sin(particle.angle);
        canvas.SetTransform(glm::mat3x2(c, s, -s, c, particle.place.x, particle.place.y));
        canvas.Draw(*sprite, {-half, -half, half, half}, Lerp(effect_.color, effect_.endColor, part),
                    effect_.glow ? Look::Glow : Look::Normal);
    }
}

}  // namespace engine
