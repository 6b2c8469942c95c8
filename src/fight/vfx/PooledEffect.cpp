#include "fight/vfx/PooledEffect.h"

void PooledEffect::Behave(const EffectBook::Effect& effect) {
    m_KillTime = effect.Length();
    m_isSticky = effect.Is("sticky");
    m_keepRotationFixed = effect.Is("stiff");
    m_keepWorldRotationFixed = effect.Is("steady");
}

void PooledEffect::Start() { SetConstantRotation(), SetConstantWorldRotation(); }

void PooledEffect::SetConstantRotation() { m_localRot = transform().LocalRotation(); }
void PooledEffect::SetConstantWorldRotation() { m_WorldRot = transform().Rotation(); }

void PooledEffect::Update() {
    if (m_keepRotationFixed) transform().SetLocalRotation(m_localRot);
    if (m_keepWorldRotationFixed) transform().SetRotation(m_WorldRot);
}

void PooledEffect::Take(SceneObject* home) {
    m_originalTransform = home;
    SetConstantRotation(), SetConstantWorldRotation();
}

void PooledEffect::Run(float seconds) {
    Object().SetActive(true);
    CancelCall("TimerToDeac");
    CallLater("TimerToDeac", seconds, [this] { Expire(); });
}

void PooledEffect::StopVFX() {
    CancelCall("TimerToDeac");
    GoHome();
}

void PooledEffect::Expire() {
    GoHome();
    transform().SetPosition({0, 0, 0});
}

void PooledEffect::GoHome() {
    Object().SetActive(false);
    m_IsAvailable = true;
    if (m_originalTransform) Object().SetParent(m_originalTransform.Get());
    if (m_keepRotationFixed) transform().SetLocalRotation(m_localRot);
    if (m_keepWorldRotationFixed) transform().SetRotation(m_WorldRot);
}
