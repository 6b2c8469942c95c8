#pragma once
#include "engine/widgets/Widgets.h"

// Every screen, bar, overlay and popup: the order of its hooks, how it is shown and hidden, and its listeners, which
// hear events only while it is wholly shown. While InTransition() nothing on it hears a press.
class PanelBase : public engine::UIView {
public:
    // At once; moved from posOff to posOn; faded; at once but after a wait in game time, which stands in a pause.
    MEMBER_ENUM(PanelTransition, NULL_, TWEEN, ALPHA, DELAY)

    void Initialize(bool full);  // once, by whoever made it; full: its anchors and touch areas too
    void Enable(bool instant);
    void Disable(bool instant);
    void CompleteEnable();
    void CompleteDisable();
    void DestroyPanelBase(bool full);

    bool InTransition() const { return _inTransition; }
    bool IsLeaving() const { return _isLeaving; }  // it is seen still, but the stage is the next screen's
    bool HearsPresses() const override { return !_inTransition; }
    bool Active() const { return _active; }
    // Also while it comes in, but no more while it goes, or the page around it: then news are for the next one, and so
    // are the tabs and the stage.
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
    virtual void DestroyPanel() {}  // may be called twice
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
