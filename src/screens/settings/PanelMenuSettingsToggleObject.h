#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/Widgets.h"

// A row of options, one of which is selected. A press doesn't change the selection, but only raises OnSelect.
class PanelMenuSettingMultipleToggleObject : public engine::UIView {
public:
    Event<int /*index*/> OnSelect;
    void SetActiveIndex(int index);  // -1: no option is selected
    void ShowOption(std::size_t index, bool isThere) { objOptions[index]->SetActive(isThere); }

    HANDLER(OnButtonSelect);
    void Bound() override { SetActiveIndex(defaultIDX); }

private:
    WIDGETS(SceneObject, objOptions);
    WIDGETS(SceneObject, objMarks);
    VALUE(int, defaultIDX, 0);
};

// A switch that slides to "on" or "off". It only shows the state, and doesn't react to a press.
class PanelMenuSettingsToggleObject : public engine::UIView {
public:
    static constexpr float TIME_TOGGLE = 0.1f;
    void Toggle(bool toggle, bool instant);

protected:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UISprite, spriteToggle);
    WIDGET(UILabel, labelOn);
    WIDGET(UILabel, labelOff);
    VALUE(Color, colorOn, 1, 1, 1, 1);
    VALUE(Color, colorOff, 0.5f, 0.5f, 0.5f, 1);
};
