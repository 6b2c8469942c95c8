#pragma once
#include "engine/widgets/Widgets.h"

// Base of every screen, bar, overlay and popup.
class PanelBase : public engine::UIView {
public:
    // How a panel appears and disappears. NULL_: at once. TWEEN: moves between posOff and posOn. ALPHA: fades. DELAY:
    // appears at once but counts as complete only after delayOn, and fades out. This delay is game time, which stops
    // while the game is paused.
    MEMBER_ENUM(PanelTransition, NULL_, TWEEN, ALPHA, DELAY)

    void Initialize(bool full);
    void Enable(bool instant);
    void Disable(bool instant);
    void CompleteEnable();
    void CompleteDisable();
    void DestroyPanelBase(bool full);

    bool InTransition() const { return _inTransition; }
    bool IsLeaving() const { return _isLeaving; }  // disappearing, but still visible
    bool HearsPresses() const override { return !_inTransition; }
    bool Active() const { return _active; }
    bool IsShown() const;
    bool Init() const { return _init; }

    VALUE(PanelTransition, trans, PanelTransition::NULL_);
    VALUE(bool, autoEnable, false);
    VALUE(glm::vec3, posOn, 0, 0, 0);
    VALUE(glm::vec3, posOff, 0, 4096, 0);
    VALUE(float, delayOn, 0);
    VALUE(float, delayOff, 0);
    VALUE(float, alphaOn, 0);
    VALUE(float, alphaOff, 0);

    void Destroyed() override { DestroyPanelBase(true); }

protected:
    virtual void InitializeComponents();
    virtual void RefreshComponents();
    virtual void InitializePanel() {}
    virtual void PrepareEnablePanel(bool /*instant*/) {}
    virtual void CompleteEnablePanel() {}
    virtual void PrepareDisablePanel(bool /*instant*/) {}
    virtual void CompleteDisablePanel() {}
    virtual void DestroyPanel() {}  // may be called several times
    virtual void RegisterListeners() {}
    virtual void UnRegisterListeners() {}

private:
    Routine DelayedEnable();
    Routine DelayedDisable();
    void Listen(bool listen);
    void Fade(float alpha, float seconds, void (PanelBase::*end)());
    void Move(glm::vec3 place, float seconds, float delay, void (PanelBase::*end)());

    Ref<engine::TweenPosition> tweenPos;
    Ref<engine::TweenAlpha> tweenFade;
    bool _inTransition = false, _isLeaving = false, _active = true, _init = false, _destroyed = false,
         _listenersRegistered = false;
};
