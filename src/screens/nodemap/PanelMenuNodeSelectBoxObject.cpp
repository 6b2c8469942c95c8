#include "screens/nodemap/PanelMenuNodeSelectBoxObject.h"

#include "engine/base/Text.h"

LAYOUT_CLASS(PanelMenuNodeSelectBoxObject);

void PanelMenuNodeSelectBoxObject::SetRewardBoxes(int count) {
    StopAllRoutines();
    tweenActive = false;
    total = count;
    labelCount->SetText(FormatText("x{0}", total));
    SetActive(widgetTween, false);
    Object().SetActive(total > 0);
}

void PanelMenuNodeSelectBoxObject::AddRewardBox(glm::vec3 from, const std::string& icon, int amt) {
    Object().SetActive(true);
    total += amt;
    labelTween->SetText(FormatText("x{0}", amt));
    spriteTween->SetSprite(icon);
    tweenActive = true;
    RestartRoutine("DelayedAddRewardBox", DelayedAddRewardBox(from));
}

Routine PanelMenuNodeSelectBoxObject::DelayedAddRewardBox(glm::vec3 from) {
    co_await Fly(from, labelCount->transform().Position());
    vfxCollect->PlayParticle();
    labelCount->SetText(FormatText("x{0}", total));
    tweenActive = false;
}
