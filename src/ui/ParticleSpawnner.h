#pragma once
#include "engine/widgets/UIView.h"

namespace engine {
class UIParticles;
}

// Plays an effect at its object's place, without whoever plays it knowing the effect. Without one it stays silent.
class ParticleSpawnner : public engine::UIView {
public:
    VALUE(std::string, _ParticleTemplate);  // an effect of the theme
    VALUE(bool, _PlayAtEnable, false);

    void InitParticle();  // once; later calls do nothing
    void PlayParticle();
    void PlayParticle(glm::vec3 pos);  // at a place in the world
    void StopParticle(bool clear);
    void SetColor(const Color& color);

    void Created() override { InitParticle(); }
    void Enabled() override;
    void Disabled() override;

private:
    Ref<engine::UIParticles> m_Particle;
};
