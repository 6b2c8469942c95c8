#include "config/Localization.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "fight/menu/MenuManager.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "ui/PanelBase.h"
#include "ui/settings/ControlText.h"
#include "ui/settings/PlayerControls.h"

// The title screen.
class PanelMenuIntro : public PanelBase {
public:
    HANDLER(OnButton_Skip) { UIManager::IntroComplete = true; }
    void Update() override;

private:
    WIDGET(UILabel, labelTouch);
    void PrepareEnablePanel(bool instant) override;

    Routine DelayedTapToStart();
};

// The background of the menu's screens: shades in front of the 3D workshop, or a painted background if there is no 3D.
class PanelMenuBackground : public PanelBase {
protected:
    WIDGET(SceneObject, objFlat);
    void PrepareEnablePanel(bool) override { objFlat->SetActive(!MenuManager::Instance()); }
};

LAYOUT_CLASS(PanelMenuIntro);
LAYOUT_CLASS(PanelMenuBackground);

void PanelMenuIntro::PrepareEnablePanel(bool) {
    SetActive(labelTouch, false);
    StartRoutine("DelayedTapToStart", DelayedTapToStart());
}

Routine PanelMenuIntro::DelayedTapToStart() {
    co_await Seconds(0.5f);
    labelTouch->SetAlpha(1);
    SetActive(labelTouch, true);
    TweenAlpha::Begin(&labelTouch->Object(), 1, 0.125f)->With(Ease::InOut, 0, TweenStyle::PingPong);
}

static std::string HowToStart() {
    if (Input::HasTouch()) return Localize("k_UI_TOUCH_TO_START");
    const std::string usual = ControlText("k_UI_KEY_TO_START");
    if (Input::UsesPad() || !Window::HasPad()) return usual;
    return Localize("k_UI_START_OR_PAD", usual, PlayerControls::NameOnCap(Key::PadSouth));
}

void PanelMenuIntro::Update() {
    labelTouch->SetText(HowToStart());  // a gamepad can be plugged in at any time
    if (!InTransition() && (MainButton::GoOnPressed() || Input::WasPressed(Key::PadStart))) OnButton_Skip();
}
