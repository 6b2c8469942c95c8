#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/widgets/NewsBadge.h"

class PanelMenuNavigationObject : public engine::UIView {
public:
    void InitializeNav(PanelMenuNavigationEvents::NavigationState s, const std::string& text, const std::string& sprite,
                       int widthMin);
    void SetWidthMin(int widthMin);
    void ShiftNav(glm::vec3 pos, float time, bool active);
    void SetBadge(int count) { widgetBadge->Show(count); }
    HANDLER(OnButton_Select);

private:
    static constexpr float TIME_SHIFT_COLOR = 0.25f;
    static constexpr const char *SPRITE_ACTIVE = "NavButtonOnYellow", *SPRITE_INACTIVE = "NavButtonOff";
    WIDGET(UILabel, labelNav);
    WIDGET(UILabel, labelNavInactive);
    WIDGET(UISprite, spriteNav);
    WIDGET(UISprite, spriteNavInActive);
    WIDGET(UISprite, widgetSelect);
    WIDGET(NewsBadge, widgetBadge);
    WIDGET(UIWidget, objActive);
    WIDGET(UIWidget, objInactive);

    PanelMenuNavigationEvents::NavigationState state{};
    int width = 0;
};
