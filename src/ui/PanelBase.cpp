#include "ui/PanelBase.h"

#include "config/Localization.h"
#include "engine/widgets/LayoutHost.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIPin.h"
#include "engine/widgets/UITween.h"

[[maybe_unused]] static const bool translates =
    (LayoutHost::SetTranslator(
         [](std::string_view key) { return Localization::Has(key) ? Localization::Text(key) : std::string(); }),
     true);

[[maybe_unused]] static const bool retranslates = (Localization::OnChanged.Add([] {
    for (UILabel* label : engine::FindAll<UILabel>(true)) label->MarkChanged();
}),
                                                   true);

void PanelBase::Initialize(bool full) {
    if (full) InitializeComponents();
    InitializePanel();
    if (autoEnable) Enable(false);
    else Disable(true);
    _init = true;
}

void PanelBase::InitializeComponents() { engine::UIPin::ResolveBelow(Object()); }

void PanelBase::RefreshComponents() {
    for (UILabel* label : Object().GetAllInChildren<UILabel>()) label->MarkChanged();
}

void PanelBase::Move(glm::vec3 place, float seconds, float delay, void (PanelBase::*end)()) {
    TweenPosition* tween = TweenPosition::Begin(&Object(), seconds, place);
    tween->delay = delay;
    tween->onFinished = Callback<>(this, end);
    tweenPos = tween;
}

void PanelBase::Fade(float alpha, float seconds, void (PanelBase::*end)()) {
    TweenAlpha* tween = TweenAlpha::Begin(&Object(), seconds, alpha);
    tween->onFinished = Callback<>(this, end);
    tweenFade = tween;
}

void PanelBase::Enable(bool instant) {
    Object().SetActive(true);
    _inTransition = true, _isLeaving = false;
    if (trans == PanelTransition::DELAY) StopAllRoutines();
    PrepareEnablePanel(instant);
    bool atOnce = instant || delayOn <= 0;
    switch (trans) {
        case PanelTransition::TWEEN:
            if (!atOnce) return Move(posOn, delayOn, 0.1f, &PanelBase::CompleteEnable);
            if (tweenPos) tweenPos->Stop();
            transform().SetLocalPosition(posOn);
            break;
        case PanelTransition::ALPHA:
            if (!atOnce) return Fade(alphaOn, delayOn, &PanelBase::CompleteEnable);
            if (tweenFade) tweenFade->Stop();
            if (auto* widget = Get<UIWidget>()) widget->SetAlpha(alphaOn);
            break;
        default:
            transform().SetLocalPosition(posOn);
            if (tweenFade) tweenFade->Stop();
            if (auto* widget = Get<UIWidget>(); widget && tweenFade) widget->SetAlpha(1);
    }
    if (trans == PanelTransition::DELAY && !atOnce) StartRoutine("DelayedEnable", DelayedEnable());
    else CompleteEnable();
}

void PanelBase::Disable(bool instant) {
    _inTransition = _isLeaving = true;
    PrepareDisablePanel(instant);
    Listen(false);
    bool atOnce = instant || delayOff <= 0;
    switch (trans) {
        case PanelTransition::TWEEN:
            if (!atOnce) return Move(posOff, delayOff, 0, &PanelBase::CompleteDisable);
            if (tweenPos) tweenPos->Stop();
            break;
        case PanelTransition::ALPHA:
            if (!atOnce) return Fade(alphaOff, delayOff, &PanelBase::CompleteDisable);
            if (tweenFade) tweenFade->Stop();
            if (auto* widget = Get<UIWidget>()) widget->SetAlpha(alphaOff);
            return CompleteDisable();
        case PanelTransition::DELAY:
            StopAllRoutines();
            if (!atOnce && _active) {
                tweenFade = TweenAlpha::Begin(&Object(), delayOff, 0);
                StartRoutine("DelayedDisable", DelayedDisable());
                return;
            }
            break;
        default:
            break;
    }
    transform().SetLocalPosition(posOff);
    CompleteDisable();
}

bool PanelBase::IsShown() const {
    const PanelBase* panel = this;
    while (panel && !panel->_isLeaving) {
        SceneObject* around = panel->Object().Parent();
        panel = around ? around->GetInParents<PanelBase>() : nullptr;
    }
    return !panel && Object().IsActiveInScene();
}

Routine PanelBase::DelayedEnable() {
    co_await Seconds(delayOn);
    CompleteEnable();
}

Routine PanelBase::DelayedDisable() {
    co_await Seconds(delayOff);
    transform().SetLocalPosition(posOff);
    CompleteDisable();
}

void PanelBase::CompleteEnable() {
    _inTransition = false;
    CompleteEnablePanel();
    _active = true;
    RefreshComponents();
    Listen(true);
}

void PanelBase::CompleteDisable() {
    _inTransition = _isLeaving = false;
    CompleteDisablePanel();
    _active = false;
    // Also hides inner panels that were disappearing. Otherwise they would be visible when this panel is shown again.
    for (PanelBase* inner : Object().GetAllInChildren<PanelBase>())
        if (inner->_isLeaving) inner->CompleteDisable();
    Object().SetActive(false);
}

void PanelBase::Listen(bool listen) {
    if (_listenersRegistered) UnRegisterListeners();
    if (listen) RegisterListeners();
    _listenersRegistered = listen;
}

void PanelBase::DestroyPanelBase(bool full) {
    if (_destroyed) return;
    StopAllRoutines();
    Listen(false);
    if (full)
        for (PanelBase* panel : Object().GetAllInChildren<PanelBase>(true)) panel->DestroyPanel();
    else DestroyPanel();
    _destroyed = true;
}
