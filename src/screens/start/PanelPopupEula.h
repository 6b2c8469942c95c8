#pragma once
#include <string>

#include "ui/PopUpBase.h"

class PanelPopupEula : public PopUpBase {
public:
    using PopupCallback = Callback<bool /*accept*/, const std::string& /*tag*/>;

    // `title` and `text` are localisation keys. "{0}" in the text stands for the folder with the player's files.
    static void Open(const char* title, const char* text);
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
