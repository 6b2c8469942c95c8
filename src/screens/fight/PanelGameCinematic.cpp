#include "engine/widgets/UITween.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "ui/PanelBase.h"

// Two black bars that turn a scene of the fight into a film, with the name of the move in the lower one.
class PanelGameCinematic : public PanelBase, public PanelGameCinematicEvents {
public:
    void OnShowCinematic(const std::string& text, bool instant);
    void OnHideCinematic(bool instant);

private:
    WIDGET(SceneObject, objTop);
    WIDGET(SceneObject, objBottom);
    WIDGET(UILabel, labelText);
    void InitializePanel() override;

    void Slide(float away, float seconds);
    bool isShown_ = false;
};

LAYOUT_CLASS(PanelGameCinematic);

namespace {
constexpr float Away = 256;  // units that the bars move to be out of sight
constexpr float CaptionSeconds = 5, FadeSeconds = 0.5f;
}  // namespace

void PanelGameCinematic::InitializePanel() {
    OnShowCinematicEvent.Add(this, &PanelGameCinematic::OnShowCinematic);
    OnHideCinematicEvent.Add(this, &PanelGameCinematic::OnHideCinematic);
    auto hideCaption = [this] { TweenAlpha::Begin(&labelText->Object(), 0, 0); };
    OnCaptionOverEvent.Add(this, hideCaption);
    PanelGameNotificationEvents::OnLastWordEvent.Add(this, [=](const std::string&) { hideCaption(); });
}
void PanelGameCinematic::Slide(float away, float seconds) {
    TweenPosition::Begin(&*objTop, seconds, {0, away, 0});
    TweenPosition::Begin(&*objBottom, seconds, {0, -away, 0});
}

void PanelGameCinematic::OnShowCinematic(const std::string& text, bool instant) {
    if (!Active()) Slide(Away, 0);
    Enable(instant);
    isShown_ = true;
    labelText->SetText(text);
    TweenAlpha::Begin(&labelText->Object(), 0, text.empty() ? 0.0f : 1.0f);
    if (!text.empty()) TweenAlpha::Begin(&labelText->Object(), FadeSeconds, 0)->With(Ease::Linear, CaptionSeconds);
    float seconds = instant ? 0 : float(delayOn);
    PanelGamePlayerEvents::OnToggleCinematicEvent(true, seconds);
    Slide(0, seconds);
}

void PanelGameCinematic::OnHideCinematic(bool instant) {
    if (!std::exchange(isShown_, false)) return;
    TweenAlpha::Begin(&labelText->Object(), 0, 0);
    float seconds = instant ? 0 : float(delayOff);
    PanelGamePlayerEvents::OnToggleCinematicEvent(false, seconds);
    Slide(Away, seconds);
    Disable(instant);
}
