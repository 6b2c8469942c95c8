#include "screens/menu/PanelMenuNavigationObject.h"

#include "engine/widgets/UIRoot.h"

LAYOUT_CLASS(PanelMenuNavigationObject);

void PanelMenuNavigationObject::InitializeNav(PanelMenuNavigationEvents::NavigationState s, const std::string& text,
                                              const std::string& sprite, int widthMin) {
    state = s;
    for (auto* icon : {&spriteNav, &spriteNavInActive}) (*icon)->SetSprite(sprite);
    for (auto* label : {&labelNav, &labelNavInactive}) (*label)->SetText(text);
    SetWidthMin(widthMin);
    SetBadge(0);
}

void PanelMenuNavigationObject::SetWidthMin(int widthMin) {
    width = widthMin;
    bool narrow = UIRoot::IsNarrow();
    labelNav->SetLetterSize(narrow ? 32 : 48);
    labelNavInactive->SetLetterSize(narrow ? 22 : 28);
    labelNavInactive->SetWidth(float(widthMin - 8));
    // Centres the icon and the name together. A name that is too long gets smaller letters.
    float icon = spriteNav->Width(), most = float(2 * width) - icon - 20;
    labelNav->SetWidth(most);
    float name = std::min(labelNav->PrintedSize().x + 4, most);
    labelNav->SetWidth(name);
    spriteNav->SetPlace({-(name + 10) / 2, spriteNav->Place().y});
    labelNav->SetPlace({(icon + 10) / 2, labelNav->Place().y});
}

void PanelMenuNavigationObject::ShiftNav(glm::vec3 pos, float time, bool active) {
    widgetSelect->SetSprite(active ? SPRITE_ACTIVE : SPRITE_INACTIVE);
    UIWidget &on = active ? *objActive : *objInactive, &off = active ? *objInactive : *objActive;
    off.SetAlpha(0);
    SetActive(objActive, active);
    SetActive(objInactive, !active);
    TweenAlpha::Begin(&on.Object(), time > 0 ? TIME_SHIFT_COLOR : 0, 1);
    widgetBadge->transform().SetLocalPosition({active ? spriteNav->Place().x - 48 : 34, 32, 0});

    float newWidth = float(active ? 2 * width : width);
    TweenPosition::Begin(&Object(), time, pos)->With(Ease::InOut);
    TweenSize::Begin(&widgetSelect->Object(), time, {newWidth, widgetSelect->Height()})->With(Ease::InOut);
    if (auto* widget = Get<UIWidget>()) widget->SetWidth(newWidth);
}

void PanelMenuNavigationObject::OnButton_Select() { PanelMenuNavigationEvents::OnAttemptNavigationEvent(state); }
