#pragma once
#include "engine/widgets/UIView.h"

namespace engine {
class UIParticles;
}

class ParticleSpawnner : public engine::UIView {
public:
    VALUE(std::string, _ParticleTemplate);  // name of an effect in the theme
    VALUE(bool, _PlayAtEnable, false);

    void InitParticle();
    void PlayParticle();
    void PlayParticle(glm::vec3 pos);  // position in the world
    void StopParticle(bool clear);
    void SetColor(const Color& color);

    void Created() override { InitParticle(); }
    void Enabled() override;
    void Disabled() override;

private:
    Ref<engine::UIParticles> m_Particle;
};
