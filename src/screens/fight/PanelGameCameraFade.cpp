#include "fight/events/PanelGameCameraFadeEvents.h"
#include "ui/PanelBase.h"
#include "ui/animators/FadeInOut.h"

// Covers the fight with one colour.
class PanelGameCameraFade : public PanelBase, public PanelGameCameraFadeEvents {
protected:
    WIDGET(FadeInOut, m_fadeInOutObj);
    void InitializePanel() override;
};

LAYOUT_CLASS(PanelGameCameraFade);

void PanelGameCameraFade::InitializePanel() {
    m_fadeInOutObj->Init();
    OnSetBlackEvent.Add(this, [this] { m_fadeInOutObj->SetBlack(); });
    OnFadeInEvent.Add(this, [this](float seconds) { m_fadeInOutObj->FadeIn(seconds); });
    OnFadeOutEvent.Add(this, [this](float seconds) { m_fadeInOutObj->FadeOut(seconds); });
    OnFadeInDelEvent.Add(this, [this](float seconds, Callback<> after) { m_fadeInOutObj->FadeIn(seconds, after); });
    OnStopFadeEvent.Add(this, [this] { m_fadeInOutObj->StopFadeEffect(); });
}
