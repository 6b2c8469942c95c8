#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"
#include "ui/UIManager.h"
#include "ui/events/PanelTooltipEvents.h"

class PanelTooltip : public PanelBase, public PanelTooltipEvents {
public:
    static Ref<PanelTooltip> Instance;
    static constexpr float OFFSET_ARROW = 26, OFFSET_LABEL_TOP = 64, OFFSET_LABEL_BOTTOM = 56, OFFSET_ABOVE = 292,
                           TIME_TWEEN = 0.25f;

    void ShowTooltip(SceneObject* target, int follow, const std::string& text, float offset, float width, float hue,
                     float time);

protected:
    WIDGET(UIWidget, widgetTooltip);
    WIDGET(UIWidget, widgetArrow);
    WIDGET(UILabel, labelTooltip);
    WIDGET(UISprite, spriteBorder);
    WIDGET(UISprite, spriteArrow);
    WIDGET(UISprite, spriteArrowInner);
    VALUE(Color, colorBorder, 1, 0.77f, 0.2f, 1);

    void InitializePanel() override;
    void PrepareDisablePanel(bool instant) override;
    void CompleteDisablePanel() override { StopAllRoutines(); }

private:
    void Place(SceneObject& target, float offset);
    Routine DelayedShowTooltip(Ref<SceneObject> target, int follow, float time);
    Routine DelayedFollow(Ref<SceneObject> target, bool hides);
    void Hide();
};
