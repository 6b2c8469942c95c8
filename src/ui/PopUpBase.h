#pragma once
#include <string>

#include "ui/PanelBase.h"
#include "ui/PopupManager.h"

// The buttons on the left, in the centre and on the right only call `callback`, which has to close the popup. The close
// button calls it, too, and then closes the popup itself.
class PopUpBase : public PanelBase {
public:
    // For sorting the queue, highest first; a popup that was already shown, or has no sound, counts 1 less.
    VALUE(float, priorityOrder, 0);
    VALUE(bool, forceOrderbyPriority, false);
    VALUE(float, delayClosepopup, 0);
    VALUE(bool, restrictBackbutton, false);
    VALUE(bool, enterSaysYes, false);
    // If true, the Enter key presses no button until the player has selected one.
    VALUE(bool, enterWaitsForChoice, false);
    // The first press of the Enter key selects the button with a price, and the second one pays.
    VALUE(bool, enterShowsPrice, false);
    // With the Enter key, the player goes through all pages before the popup closes.
    VALUE(bool, enterTurns, false);
    // If true, the popup stays open when `PopupManager::CloseSeen` closes those that the player has already seen.
    VALUE(bool, comesOnce, false);
    std::string callbackTag;
    int creationOrder = 0;
    const char* sound = "Popup";  // played when the popup is first shown; null for none
    PopupCallback callback;
    VALUE(bool, callbackOnEscape, false);

    HANDLER(OnButton_Left);
    HANDLER(OnButton_Center);
    HANDLER(OnButton_Right);
    HANDLER(OnButton_Close);
    virtual bool EscapeKeyHandler();  // returns false if the popup stays open

    void ClosePopup(bool isImmediate);
    virtual void ShowTexts(const PopupTexts&) {}

protected:
    // Call this once the popup is filled. Its animation `Appear` doesn't start before.
    void Filled();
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
