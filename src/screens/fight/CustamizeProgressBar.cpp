#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/Time.h"
#include "engine/widgets/Widgets.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/QTEventManager.h"

// The bar that fills while the player taps during a quick-time event.
class CustamizeProgressBar : public engine::UIView {
public:
    void Created() override {
        PanelGameNotificationEvents::OnLastWordEvent.Add(this, [this](const std::string&) { isOver_ = true; });
        PanelGameNotificationEvents::OnUpdateResetEvent.Add(this, [this] { isOver_ = false; });
        QTEventManager::OnQTEStarted.Add(this, [this](auto&&...) { isAsked_ = true; });
        QTEventManager::OnQTEStopped.Add(this, [this](auto&&...) { isAsked_ = false; });
    }
    void Update() override;
    void UpdateProgressBar(float part);

private:
    WIDGET(UIProgressBar, fillSprite);
    WIDGET(UILabel, fillTxt);

    float fill_ = 0;
    bool isOver_ = false;  // the round is over, so the bar is hidden
    // True while a quick-time event runs and, after a success, for another half second, so that the full bar can be
    // seen.
    bool isAsked_ = false;
};

LAYOUT_CLASS(CustamizeProgressBar);

void CustamizeProgressBar::Update() {
    // Greatest speed of the bar, in its own lengths per second: fast enough to show each press.
    constexpr float Speed = 4;
    const bool isAsked = !isOver_ && isAsked_;
    float done = isAsked ? QTEventManager::Instance().InputPercentage() : 0;
    UpdateProgressBar(done > 0 ? std::min({fill_ + Speed * Time::Delta(), done, 1.0f}) : 0);
    fillSprite->SetAlpha(isAsked ? 1 : 0);  // an empty bar is visible, too, so that the player goes on tapping
    fillTxt->SetAlpha(isAsked && done > 0 ? 1 : 0);
}

void CustamizeProgressBar::UpdateProgressBar(float part) {
    fill_ = part;
    fillSprite->SetValue(part);
    fillTxt->SetText(fmt::format("+{}%", int(part * QTEventManager::m_fDamagePercent)));
}
