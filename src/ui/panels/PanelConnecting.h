#pragma once
#include "ui/PanelBase.h"
#include "ui/events/PanelConnectingEvents.h"

// Shows that the game is waiting for the service. If it is visible for some seconds although no request is running, it
// hides itself and logs an error. Otherwise forgetting to hide it would lock the player out.
class PanelConnecting : public PanelBase, public PanelConnectingEvents {
public:
    void Update() override;

private:
    WIDGET(SceneObject, objAnim);
    WIDGET(SceneObject, spriteGround);  // the background, shown only behind a text
    WIDGET(UILabel, labelConnect);
    void InitializePanel() override;
    // The overlay may be destroyed together with its scene. Code that waits until it disappears must go on then.
    void DestroyPanel() override { isActive = false; }

    void OnDisplayConnect(const std::string& text);
    void OnHideConnect();
    Routine DelayedHide();
    float _idleSeconds = 0;  // how long it has been visible without a request
};
