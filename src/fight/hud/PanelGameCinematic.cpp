#include "fight/hud/PanelGameCinematic.h"

#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/events/PanelGameSpecialEvents.h"

LAYOUT_CLASS(PanelGameCinematic);

Event<const std::string&, bool> PanelGameCinematic::OnShowCinematicEvent;
Event<bool> PanelGameCinematic::OnHideCinematicEvent;

void PanelGameCinematic::InitializePanel() {
    OnShowCinematicEvent.Add(this, &PanelGameCinematic::OnShowCinematic);
    OnHideCinematicEvent.Add(this, &PanelGameCinematic::OnHideCinematic);
}
void PanelGameCinematic::DestroyPanel() { OnShowCinematicEvent.RemoveAll(this), OnHideCinematicEvent.RemoveAll(this); }

void PanelGameCinematic::Slide(float out, float time) {
    TweenPosition::Begin(objTop.Get(), time, {0, out, 0});
    TweenPosition::Begin(objBottom.Get(), time, {0, -out, 0});
}

void PanelGameCinematic::OnShowCinematic(const std::string& text, bool instant) {
    if (!Active()) {
        Enable(instant);
        Slide(256, 0);
    }
    float time = instant ? 0 : delayOn;
    labelText->SetText(text);
    TweenAlpha::Begin(&labelText->Object(), 0, text.empty() ? 0 : 1);
    if (!text.empty()) TweenAlpha::Begin(&labelText->Object(), 0.5f, 0)->With(Ease::InOut, 5);
    PanelGamePlayerEvents::OnToggleCinematicEvent(true, time);
    PanelGameSpecialEvents::OnToggleCinematicEvent(true, time);
    Slide(0, time);
}

void PanelGameCinematic::OnHideCinematic(bool instant) {
    if (!Active()) return;
    float time = instant ? 0 : delayOff;
    PanelGamePlayerEvents::OnToggleCinematicEvent(false, time);
    PanelGameSpecialEvents::OnToggleCinematicEvent(false, time);
    Slide(256, time);
    Disable(instant);
}
