#include "ui/PopUpBase.h"

#include "ui/UITheme.h"
#include "ui/events/MenuEvents.h"

LAYOUT_CLASS(PopUpBase);

void PopUpBase::InitializePanel() { RefreshTheme(Object()); }
void PopUpBase::PrepareEnablePanel(bool) {
    if (_filled) Appear();
}
void PopUpBase::Filled() {
    _filled = true;
    if (Object().IsActiveInScene()) Appear();
}
void PopUpBase::CompleteEnablePanel() { PopupManager::OnPopupEnableEvent(); }
void PopUpBase::CompleteDisablePanel() { PopupManager::OnPopupDisableEvent(); }
void PopUpBase::DestroyPanel() { callback = nullptr; }

void PopUpBase::Report(PopupButtonClick button) {
    MenuEvents::OnPopupAnswered(*this, button);
    callback(callbackTag, button, this);
}
void PopUpBase::OnButton_Left() { Report(PopupButtonClick::LeftButtonClick); }
void PopUpBase::OnButton_Center() { Report(PopupButtonClick::CenterButtonClick); }
void PopUpBase::OnButton_Right() { Report(PopupButtonClick::RightButtonClick); }
void PopUpBase::OnButton_Close() {
    Report(PopupButtonClick::CloseButtonClick);
    ClosePopup(true);
}

bool PopUpBase::EscapeKeyHandler() {
    if (callbackOnEscape) Report(PopupButtonClick::CloseButtonClick);
    return true;
}

void PopUpBase::ClosePopup(bool isImmediate) {
    if (isImmediate && PopupManager::Instance) PopupManager::Instance->DeactivatePopup(this);
    else if (!isImmediate) StartRoutine("ClosePopupwithDelay", ClosePopupwithDelay());
    PopupManager::OnPopupCloseEvent();
}

Routine PopUpBase::ClosePopupwithDelay() {
    co_await Seconds(delayClosepopup);
    co_await EndOfFrame();
    if (PopupManager::Instance) PopupManager::Instance->DeactivatePopup(this);
}
