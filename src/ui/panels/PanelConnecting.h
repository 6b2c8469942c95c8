#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelConnectingEvents.h"

class PanelConnecting : public PanelBase, public PanelConnectingEvents {
protected:
    WIDGET(SceneObject, objAnim);
    WIDGET(UILabel, labelConnect);
    void InitializePanel() override;
    void DestroyPanel() override;

private:
    void OnDisplayConnect(const std::string& text);
    void OnHideConnect();
    Routine DelayedHide();
};
