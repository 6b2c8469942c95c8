#pragma once
#include <string>

#include "engine/widgets/Widgets.h"
#include "ui/widgets/NewsBadge.h"

class PanelMenuSubNavigationObject : public engine::UIView {
public:
    void InitializeNav(int i);
    void HighlightNav(bool active);
    void SetBadge(int count);  // shows the number, and hides the tab's lock
    void EnableLock(bool locked);
    void EnableNav(const std::string& text);
    void DisableNav();
    bool Valid() const { return _valid; }
    int Index() const { return _index; }
    HANDLER(OnButton_Select);

protected:
    WIDGET(UILabel, labelSelected);
    WIDGET(UILabel, labelDeselected);
    WIDGET(SceneObject, objSelected);
    WIDGET(SceneObject, objDeselected);
    WIDGET(NewsBadge, widgetBadge);
    WIDGET(UISprite, spriteLock);

private:
    int _index = 0;
    bool _valid = false;
};
