#include <fmt/format.h>

#include "ui/PanelBase.h"
#include "ui/events/PanelTutorialEvents.h"

class PanelTutorialProgress : public PanelBase, public PanelTutorialProgressEvents {
private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelCount);
    WIDGET(UILabel, labelProgress);

    void InitializePanel() override;

    void OnProgressInit(const std::string& title, int count, int max);
    void OnProgressUpdate(int count);
    int progressMax = 0;
};

LAYOUT_CLASS(PanelTutorialProgress);

Event<bool, bool> PanelTutorialProgressEvents::OnProgressEnableEvent;
Event<const std::string&, int, int> PanelTutorialProgressEvents::OnProgressInitEvent;
Event<int> PanelTutorialProgressEvents::OnProgressUpdateEvent;

void PanelTutorialProgress::InitializePanel() {
    OnProgressEnableEvent.Add(this, [this](bool enable, bool instant) { enable ? Enable(instant) : Disable(instant); });
    OnProgressInitEvent.Add(this, &PanelTutorialProgress::OnProgressInit);
    OnProgressUpdateEvent.Add(this, &PanelTutorialProgress::OnProgressUpdate);
}

void PanelTutorialProgress::OnProgressInit(const std::string& title, int count, int max) {
    bool counts = max > 0;
    SetActive(labelTitle, counts), SetActive(labelCount, counts), SetActive(labelProgress, !counts);
    if (!counts) return labelProgress->SetText(title);
    progressMax = max;
    labelTitle->SetText(title);
    labelCount->SetText(fmt::format("{} / {}", count, max));
}

void PanelTutorialProgress::OnProgressUpdate(int count) {
    TweenScale::Begin(&labelCount->Object(), 0, 1.25f);
    TweenScale::Begin(&labelCount->Object(), 0.125f, 1);
    labelCount->SetText(fmt::format("{} / {}", count, progressMax));
}
