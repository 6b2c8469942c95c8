#pragma once
#include "ui/PanelBase.h"
#include "ui/events/PanelConnectingEvents.h"

// Shows that the game is waiting for the service. Hides itself if no request is running for some seconds.
class PanelConnecting : public PanelBase, public PanelConnectingEvents {
public:
    void Update() override;

private:
    WIDGET(SceneObject, objAnim);
    WIDGET(SceneObject, spriteGround);
    WIDGET(UILabel, labelConnect);
    void InitializePanel() override;
    // Code that waits until the overlay disappears must go on when the scene ends.
    void DestroyPanel() override { isActive = false; }

    void OnDisplayConnect(const std::string& text);
    void OnHideConnect();
    Routine DelayedHide();
    float _idleSeconds = 0;  // how long the overlay has been visible without a request
};
