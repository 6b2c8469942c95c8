#include "ui/panels/PanelConnecting.h"

#include "config/Localization.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/scene/Time.h"

LAYOUT_CLASS(PanelConnecting);

Event<const std::string&> PanelConnectingEvents::OnDisplayConnectEvent;
Event<> PanelConnectingEvents::OnHideConnectEvent;
bool PanelConnectingEvents::isActive = false;
void PanelConnectingEvents::ShowWaiting() { OnDisplayConnectEvent(Localize("k_CONNECT_MISC")); }

void PanelConnecting::InitializePanel() {
    OnDisplayConnectEvent.Add(this, &PanelConnecting::OnDisplayConnect);
    OnHideConnectEvent.Add(this, &PanelConnecting::OnHideConnect);
}

void PanelConnecting::Update() {
    // Seconds without a request after which the overlay disappears.
    constexpr float Patience = 12;
    _idleSeconds = isActive && !Http::Pending() ? _idleSeconds + engine::Time::FrameSeconds : 0;
    if (_idleSeconds < Patience) return;
    Log::Error("Waiting", "\"{}\" stands, and no request is under way", labelConnect->Text());
    OnHideConnect();
}

void PanelConnecting::OnDisplayConnect(const std::string& text) {
    StopRoutine("DelayedHide");  // the overlay may be about to disappear in this frame
    labelConnect->SetText(text);
    spriteGround->SetActive(!text.empty());
    objAnim->transform.SetLocalPosition({0, text.empty() ? 0 : 184, 0});
    if (!Active() || InTransition()) Enable(false);
    isActive = true;
    _idleSeconds = 0;
}

void PanelConnecting::OnHideConnect() {
    // `Active()` doesn't tell this, because it is still false while the overlay appears.
    if (!Object().IsActive()) return;
    if (Object().IsActiveInScene()) RestartRoutine("DelayedHide", DelayedHide());
    else Disable(false);
    isActive = false;
}

Routine PanelConnecting::DelayedHide() {
    co_await EndOfFrame();
    Disable(false);
}
