#include "screens/settings/PanelMenuSettingsToggleObject.h"

LAYOUT_CLASS(PanelMenuSettingsToggleObject);
LAYOUT_CLASS(PanelMenuSettingMultipleToggleObject);

void PanelMenuSettingsToggleObject::Toggle(bool toggle, bool instant) {
    float time = instant ? 0 : TIME_TOGGLE;
    TweenPosition::Begin(&spriteToggle->Object(), time, (toggle ? labelOn : labelOff)->transform().LocalPosition());
    TweenColor::Begin(&spriteToggle->Object(), time, toggle ? Color::White : colorOff);
    for (auto* label : {&labelOn, &labelOff}) {
        bool shown = (label == &labelOn) == toggle;
        Color color = shown ? colorOn : colorOff;
        color.a = shown ? 1 : 0.5f;
        TweenColor::Begin(&(*label)->Object(), time, color);
    }
}

void PanelMenuSettingMultipleToggleObject::SetActiveIndex(int index) {
    for (std::size_t i = 0; i < objMarks.size(); ++i) objMarks[i]->SetActive(int(i) == index);
}

void PanelMenuSettingMultipleToggleObject::OnButtonSelect() {
    for (std::size_t i = 0; i < objOptions.size(); ++i)
        if (objOptions[i].Get() == UITouch::Sender()) return OnSelect(int(i));
}
