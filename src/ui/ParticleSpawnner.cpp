#include "ui/ParticleSpawnner.h"

#include "engine/base/Log.h"
#include "engine/widgets/UIParticles.h"

LAYOUT_CLASS(ParticleSpawnner);

void ParticleSpawnner::InitParticle() {
    if (m_Particle || _ParticleTemplate.empty()) return;
    auto* particle = SceneObject::New("particle", &Object())->Add<UIParticles>();
    if (!particle->SetEffect(_ParticleTemplate)) {
        Log::Warn("ParticleSpawnner", "no effect {}", _ParticleTemplate);
        return Destroy(&particle->Object());
    }
    m_Particle = particle;
}

void ParticleSpawnner::Enabled() {
    if (_PlayAtEnable) PlayParticle();
}
void ParticleSpawnner::Disabled() {
    if (_PlayAtEnable) StopParticle(true);
}

void ParticleSpawnner::PlayParticle() {
    if (m_Particle) m_Particle->Play();
}
void ParticleSpawnner::PlayParticle(glm::vec3 pos) {
    if (!m_Particle) return;
    m_Particle->transform().SetPosition(pos);
    m_Particle->Play();
}
void ParticleSpawnner::StopParticle(bool clear) {
    if (m_Particle) m_Particle->Stop(clear);
}
void ParticleSpawnner::SetColor(const Color& color) {
    if (m_Particle) m_Particle->SetTint(color);
}
