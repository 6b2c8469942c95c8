#include "fight/vfx/EffectParts.h"

#include "core/ObjectPool.h"
#include "engine/render/Particles.h"
#include "engine/scene/Time.h"

void TimedEffect::Initiate() {
    Begin();
    StartRoutine("WaitForCompletion", WaitForCompletion());
}

Routine TimedEffect::WaitForCompletion() {
    co_await Seconds(effectLength);
    Reset();
}

void TimedEffect::Reset() {
    if (poolAfterComplete) End();
    if (!poolAfterComplete || !ObjectPool::Pool(Object())) Destroy(&Object());
}

namespace {

template <class Call>
void ForEachCloud(const std::vector<Ref<engine::Particles>>& clouds, bool withChildren, Call call) {
    for (auto& cloud : clouds) {
        if (!cloud) continue;
        if (!withChildren) call(*cloud);
        else
            for (auto* below : cloud->Object().GetAllInChildren<engine::Particles>(true)) call(*below);
    }
}

}  // namespace

void VisualEffect::Begin() {
    ForEachCloud(particles, includeChildren, [](engine::Particles& cloud) { cloud.Play(); });
}
void VisualEffect::End() {
    ForEachCloud(particles, includeChildren, [](engine::Particles& cloud) { cloud.Stop(); });
}

void ImpactEffectZELT::Created() {
    ScaleIncrementFactorInX = (StartScale.x - EndScale.x) / Duration;
    ScaleIncrementFactorInY = (StartScale.y - EndScale.y) / Duration;
}

void ImpactEffectZELT::SetEnable(bool enable) {
    isEnable = enable;
    if (!enable) return;
    transform().SetLocalScale(StartScale);
    ElapsedTime = 0;
}

void ImpactEffectZELT::Update() {
    if (!isEnable) return;
    if (ElapsedTime > Duration) {
        transform().SetLocalScale(EndScale);
        isEnable = false;
        return;
    }
    glm::vec3 scale = transform().LocalScale();
    transform().SetLocalScale(
        {scale.x - ScaleIncrementFactorInX * Time::Delta(), scale.y - ScaleIncrementFactorInY * Time::Delta(), 1});
    ElapsedTime += Time::Delta();
}

void ParticleDestroyOnPlay::Update() {
    if (m_Playing || !_Particles || !_Particles->IsPlaying()) return;
    m_Playing = true;
    CallLater("DestroyParticle", _Particles->look.duration, [this] { DestroyParticle(); });
}

void ParticleDestroyOnPlay::DestroyParticle() {
    if (_Particles) Destroy(&_Particles->Object());
    Destroy(&Object());
}
