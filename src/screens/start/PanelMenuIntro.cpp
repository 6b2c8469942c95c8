#include "screens/start/PanelMenuIntro.h"

#include "fight/menu/MenuManager.h"
#include "plugins/native/QVIOSNativeManager.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuIntro);
LAYOUT_CLASS(PanelMenuBackground);

namespace {

// A screen that is to open again after a login needs no title before it.
template <class Owner = UIManager>
bool IsScreenWaiting() {
    if constexpr (requires { Owner::IsCachedScreenPresent(); }) return Owner::IsCachedScreenPresent();
    else return false;
}

}  // namespace

void PanelMenuBackground::PrepareEnablePanel(bool) { objFlat->SetActive(!MenuManager::Instance()); }

void PanelMenuIntro::PrepareEnablePanel(bool) {
    SetActive(labelTouch, false);
    QVIOSNativeManager::ShowIDFAPermissionPopup();
    if (IsScreenWaiting()) UIManager::IntroComplete = true;
    StartRoutine("DelayedTapToStart", DelayedTapToStart());
}

Routine PanelMenuIntro::DelayedTapToStart() {
    co_await Seconds(0.5f);
    labelTouch->SetAlpha(1);
    SetActive(labelTouch, true);
    TweenAlpha::Begin(&labelTouch->Object(), 1, 0.125f)->With(Ease::InOut, 0, TweenStyle::PingPong);
}

void PanelMenuIntro::OnButton_Skip() {
    if (!InTransition()) UIManager::IntroComplete = true;
}
