#pragma once
#include "ui/PanelBase.h"
#include "ui/events/PanelConnectingEvents.h"

// It goes by itself, with an error in the log, when it stands for some seconds and no request is under way: whoever
// raised it has forgotten to take it down, and the player could do nothing any more.
class PanelConnecting : public PanelBase, public PanelConnectingEvents {
public:
    void Update() override;

private:
    WIDGET(SceneObject, objAnim);
    WIDGET(SceneObject, spriteGround);  // only behind a text
    WIDGET(UILabel, labelConnect);
    void InitializePanel() override;
    void DestroyPanel() override { isActive = false; }  // with its scene: whoever waits for its end goes on

    void OnDisplayConnect(const std::string& text);
    void OnHideConnect();
    Routine DelayedHide();
    float _idleSeconds = 0;  // since a request was under way
};
