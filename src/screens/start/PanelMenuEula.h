#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"

// The very first start: the player reads the terms, if he likes, and accepts them. That is stored in "EulaAccepted".
class PanelMenuEula : public PanelBase {
public:
    static bool isEulaEnable;  // on the screen

    HANDLER(OnButton_Select1);
    HANDLER(OnButton_Select2);
    HANDLER(OnButton_Select3);
    HANDLER(OnButton_Accept);

    void Start() override;

protected:
    WIDGET(SceneObject, m_ContinueBtn);
    void CompleteEnablePanel() override;

private:
    void CallPopup(const char* title, const char* body);
    Routine DelayedDestroy();
};
