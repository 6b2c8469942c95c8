#pragma once
#include <string>

#include "ui/PanelBase.h"
#include "ui/PopupManager.h"

// A popup of the queue. Left, centre and right only tell the opener, who closes it; the close button tells and closes.
// The back key closes it, and tells the opener when callbackOnEscape is set.
class PopUpBase : public PanelBase {
public:
    VALUE(float, priorityOrder, 0);  // higher is shown first when the queue is sorted
    VALUE(bool, forceOrderbyPriority, false);
    VALUE(float, delayClosepopup, 0);
    VALUE(bool, restrictBackbutton, false);
    VALUE(bool, enterSaysYes, false);
    VALUE(bool, enterChooses, false);     // the keys lead to its golden answers, not out of it
    VALUE(bool, enterShowsPrice, false);  // he has chosen what it is for: a key shows it in a frame, the next one pays
    VALUE(bool, enterTurns, false);       // and here through all of its pages before they close it
    VALUE(bool, comesOnce, false);  // with what he has won, or may do now: whatever ends meanwhile, he reads it first
    std::string callbackTag;
    int creationOrder = 0;
    const char* sound = "Popup";  // when it is first shown; null: none
    PopupCallback callback;
    VALUE(bool, callbackOnEscape, false);

    HANDLER(OnButton_Left);
    HANDLER(OnButton_Center);
    HANDLER(OnButton_Right);
    HANDLER(OnButton_Close);
    virtual bool EscapeKeyHandler();  // false: it stays

    void ClosePopup(bool isImmediate);
    virtual void ShowTexts(const PopupTexts&) {}  // as PopupManager::Ask does

protected:
    // At the end of ShowPopup, by popups in which something moves: Appear follows at once, or when the queue comes to
    // it.
    void Filled();
    // The player sees the filled popup now. Comes again after another popup was shown in between.
    virtual void Appear() {}

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void CompleteDisablePanel() override;
    void DestroyPanel() override;

private:
    Routine ClosePopupwithDelay();
    void Report(PopupButtonClick button);
    bool _filled = false;
};
