#pragma once
#include <string>

#include "ui/PopUpBase.h"

// A long text to read.
class PanelPopupEula : public PopUpBase {
public:
    using PopupCallback = Callback<bool /*accept*/, const std::string& /*tag*/>;

    // By their keys. "{0}" in the text is the folder where the game keeps what is the player's.
    static void Open(const char* title, const char* text);
    // The texts are shown as they are. The callback is called once at most.
    void ShowPopup(const std::string& title, const std::string& info, const std::string& tag, PopupCallback callback);

    HANDLER(OnButton_Accept) { OnButton_Override(true); }
    HANDLER(OnButton_Decline) { OnButton_Override(false); }
    HANDLER(OnButton_URL);
    void OnButton_Override(bool accept);

private:
    WIDGET(UILabel, Header);
    WIDGET(UILabel, labelInfo);
    WIDGET(UIScrollView, scrollInfo);

    std::string strtag;
    PopupCallback _callback;
};
