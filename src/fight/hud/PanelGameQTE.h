#pragma once
#include <array>

#include "engine/widgets/Widgets.h"
#include "fight/events/PanelGameQTEEvents.h"
#include "ui/PanelBase.h"

// One kind of mini game. It tells its results by PanelGameQTEEvents::OnQTEResultEvent.
class PanelGameQTEObject : public engine::UIView {
public:
    using EventType = PanelGameQTEEvents::EventType;
    virtual void InitQTE() {}
    virtual void EnableQTE(EventType type, float health, const QTEInfo& info);
    virtual void DisableQTE() { Object().SetActive(false); }
    virtual void DestroyQTE() {}

protected:
    EventType _type = EventType::NULL_;
};

// Shows the mini game that a card asks for, and hands its results to whoever has asked.
class PanelGameQTE : public PanelBase, public PanelGameQTEEvents {
protected:
    WIDGET(PanelGameQTEObject, panelSwing);
    WIDGET(PanelGameQTEObject, panelMatch);
    WIDGET(PanelGameQTEObject, panelCircle);
    WIDGET(PanelGameQTEObject, panelDamageBar);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void DestroyPanel() override;

private:
    std::array<PanelGameQTEObject*, 4> Widgets() const;
    PanelGameQTEObject* WidgetOf(EventType type) const;  // null for none
    void OnQTEDisplay(EventType type, float value, const QTECallback& callback);
    void OnQTEResult(EventType type, EventResult result, int pinCount, bool reset);

    QTEInfo _info;
    QTECallback _callback;
};
