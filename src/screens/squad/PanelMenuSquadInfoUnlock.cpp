#include "screens/squad/PanelMenuSquadInfoUnlock.h"

#include "ui/events/PanelMenuSubNavigationEvents.h"

LAYOUT_CLASS(PanelMenuSquadInfoUnlock);

static constexpr glm::vec3 Below{0, -2048, 0};

void PanelMenuSquadInfoUnlock::SetUnlock(const std::string& title, const std::string& info, const std::string& icon,
                                         float scale) {
    labelUnlockTitle->SetText(title);
    labelUnlockInfo->SetText(info);
    spriteUnlock->SetEnabled(!icon.empty());
    spriteUnlock->SetSprite(icon);
    spriteUnlock->SizeToSprite();
    spriteUnlock->Object().Parent()->transform.SetLocalScale(glm::vec3(scale));
    spriteUnlockBkg->SetEnabled(false);
    spriteUnlockBorder->SetEnabled(false);
}

void PanelMenuSquadInfoUnlock::SetUnlock(const std::string& title, const std::string& info, const std::string& icon,
                                         float scale, const Color& background, const Color& border) {
    SetUnlock(title, info, icon, scale);
    spriteUnlockBkg->SetEnabled(true);
    spriteUnlockBkg->SetColor(background);
    spriteUnlockBorder->SetEnabled(true);
    spriteUnlockBorder->SetColor(border);
}

void PanelMenuSquadInfoUnlock::ShowUnlock() {
    _unlockActive = true;
    TweenPosition::Begin(objUnlock.Get(), 0, Below);
    TweenPosition::Begin(objUnlock.Get(), delayOn, {0, 0, 0});
}

void PanelMenuSquadInfoUnlock::PrepareEnablePanel(bool) {
    TweenPosition::Begin(objUnlock.Get(), 0, Below);
    PanelMenuSubNavigationEvents::HideTabs();
}
void PanelMenuSquadInfoUnlock::PrepareDisablePanel(bool instant) {
    TweenPosition::Begin(objUnlock.Get(), instant ? 0 : delayOff, Below);
}
