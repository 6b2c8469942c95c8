#include "fight/hud/PanelGameQTE.h"

#include "fight/fighter/AnimationController.h"
#include "fight/moves/Card.h"

LAYOUT_CLASS(PanelGameQTE);
LAYOUT_CLASS(PanelGameQTEObject);

QTEInfo::QTEInfo(AnimationController* fighter, EventType type)
    : ControlScript(fighter), QTE(type), IsPlayerPin(fighter && fighter->IsUserRobot()) {}

QTEInfo::QTEInfo(AnimationController* fighter, const Card& card, bool forced)
    : QTEInfo(fighter, card.m_isSubmission ? card.m_loopDamageMove ? EventType::SUBMISSION_TAP : EventType::SUBMISSION
                       : forced            ? EventType::PIN_FORCE_END
                                           : EventType::PIN) {}

void PanelGameQTEObject::EnableQTE(EventType type, float, const QTEInfo&) {
    _type = type;
    Object().SetActive(true);
}

std::array<PanelGameQTEObject*, 4> PanelGameQTE::Widgets() const {
    return {panelSwing.Get(), panelMatch.Get(), panelCircle.Get(), panelDamageBar.Get()};
}

void PanelGameQTE::InitializePanel() {
    for (auto* widget : Widgets()) widget->InitQTE();
    OnQTEInitEvent.Add(this, [this](const QTEInfo& info) {
        _info = info;
        Enable(false);
    });
    OnQTEDisplayEvent.Add(this, &PanelGameQTE::OnQTEDisplay);
    OnQTEResultEvent.Add(this, &PanelGameQTE::OnQTEResult);
    OnQTEResetEvent.Add(this, [this] { Disable(false); });
}

void PanelGameQTE::PrepareEnablePanel(bool) {
    for (auto* widget : Widgets()) widget->DisableQTE();
}

void PanelGameQTE::DestroyPanel() {
    for (auto* widget : Widgets()) widget->DestroyQTE();
    OnQTEInitEvent.RemoveAll(this), OnQTEDisplayEvent.RemoveAll(this);
    OnQTEResultEvent.RemoveAll(this), OnQTEResetEvent.RemoveAll(this);
    _callback = nullptr;
}

PanelGameQTEObject* PanelGameQTE::WidgetOf(EventType type) const {
    switch (type) {
        case EventType::PIN:
        case EventType::PIN_FORCE_END:
            return panelSwing.Get();
        case EventType::SUBMISSION:
        case EventType::LADDER_DEFENSE:
            return panelMatch.Get();
        case EventType::SUBMISSION_TAP:
        case EventType::LADDER_OFFENSE:
            return panelCircle.Get();
        case EventType::DAMAGE_BAR:
            return panelDamageBar.Get();
        default:
            return nullptr;
    }
}

void PanelGameQTE::OnQTEDisplay(EventType type, float value, const QTECallback& callback) {
    _callback = callback;
    PanelGameQTEObject* widget = WidgetOf(type);
    if (!widget) return;
    if (type == EventType::SUBMISSION) OnQTESubmissionActiveEvent(widget);
    widget->EnableQTE(type, value, _info);
}

// A game may tell several results before its last one.
void PanelGameQTE::OnQTEResult(EventType type, EventResult result, int pinCount, bool reset) {
    QTECallback callback = _callback;
    callback(type, result, pinCount);
    if (reset) _callback = nullptr;
}
