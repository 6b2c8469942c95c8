#pragma once
#include "fight/events/PanelGameCameraFadeEvents.h"
#include "ui/PanelBase.h"
#include "ui/animators/FadeInOut.h"

// The cover over the fight; a fight begins under it.
class PanelGameCameraFade : public PanelBase, public PanelGameCameraFadeEvents {
protected:
    WIDGET(FadeInOut, m_fadeInOutObj);
    void InitializePanel() override;
};
