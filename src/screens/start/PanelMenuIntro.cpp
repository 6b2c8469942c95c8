#include "screens/start/PanelMenuIntro.h"

#include "config/Localization.h"
#include "engine/input/Input.h"
#include "fight/menu/MenuManager.h"
#include "ui/MainButton.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuIntro);
LAYOUT_CLASS(PanelMenuBackground);

void PanelMenuBackground::PrepareEnablePanel(bool) { objFlat->SetActive(!MenuManager::Instance()); }

void PanelMenuIntro::PrepareEnablePanel(bool) {
    SetActive(labelTouch, false);
    if (!Input::HasTouch()) labelTouch->SetText(Localize("k_UI_KEY_TO_START"));
    StartRoutine("DelayedTapToStart", DelayedTapToStart());
}

Routine PanelMenuIntro::DelayedTapToStart() {
    co_await Seconds(0.5f);
    labelTouch->SetAlpha(1);
    SetActive(labelTouch, true);
    TweenAlpha::Begin(&labelTouch->Object(), 1, 0.125f)->With(Ease::InOut, 0, TweenStyle::PingPong);
}

void PanelMenuIntro::Update() {
    if (!InTransition() && (MainButton::GoOnPressed() || Input::WasPressed(Key::PadStart))) OnButton_Skip();
}

void PanelMenuIntro::OnButton_Skip() { UIManager::IntroComplete = true; }
