#pragma once
#include <vector>

#include "engine/widgets/Theme.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

// Particles that are already flying don't move with the object.
class UIParticles : public UIWidget {
public:
    bool SetEffect(std::string_view name);  // false if the theme has no such effect
    void Play();
    void Stop(bool clear);
    bool IsPlaying() const { return playing_ || !living_.empty(); }
    void SetTint(const Color& tint) { effect_.color = tint, effect_.endColor = tint.WithAlpha(0); }
    const ThemeEffect& Effect() const { return effect_; }

    bool CountsAsContent() const override { return false; }
    void Update() override;
    void Draw(Canvas& canvas) override;

private:
    struct Particle {
        glm::vec2 place, speed;
        float age, life, size, angle, spin;
    };
    void Add();
    ThemeEffect effect_;
    std::vector<Particle> living_;
    float played_ = 0, due_ = 0;
    bool playing_ = false;
};

}  // namespace engine

using engine::UIParticles;
